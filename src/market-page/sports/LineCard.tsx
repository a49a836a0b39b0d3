import { memo, type ReactNode } from 'react';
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
import { heldOnLine } from '../positions/heldSides';
import type { BuyRoute } from '../tradeRoutes';
import { buttonOf, HeldButtons, LineFrame } from './LineFrame';
import { lineResolution } from './lineResolution';
import type { SportLineRow } from './sportLineRow';
import { lineBuyRoute, liveLine } from './sportsCards';
import { useTeamColors } from './teamColors';

/** Buys a line of the game, unless it has ended since its button was drawn. */
export function useBuyLine(market: BoardMarket) {
  const { view, resolution, live } = usePage();
  return (route: BuyRoute) => {
    const { decidedWinner } = live.lines();
    const state = lineResolution(market, { view, resolution }, decidedWinner);
    if (state.canTrade) openTrade(route);
  };
}

type Props = { card: SportLineRow; market: BoardMarket };

/** A line of the game with a button for each side. */
export const LineCard = memo(function LineCard({ card, market }: Props) {
  const { viewer, held: actions } = usePage();
  const line = useLive((lines) => liveLine(card, lines));
  const { title, yesPrice, noPrice } = line;
  const { yesLabel = 'Yes', noLabel = 'No' } = line;
  const push = useBuyLine(market);
  const colorOf = useTeamColors();
  const buy = (side: TradeSideName) => push(lineBuyRoute(market, line, side));
  const sides = {
    yes: { name: yesLabel, price: yesPrice, buy: () => buy('yes') },
    no: { name: noLabel, price: noPrice, buy: () => buy('no') },
  };
  const held = heldOnLine({ ...line, ...sides }, viewer.holdings, actions);
  return (
    <LineFigures line={line} bubble={held?.bubble}>
      {held ? (
        <HeldButtons
          held={held}
          side={held.side === 'both' ? null : buttonOf(sides[held.side])}
          saleWaits={viewer.saleWaits}
        />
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
    </LineFigures>
  );
});

/** A line of the sample game: its buttons buy nothing. */
export const SampleLine = ({ line }: { line: SportLineRow }) => (
  <LineFigures line={line}>
    <OutcomeBuyRow
      name={line.title}
      yesPrice={line.yesPrice}
      noPrice={line.noPrice}
      onBuy={() => {}}
    />
  </LineFigures>
);

type FiguresProps = { line: SportLineRow; bubble?: MyPick; children: ReactNode };

const LineFigures = ({ line, bubble, children }: FiguresProps) => (
  <LineFrame bubble={bubble}>
    <View style={styles.head}>
      <View style={styles.texts}>
        <Text style={styles.title}>{line.title}</Text>
        {line.context ? <Text style={styles.context}>{line.context}</Text> : null}
      </View>
      <Text style={styles.percent}>{line.percent}</Text>
    </View>
    {line.volume ? <Chip label={line.volume} /> : null}
    {children}
  </LineFrame>
);

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  title: { ...textStyles.subheading, color: colors.textHigh },
  context: { ...textStyles.caption, color: colors.textMid },
  percent: { ...textStyles.title, fontVariant: ['tabular-nums'], color: colors.textHigh },
});
