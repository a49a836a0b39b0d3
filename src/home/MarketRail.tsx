import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { FlatList, StyleSheet, useWindowDimensions, View } from 'react-native';
import { LiveMarketCard } from '../markets/LiveMarketCard';
import { MARKET_CARD_WIDTH, MarketCardSkeleton } from '../markets/MarketCard';
import type { LiveMarket } from '../markets/types';
import { SectionHeader } from '../ui/SectionHeader';

const GAP = 12;
/** What a narrow screen shows of the next card, so that the row looks as if it went on. */
const PEEK = 24;

const useCardWidth = () =>
  Math.min(MARKET_CARD_WIDTH, useWindowDimensions().width - 2 * GAP - PEEK);

const openMarket = (id: string) => router.push({ pathname: '/market/[id]', params: { id } });

type Props = { title: string; markets: readonly LiveMarket[] };

export function MarketRail({ title, markets }: Props) {
  const width = useCardWidth();
  return (
    <Section title={title}>
      <FlatList
        horizontal
        data={markets}
        keyExtractor={({ conditionId }) => conditionId}
        renderItem={({ item }) => (
          <LiveMarketCard market={item} onOpen={openMarket} style={{ width }} />
        )}
        getItemLayout={(_, index) => ({
          index,
          length: width + GAP,
          offset: GAP + index * (width + GAP),
        })}
        initialNumToRender={2}
        windowSize={5}
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.row}
      />
    </Section>
  );
}

export function MarketRailSkeleton({ title }: { title: string }) {
  const width = useCardWidth();
  return (
    <Section title={title}>
      <View
        accessible
        accessibilityRole="progressbar"
        accessibilityLabel={`Loading ${title.toLowerCase()} markets`}
        aria-busy
        style={[styles.row, styles.still]}
      >
        <MarketCardSkeleton style={{ width }} />
        <MarketCardSkeleton style={{ width }} />
      </View>
    </Section>
  );
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View>
      <SectionHeader title={title} style={styles.title} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  title: { paddingHorizontal: GAP },
  // The room above and below keeps the cards' shadows whole.
  row: { paddingHorizontal: GAP, paddingTop: 12, paddingBottom: 16, gap: GAP },
  still: { flexDirection: 'row', overflow: 'hidden' },
});
