/*
 * Draws what can be browsed before a search: the ways into all markets, or the markets of one
 * category. For a category the list is read by the caller and handed in, and this code picks
 * between its cards, a failure, a wait and an empty notice.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useLiveCards } from '../../live/prices';
import { MarketCardSkeleton } from '../../markets/MarketCard';
import type { MarketListCategory } from '../../markets/marketLists';
import { Notice } from '../../ui/Notice';
import { colors, fonts, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { MoreMarkets } from '../lists/MoreMarkets';
import type { CategoryList } from '../lists/useCategoryList';
import { BrowseCards } from './BrowseCards';
import { SearchCards } from './SearchCards';

/**
 * The line and the diamond beside the title are mere decoration.
 */
export const BrowseAll = () => (
  <>
    <View style={styles.heading}>
      <Text accessibilityRole="header" style={styles.title}>
        Browse
      </Text>
      <View {...unspoken} style={styles.rule} />
      <View {...unspoken} style={styles.diamond} />
    </View>
    <BrowseCards />
  </>
);

type Props = { list: CategoryList; category: MarketListCategory; focused: boolean };

export function BrowseCategory({ list, category, focused }: Props) {
  const markets = useLiveCards(list.rows, focused);
  // Rows come before everything else, so a failed page or a refresh doesn't take away the cards
  // that are already there. Such a failure shows at the end of the list instead, as long as there
  // are further pages.
  if (markets.length > 0) {
    return (
      <>
        <SearchCards markets={markets} />
        {list.hasMore ? (
          <MoreMarkets paging={list.paging} failed={list.error} onMore={list.loadMore} />
        ) : null}
      </>
    );
  }
  // Reached without rows only, so the button starts over with the first page.
  if (list.error) {
    return (
      <Notice
        title="Markets could not be loaded. Try again."
        action={{ label: 'Retry', onPress: list.retry }}
        urgent
      />
    );
  }
  if (list.loading) {
    return (
      <>
        <Text style={styles.loading}>Loading markets…</Text>
        <MarketCardSkeleton style={styles.wide} />
        <MarketCardSkeleton style={styles.wide} />
      </>
    );
  }
  // During a refresh nothing is said, as the category may turn out to have markets after all.
  return list.refreshing ? null : (
    <Notice title={`No open markets in ${category.label} right now.`} />
  );
}

const styles = StyleSheet.create({
  heading: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { ...textStyles.title, fontFamily: fonts.headingBold, color: colors.textHigh },
  rule: { flex: 1, height: 1, backgroundColor: colors.borderMid },
  diamond: {
    width: 6,
    height: 6,
    marginRight: 2,
    backgroundColor: colors.slate300,
    transform: [{ rotate: '45deg' }],
  },
  loading: { ...textStyles.bodySmall, color: colors.textMid },
  wide: { width: 'auto' },
});
