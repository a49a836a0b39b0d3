import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { MARKET_CARD_WIDTH } from '../markets/MarketCard';
import { usePageWidth } from '../ui/pageWidth';
import { FiveMinuteRoundCard } from './RoundCard';
import { FIVE_MINUTE_COINS } from './roundRules';

const GAP = 12;

type Props = {
  /** The screen is in front, and the app is not in the background. */
  active: boolean;
  /** The rail itself is in view. */
  onScreen: boolean;
  refreshKey: number;
  cardWidth?: number;
  /** Hears which market the Bitcoin card stands for. */
  onBtcMarket: (conditionId: string | null) => void;
};

/** How much of each card is seen, as the row stands now. */
const seenWidths = (x: number, width: number, cardWidth: number) =>
  FIVE_MINUTE_COINS.map((_, at) => {
    const left = GAP + at * (cardWidth + GAP);
    return Math.min(left + cardWidth, x + width) - Math.max(left, x);
  });

/** The five-minute rounds of all coins side by side. Only those in view are followed. */
export function RoundRail({
  active,
  onScreen,
  refreshKey,
  cardWidth = MARKET_CARD_WIDTH,
  onBtcMarket,
}: Props) {
  const width = usePageWidth();
  const [x, setX] = useState(0);
  const seen = seenWidths(x, width, cardWidth);
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      scrollEventThrottle={100}
      onScroll={({ nativeEvent }) => setX(nativeEvent.contentOffset.x)}
      style={styles.rail}
      contentContainerStyle={styles.row}
    >
      {FIVE_MINUTE_COINS.map((coin, at) => {
        const seenWidth = onScreen ? (seen[at] ?? 0) : 0;
        const isFirst = coin === 'BTC';
        return (
          <FiveMinuteRoundCard
            key={coin}
            coin={coin}
            // Other rails leave out the market of the Bitcoin round, and must know it.
            active={active && (isFirst || seenWidth > 0)}
            motion={seenWidth > cardWidth / 2}
            refreshKey={refreshKey}
            style={{ width: cardWidth }}
            onMarket={isFirst ? onBtcMarket : undefined}
          />
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  rail: { flexGrow: 0 },
  // The room above and below keeps the cards' shadows whole.
  row: { paddingHorizontal: GAP, paddingTop: 12, paddingBottom: 16, gap: GAP },
});
