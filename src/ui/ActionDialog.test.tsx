/*
 * Checks when an action runs relative to the closing of its dialog, and that leaving runs none.
 * The two small owners keep the dialog in state and clear it in `onClose`, as the component
 * expects. Fake timers stand in for the wait until the dialog is gone.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { ActionDialog, type ActionDialogModel, DISMISS_FALLBACK_MS } from './ActionDialog';
import { AppCovered } from './Overlay';

jest.useFakeTimers();

function Owner({ actions }: Pick<ActionDialogModel, 'actions'>) {
  const [dialog, setDialog] = useState<ActionDialogModel | null>({ title: 'mira', actions });
  return <ActionDialog dialog={dialog} onClose={() => setDialog(null)} />;
}

function Menu() {
  // `onClose` sets null first and the action then sets the second dialog. In the opposite order
  // the null would win and 'Sure?' would never appear.
  const [dialog, setDialog] = useState<ActionDialogModel | null>({
    title: 'mira',
    actions: [{ label: 'Remove', onPress: () => setDialog({ title: 'Sure?', actions: [] }) }],
  });
  return <ActionDialog dialog={dialog} onClose={() => setDialog(null)} />;
}

test('an action that opens a screen runs once, after the dialog is gone', () => {
  const open = jest.fn();
  render(<Owner actions={[{ label: 'View profile', opensScreen: true, onPress: open }]} />);
  fireEvent.press(screen.getByText('View profile'));
  expect(open).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(DISMISS_FALLBACK_MS));
  // The second wait shows that the action does not run again after it has been used up.
  act(() => jest.advanceTimersByTime(DISMISS_FALLBACK_MS));
  expect(open).toHaveBeenCalledTimes(1);
});

test('a tap beside the card closes it, and runs nothing', () => {
  const onPress = jest.fn();
  render(<Owner actions={[{ label: 'Delete', onPress }]} />);
  fireEvent.press(screen.getByLabelText('Close'));
  expect(screen.queryByText('mira')).toBeNull();
  expect(onPress).not.toHaveBeenCalled();
});

test('an action may replace the dialog with another one', () => {
  render(<Menu />);
  fireEvent.press(screen.getByText('Remove'));
  expect(screen.getByText('Sure?')).toBeTruthy();
});

test('a dialog is away while the app is covered, and back afterwards', () => {
  // The same tree is rendered both times, so `Owner` keeps its dialog in state and the title can
  // return.
  const app = (covered: boolean) => (
    <AppCovered.Provider value={covered}>
      <Owner actions={[]} />
    </AppCovered.Provider>
  );
  render(app(true));
  expect(screen.queryByText('mira')).toBeNull();
  screen.rerender(app(false));
  expect(screen.getByText('mira')).toBeTruthy();
});
