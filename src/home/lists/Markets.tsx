/*
 * Shows a whole list of markets, chosen by the section and category in the route. The parameters
 * become a selection, the selection picks seed rows and opens the paged list, and the rows pass
 * through `useLiveCards` on their way to the page. Pulling reads the list anew, while the footer
 * asks for further pages as long as there are some. When there are no rows, `Emptiness` tells why.
 */
import { useLocalSearchParams } from 'expo-router';
import { useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLiveCards } from '../../live/prices';
import { getDiscoverState } from '../../markets/discoverStore';
import { LiveMarketCard } from '../../markets/LiveMarketCard';
import { marketListSeed } from '../../markets/marketListSeeds';
import { type MarketListSelection, marketListSelection } from '../../markets/marketLists';
import { discoveryStyles } from '../../ui/discoveryStyles';
import { goBack } from '../../ui/goBack';
import { MarketListHeaderDecorations } from '../../ui/HeaderArt';
import { Notice } from '../../ui/Notice';
import { usePageWidth } from '../../ui/pageWidth';
import { SkyListPage } from '../../ui/SkyListPage';
import { openMarket } from '../openMarket';
import { LoadingMarkets, MoreMarkets } from './MoreMarkets';
import { createMarketPages, useMarketPages } from './useMarketPages';

/** Read when it opens, and then only when somebody asks. */
const openedPages = createMarketPages('market list', Number.POSITIVE_INFINITY);

/** A full list of markets, opened from a rail or from Search. */
export function Markets() {
  const { section, category } = useLocalSearchParams<{ section?: string; category?: string }>();
  // The selection must stay the same object between renders: `useMarketPages` takes a new one for
  // a new opening and would start reading again.
  const selection = useMemo(() => marketListSelection({ section, category }), [section, category]);
  // The store is looked at once for each selection, without subscribing, so later changes there
  // don't swap the seed under an open list.
  const seed = useMemo(() => marketListSeed(selection, getDiscoverState()), [selection]);
  const list = useMarketPages(openedPages, selection, { seed });
  const width = usePageWidth();
  const { bottom } = useSafeAreaInsets();

  // The key decides the subtitle, since the label of "all" would not read well before "markets".
  const { key, label } = selection.category;
  return (
    <SkyListPage
      title={selection.title}
      onBack={goBack}
      refreshing={list.refreshing}
      onRefresh={list.refresh}
      art={<MarketListHeaderDecorations width={width} section={selection.section} />}
      head={
        <Text style={discoveryStyles.skySubtitle}>
          {key === 'all' ? 'All categories' : `${label} markets`}
        </Text>
      }
      data={useLiveCards(list.rows)}
      keyExtractor={({ conditionId }) => conditionId}
      renderItem={({ item }) => (
        <LiveMarketCard market={item} onOpen={openMarket} style={styles.card} />
      )}
      initialNumToRender={4}
      windowSize={7}
      empty={<Emptiness {...list} category={selection.category} />}
      footer={
        list.hasMore ? (
          <MoreMarkets paging={list.paging} failed={list.error} onMore={list.loadMore} />
        ) : null
      }
      paddingBottom={bottom + 24}
    />
  );
}

type EmptinessProps = ReturnType<typeof useMarketPages> & Pick<MarketListSelection, 'category'>;

/**
 * The order of the checks matters: a refresh comes first and leaves the space blank, so that no
 * notice claims an outcome while the answer is still awaited.
 */
function Emptiness({ refreshing, loading, error, hasMore, category, refresh }: EmptinessProps) {
  if (refreshing) return null;
  if (loading) {
    return (
      <View style={styles.loading}>
        <LoadingMarkets label="Loading markets" />
      </View>
    );
  }
  // A failure with further pages to read falls through to the notice below, because the footer is
  // then there to show it and to offer another attempt.
  if (error && !hasMore) {
    return (
      <Notice
        title="Markets could not be loaded."
        action={{ label: 'Try again', onPress: refresh }}
        urgent
        style={styles.notice}
      />
    );
  }
  // The label is put in lower case to stand within a sentence: "Sports" gives "No open sports
  // markets right now."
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
  card: { width: 'auto', marginHorizontal: 12, marginBottom: 12 },
  loading: { height: 160, alignItems: 'center', justifyContent: 'center' },
  notice: { marginHorizontal: 12 },
});
