/*
 * Tests the swipe from the outside: `show` renders the control and gives it a width, `drag` plays
 * a pan gesture on the knob, and the tests count calls of `onConfirm`. Fake timers run throughout,
 * so a test decides how far the knob's slide has got. That lets some tests change the props
 * between the release and the confirmation.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { type PanGesture, State } from 'react-native-gesture-handler';
import { fireGestureHandler, getByGestureTestId } from 'react-native-gesture-handler/jest-utils';
import { SwipeConfirm } from './SwipeConfirm';

// Fixes the setting to "motion allowed", so the results don't hang on what the test environment
// reports.
jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => false }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * The distance the knob can go. `show` adds 90 to get the track's width, which is the knob's 82
 * and a padding of 4 on both sides: 390 - 82 - 8 = 300. Change those sizes in the component and
 * the 90 has to follow.
 */
const TRAVEL = 300;

function show({ width = TRAVEL + 90, ...props }: { width?: number; disabled?: boolean }) {
  const onConfirm = jest.fn();
  const element = (disabled = props.disabled) => (
    <SwipeConfirm label="Pay" disabled={disabled} onConfirm={onConfirm} />
  );
  const { rerender } = render(element());
  // No layout happens by itself in these tests, so the event is sent by hand. A width of 0 skips
  // it and leaves the track unmeasured.
  if (width > 0) {
    fireEvent(screen.getByTestId('swipe-track'), 'layout', { nativeEvent: { layout: { width } } });
  }
  // `lock` renders again with the same `onConfirm`, so calls before and after it are counted
  // together.
  return { onConfirm, lock: (disabled: boolean) => rerender(element(disabled)) };
}

function drag(distance: number, midway = () => {}) {
  const gesture = getByGestureTestId('swipe-knob') as PanGesture;
  const at = (state: State, absoluteX: number) => ({ state, absoluteX });
  act(() => {
    fireGestureHandler<PanGesture>(gesture, [
      at(State.BEGAN, 50),
      at(State.ACTIVE, 50),
      at(State.ACTIVE, 50 + distance),
      at(State.END, 50 + distance),
    ]);
  });
  // Runs after the finger is lifted but before any timer has moved on, which is while the knob is
  // still sliding.
  midway();
  act(() => jest.advanceTimersByTime(200));
}

// The edge lies at 70%: 207 of 300 must not confirm and 210 must. The unmeasured case matters
// because its travel is 0, where even a tap has gone the full way.
test.each([
  ['to 69% of the way', { distance: 0.69 * TRAVEL }, 0],
  ['to 70%', { distance: 0.7 * TRAVEL }, 1],
  ['not at all: a tap', { distance: 0 }, 0],
  ['not at all, before the track is measured', { distance: 0, width: 0 }, 0],
  ['over a locked track', { distance: TRAVEL, disabled: true }, 0],
])('dragged %s', (_name, { distance, ...props }, times) => {
  const { onConfirm } = show(props);
  drag(distance);
  expect(onConfirm).toHaveBeenCalledTimes(times);
});

// The second drag starts 200 ms after the first release and is ignored; after another 600 ms the
// knob takes a drag again.
test('confirms once, until the knob is back', () => {
  const { onConfirm } = show({});
  drag(TRAVEL);
  drag(TRAVEL);
  expect(onConfirm).toHaveBeenCalledTimes(1);
  act(() => jest.advanceTimersByTime(600));
  drag(TRAVEL);
  expect(onConfirm).toHaveBeenCalledTimes(2);
});

test('a lock that falls while the knob slides holds the money back', () => {
  const { onConfirm, lock } = show({});
  drag(TRAVEL, () => lock(true));
  expect(onConfirm).not.toHaveBeenCalled();
});

// The new render also swaps the handler. With the same label the new handler gets the call; with
// another label it gets none, so a swipe never confirms words that weren't there when it was made.
test.each([
  ['Pay', 1],
  ['Check', 0],
])('what is drawn as “%s” while the knob slides is confirmed %d times', (label, times) => {
  show({});
  const later = jest.fn();
  drag(TRAVEL, () => screen.rerender(<SwipeConfirm label={label} onConfirm={later} />));
  expect(later).toHaveBeenCalledTimes(times);
});
