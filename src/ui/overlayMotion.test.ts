/*
 * Tests dismissal with fake timers: one close per exit, the overlay's return when it is still
 * there afterwards, and no exit at all without `onClose`.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useOverlayMotion } from './overlayMotion';

jest.useFakeTimers();
// With motion on, the exit takes its full 200 ms.
jest.mock('./useReduceMotion', () => ({ useReduceMotion: () => false }));

test('dismiss closes once after the exit, and an overlay whose owner refuses comes back', () => {
  const onClose = jest.fn();
  const { result } = renderHook(() => useOverlayMotion(onClose));
  act(() => {
    result.current.dismiss();
    result.current.dismiss();
  });
  expect(result.current.closing).toBe(true);
  expect(onClose).not.toHaveBeenCalled();
  // Past the exit at 200 ms, but before the return 300 ms later.
  act(() => jest.advanceTimersByTime(250));
  expect(onClose).toHaveBeenCalledTimes(1);
  act(() => jest.advanceTimersByTime(1000));
  expect(result.current.closing).toBe(false);
  act(() => result.current.dismiss());
  act(() => jest.advanceTimersByTime(250));
  // The return re-armed `dismiss`, so the owner is asked again.
  expect(onClose).toHaveBeenCalledTimes(2);
});

test('without a way to close, dismiss leaves the overlay usable', () => {
  const { result } = renderHook(() => useOverlayMotion());
  act(() => result.current.dismiss());
  expect(result.current.closing).toBe(false);
});
