/*
 * Holds the search page: the typed query, the category tabs, the filters and the pull to refresh.
 * An empty query shows a browsing view, either everything or one category, and any other query
 * shows the results. Category and filters are kept here rather than in the results, so they
 * outlast a change of query. Pulling down is sent to whichever of the three views is on screen,
 * and its spinner follows the same choice.
 */
import { useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLivePriceFocus } from '../../live/prices';
import { loadDiscover } from '../../markets/discoverStore';
import { MARKET_LIST_CATEGORIES, marketCategory } from '../../markets/marketLists';
import { useIsSignedIn } from '../../session/signedIn';
import { EdgeScrollView } from '../../ui/EdgeScrollView';
import { SearchField } from '../../ui/SearchField';
import { useTabBarClearance } from '../../ui/TabBar';
import { colors } from '../../ui/theme';
import { UnderlineTabs } from '../../ui/UnderlineTabs';
import { useCategoryList } from '../lists/useCategoryList';
import { BrowseAll, BrowseCategory } from './Browse';
import { FiltersSheet } from './FiltersSheet';
import { EMPTY_SEARCH_FILTERS } from './filters';
import { Results } from './Results';
import { useMarketSearch } from './useMarketSearch';

type Asked = { cat?: string };

/** The category of the tabs, which an address may choose. */
function useCategory() {
  const { cat } = useLocalSearchParams<Asked>();
  const navigation = useNavigation<{ setParams: (params: Asked) => void }>();
  // The address is read during the first render too, so the page opens on the asked tab without
  // first drawing another. Without a known category the first tab is used.
  const [category, setCategory] = useState(marketCategory(cat) ?? MARKET_LIST_CATEGORIES[0]);
  // Handles an address that arrives while the page is already mounted. The parameter is cleared
  // after use, because an unchanged value would not run this effect again; an absent or unknown
  // one leaves the current tab alone.
  useEffect(() => {
    const asked = marketCategory(cat);
    if (!asked) return;
    setCategory(asked);
    // The same address may ask another time.
    navigation.setParams({ cat: undefined });
  }, [cat, navigation]);
  // A key that matches no category keeps the tab that was chosen before.
  const choose = (key: string) => setCategory((before) => marketCategory(key) ?? before);
  return { category, choose };
}

/** Finds markets, people and guilds, and leads to the lists while nothing is looked for. */
export function Search() {
  const { top } = useSafeAreaInsets();
  const clearance = useTabBarClearance();
  const isSignedIn = useIsSignedIn();
  // Both are needed: the page has live price focus and somebody is signed in.
  const focused = useLivePriceFocus() && isSignedIn;
  const search = useMarketSearch();
  const { category, choose } = useCategory();
  const [filters, setFilters] = useState(EMPTY_SEARCH_FILTERS);
  const [isFiltering, setFiltering] = useState(false);
  const [isReloading, setReloading] = useState(false);

  // Compares the raw text, so a single space already leaves the browsing view, and the results
  // then ask for more characters.
  const isSearching = search.query !== '';
  const isAll = category.key === 'all';
  // Hooks must run on every render, so the list is switched off by its second argument instead of
  // being skipped during a search or on the tab for all.
  const list = useCategoryList(category.key, !isSearching && !isAll, focused);

  // The order of the cases matches that of the views below. Only the last case keeps its own flag,
  // as the search and the list report their own refreshing.
  async function refresh() {
    if (isSearching) search.refresh();
    else if (!isAll) list.refresh();
    else if (!isReloading) {
      // Set before the wait, so a second pull after the next render starts no other load. The
      // failure is swallowed below, so the flag is cleared either way.
      setReloading(true);
      // What comes of it is for Home and the full lists.
      await loadDiscover({ force: true }).catch(() => {});
      setReloading(false);
    }
  }
  const pull = {
    refreshing: isSearching ? search.refreshing : isAll ? isReloading : list.refreshing,
    onRefresh: refresh,
  };

  return (
    <View style={styles.page}>
      <View style={[styles.head, { paddingTop: top + 8 }]}>
        <SearchField value={search.query} onChange={search.type} clearable style={styles.field} />
        <UnderlineTabs fill items={MARKET_LIST_CATEGORIES} value={category.key} onChange={choose} />
      </View>
      <EdgeScrollView
        {...pull}
        paddingBottom={clearance}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={styles.content}
      >
        {isSearching ? (
          <Results
            search={search}
            category={category.key}
            filters={filters}
            onFilters={() => setFiltering(true)}
          />
        ) : isAll ? (
          <BrowseAll />
        ) : (
          <BrowseCategory list={list} category={category} focused={focused} />
        )}
      </EdgeScrollView>
      {isFiltering ? (
        <FiltersSheet
          value={filters}
          onClose={() => setFiltering(false)}
          onApply={(chosen) => {
            // The sheet is mounted only while open, and closing it without applying leaves the
            // earlier filters in place.
            setFilters(chosen);
            setFiltering(false);
          }}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  head: { gap: 4 },
  field: { marginHorizontal: 12 },
  content: { paddingHorizontal: 12, paddingTop: 20, gap: 12 },
});
