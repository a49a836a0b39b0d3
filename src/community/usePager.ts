import { useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { Animated, type NativeScrollEvent, type ScrollView } from 'react-native';
import { nativeDriver } from '../ui/nativeDriver';
import { useLatest } from '../ui/useLatest';
import { useReduceMotion } from '../ui/useReduceMotion';

/** How far from its place a page may stand and still count as at rest. */
const REST = 0.5;

/** Pages side by side: the one in view, and the one where the strip last came to rest. */
export function usePager(count: number, width: number, first: number) {
  const view = useRef<ScrollView>(null);
  const [page, setPage] = useState(first);
  const [settled, setSettled] = useState(first);
  const [offset] = useState(() => new Animated.Value(first * width));
  /** Where a tap sends the strip: the pages on the way aren't chosen. */
  const target = useRef<number | null>(null);
  const measured = useRef<number>(undefined);
  const latest = useLatest({ page, width, isStill: useReduceMotion() === true });

  const onScroll = useMemo(
    () =>
      Animated.event<NativeScrollEvent>([{ nativeEvent: { contentOffset: { x: offset } } }], {
        useNativeDriver: nativeDriver,
        listener({ nativeEvent: { contentOffset, layoutMeasurement } }) {
          const before = measured.current ?? layoutMeasurement.width;
          measured.current = layoutMeasurement.width;
          const place = contentOffset.x / latest.current.width;
          const nearest = Math.min(count - 1, Math.max(0, Math.round(place)));
          const isAtRest = Math.abs(place - nearest) * latest.current.width < REST;
          if (target.current !== null) {
            if (!isAtRest || nearest !== target.current) return;
            target.current = null;
          } else if (before !== layoutMeasurement.width) {
            // A window of another width pushed it.
            return;
          }
          if (isAtRest) setSettled(nearest);
          setPage(nearest);
        },
      }),
    [count, latest, offset],
  );

  const open = useCallback(
    (next: number) => {
      if (next === latest.current.page) return;
      target.current = next;
      setPage(next);
      const { width: pageWidth, isStill } = latest.current;
      view.current?.scrollTo({ x: next * pageWidth, animated: !isStill });
    },
    [latest],
  );

  // A window of another width moves every page.
  useLayoutEffect(() => {
    const { page: shown } = latest.current;
    const x = shown * width;
    if (shown > 0) target.current = shown;
    offset.setValue(x);
    view.current?.scrollTo({ x, animated: false });
  }, [latest, offset, width]);

  const [from, to] = [Math.min(page, settled) - 1, Math.max(page, settled) + 1];
  return {
    page,
    offset,
    open,
    isMounted: (place: number) => place >= from && place <= to,
    stripProps: {
      ref: view,
      onScroll,
      contentOffset: { x: first * width, y: 0 },
      // Android scrolls before it has laid out the pages.
      onContentSizeChange() {
        if (target.current === null) return;
        view.current?.scrollTo({ x: target.current * width, animated: false });
      },
      onScrollBeginDrag() {
        target.current = null;
      },
    },
  };
}
