import {
  type ReactNode,
  type Ref,
  useCallback,
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
} from 'react';
import { type Animated, useWindowDimensions, View } from 'react-native';
import {
  firstRows,
  lastRows,
  type RowRange,
  roomBelow,
  roomOf,
  rowsNear,
  towards,
} from './rowsNear';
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

type Drawn = {
  range: RowRange;
  /** The height of a row that was never drawn, once others have told it. */
  likely?: number;
};
type Heights = ReadonlyMap<string, number>;

/** The first row from `at` on whose height isn't known. */
function knownEnd(keys: readonly string[], heights: Heights, at: number): number {
  let end = at;
  for (let key = keys[end]; key !== undefined && heights.has(key); key = keys[end]) end++;
  return end;
}

const averageOf = (heights: Heights): number | undefined =>
  [...heights.values()].reduce((sum, height) => sum + height, 0) / heights.size || undefined;

type RowProps<Item> = Pick<Props<Item>, 'renderRow'> & { item: Item };

/** Scrolling draws new rows, and none of the others anew. */
function Row<Item>({ item, renderRow }: RowProps<Item>): ReactNode {
  return useMemo(() => renderRow(item), [item, renderRow]);
}

/**
 * A list that may be long, anywhere on a scrolling page: only rows near the window are drawn. On
 * the way down each one is drawn before it is passed, so the room of those above is known.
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
  const [{ range, likely = LIKELY_HEIGHT }, setDrawn] = useState<Drawn>({ range: firstRows });
  const measured = useRef(new Map<string, number>());
  const firstRow = useRef<View>(null);
  const isLeaping = useRef(false);

  const keys = items.map(keyOf);
  const heightsNow = () => keys.map((key) => (measured.current.get(key) ?? likely) + gap);
  const heights = heightsNow();
  const from = Math.min(range.from, lastRows(items.length).from);
  const latest = useLatest({ from, to: range.to, keys, heightsNow, windowHeight });

  const look = useCallback(() => {
    const { from: at, keys, heightsNow, windowHeight } = latest.current;
    firstRow.current?.measureInWindow((_x, top, _width, height) => {
      // Nothing is measured on a page that another one covers.
      if (height === 0 || isLeaping.current) return;
      const near = rowsNear({ heights: heightsNow(), known: { at, top }, windowHeight });
      const knownTo = knownEnd(keys, measured.current, at);
      const likely = averageOf(measured.current);
      setDrawn((before) => {
        const next = towards(near, before.range, knownTo);
        return next.from === before.range.from && next.to === before.range.to
          ? before
          : { range: next, likely: before.likely ?? likely };
      });
    });
  }, [latest]);

  const noteHeight = (key: string, height: number) => {
    const isNews = !measured.current.get(key);
    measured.current.set(key, height);
    const { from, to, keys } = latest.current;
    // Further rows wait for the height of these.
    if (isNews && knownEnd(keys, measured.current, from) >= Math.min(to, keys.length)) look();
  };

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
        const { to, keys } = latest.current;
        if (to >= keys.length - 1) return false;
        // Until the page has followed, the window is still where it was.
        isLeaping.current = true;
        const end = { from: Number.POSITIVE_INFINITY, to: Number.POSITIVE_INFINITY };
        setDrawn({ range: end, likely: averageOf(measured.current) });
        return true;
      },
    }),
    [latest],
  );

  const above = roomOf(heights, { from: 0, to: from });
  const drawnTo = Math.min(range.to, items.length);
  const knownTo = knownEnd(keys, measured.current, drawnTo);
  const below = roomBelow(heights, { drawnTo, knownTo, windowHeight });
  return (
    <>
      {above > 0 ? <View key="above" style={{ height: above - gap }} /> : null}
      {items.slice(from, drawnTo).map((item, at) => {
        const key = keyOf(item);
        return (
          <View
            key={`row ${key}`}
            ref={at === 0 ? firstRow : undefined}
            onLayout={({ nativeEvent }) => noteHeight(key, nativeEvent.layout.height)}
            // A view of its own would be held in its place while rows come in above it.
            style={from + at === drawnTo - 1 && { marginBottom: below }}
          >
            <Row item={item} renderRow={renderRow} />
          </View>
        );
      })}
    </>
  );
}
