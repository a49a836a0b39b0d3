/*
 * Lays a footer over the bottom of a scrolling page and keeps the content clear of it. The footer
 * reports its height on layout, and that height comes back as bottom padding for the content and
 * as room for the refresh button. A gradient behind the footer lets the page fade out under it,
 * and `KeyboardRoom` stands below both.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { type ReactNode, useState } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardRoom } from './KeyboardRoom';
import { RefreshButton, refreshControl } from './pullToRefresh';
import { colors } from './theme';
import { useKeyboardVisible } from './useKeyboardHeight';

type Props = {
  children: ReactNode;
  /** The button and what stands under it. */
  footer: ReactNode;
  /** What nobody may overlook: it stays above the button, however long the page is. */
  notice?: ReactNode;
  /**
   * Without it the page has neither the refresh button nor the pull gesture.
   */
  onRefresh?: () => void;
  refreshing?: boolean;
  /**
   * Works for short pages because the content grows to fill the scroll view; a longer page scrolls
   * as usual.
   */
  centered?: boolean;
};

/** Until the footer has been measured: a button and its fade. */
const USUAL_FOOTER = 98;
/**
 * A see-through near-white, not `transparent`: that is see-through black and can grey the middle
 * of a fade.
 */
const VEIL = 'rgba(250,250,250,0)';

/** One page of the way: it scrolls, and fades out under its button. */
export function StepPage({
  children,
  footer,
  notice,
  onRefresh,
  refreshing = false,
  centered = false,
}: Props) {
  const { bottom } = useSafeAreaInsets();
  // With the keyboard up, the footer's bottom padding drops to 8; otherwise it is the inset plus
  // 14, so 48 for an inset of 34. The change lays the footer out again, which also updates
  // `footerHeight`.
  const snug = useKeyboardVisible();
  const [scrollY] = useState(() => new Animated.Value(0));
  // A first guess that spares the content a large jump: an inset of 34 gives 132, and so 140 of
  // padding, until `onLayout` brings the real height.
  const [footerHeight, setFooterHeight] = useState(USUAL_FOOTER + bottom);
  const pull = onRefresh && { refreshing, onRefresh };
  return (
    <View style={styles.page}>
      <View style={styles.fill}>
        {pull ? <RefreshButton {...pull} room={footerHeight + 16} scrollY={scrollY} /> : null}
        <ScrollView
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          refreshControl={pull && refreshControl(pull)}
          style={styles.fill}
          contentContainerStyle={[
            styles.content,
            centered && styles.centered,
            { paddingBottom: footerHeight + 8 },
          ]}
        >
          {children}
        </ScrollView>
        <View
          onLayout={({ nativeEvent }) => setFooterHeight(nativeEvent.layout.height)}
          style={[styles.footer, { paddingBottom: snug ? 8 : bottom + 14 }]}
        >
          <LinearGradient
            colors={[VEIL, colors.bg, colors.bg]}
            locations={[0, notice ? 0.25 : 0.55, 1]}
            style={styles.veil}
          />
          {notice ? <View style={styles.notice}>{notice}</View> : null}
          {footer}
        </View>
      </View>
      <KeyboardRoom />
    </View>
  );
}

/**
 * The footer covers part of the scroll view, so it is `box-none` and its veil takes no touches:
 * what is not on a button or notice reaches the page beneath.
 */
const styles = StyleSheet.create({
  // To the screen's edges, past the frame's own margins.
  page: { flex: 1, marginHorizontal: -16, marginTop: -8 },
  fill: { flex: 1 },
  content: { flexGrow: 1, paddingHorizontal: 16, paddingTop: 8 },
  centered: { alignItems: 'center', justifyContent: 'center' },
  footer: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingTop: 28,
    paddingHorizontal: 16,
    gap: 4,
    pointerEvents: 'box-none',
  },
  notice: { paddingBottom: 8 },
  veil: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
