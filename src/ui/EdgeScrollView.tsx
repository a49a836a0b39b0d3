/*
 * A scroll view in a frame, whose content fades into the screen's colour at the top edge. One
 * animated offset ties the parts together: scrolling writes it, and the edge's opacity and the
 * refresh button read it. The offset and the ref may come from the caller, or else are made here.
 * Pulling to refresh exists only when `onRefresh` is given.
 */
import { type RefObject, useMemo, useRef, useState } from 'react';
import {
  Animated,
  type ColorValue,
  type NativeScrollEvent,
  type ScrollView,
  type ScrollViewProps,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { nativeDriver } from './nativeDriver';
import { RefreshButton, refreshControl } from './pullToRefresh';
import { TaperedBlur, useScrollFade } from './StatusBarBlur';
import { colors } from './theme';
import { unspoken } from './unspoken';
import { useTabScrollToTop } from './useTabScrollToTop';

/**
 * Both the height of the edge strip and the length of its taper, so the blur ends exactly where
 * the strip does.
 */
export const EDGE_TAPER = 24;

/**
 * `onScroll` is withheld because the offset tracking takes its place, and `style` because it goes
 * to the frame, not to the scroll view.
 */
type Props = Omit<ScrollViewProps, 'style' | 'onScroll' | 'ref'> & {
  /** Style of the frame around the scroll view. */
  style?: StyleProp<ViewStyle>;
  /** Colour of the screen behind, into which content fades at the top edge. */
  edgeColor?: ColorValue;
  refreshing?: boolean;
  onRefresh?: () => void;
  /** Room that the screen keeps free below its content. */
  paddingBottom?: number;
  scrollRef?: RefObject<ScrollView | null>;
  /**
   * Give one to let something outside follow the same scrolling.
   */
  scrollY?: Animated.Value;
};

export function EdgeScrollView({
  style,
  edgeColor = colors.bg,
  scrollsToTop = true,
  refreshing = false,
  onRefresh,
  paddingBottom,
  scrollRef,
  scrollY: givenScrollY,
  contentContainerStyle,
  ...scroll
}: Props) {
  const ownRef = useRef<ScrollView>(null);
  const view = scrollRef ?? ownRef;
  // Made once, in a state initialiser, since a new value on a later render would lose the offset.
  const [ownScrollY] = useState(() => new Animated.Value(0));
  const scrollY = givenScrollY ?? ownScrollY;
  // Writes `contentOffset.y` straight into `scrollY`, without a render for each step. It is built
  // again only when the value itself is another one, so the scroll view keeps its handler between
  // renders.
  const trackOffset = useMemo(
    () =>
      Animated.event<NativeScrollEvent>([{ nativeEvent: { contentOffset: { y: scrollY } } }], {
        useNativeDriver: nativeDriver,
      }),
    [scrollY],
  );
  const opacity = useScrollFade(scrollY);
  // Both this answer and the caller's `scrollsToTop` must be true before a tap on the status bar
  // scrolls this view.
  const takesScrollToTop = useTabScrollToTop(view);

  return (
    <View style={[styles.frame, style]}>
      {onRefresh ? (
        <RefreshButton
          refreshing={refreshing}
          onRefresh={onRefresh}
          room={paddingBottom}
          scrollY={scrollY}
        />
      ) : null}
      <Animated.ScrollView
        refreshControl={onRefresh && refreshControl({ refreshing, onRefresh })}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[
          contentContainerStyle,
          paddingBottom !== undefined && { paddingBottom },
        ]}
        {...scroll}
        ref={view}
        scrollsToTop={takesScrollToTop && scrollsToTop}
        onScroll={trackOffset}
        scrollEventThrottle={16}
        style={styles.scroll}
      />
      <Animated.View {...unspoken} style={[styles.edge, { opacity }]}>
        <TaperedBlur solid={0} taper={EDGE_TAPER} veil={edgeColor} />
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flexGrow: 1, flexShrink: 1 },
  scroll: { flex: 1 },
  edge: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    height: EDGE_TAPER,
    pointerEvents: 'none',
  },
});
