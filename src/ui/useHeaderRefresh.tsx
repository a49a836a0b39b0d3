/*
 * Gives a scroll view its scroll handlers, its refresh control and a background layer that leaves
 * with the content. Scroll events write into one animated value, the caller's or an own one, and
 * the layer's shift is derived from it. On iOS, letting go of a long pull refreshes ahead of the
 * system control, and both ways in share a time stamp so that one pull doesn't refresh twice.
 */
import { type ReactNode, useMemo, useRef, useState } from 'react';
import {
  Animated,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Platform,
  StyleSheet,
} from 'react-native';
import { HEADER_ARTBOARD_WIDTH, HOME_HEADER_HEIGHT, HomeHeaderBackground } from './HeaderArt';
import { nativeDriver } from './nativeDriver';
import { refreshControl } from './pullToRefresh';
import { unspoken } from './unspoken';
import { useLatest } from './useLatest';

/** On iPhone a pull this long refreshes on release, before the system's own control would. */
export const IOS_EARLY_REFRESH_PULL = 70;
/**
 * For this long after an early refresh, the control's own trigger counts as the same pull.
 */
const EARLY_PULL_MS = 1000;
/**
 * An inset up to this leaves the spinner where it is: 59 passes no offset, 70 passes 70.
 */
const USUAL_SPINNER_PLACE = 64;

/** Where the content sits when neither scrolled nor pulled; scroll-linked looks measure from here. */
export function homeRefreshRestingOffset(_refreshOffset?: number): number {
  return 0;
}

export type HeaderRefreshProps = {
  width: number;
  /** The top safe-area inset. */
  refreshOffset?: number;
  refreshing: boolean;
  onRefresh: () => void;
};

type Options = {
  /** Left out: the home sky. Null: none. */
  background?: ReactNode;
  scrollY?: Animated.Value;
  onScrollOffset?: (offset: number) => void;
};

type ScrollEvent = NativeSyntheticEvent<NativeScrollEvent>;

/** What the refresh views share: the sky behind, the scroll value, and the pull. */
export function useHeaderRefresh(
  { width, refreshOffset = 0, refreshing, onRefresh }: HeaderRefreshProps,
  { background, scrollY: given, onScrollOffset }: Options,
) {
  const resting = homeRefreshRestingOffset(refreshOffset);
  const [own] = useState(() => new Animated.Value(resting));
  const scrollY = given ?? own;

  const latest = useLatest({ onRefresh, onScrollOffset, refreshing });

  // Whether there is a listener rebuilds the event, but a new callback does not, since `latest`
  // finds it at the time of the scroll.
  const listens = Boolean(onScrollOffset);
  const onScroll = useMemo(
    () =>
      Animated.event<NativeScrollEvent>([{ nativeEvent: { contentOffset: { y: scrollY } } }], {
        useNativeDriver: nativeDriver,
        listener: listens
          ? ({ nativeEvent }) =>
              latest.current.onScrollOffset?.(nativeEvent.contentOffset.y - resting)
          : undefined,
      }),
    [latest, listens, resting, scrollY],
  );

  const earlyPull = useRef(Number.NEGATIVE_INFINITY);
  const pull = useMemo(
    () => ({
      trigger: () => {
        // After an early refresh 300 ms ago this is true and the trigger is swallowed. At rest the
        // stamp is minus infinity, the difference is infinite, and the refresh goes ahead.
        const alreadyStarted = Date.now() - earlyPull.current < EARLY_PULL_MS;
        // Used up at once, so that the next pull counts even within the same second.
        earlyPull.current = Number.NEGATIVE_INFINITY;
        if (!alreadyStarted) latest.current.onRefresh();
      },
      onScrollEndDrag: ({ nativeEvent }: ScrollEvent) => {
        if (latest.current.refreshing) return;
        // Pulling makes the offset negative: with `resting` at 0, a release at -70 refreshes and
        // one at -69 doesn't.
        if (nativeEvent.contentOffset.y > resting - IOS_EARLY_REFRESH_PULL) return;
        earlyPull.current = Date.now();
        latest.current.onRefresh();
      },
    }),
    [latest, resting],
  );

  // Scrolled to 120 the layer stands at -120, as the right side runs on unclamped; pulled to -50
  // it stays at 0.
  const shift = useMemo(
    () =>
      scrollY.interpolate({
        inputRange: [resting, resting + 1],
        outputRange: [0, -1],
        extrapolateLeft: 'clamp',
      }),
    [resting, scrollY],
  );
  const sky = background === undefined;
  const layer =
    background === null ? null : (
      <Animated.View
        {...unspoken}
        style={[
          styles.sky,
          sky && { height: (HOME_HEADER_HEIGHT * width) / HEADER_ARTBOARD_WIDTH },
          { transform: [{ translateY: shift }] },
        ]}
      >
        {sky ? <HomeHeaderBackground width={width} /> : background}
      </Animated.View>
    );

  return {
    resting,
    scrollY,
    layer,
    scrollProps: {
      onScroll,
      scrollEventThrottle: 16,
      nestedScrollEnabled: true,
      refreshControl: refreshControl({
        refreshing,
        onRefresh: pull.trigger,
        offset: refreshOffset > USUAL_SPINNER_PLACE ? refreshOffset : undefined,
      }),
      ...(Platform.OS === 'ios' ? { onScrollEndDrag: pull.onScrollEndDrag } : null),
    },
  };
}

const styles = StyleSheet.create({
  sky: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'none' },
});
