import { useLocalSearchParams } from 'expo-router';
import { useEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { Animated, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLiveCards } from '../../live/prices';
import { getDiscoverState } from '../../markets/discoverStore';
import { LiveMarketCard } from '../../markets/LiveMarketCard';
import { marketListSeed } from '../../markets/marketListSeeds';
import {
  type MarketListSelection,
  marketListQuery,
  marketListSelection,
} from '../../markets/marketLists';
import { listMarketCatalog } from '../../server/endpoints/markets';
import { discoveryStyles } from '../../ui/discoveryStyles';
import { goBack } from '../../ui/goBack';
import {
  HEADER_ARTBOARD_WIDTH,
  HOME_HEADER_HEIGHT,
  MarketListHeaderDecorations,
} from '../../ui/HeaderArt';
import { HomeRefreshFlatList } from '../../ui/HomeRefreshFlatList';
import { Notice } from '../../ui/Notice';
import { PinnedPageHeader } from '../../ui/PinnedPageHeader';
import { ScrollingPageHeader } from '../../ui/ScrollingPageHeader';
import { colors, textStyles } from '../../ui/theme';
import { homeRefreshRestingOffset } from '../../ui/useHeaderRefresh';
import { openMarket } from '../openMarket';
import { useIsSignedIn } from '../useIsSignedIn';
import { LoadingMarkets, MoreMarkets } from './MoreMarkets';
import { createPagedMarkets, type PagedMarketsState } from './pagedMarkets';

const LEAST_HEADER = 142;

function useMarketList(selection: MarketListSelection) {
  const list = useMemo(
    () =>
      createPagedMarkets({
        read: (cursor) => listMarketCatalog(marketListQuery(selection, cursor)),
        now: Date.now,
        seed: marketListSeed(selection, getDiscoverState()),
      }),
    [selection],
  );
  const isSignedIn = useIsSignedIn();
  useEffect(() => (isSignedIn ? list.open() : undefined), [list, isSignedIn]);
  const state = useSyncExternalStore(list.subscribe, list.state, list.state);
  return { list, state };
}

/** A full list of markets, opened from a rail or from Search. */
export function Markets() {
  const { section, category } = useLocalSearchParams<{ section?: string; category?: string }>();
  const selection = useMemo(() => marketListSelection({ section, category }), [section, category]);
  const { list, state } = useMarketList(selection);
  const { width } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const restingOffset = homeRefreshRestingOffset(top);
  const [scrollY] = useState(() => new Animated.Value(restingOffset));

  const { key, label } = selection.category;
  const header = { title: selection.title, onBack: goBack, scrollY, restingOffset };
  const headerHeight = Math.max(
    (HOME_HEADER_HEIGHT * width) / HEADER_ARTBOARD_WIDTH,
    top + LEAST_HEADER,
  );
  return (
    <View style={discoveryStyles.canvas}>
      <HomeRefreshFlatList
        width={width}
        refreshOffset={top}
        refreshing={state.refreshing}
        onRefresh={list.refresh}
        scrollY={scrollY}
        statusBarBlur={false}
        data={useLiveCards(state.rows)}
        keyExtractor={({ conditionId }) => conditionId}
        renderItem={({ item }) => (
          <LiveMarketCard market={item} onOpen={openMarket} style={styles.card} />
        )}
        initialNumToRender={4}
        windowSize={7}
        ListHeaderComponent={
          <View style={[styles.header, { minHeight: headerHeight }]}>
            <MarketListHeaderDecorations width={width} section={selection.section} />
            <ScrollingPageHeader {...header} />
            <Text style={styles.category}>
              {key === 'all' ? 'All categories' : `${label} markets`}
            </Text>
          </View>
        }
        ListEmptyComponent={
          <Emptiness {...state} category={selection.category} onRetry={() => list.open()} />
        }
        ListFooterComponent={
          state.hasMore ? (
            <MoreMarkets paging={state.paging} failed={state.error} onMore={list.loadMore} />
          ) : null
        }
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
      />
      <PinnedPageHeader {...header} />
    </View>
  );
}

type EmptinessProps = PagedMarketsState &
  Pick<MarketListSelection, 'category'> & {
    onRetry: () => void;
  };

function Emptiness({ refreshing, loading, error, hasMore, category, onRetry }: EmptinessProps) {
  if (refreshing) return null;
  if (loading) {
    return (
      <View style={styles.loading}>
        <LoadingMarkets label="Loading markets" />
      </View>
    );
  }
  if (error && !hasMore) {
    return (
      <Notice
        title="Markets could not be loaded."
        action={{ label: 'Try again', onPress: onRetry }}
        urgent
        style={styles.notice}
      />
    );
  }
  const none =
    category.key === 'all'
      ? 'No open markets right now.'
      : `No open ${category.label.toLowerCase()} markets right now.`;
  return (
    <Notice
      title={hasMore ? 'No matches yet. Load more to continue.' : none}
      style={styles.notice}
    />
  );
}

const styles = StyleSheet.create({
  header: { justifyContent: 'space-between', paddingBottom: 32 },
  category: {
    ...textStyles.heading,
    textAlign: 'center',
    color: colors.textMid,
  },
  card: { width: 'auto', marginHorizontal: 12, marginBottom: 12 },
  loading: { height: 160, alignItems: 'center', justifyContent: 'center' },
  notice: { marginHorizontal: 12 },
});
