import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import {
  Animated,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Platform,
  type ScrollView,
  type ViewStyle,
} from 'react-native';
import { nativeDriver } from './nativeDriver';
import { useLatest } from './useLatest';

type Event = NativeSyntheticEvent<NativeScrollEvent>;

type Options = {
  /** Where the strip comes to rest. */
  offsets: readonly number[];
  /** The place next to the strip's offset, as it moves under a finger. */
  onNearest: (place: number) => void;
  /** Where it came to rest. */
  onRest?: (place: number) => void;
};

const isBrowser = Platform.OS === 'web';
/** A browser tells of no end: the strip rests once it has been still for this long. */
const STILL_MS = 120;

const browserStyle = (style: object) => (isBrowser ? (style as ViewStyle) : undefined);
/** For what the strip holds: a browser snaps to the items themselves. */
export const snapItem = browserStyle({ scrollSnapAlign: 'center' });
const snapStrip = browserStyle({ scrollSnapType: 'x mandatory' });

const nearestPlace = (offsets: readonly number[], x: number): number =>
  offsets.reduce(
    (best, offset, place) =>
      Math.abs(offset - x) < Math.abs((offsets[best] ?? 0) - x) ? place : best,
    0,
  );

/** A strip that comes to rest at given places only. */
export function useSnapScroll(options: Options) {
  const latest = useLatest(options);
  const ref = useRef<ScrollView>(null);
  const [scrollX] = useState(() => new Animated.Value(0));
  /** Where a button sends the strip: it tells of no place on the way. */
  const target = useRef<number | null>(null);
  /** Where it rests, or is going. */
  const held = useRef(0);
  const width = useRef<number>(undefined);
  const still = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(still.current), []);

  const { glideTo, handlers } = useMemo(() => {
    const placeAt = (x: number) => nearestPlace(latest.current.offsets, x);
    const offsetOf = (place: number) => latest.current.offsets[place] ?? 0;
    const rest = (x: number) => {
      if (target.current === null) latest.current.onRest?.(placeAt(x));
    };
    const glideTo = (place: number, animated = true) => {
      // The place that it leaves is not to be told any more.
      if (animated) clearTimeout(still.current);
      target.current = place;
      held.current = place;
      ref.current?.scrollTo({ x: offsetOf(place), animated });
    };
    return {
      glideTo,
      handlers: {
        onScroll: Animated.event([{ nativeEvent: { contentOffset: { x: scrollX } } }], {
          useNativeDriver: nativeDriver,
          listener({ nativeEvent: { contentOffset, layoutMeasurement } }: Event) {
            // A browser tells late of a strip that has left, as if it were back at its start.
            if (layoutMeasurement.width === 0) return;
            const before = width.current ?? layoutMeasurement.width;
            width.current = layoutMeasurement.width;
            const { x } = contentOffset;
            const place = placeAt(x);
            if (target.current === null) {
              // A window of another width pushed it.
              if (before !== layoutMeasurement.width) return;
              held.current = place;
              latest.current.onNearest(place);
            } else if (Math.abs(x - offsetOf(target.current)) < 1) target.current = null;
            if (!isBrowser) return;
            clearTimeout(still.current);
            still.current = setTimeout(() => {
              target.current = null;
              latest.current.onNearest(place);
              rest(x);
            }, STILL_MS);
          },
        }),
        // Android scrolls before it draws the room that the place may need.
        onContentSizeChange() {
          if (target.current !== null) glideTo(target.current, false);
        },
        onScrollBeginDrag() {
          target.current = null;
        },
        // Only an iPhone knows by then where the strip will rest; Android always tells of the end.
        onScrollEndDrag({ nativeEvent: { targetContentOffset } }: Event) {
          if (targetContentOffset) rest(targetContentOffset.x);
        },
        onMomentumScrollEnd: ({ nativeEvent }: Event) => rest(nativeEvent.contentOffset.x),
      },
    };
  }, [latest, scrollX]);

  const step = options.offsets[1];
  // biome-ignore lint/correctness/useExhaustiveDependencies: places that have moved take the strip along.
  useLayoutEffect(() => {
    if (held.current > 0) glideTo(held.current, false);
  }, [glideTo, step]);

  return {
    scrollX,
    glideTo,
    /** For an `Animated.ScrollView`. */
    stripProps: {
      ...handlers,
      ref,
      horizontal: true,
      showsHorizontalScrollIndicator: false,
      decelerationRate: 'fast' as const,
      scrollEventThrottle: 16,
      snapToOffsets: [...options.offsets],
      style: snapStrip,
    },
  };
}
