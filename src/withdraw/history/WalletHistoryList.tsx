/*
 * Shows the history of one category as a list grouped by month, in which one transaction at a time
 * can be unfolded. The items come from useWalletHistory, and historyRows turns them into month
 * headings and transaction rows. What is drawn above the rows explains a missing sign-in, a
 * failure, loading or an empty list; the foot holds a notice and the category's note. Pulling down
 * and the Retry button call the same refresh.
 */
import { useCallback, useMemo, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { haptics } from '../../platform/haptics';
import { AlertText } from '../../ui/AlertText';
import { HomeRefreshFlatList } from '../../ui/HomeRefreshFlatList';
import { Icon } from '../../ui/Icon';
import { PillButton } from '../../ui/PillButton';
import { usePageWidth } from '../../ui/pageWidth';
import { colors, textStyles } from '../../ui/theme';
import { walletHistoryCategories } from './categories';
import { Header } from './HistoryHeader';
import { type HistoryRow, historyRows } from './historyRows';
import type { WalletHistoryCategory } from './readWalletHistory';
import { TransactionRow } from './TransactionRow';
import { useWalletHistory, type WalletHistoryView } from './useWalletHistory';

export function WalletHistoryList({ category }: { category: WalletHistoryCategory }) {
  const width = usePageWidth();
  const { top, bottom } = useSafeAreaInsets();
  // One value for the life of the page: the list and both headers follow it.
  const [scrollY] = useState(() => new Animated.Value(0));
  // A single id, so opening one row closes the one before.
  const [openId, setOpenId] = useState<string | null>(null);
  const history = useWalletHistory(category);
  const { items, notice, error, loading, refreshing, refresh } = history;
  // The rows stay the same objects until the items change, which lets TransactionRow skip drawing
  // when another row is toggled.
  const rows = useMemo(() => historyRows(items), [items]);
  const texts = walletHistoryCategories[category];
  // Back leads to the landing page here, not to the profile.
  const header = { title: texts.title, fallback: '/wallet-history', scrollY } as const;

  // Has to stay the same function between renders, or the memo of TransactionRow would be of no
  // use. That is why it gets the open id from the updater and not from the surrounding render.
  const toggle = useCallback((id: string) => {
    haptics.tap();
    // A second press on the open row closes it.
    setOpenId((open) => (open === id ? null : id));
  }, []);
  // TransactionRow reports the id of its item, but the open row is found by its row key. The two
  // have to be equal for a transaction, so historyRows must go on using the item's id as key.
  const renderItem = ({ item: row }: { item: HistoryRow }) =>
    row.kind === 'month' ? (
      <View style={styles.month}>
        <Text accessibilityRole="header" style={styles.monthLabel}>
          {row.label}
        </Text>
        <Text style={styles.count}>
          {`${row.count} ${row.count === 1 ? 'transaction' : 'transactions'}`}
        </Text>
      </View>
    ) : (
      <TransactionRow
        item={row.item}
        open={row.key === openId}
        first={row.first}
        last={row.last}
        onToggle={toggle}
      />
    );

  // Toggling leaves the data as it was, so the open id goes in as extra data to make the list draw
  // its rows again. The footer shows the notice while loading, after an error or below items. In
  // the remaining case, an empty list, State puts it on its card, and it would otherwise appear
  // twice.
  return (
    <View testID={`wallet-history-${category}-page`} style={styles.page}>
      <HomeRefreshFlatList<HistoryRow>
        width={width}
        refreshOffset={top}
        refreshing={refreshing}
        onRefresh={refresh}
        scrollY={scrollY}
        statusBarBlur={false}
        data={rows}
        extraData={openId}
        keyExtractor={({ key }) => key}
        renderItem={renderItem}
        contentContainerStyle={{ paddingBottom: bottom + 32 }}
        ListHeaderComponent={
          <>
            <Header {...header} />
            <View style={styles.heading}>
              <Text accessibilityRole="header" style={styles.title}>
                {texts.heading}
              </Text>
              <Text style={styles.text}>{texts.subtitle}</Text>
            </View>
            <State category={category} history={history} />
          </>
        }
        ListFooterComponent={
          <View style={styles.footer}>
            {notice && (loading || error || items.length > 0) ? (
              <Text style={styles.caption}>{notice}</Text>
            ) : null}
            <Text style={styles.noteTitle}>{texts.noteTitle}</Text>
            <Text style={styles.caption}>{texts.note}</Text>
          </View>
        }
      />
      <Header {...header} pinned />
    </View>
  );
}

/** Why there are no rows, or why they may be old. */
function State({
  category,
  history: { items, notice, error, loading, signedIn, refresh },
}: {
  category: WalletHistoryCategory;
  /**
   * Handed over whole, so the card judges by the same reading as the rows.
   */
  history: WalletHistoryView;
}) {
  // The empty text differs by category and is used only when no notice explains the gap.
  const { icon, empty } = walletHistoryCategories[category];
  // Comes first, because without a sign-in neither a retry nor an empty text would make sense.
  if (!signedIn) {
    return (
      <View style={styles.card}>
        <Text style={styles.cardText}>Sign in to view your wallet history.</Text>
      </View>
    );
  }
  // Checked before the items: after a failed refresh the old rows stay below, and the added
  // sentence says that they are the last ones loaded.
  if (error) {
    return (
      <View style={styles.card}>
        <AlertText
          text={`${error}${items.length > 0 ? ' Showing your last loaded activity.' : ''}`}
          style={styles.cardText}
        />
        <PillButton label="Retry" dark onPress={refresh} />
      </View>
    );
  }
  // Rows speak for themselves, also while more are loading.
  if (items.length > 0) return null;
  // Has to come before the empty card, or a first load would look like a history without entries.
  if (loading) return <Text style={styles.loading}>Loading history…</Text>;
  // A notice replaces both texts of the card, so that it doesn't claim there was no activity when
  // some may just not be available.
  return (
    <View style={styles.card}>
      <Icon source={icon} size={24} color={colors.textLow} />
      <Text style={styles.cardTitle}>{notice ? 'No available activity to display' : empty}</Text>
      <Text style={styles.cardText}>{notice ?? 'Your recorded activity will appear here.'}</Text>
    </View>
  );
}

/**
 * The month heading is indented a little more than the card below it, 20 against 16, and its label
 * and count share a baseline despite their different text styles.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  heading: { paddingHorizontal: 16, paddingTop: 28, gap: 4 },
  title: { ...textStyles.display, color: colors.textHigh },
  text: { ...textStyles.body, color: colors.textMid },
  month: {
    paddingHorizontal: 20,
    paddingTop: 28,
    paddingBottom: 10,
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
  },
  monthLabel: { ...textStyles.label, color: colors.textHigh },
  count: { ...textStyles.caption, color: colors.textMid },
  card: {
    margin: 16,
    marginTop: 24,
    padding: 24,
    borderRadius: 24,
    alignItems: 'center',
    gap: 10,
    backgroundColor: colors.neutral,
  },
  cardTitle: { ...textStyles.subheading, textAlign: 'center', color: colors.textHigh },
  cardText: { ...textStyles.bodySmall, textAlign: 'center', color: colors.textMid },
  loading: { ...textStyles.body, paddingTop: 48, textAlign: 'center', color: colors.textMid },
  footer: { paddingHorizontal: 20, paddingTop: 24, gap: 4 },
  noteTitle: { ...textStyles.captionStrong, paddingTop: 8, color: colors.textHigh },
  caption: { ...textStyles.caption, color: colors.textMid },
});
