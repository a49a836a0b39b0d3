/*
 * Shows the viewer's holdings in a market as nothing, one full card or a row of cards.
 * `myPositionsView` turns the holdings into bets, with an overview when they are to be shown
 * together, and that overview decides between row and card. The single card is built from the same
 * pill, figures and panel that other position cards can use. Sharing is offered on the single card
 * alone, and only when there is something to share.
 */
import { memo, useMemo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import type { Holding, ReasonText } from '../../markets/holding';
import { type PnlShareCard, pnlShareCard } from '../../people/share/pnlShareCard';
import { Icon } from '../../ui/Icon';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { murnAssets } from '../../ui/murnAssets';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { Figures, Panel, SidePill, useTextCap } from './PositionParts';
import { betCells, PositionsRow } from './PositionsRow';
import { type BetView, myPositionsView } from './positionViews';

type Props = {
  holdings: readonly Holding[];
  /**
   * `pill` is the short text for the side and `name` the longer one. Keep the function stable
   * between renders: it is a dependency of the memo below, and a new one works the views out
   * again.
   */
  nameOf: (holding: Holding) => { pill: string; name: string };
  reason: ReasonText;
  /** Who shares a position; nobody does without `onShare`. */
  me?: { handle: string; avatarUri?: string };
  onShare?: (card: PnlShareCard) => void;
  /**
   * Goes to the row or to the card, whichever is drawn.
   */
  style?: StyleProp<ViewStyle>;
};

/** What the viewer holds: one card, or several side by side. */
export const MyPositions = memo(function MyPositions({
  holdings,
  nameOf,
  reason,
  me,
  onShare,
  style,
}: Props) {
  // Runs before the early returns, since hooks must be called in the same order on every render.
  const { bets, overview } = useMemo(
    () => myPositionsView(holdings, nameOf, reason),
    [holdings, nameOf, reason],
  );
  // No bet means that nothing is drawn, not even an empty frame.
  const [bet] = bets;
  if (!bet) return null;
  if (overview) return <PositionsRow overview={overview} bets={bets} style={style} />;
  // Null without a person or a handler, and also when `pnlShareCard` makes no card of this
  // holding. In each case the button goes away instead of doing nothing when pressed.
  const card = me && onShare ? pnlShareCard(bet.holding, me) : null;
  return <OneCard bet={bet} onShare={card ? () => onShare?.(card) : undefined} style={style} />;
});

/**
 * `onShare` takes no argument here, as the finished card is already bound to it.
 */
type CardProps = { bet: BetView; onShare?: () => void; style?: StyleProp<ViewStyle> };

/**
 * Draws one bet from ready texts and works out no amounts itself. The head wraps, so a long list
 * of venues moves below the pill and ends after two lines. The share button is 40 points wide and
 * reacts 8 points beyond each edge, which makes 56.
 */
export function OneCard({ bet, onShare, style }: CardProps) {
  const cap = useTextCap();
  return (
    <View testID="my-position-card" style={[styles.card, style]}>
      <View style={styles.head}>
        <View style={styles.badge}>
          <Icon source={murnAssets.mIconCheck} size={18} />
        </View>
        <View style={styles.titles}>
          <Text accessibilityRole="header" maxFontSizeMultiplier={cap} style={styles.title}>
            My position
          </Text>
          <View style={styles.where}>
            <SidePill large label={bet.pill} tone={bet.pillTone} />
            <Text numberOfLines={2} maxFontSizeMultiplier={cap} style={styles.venues}>
              on {bet.venueText}
            </Text>
          </View>
        </View>
        {onShare ? (
          <InteractionPressable
            accessibilityRole="button"
            accessibilityLabel="Share position"
            hitSlop={8}
            onPress={withHaptic(onShare)}
            style={styles.share}
          >
            <Icon source={murnAssets.mIconShare} size={20} color={colors.textHigh} />
          </InteractionPressable>
        ) : null}
      </View>
      <Figures big view={bet} />
      <Panel cells={betCells(bet)} legs={bet.legs} />
      {bet.note ? (
        <Text maxFontSizeMultiplier={cap} style={styles.note}>
          {bet.note}
        </Text>
      ) : null}
    </View>
  );
}

/**
 * A radius of half the width makes circles of `badge` and `share`. `titles` takes the room between
 * them, and `venues` may shrink, so long text wraps inside the card and doesn't push the button
 * out.
 */
const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    padding: 16,
    gap: 14,
    borderRadius: 28,
    backgroundColor: colors.white,
  },
  head: { flexDirection: 'row', gap: 12 },
  badge: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.green100,
  },
  share: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  titles: { flex: 1, gap: 4 },
  title: { ...textStyles.heading, color: colors.textHigh },
  where: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 8,
    rowGap: 2,
  },
  venues: { flexShrink: 1, ...textStyles.caption, color: colors.textMid },
  note: { ...textStyles.footnote, color: colors.textMid },
});
