/*
 * Lays out the Home page and holds the state its parts share: the chosen category, the scroll
 * position, the pull to refresh and the count of long absences. One pulls object goes to the
 * header and the sections, and refresh waits for its pull to finish before the spinner goes. Pulls
 * and long returns are added up into the rank, so either can give the rails a new order, while the
 * refresh key grows with pulls alone.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import { type MarketCategoryKey, marketCategory } from '../markets/marketLists';
import { GuildBonusOnFocus } from '../people/guildBonus/GuildBonusSession';
import { HomeRefreshScrollView } from '../ui/HomeRefreshScrollView';
import { murnAssets } from '../ui/murnAssets';
import { usePageWidth } from '../ui/pageWidth';
import { useTabBarClearance } from '../ui/TabBar';
import { TabPills } from '../ui/TabPills';
import { colors } from '../ui/theme';
import { MoneyStatusOnFocus } from '../wallet/MoneyStatusSession';
import { BalanceHeader } from './BalanceHeader';
import { HomeSections } from './HomeSections';
import { Promotions } from './Promotions';
import { createPulls } from './pulls';

/** Whoever was away for this long finds the rails in a new order. */
export const RAIL_RERANK_AWAY_MS = 300_000;

/**
 * The pills in the order they are shown. A key that marketCategory does not know falls back to all
 * when it is pressed.
 */
const CATEGORIES = [
  { key: 'all', label: 'All', icon: murnAssets.iconCarousel },
  { key: 'sports', label: 'Sports', icon: murnAssets.iconBasketball },
  { key: 'politics', label: 'Politics', icon: murnAssets.iconBank },
  { key: 'crypto', label: 'Crypto', icon: murnAssets.iconBitcoin },
  { key: 'culture', label: 'Culture', icon: murnAssets.iconEarth },
];

/** How often the viewer has come back after a long time. */
function useLongReturns(isFocused: boolean): number {
  const [returns, setReturns] = useState(0);
  // A ref, since the moment of leaving is no reason to draw again. It is null while the page is in
  // focus.
  const leftAt = useRef<number | null>(null);
  useEffect(() => {
    if (!isFocused) {
      // Keeps a moment already noted, so the absence is measured from its beginning.
      leftAt.current ??= Date.now();
      return;
    }
    // With no leaving noted, as when the page starts in focus, the time away is 0 and nothing is
    // counted. An absence of 299,999 ms adds nothing; one of 300,000 ms adds one.
    const away = leftAt.current === null ? 0 : Date.now() - leftAt.current;
    leftAt.current = null;
    if (away >= RAIL_RERANK_AWAY_MS) setReturns((count) => count + 1);
  }, [isFocused]);
  return returns;
}

function usePull(isFocused: boolean) {
  // createPulls is passed as the initializer, not called here, so later draws keep the first
  // object and whatever was added to it.
  const [pulls] = useState(createPulls);
  const [count, setCount] = useState(0);
  const [refreshing, setRefreshing] = useState(false);
  const refresh = async () => {
    // A pull during another one, or while the page is out of focus, is dropped and not queued.
    if (refreshing || !isFocused) return;
    setRefreshing(true);
    // Raised before the wait, so the sections can get the new key and rank while the pull is still
    // running.
    setCount((before) => before + 1);
    await pulls.pull();
    setRefreshing(false);
  };
  return { pulls, count, refreshing, refresh };
}

export function Home() {
  const width = usePageWidth();
  const { top } = useSafeAreaInsets();
  const isFocused = useLivePriceFocus();
  const returns = useLongReturns(isFocused);
  const { pulls, count, refreshing, refresh } = usePull(isFocused);
  const [category, setCategory] = useState<MarketCategoryKey>('all');
  // One animated value for the life of the page, given to both the scroll view and the sections.
  const [scrollY] = useState(() => new Animated.Value(0));

  return (
    <View style={styles.page}>
      <MoneyStatusOnFocus />
      <GuildBonusOnFocus reason="home" />
      <HomeRefreshScrollView
        width={width}
        refreshOffset={top}
        refreshing={refreshing}
        onRefresh={refresh}
        paddingBottom={useTabBarClearance()}
        scrollY={scrollY}
      >
        <BalanceHeader pulls={pulls} />
        <Promotions />
        <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.categories}>
          <TabPills
            items={CATEGORIES}
            value={category}
            onChange={(key) => setCategory(marketCategory(key)?.key ?? 'all')}
            style={styles.pills}
          />
        </ScrollView>
        <HomeSections
          category={category}
          pulls={pulls}
          refreshKey={count}
          rank={count + returns}
          scrollY={scrollY}
        />
      </HomeRefreshScrollView>
    </View>
  );
}

/**
 * A ScrollView grows by default; flexGrow 0 keeps the row of pills at its own height.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  categories: { marginTop: 16, marginBottom: 16, flexGrow: 0 },
  pills: { paddingHorizontal: 12 },
});
