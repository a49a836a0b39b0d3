/*
 * Draws one line of a game and guards its purchase. The card lays live prices over the line it was
 * given, then shows a button for each side or, where `held` returns a mark, the actions of a
 * holder. useBuyLine gives the function that settles how a market stands before it opens a trade.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { TradeSideName } from '../../money/marketSides';
import type { BoardMarket } from '../../server/records/markets';
import { Chip } from '../../ui/Chip';
import { colors, textStyles } from '../../ui/theme';
import type { MyPick } from '../hero/PickBubble';
import { OutcomeBuyRow } from '../OutcomeBuyRow';
import { openTrade } from '../openTrade';
import { usePage } from '../page';
import { useLive } from '../pageLive';
import type { BuyRoute } from '../tradeRoutes';
import { HeldButtons, LineFrame } from './LineFrame';
import { lineResolution } from './lineResolution';
import type { SportLineRow } from './sportLineRow';
import { liveLine } from './sportsCards';
import { useTeamColors } from './teamColors';

/** Buys a line of the game, unless it has ended since its button was drawn. */
export function useBuyLine() {
  const { view, resolution, live } = usePage();
  return (market: BoardMarket, route: BuyRoute) => {
    // The books are read inside the callback, as they are at the press; a value taken while
    // drawing could still count a decided line as open.
    const { decidedWinner } = live.lines();
    const state = lineResolution(market, { view, resolution }, decidedWinner);
    if (state.canTrade) openTrade(route);
  };
}

/** How the viewer holds a line. */
export type HeldMark = {
  /**
   * With "both" there is no single side to name or price, so buying more goes through `onBuyMore`.
   */
  side: TradeSideName | 'both';
  onSell: () => void;
  /** Where both sides are held. */
  onBuyMore?: () => void;
  bubble?: MyPick;
  saleWaits?: boolean;
};

/**
 * Without `onBuy` a press on a side buys nothing, and without `held` the line is drawn as not
 * held.
 */
export type LineTrades = {
  onBuy?: (line: SportLineRow, side: TradeSideName) => void;
  held?: (line: SportLineRow) => HeldMark | null | undefined;
};

type Props = LineTrades & { line: SportLineRow };

/** A line of a game, at prices of this moment, with a button for each side. */
export const LineCard = memo(function LineCard({ line: given, onBuy, held }: Props) {
  // Everything below uses this live line, so the callbacks receive the same prices that the card
  // shows.
  const line = useLive((lines) => liveLine(given, lines));
  const { title, context, percent, volume, yesPrice, noPrice } = line;
  const { yesLabel = 'Yes', noLabel = 'No' } = line;
  const colorOf = useTeamColors();
  const buy = (side: TradeSideName) => onBuy?.(line, side);
  // The null for "both" makes HeldButtons leave out the button that names a side and offer the
  // plain "Buy more", if there is one.
  const sides = {
    yes: { label: yesLabel, price: yesPrice, onPress: () => buy('yes') },
    no: { label: noLabel, price: noPrice, onPress: () => buy('no') },
    both: null,
  };
  const mark = held?.(line);
  return (
    <LineFrame bubble={mark?.bubble}>
      <View style={styles.head}>
        <View style={styles.texts}>
          <Text style={styles.title}>{title}</Text>
          {context ? <Text style={styles.context}>{context}</Text> : null}
        </View>
        <Text style={styles.percent}>{percent}</Text>
      </View>
      {volume ? <Chip label={volume} /> : null}
      {mark ? (
        <HeldButtons held={mark} side={sides[mark.side]} saleWaits={mark.saleWaits} />
      ) : (
        <OutcomeBuyRow
          name={title}
          sideNames={{ yes: yesLabel, no: noLabel }}
          sideColors={{ yes: colorOf(yesLabel), no: colorOf(noLabel) }}
          yesPrice={yesPrice}
          noPrice={noPrice}
          onBuy={buy}
        />
      )}
    </LineFrame>
  );
});

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  title: { ...textStyles.subheading, color: colors.textHigh },
  context: { ...textStyles.caption, color: colors.textMid },
  percent: { ...textStyles.title, fontVariant: ['tabular-nums'], color: colors.textHigh },
});
