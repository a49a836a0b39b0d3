import { useMemo, useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { own } from '../lib/record';
import { useLiveCards } from '../live/prices';
import type { DiscoverLists, MarketSummary } from '../server/records/markets';
import { AppTopBar } from '../ui/AppTopBar';
import { HEADER_ARTBOARD_WIDTH, HOME_HEADER_HEIGHT, HomeHeaderDecorations } from '../ui/HeaderArt';
import { HomeRefreshScrollView } from '../ui/HomeRefreshScrollView';
import { murnAssets } from '../ui/murnAssets';
import { PillButton } from '../ui/PillButton';
import { useTabBarClearance } from '../ui/TabBar';
import { TabPills } from '../ui/TabPills';
import { colors, fonts } from '../ui/theme';
import { MarketRail, MarketRailSkeleton } from './MarketRail';
import { useMarketLists } from './useMarketLists';

const CATEGORIES = [
  { key: 'all', label: 'All', icon: murnAssets.iconCarousel },
  { key: 'Sports', label: 'Sports', icon: murnAssets.iconBasketball },
  { key: 'Politics', label: 'Politics', icon: murnAssets.iconBank },
  { key: 'Crypto', label: 'Crypto', icon: murnAssets.iconBitcoin },
  { key: 'Culture', label: 'Culture', icon: murnAssets.iconEarth },
];

const RAIL_LENGTH = 10;

type Rail = { title: string; markets: readonly MarketSummary[] };

function railsOf(lists: DiscoverLists, category: string): Rail[] {
  const rails: { title: string; markets?: readonly MarketSummary[] }[] =
    category === 'all'
      ? [
          { title: 'Trending', markets: lists.trending },
          { title: 'Popular', markets: lists.popular },
          { title: 'Ending soon', markets: lists.endingSoon },
          { title: 'New', markets: lists.new },
        ]
      : [
          { title: 'Trending', markets: own(lists.byCategory ?? {}, category) },
          { title: 'Popular', markets: own(lists.byCategoryPopular ?? {}, category) },
        ];
  return rails.flatMap(({ title, markets = [] }) =>
    markets.length > 0 ? [{ title, markets: markets.slice(0, RAIL_LENGTH) }] : [],
  );
}

function Rails({ lists, category }: { lists: DiscoverLists; category: string }) {
  const rails = useMemo(() => railsOf(lists, category), [lists, category]);
  // One list for all rails: what a screen may follow is counted as a whole.
  const markets = useMemo(() => {
    const shown = rails.flatMap((rail) => rail.markets);
    return [...new Map(shown.map((market) => [market.conditionId, market])).values()];
  }, [rails]);
  const live = new Map(useLiveCards(markets).map((market) => [market.conditionId, market]));

  if (rails.length === 0) return <Text style={styles.noticeText}>No open markets right now.</Text>;
  return rails.map((rail) => (
    <MarketRail
      key={rail.title}
      title={rail.title}
      markets={rail.markets.map((market) => live.get(market.conditionId) ?? market)}
    />
  ));
}

export function Home() {
  const { width } = useWindowDimensions();
  const { top } = useSafeAreaInsets();
  const [category, setCategory] = useState('all');
  const { lists, failed, refreshing, refresh, retry } = useMarketLists();

  return (
    <View style={styles.page}>
      <HomeRefreshScrollView
        width={width}
        refreshOffset={top}
        refreshing={refreshing}
        onRefresh={refresh}
        paddingBottom={useTabBarClearance()}
      >
        <HomeHeaderDecorations width={width} />
        <View style={{ minHeight: (HOME_HEADER_HEIGHT * width) / HEADER_ARTBOARD_WIDTH }}>
          <AppTopBar title="Home" transparent />
          <View style={styles.welcome}>
            <Text accessibilityRole="header" style={styles.headline}>
              What happens next?
            </Text>
          </View>
        </View>
        <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.categories}>
          <TabPills
            items={CATEGORIES}
            value={category}
            onChange={setCategory}
            style={styles.pills}
          />
        </ScrollView>
        <View style={styles.rails}>
          {lists ? (
            <Rails key={category} lists={lists} category={category} />
          ) : failed ? (
            <View style={styles.notice}>
              <Text accessibilityRole="alert" style={styles.noticeText}>
                Markets could not be loaded.
              </Text>
              <PillButton label="Try again" onPress={retry} dark />
            </View>
          ) : (
            ['Trending', 'Popular'].map((title) => <MarketRailSkeleton key={title} title={title} />)
          )}
        </View>
      </HomeRefreshScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  // Under the art, which floats in the upper part of the sky.
  welcome: { flex: 1, justifyContent: 'flex-end', paddingHorizontal: 12, paddingBottom: 16 },
  headline: {
    fontFamily: fonts.headingBold,
    fontSize: 28,
    lineHeight: 34,
    letterSpacing: -0.9,
    textAlign: 'center',
    color: colors.textHigh,
  },
  categories: { marginTop: 8 },
  pills: { paddingHorizontal: 12 },
  rails: { marginTop: 24, gap: 12 },
  notice: { minHeight: 272, alignItems: 'center', justifyContent: 'center', gap: 16 },
  noticeText: {
    fontFamily: fonts.regular,
    fontSize: 15,
    lineHeight: 23,
    textAlign: 'center',
    color: colors.textMid,
  },
});
