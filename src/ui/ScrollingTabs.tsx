/*
 * Shows a strip of tabs that scrolls sideways, with masked ends and an arrow on each side that
 * `stripEdges` reports. Scroll, layout and content size events all feed `useTabStrip`, which keeps
 * the numbers in a ref and derives from them the edges, the scroll that reveals the selected tab
 * and the distance an arrow pages. Given a `progress` value, the strip also draws a line and
 * labels that follow it.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { Animated, type ScrollView, StyleSheet, View } from 'react-native';
import { nativeDriver } from './nativeDriver';
import { PagerLabel, PagerLine } from './PagerLine';
import { StripArrow } from './StripArrow';
import { StripMask } from './StripMask';
import type { TabItem } from './tabItem';
import {
  type AnimatedNumber,
  edgeFades,
  pagedOffset,
  revealingOffset,
  type Span,
  type Strip,
  stripEdges,
} from './tabStrip';
import { UnderlineTab } from './UnderlineTab';
import { useReduceMotion } from './useReduceMotion';

type Props = {
  items: readonly TabItem[];
  value: string;
  onChange: (key: string) => void;
  progress?: AnimatedNumber;
};

export function ScrollingTabs({ items, value, onChange, progress }: Props) {
  const { scrollX, edges, spans, scroller, pageBy, measureTab } = useTabStrip(value);
  const fades = edgeFades(edges.maxX);
  // Follows the order of the items, not the order in which layouts arrived; a tab not yet measured
  // adds nothing.
  const measured = items.flatMap(({ key }) => spans.get(key) ?? []);
  // With 5 tabs and only 4 measured this stays undefined, so the line never works from an
  // incomplete list of spans.
  const pager = progress && measured.length === items.length ? progress : undefined;

  return (
    <View>
      <StripMask scrollX={scrollX} maxX={edges.maxX}>
        <Animated.ScrollView
          {...scroller}
          horizontal
          showsHorizontalScrollIndicator={false}
          scrollEventThrottle={16}
          contentContainerStyle={styles.content}
        >
          {items.map((item, index) => (
            <UnderlineTab
              key={item.key}
              item={item}
              value={value}
              follower={pager && <PagerLabel label={item.label} index={index} progress={pager} />}
              onChange={onChange}
              onLayout={({ nativeEvent }) => measureTab(item.key, nativeEvent.layout)}
            />
          ))}
          {pager ? <PagerLine tabs={measured} progress={pager} /> : null}
        </Animated.ScrollView>
      </StripMask>
      {edges.left ? (
        <StripArrow
          side="left"
          opacity={scrollX.interpolate(fades.left)}
          onPress={() => pageBy(-1)}
        />
      ) : null}
      {edges.right ? (
        <StripArrow
          side="right"
          opacity={scrollX.interpolate(fades.right)}
          onPress={() => pageBy(1)}
        />
      ) : null}
    </View>
  );
}

function useTabStrip(value: string) {
  const reduceMotion = useReduceMotion();
  const view = useRef<ScrollView>(null);
  // A ref, so that callbacks read the latest numbers and a scroll event needs no render of its
  // own.
  const strip = useRef<Strip>({ offset: 0, visible: 0, content: 0 });
  const [scrollX] = useState(() => new Animated.Value(0));
  const [edges, setEdges] = useState(() => stripEdges(strip.current));
  const [spans, setSpans] = useState<ReadonlyMap<string, Span>>(new Map());
  const selected = spans.get(value);

  const measure = useCallback((change: Partial<Strip>) => {
    strip.current = { ...strip.current, ...change };
    const next = stripEdges(strip.current);
    // Handing back the held object when nothing differs lets React skip the render, which matters
    // during a scroll.
    setEdges((held) =>
      held.left === next.left && held.right === next.right && held.maxX === next.maxX ? held : next,
    );
  }, []);

  const scrollTo = useCallback(
    (x: number | null) => {
      // Null means that no move is needed.
      if (x !== null) view.current?.scrollTo({ x, animated: reduceMotion !== true });
    },
    [reduceMotion],
  );

  // Does nothing until the selected tab has been measured. It gets a new identity when the
  // selected span changes, and that makes the effect below scroll again.
  const reveal = useCallback(() => {
    if (selected) scrollTo(revealingOffset(strip.current, selected));
  }, [selected, scrollTo]);

  useEffect(reveal, [reveal]);

  const measureTab = useCallback((key: string, { x, width }: Span) => {
    // A change goes into a copy, since React compares maps by identity. The other spans stay the
    // same objects, so the layout of a neighbour doesn't set off a reveal.
    setSpans((held) => {
      const known = held.get(key);
      return known?.x === x && known.width === width ? held : new Map(held).set(key, { x, width });
    });
  }, []);

  const onScroll = useMemo(
    () =>
      Animated.event<{ contentOffset: { x: number } }>(
        [{ nativeEvent: { contentOffset: { x: scrollX } } }],
        {
          useNativeDriver: nativeDriver,
          // The event moves `scrollX` itself; the listener keeps the offset in the ref in step
          // with it.
          listener: ({ nativeEvent }) => measure({ offset: nativeEvent.contentOffset.x }),
        },
      ),
    [scrollX, measure],
  );

  return {
    scrollX,
    edges,
    spans,
    measureTab,
    pageBy: (direction: -1 | 1) => scrollTo(pagedOffset(strip.current, direction)),
    scroller: {
      ref: view,
      onScroll,
      onLayout: ({ nativeEvent }: { nativeEvent: { layout: { width: number } } }) => {
        measure({ visible: nativeEvent.layout.width });
        // A new width can leave the selected tab out of sight. The width has to be stored first,
        // because `reveal` reads it from the ref.
        reveal();
      },
      onContentSizeChange: (content: number) => measure({ content }),
    },
  };
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: 12 },
});
