/*
 * Lays the positions out as a horizontal strip of snapping cards, the first of which sums up the
 * rest. The measured frame width gives the card width and snap offsets, and one index, shown,
 * drives the counter, the dots and the chevrons. That index changes in two ways: the scroll
 * reports the nearest card, or a chevron sets it and makes the strip glide there. RowCard draws
 * the summary and the bets alike.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useState } from 'react';
import {
  Animated,
  type LayoutChangeEvent,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { Icon } from '../../ui/Icon';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { usePageWidth } from '../../ui/pageWidth';
import { edgeFades } from '../../ui/tabStrip';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { snapItem, useSnapScroll } from '../../ui/useSnapScroll';
import { withHaptic } from '../../ui/withHaptic';
import { Figures, Panel, SidePill, useTextCap } from './PositionParts';
import { CARD_GAP, positionsTrack } from './positionsTrack';
import type { BetView, PositionsOverview } from './positionViews';

/**
 * The edge overlays and the chevrons share these keys; the step is added to the shown index and
 * the label is what a screen reader says.
 */
const STEPS = {
  left: { by: -1, label: 'Previous position' },
  right: { by: 1, label: 'Next position' },
};
type Side = keyof typeof STEPS;

type Props = {
  overview: PositionsOverview;
  bets: readonly BetView[];
  style?: StyleProp<ViewStyle>;
};

/** Several positions side by side, behind one card that sums them up. */
export function PositionsRow({ overview, bets, style }: Props) {
  // The page's width serves only as the first guess. Once onLayout reports the frame's real width,
  // the card width and the offsets are worked out again from that.
  const [frame, setFrame] = useState(usePageWidth());
  // The summary card takes a place of its own: three bets make a count of 4, with 3 as the last
  // index.
  const count = bets.length + 1;
  const last = count - 1;
  const { card, end, offsets } = positionsTrack(frame, count);
  const [shown, setShown] = useState(0);
  const cap = useTextCap();
  // A drag ends up here too: the nearest card's index goes straight into shown, so counter and
  // dots follow the finger as well as the buttons.
  const { scrollX, glideTo, stripProps } = useSnapScroll({ offsets, onNearest: setShown });

  const go = (place: number) => {
    // Clamped, so that a step past either end stays on the end card: with last at 3, go(4) lands
    // on 3 and go(-1) on 0.
    const to = Math.max(0, Math.min(place, last));
    setShown(to);
    glideTo(to);
  };
  // The list can shrink under the viewer. If the fourth card is shown (index 3) and a bet goes
  // away, last becomes 2 and the strip glides there. An index within range is left alone, so
  // ordinary scrolling isn't disturbed.
  useEffect(() => {
    if (shown <= last) return;
    setShown(last);
    glideTo(last);
  }, [shown, last, glideTo]);

  // Returns a press handler rather than stepping at once, and is called during render for both
  // pairs of chevrons.
  const step = (side: Side) => withHaptic(() => go(shown + STEPS[side].by));
  // Compared with <= and >= rather than equality, so an index that is briefly past the end still
  // counts as the right end.
  const isEnd = { left: shown <= 0, right: shown >= last };
  const fades = edgeFades(end);
  // Before the effect above has corrected a stale index, the minimum keeps the text possible: with
  // shown at 3 and three cards left it says "3 of 3", not "4 of 3".
  const place = `${Math.min(shown, last) + 1} of ${count}`;

  return (
    <View testID="my-positions-row" style={[styles.block, style]}>
      <View style={styles.heading}>
        <Text accessibilityRole="header" maxFontSizeMultiplier={cap} style={styles.title}>
          My positions
        </Text>
        <Chevron side="left" disabled={isEnd.left} onPress={step('left')} />
        <Text maxFontSizeMultiplier={cap} style={styles.counter}>
          {place}
        </Text>
        <Chevron side="right" disabled={isEnd.right} onPress={step('right')} />
      </View>
      <View
        onLayout={({ nativeEvent }: LayoutChangeEvent) => setFrame(nativeEvent.layout.width)}
        style={styles.frame}
      >
        <Animated.ScrollView
          {...stripProps}
          disableIntervalMomentum
          contentContainerStyle={styles.track}
        >
          <RowCard
            title="All positions"
            view={overview}
            width={card}
            cells={[
              { label: 'Invested', value: overview.invested },
              { label: 'Bets', value: String(overview.bets) },
              { label: 'Venues', value: String(overview.venues) },
            ]}
          />
          {bets.map((bet) => (
            <RowCard
              key={bet.key}
              title={bet.name}
              view={bet}
              pill={bet}
              width={card}
              cells={betCells(bet)}
              legs={bet.legs}
              note={bet.note}
            />
          ))}
        </Animated.ScrollView>
        {(['left', 'right'] as const).map((side) => (
          <Animated.View
            key={side}
            style={[styles.edge, { [side]: 0, opacity: scrollX.interpolate(fades[side]) }]}
          >
            <LinearGradient
              colors={[colors.white, 'rgba(255,255,255,0)']}
              start={{ x: side === 'left' ? 0 : 1, y: 0 }}
              end={{ x: side === 'left' ? 1 : 0, y: 0 }}
              style={styles.fade}
            />
            {isEnd[side] ? null : <Chevron side={side} onPress={step(side)} isOver />}
          </Animated.View>
        ))}
      </View>
      <View accessible role="group" accessibilityLabel={`Position ${place}`} style={styles.dots}>
        {[null, ...bets].map((bet, at) => (
          <View key={bet?.key ?? 'all'} style={[styles.dot, at === shown && styles.shownDot]} />
        ))}
      </View>
      {overview.notes.map((note) => (
        <Text key={note} maxFontSizeMultiplier={cap} style={styles.note}>
          {note}
        </Text>
      ))}
    </View>
  );
}

export const betCells = ({ invested, shares, entry }: BetView) => [
  { label: 'Invested', value: invested },
  { label: 'Shares', value: shares },
  { label: 'Avg entry', value: entry },
];

/**
 * Takes its cells and legs from Panel's own props, so a change to what Panel accepts reaches the
 * cards through the type checker.
 */
type CardProps = Parameters<typeof Panel>[0] & {
  title: string;
  view: PositionsOverview | BetView;
  /**
   * Only the label and tone are needed, which is why a whole bet can be passed as the pill. The
   * summary card passes none and gets no side label.
   */
  pill?: Pick<BetView, 'pill' | 'pillTone'>;
  note?: string | null;
  width: number;
};

/**
 * The width has to be the card width that came with the snap offsets; a card sized by its content
 * would no longer stop where the strip snaps.
 */
export function RowCard({ title, view, pill, note, width, cells, legs }: CardProps) {
  const cap = useTextCap();
  return (
    <View style={[styles.card, snapItem, { width }]}>
      <View style={styles.head}>
        <View style={styles.cardTitle}>
          {pill ? <SidePill label={pill.pill} tone={pill.pillTone} /> : null}
          <Text numberOfLines={2} maxFontSizeMultiplier={cap} style={styles.name}>
            {title}
          </Text>
        </View>
        <Text numberOfLines={2} maxFontSizeMultiplier={cap} style={styles.venues}>
          on {view.venueText}
        </Text>
      </View>
      <Figures view={view} />
      <Panel compact cells={cells} legs={legs} />
      {note ? (
        <Text maxFontSizeMultiplier={cap} style={styles.note}>
          {note}
        </Text>
      ) : null}
    </View>
  );
}

type ChevronProps = { side: Side; disabled?: boolean; isOver?: boolean; onPress: () => void };

/**
 * In the heading a chevron at the end stays in place, faded and disabled, so the counter doesn't
 * shift. Over the strip it is left out at the end instead, and is drawn larger and taller.
 */
function Chevron({ side, disabled = false, isOver = false, onPress }: ChevronProps) {
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={STEPS[side].label}
      disabled={disabled}
      hitSlop={8}
      onPress={onPress}
      style={[styles.chevron, isOver && styles.overChevron, disabled && styles.disabled]}
    >
      <Icon
        source={murnAssets.mIconChevronRight}
        size={isOver ? 16 : 14}
        color={colors.textHigh}
        mirrored={side === 'left'}
      />
    </InteractionPressable>
  );
}

/**
 * Some of these numbers belong together. The frame reaches 16 beyond the block on both sides and
 * the track pads by the same 16, which brings the first card back in line with the heading. The
 * heading's chevrons are 28 in size, and a hitSlop of 8 on each side makes 44 to press.
 */
const styles = StyleSheet.create({
  block: { gap: 12 },
  heading: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  title: { flex: 1, ...textStyles.heading, color: colors.textHigh },
  counter: { ...textStyles.captionStrong, fontVariant: ['tabular-nums'], color: colors.textMid },
  frame: { marginHorizontal: -16, marginVertical: -8 },
  // Room for the cards' shadows, which the strip would cut.
  track: { paddingHorizontal: 16, paddingVertical: 10, gap: CARD_GAP, alignItems: 'stretch' },
  card: {
    ...CARD_SURFACE,
    padding: 14,
    gap: 10,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  head: { gap: 2 },
  cardTitle: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, ...textStyles.bodyStrong, color: colors.textHigh },
  venues: { ...textStyles.footnote, color: colors.textMid },
  edge: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    width: 28,
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  fade: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  chevron: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center' },
  overChevron: { height: 44 },
  disabled: { opacity: 0.25 },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: 6 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: colors.slate300 },
  shownDot: { width: 18, backgroundColor: colors.success },
  note: { ...textStyles.footnote, color: colors.textMid },
});
