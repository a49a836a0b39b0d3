/*
 * Draws a slim title bar over the page that fades in as the page is scrolled. The scroll value
 * drives two things from the same offsets: the opacity, by interpolation, and a flag that takes
 * the bar out of the layout until the fade begins. A blurred band lies behind a row with the back
 * button, the title and, for a sport, a badge.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BackButton } from '../../ui/BackButton';
import { Badge } from '../../ui/Badge';
import { goBack } from '../../ui/goBack';
import {
  STATUS_BAR_BLUR_TAPER,
  TaperedBlur,
  TITLE_BAR_BLUR_INTENSITY,
} from '../../ui/StatusBarBlur';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { useNoTabStops } from '../../ui/useNoTabStops';
import { statusLabel } from '../marketResolution';
import { usePage } from '../page';
import { useGameClock } from '../sports/useGameClock';

export const TITLE_BAR_HEIGHT = 44;

/** Scrolled past the resting offset by this much, the bar begins to show, and is all there. */
const SHOWN_BETWEEN = [180, 260] as const;

/** While nothing of it can be seen, the bar must not take the touches of what lies under it. */
function useBegun(scrollY: Animated.Value, fromY: number): boolean {
  // Starts as hidden, until the scroll value reports a position beyond the offset.
  const [begun, setBegun] = useState(false);
  useEffect(() => {
    // The listener runs for every reported value, but React skips the update while the boolean
    // stays the same, so scrolling re-renders the bar just at the threshold.
    const listener = scrollY.addListener(({ value }) => setBegun(value > fromY));
    return () => scrollY.removeListener(listener);
  }, [scrollY, fromY]);
  return begun;
}

/**
 * Both are in the same scroll units; the resting offset is added to the two bounds of the fade.
 */
type Props = { scrollY: Animated.Value; resting: number };

/** The market's title, once the hero that has it is out of sight. */
export function CompactTitleBar({ scrollY, resting }: Props) {
  const { view, resolution } = usePage();
  const { top } = useSafeAreaInsets();
  const status = statusLabel(view, resolution);
  const bar = useRef<View>(null);
  useNoTabStops(bar);
  // The lower bound is used for both, so the bar can be touched from the moment it starts to
  // appear. With a resting offset of 100 that is past 280.
  const isTouchable = useBegun(scrollY, resting + SHOWN_BETWEEN[0]);
  // With a resting offset of 100, a scroll of 320 gives an opacity of 0.5 and one of 360 gives 1.
  // Clamping keeps the value from going below 0 or above 1 outside that stretch.
  const opacity = scrollY.interpolate({
    inputRange: SHOWN_BETWEEN.map((offset) => resting + offset),
    outputRange: [0, 1],
    extrapolate: 'clamp',
  });
  return (
    <Animated.View
      ref={bar}
      {...unspoken}
      style={[styles.bar, { opacity }, !isTouchable && styles.untouchable]}
    >
      <View style={styles.band}>
        <TaperedBlur
          solid={top + TITLE_BAR_HEIGHT}
          taper={STATUS_BAR_BLUR_TAPER / 2}
          veil={colors.bg}
          intensity={TITLE_BAR_BLUR_INTENSITY}
        />
      </View>
      <View style={[styles.row, { marginTop: top }]}>
        <BackButton onPress={goBack} hitSlop={12} />
        <Text numberOfLines={1} style={styles.title}>
          {view.title}
        </Text>
        {view.kind === 'sport' ? (
          <View>{status ? <Badge label={status} /> : <LiveBadge />}</View>
        ) : null}
      </View>
    </Animated.View>
  );
}

/**
 * A component of its own, so the hook for the game clock runs only where this badge is rendered:
 * for a sport without a status label.
 */
const LiveBadge = () =>
  useGameClock().live ? <Badge label="Live" textStyle={styles.live} /> : null;

/**
 * The bar and its row let touches through between their children, and the band and the title take
 * none, so the back button still works while the page beneath stays reachable.
 */
const styles = StyleSheet.create({
  bar: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'box-none' },
  untouchable: { display: 'none' },
  band: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  row: {
    height: TITLE_BAR_HEIGHT,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    pointerEvents: 'box-none',
  },
  title: { flex: 1, ...textStyles.subheading, color: colors.textHigh, pointerEvents: 'none' },
  live: { color: colors.success },
});
