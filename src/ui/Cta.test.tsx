/*
 * Checks which presses on a `Cta` count when its label, its figures or its disabled state change
 * around the finger. Touches are built from responder events under fake timers, so a press can
 * begin on one set of figures and end on another, while `click` and `press` stand for presses
 * without a touch. The last test makes sure that quick presses on separate buttons aren't
 * swallowed.
 */
import { act, fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { View } from 'react-native';
import { Cta } from './Cta';

jest.mock('./useReduceMotion', () => ({ useReduceMotion: () => false }));

// Each test taps in a place of its own: its clock begins before the last one's ended.
let pageX = 0;
beforeEach(() => {
  pageX += 100;
  jest.useFakeTimers();
});
afterEach(() => jest.useRealTimers());

/**
 * The time comes from the faked clock, so `wait` also sets how far apart touches are. `measure`
 * and `persist` do nothing and exist so that they can be called.
 */
const touch = (phase: 'responderGrant' | 'responderRelease' | 'responderTerminate') =>
  fireEvent(screen.getByRole('button'), phase, {
    nativeEvent: { timestamp: Date.now(), pageX, pageY: 10 },
    currentTarget: { measure() {} },
    persist() {},
  });
const down = () => touch('responderGrant');
const up = () => touch('responderRelease');
const scrollAway = () => touch('responderTerminate');
/** What a phone tells of a screen reader, a switch and a key. */
const click = () => fireEvent(screen.getByRole('button'), 'click', { nativeEvent: {} });
const wait = (ms: number) => act(() => jest.advanceTimersByTime(ms));

type Show = (label: string, figures?: string) => void;

// Each row starts from “Pay” with “fee 1” and ends with the number of presses that must arrive.
// The arrays only run their calls in order; their values are ignored. Two rows bracket the pause
// after new figures: a tap after 250 ms is dropped, one after 300 ms counts.
test.each<[string, (show: Show) => void, number]>([
  ['that began on other figures', (show) => [down(), show('Pay', 'fee 2'), wait(500), up()], 0],
  ['that began on another label', (show) => [down(), show('Send', 'fee 1'), wait(500), up()], 0],
  ['as the figures change', (show) => [show('Pay', 'fee 2'), wait(250), down(), up()], 0],
  ['a moment later', (show) => [show('Pay', 'fee 2'), wait(300), down(), up()], 1],
  ['as a label without figures changes', (show) => [show('Next'), wait(1), down(), up()], 1],
  ['without a touch', () => fireEvent.press(screen.getByRole('button')), 1],
  ['by Enter in a browser', () => fireEvent.press(screen.getByRole('button'), { key: 'Enter' }), 1],
  [
    'without a touch, after one that scrolled away over other figures',
    (show) => [down(), scrollAway(), show('Pay', 'fee 2'), wait(500), click()],
    1,
  ],
  [
    'on and on since a button before it',
    (show) => {
      show('Review');
      // Ten taps 300 ms apart, with the figures arriving right after the first. Only one press may
      // come of them all, although a single tap after 300 ms would count.
      for (let taps = 0; taps < 10; taps += 1) {
        down();
        up();
        if (taps === 0) show('Pay', 'fee 2');
        wait(300);
      }
    },
    1,
  ],
])('a press %s', (_name, steps, times) => {
  const onPress = jest.fn();
  const cta = (label: string, figures?: string) => (
    <Cta label={label} figures={figures} onPress={onPress} />
  );
  render(cta('Pay', 'fee 1'));
  // `rerender` keeps the same button mounted, so a change can reach it in mid-press.
  steps((label, figures) => screen.rerender(cta(label, figures)));
  expect(onPress).toHaveBeenCalledTimes(times);
});

test.each([200, 250, 300, 350, 400, 450])(
  'of taps every %d ms that begin while it is off, one of the first three after it is on counts',
  (apart) => {
    const onPress = jest.fn();
    const cta = (disabled: boolean, figures?: string) => (
      <Cta label="Confirm" figures={figures} disabled={disabled} onPress={onPress} />
    );
    for (const figures of ['fee 1', undefined]) {
      render(cta(true, figures));
      for (let taps = 0; taps < 6; taps += 1) {
        // Taps 0 to 2 meet a disabled button, and 3 to 5 are the three of which one must count.
        if (taps === 3) screen.rerender(cta(false, figures));
        down();
        up();
        wait(apart);
      }
      expect(onPress).toHaveBeenCalled();
      onPress.mockClear();
      screen.unmount();
      // Both rounds tap in the same place, so this sets the second apart from the first.
      wait(1000);
    }
  },
);

test('presses of one place after another all count, also where they name none', async () => {
  const pressed: string[] = [];
  // `userEvent` waits between its events, and under fake timers those waits end only if it can
  // move the clock.
  const user = userEvent.setup({ advanceTimers: jest.advanceTimersByTime });
  render(
    <View>
      {['$50', '$100', 'Max'].map((label) => (
        <Cta key={label} label={label} figures={label} onPress={() => pressed.push(label)} />
      ))}
    </View>,
  );
  for (const label of ['$50', '$100', 'Max']) await user.press(screen.getByText(label));
  expect(pressed).toEqual(['$50', '$100', 'Max']);
});
