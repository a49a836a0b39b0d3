/*
 * Calls the handlers of `useSnapScroll` directly, in the order a device would, and checks which
 * places are told and which scrolls are sent. The strips have three places, and a bare `scrollTo`
 * mock takes the place of the view where scrolls matter.
 */
import { renderHook } from '@testing-library/react-native';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView } from 'react-native';
import { useSnapScroll } from './useSnapScroll';

const at = (x: number, targetX?: number) =>
  ({
    nativeEvent: {
      contentOffset: { x, y: 0 },
      ...(targetX === undefined ? null : { targetContentOffset: { x: targetX, y: 0 } }),
    },
  }) as NativeSyntheticEvent<NativeScrollEvent>;

test.each([
  ['Android, which tells only of the end', undefined, [[2]]],
  ['an iPhone, which knows the end as the finger leaves', 200, [[2], [2]]],
])('a fling chooses where it ends and nothing on the way: %s', (_, target, chosen) => {
  const onRest = jest.fn();
  const { result } = renderHook(() =>
    useSnapScroll({ offsets: [0, 100, 200], onNearest: jest.fn(), onRest }),
  );
  const { stripProps } = result.current;
  stripProps.onScrollBeginDrag();
  // The finger leaves at 90, nearest to place 1, which must not be told. Without a target nothing
  // is told here; with 200, place 2 is told now and again at the end of the momentum.
  stripProps.onScrollEndDrag(at(90, target));
  stripProps.onMomentumScrollEnd(at(200));
  expect(onRest.mock.calls).toEqual(chosen);
});

test('a strip goes on to its place once there is room for it, unless a finger moves it', () => {
  const { result } = renderHook(() =>
    useSnapScroll({ offsets: [0, 100, 200], onNearest: jest.fn() }),
  );
  const { stripProps, glideTo } = result.current;
  const scrollTo = jest.fn();
  stripProps.ref.current = { scrollTo } as unknown as ScrollView;
  glideTo(2);
  // The glide is still under way, so the new room repeats it without animation. After the drag
  // begins there is no target, and the same call does nothing.
  stripProps.onContentSizeChange();
  stripProps.onScrollBeginDrag();
  stripProps.onContentSizeChange();
  expect(scrollTo.mock.calls).toEqual([
    [{ x: 200, animated: true }],
    [{ x: 200, animated: false }],
  ]);
});

test('a strip whose cards change their width takes the one it shows along', () => {
  const { result, rerender } = renderHook(
    ({ step }: { step: number }) =>
      useSnapScroll({ offsets: [0, step, 2 * step], onNearest: jest.fn() }),
    { initialProps: { step: 400 } },
  );
  const scrollTo = jest.fn();
  result.current.stripProps.ref.current = { scrollTo } as unknown as ScrollView;
  result.current.glideTo(2);
  // An equal step leaves the effect alone, though the offsets are a new array. The step of 640
  // then moves place 2 from 800 to 1280 without animation.
  rerender({ step: 400 });
  rerender({ step: 640 });
  expect(scrollTo.mock.calls).toEqual([
    [{ x: 800, animated: true }],
    [{ x: 1280, animated: false }],
  ]);
});
