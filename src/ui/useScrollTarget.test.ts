/*
 * Drives `useScrollTarget` with a fake view and fake timers, feeding it targets, heights and
 * touches in different orders. What counts is which `scrollTo` calls come out: one per key, held
 * within the page, and none after a touch.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { LayoutChangeEvent, ScrollView } from 'react-native';
import { type ScrollTarget, useScrollTarget } from './useScrollTarget';

jest.useFakeTimers();

const layout = { nativeEvent: { layout: { height: 800 } } } as LayoutChangeEvent;

function page(first: ScrollTarget) {
  const scrollTo = jest.fn();
  const ref = { current: { scrollTo } as unknown as ScrollView };
  const hook = renderHook((target: ScrollTarget) => useScrollTarget(ref, target, 0), {
    initialProps: first,
  });
  // The scroll waits for an animation frame; 50 ms of fake time is enough for it to run.
  const settle = () => act(() => jest.advanceTimersByTime(50));
  const measure = () => {
    hook.result.current.onLayout(layout);
    hook.result.current.onContentSizeChange(390, 2000);
    settle();
  };
  return { scrollTo, settle, measure, ...hook };
}

test('scrolls once per key, as soon as the place and the heights are known', () => {
  const { scrollTo, measure, settle, rerender } = page({ key: 'a', y: null });
  measure();
  expect(scrollTo).not.toHaveBeenCalled();
  rerender({ key: 'a', y: 5000 });
  settle();
  rerender({ key: 'a', y: 10 });
  settle();
  // The end of the page is 2000 - 800 = 1200, so 5000 stops there. The later 10 belongs to a key
  // already applied.
  expect(scrollTo.mock.calls).toEqual([[{ y: 1200, animated: true }]]);
  rerender({ key: 'b', y: -20 });
  settle();
  expect(scrollTo).toHaveBeenLastCalledWith({ y: 0, animated: true });
});

test('never moves a page that the person touched first', () => {
  const { scrollTo, measure, result, rerender, settle } = page({ key: 'a', y: 300 });
  // The touch comes before any height is known, yet it rules out key `a` for good, even with a new
  // `y`.
  result.current.onTouchStart();
  measure();
  rerender({ key: 'a', y: 400 });
  settle();
  expect(scrollTo).not.toHaveBeenCalled();
});
