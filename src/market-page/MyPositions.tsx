/*
 * Turns the viewer's holdings into display-ready bets and shows them either as a row, when there
 * is an overview, or as one large card. The holdings, the market view and the game's names come
 * from the page value, and myPositionsView does the conversion, so the components here just lay
 * out its result. The single card can also open a share sheet, whose content is state of its own.
 */
import { memo, useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PnlCard2 } from '../markets/share/PnlCard2';
import { type PnlShareCard, pnlShareCard } from '../markets/share/pnlShareCard';
import { ShareSheet } from '../markets/share/ShareSheet';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';
import { Figures, Panel, SidePill, useTextCap } from './PositionParts';
import { betCells, PositionsRow } from './PositionsRow';
import { usePage } from './page';
import { positionName } from './positionName';
import { type BetView, myPositionsView } from './positionViews';

/** The viewer's positions; the page mounts it only while there are some. */
export const MyPositions = memo(function MyPositions() {
  const { view, viewer, game, held } = usePage();
  const { holdings } = viewer;
  const { reasonText } = held;
  // Depends on the game's tabs and board and not on the game itself, so a new game object with the
  // same parts costs no new work. The fallbacks stay inside the callback: an empty array among the
  // dependencies would be new on each render and defeat the memo.
  const { bets, overview } = useMemo(
    () =>
      myPositionsView(
        holdings,
        (holding) => positionName(holding, view, game?.tabs ?? [], game?.board?.title ?? ''),
        reasonText,
      ),
    [holdings, view, game?.tabs, game?.board, reasonText],
  );
  // Holdings may yield no bets, so the empty case is handled here even though the page mounts this
  // with positions at hand.
  const [bet] = bets;
  if (!bet) return null;
  // Without an overview just the first bet is drawn.
  return overview ? <PositionsRow overview={overview} bets={bets} /> : <OneCard bet={bet} />;
});

function OneCard({ bet }: { bet: BetView }) {
  const cap = useTextCap();
  const { focused, viewer } = usePage();
  // Holds the card as it was when share was pressed, so the open sheet doesn't change with later
  // prices. Null means closed.
  const [shared, setShared] = useState<PnlShareCard | null>(null);
  // Closes the sheet when the page loses focus; coming back doesn't open it again, since the card
  // is gone from state.
  useEffect(() => {
    if (!focused) setShared(null);
  }, [focused]);
  // Built on each render from the current bet. When there is no card to share, the share button is
  // left out.
  const card = pnlShareCard(bet.holding, {
    handle: viewer.handle ?? 'trader',
    avatarUri: viewer.avatarUrl,
  });
  // The sheet is rendered inside the card, so it goes away with it if the position ends or the
  // page switches to the row.
  return (
    <View testID="my-position-card" style={styles.card}>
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
        {card ? (
          <InteractionPressable
            accessibilityRole="button"
            accessibilityLabel="Share position"
            hitSlop={8}
            onPress={withHaptic(() => setShared(card))}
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
      {shared ? (
        <ShareSheet title="Share your PnL" onClose={() => setShared(null)}>
          <PnlCard2 d={shared} />
        </ShareSheet>
      ) : null}
    </View>
  );
}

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
  where: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  venues: { flexShrink: 1, ...textStyles.caption, color: colors.textMid },
  note: { ...textStyles.footnote, color: colors.textMid },
});
