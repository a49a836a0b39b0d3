import {
  type ReactNode,
  type Ref,
  useCallback,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { type Animated, useWindowDimensions, View } from 'react-native';
import { firstRows, lastRows, roomOf, rowsNear } from './rowsNear';
import { useLatest } from './useLatest';

const LIKELY_HEIGHT = 140;

export type NearRowsHandle = {
  /** Draws the end of the list. Answers whether rows before it were left out. */
  leapToEnd: () => boolean;
};

type Props<Item> = {
  items: readonly Item[];
  keyOf: (item: Item) => string;
  renderRow: (item: Item) => ReactNode;
  /** What the parent leaves between its children. */
  gap: number;
  /** How far the page is scrolled. */
  scrollY: Animated.Value;
  ref?: Ref<NearRowsHandle>;
};

/**
 * The last part of a scrolling page, where that is a list that may be long: only rows near the
 * window are drawn. Rows further down than anybody has been take no room yet, so that none is
 * passed unseen and the room of those above is known.
 */
export function NearRows<Item>({
  items,
  keyOf,
  renderRow,
  gap,
  scrollY,
  ref,
}: Props<Item>): ReactNode {
  const { height: windowHeight } = useWindowDimensions();
  const [{ range, reached, likely }, setDrawn] = useState({
    range: firstRows,
    reached: firstRows.to,
    likely: LIKELY_HEIGHT,
  });
  const measured = useRef(new Map<string, number>());
  const firstRow = useRef<View>(null);
  const isLeaping = useRef(false);

  const heights = items.map((item) => (measured.current.get(keyOf(item)) ?? likely) + gap);
  const from = Math.min(range.from, lastRows(items.length).from);
  const latest = useLatest({ from, to: range.to, heights, windowHeight, count: items.length });

  const look = useCallback(() => {
    const { from: at } = latest.current;
    firstRow.current?.measureInWindow((_x, top, _width, height) => {
      // Nothing is measured on a page that another one covers.
      if (height === 0 || isLeaping.current) return;
      const next = rowsNear({ ...latest.current, known: { at, top } });
      setDrawn((before) =>
        next.from === before.range.from && next.to === before.range.to
          ? before
          : { ...before, range: next, reached: Math.max(before.reached, next.to) },
      );
    });
  }, [latest]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows may leave room for more
  useEffect(look, [look, range, items.length]);
  useEffect(() => {
    let seenAt = Number.NaN;
    const id = scrollY.addListener(({ value }) => {
      if (Math.abs(value - seenAt) < windowHeight / 4) return;
      seenAt = value;
      isLeaping.current = false;
      look();
    });
    return () => scrollY.removeListener(id);
  }, [scrollY, windowHeight, look]);

  useImperativeHandle(
    ref,
    () => ({
      leapToEnd() {
        const { to, count } = latest.current;
        if (to >= count - 1) return false;
        // Until the page has followed, the window is still where it was.
        isLeaping.current = true;
        const known = [...measured.current.values()];
        const likely = known.reduce((sum, height) => sum + height, 0) / known.length;
        const end = { from: Number.POSITIVE_INFINITY, to: Number.POSITIVE_INFINITY };
        setDrawn({ range: end, reached: end.to, likely: likely || LIKELY_HEIGHT });
        return true;
      },
    }),
    [latest],
  );

  const above = roomOf(heights, { from: 0, to: from });
  const below = roomOf(heights, { from: range.to, to: reached });
  return (
    <>
      {above > 0 ? <View key="above" style={{ height: above - gap }} /> : null}
      {items.slice(from, range.to).map((item, at) => {
        const key = keyOf(item);
        return (
          <View
            key={`row ${key}`}
            ref={at === 0 ? firstRow : undefined}
            onLayout={({ nativeEvent }) =>
              void measured.current.set(key, nativeEvent.layout.height)
            }
          >
            {renderRow(item)}
          </View>
        );
      })}
      {below > 0 ? <View key="below" style={{ height: below - gap }} /> : null}
    </>
  );
}
