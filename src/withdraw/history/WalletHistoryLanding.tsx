/*
 * Shows the entry page of the wallet history: one card for withdrawals, deposits and cashbacks,
 * with a caption on how much there is. All three histories are read here, so the captions can
 * count them before a card is opened. Pulling down refreshes the three together. A card leads to
 * the page of its category, which lists the transactions.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { HomeRefreshScrollView } from '../../ui/HomeRefreshScrollView';
import { Icon } from '../../ui/Icon';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { usePageWidth } from '../../ui/pageWidth';
import { CARD_SURFACE, colors, textStyles } from '../../ui/theme';
import { withHaptic } from '../../ui/withHaptic';
import { walletHistoryAssets, walletHistoryCategories } from './categories';
import { Header } from './HistoryHeader';
import type { WalletHistoryCategory } from './readWalletHistory';
import { useWalletHistory, type WalletHistoryView } from './useWalletHistory';

export function WalletHistoryLanding() {
  const width = usePageWidth();
  const { top, bottom } = useSafeAreaInsets();
  // Made once and kept, since a new value on each render would lose the scroll position. The
  // scroll view and both headers share it.
  const [scrollY] = useState(() => new Animated.Value(0));
  // Hooks have to run in the same order on every render, so the three calls are written out and
  // must not become conditional.
  const histories: [WalletHistoryCategory, WalletHistoryView][] = [
    ['withdrawals', useWalletHistory('withdrawals')],
    ['deposits', useWalletHistory('deposits')],
    ['cashbacks', useWalletHistory('cashbacks')],
  ];
  // Spread into both headers, so they can't differ in title or way back. The const keeps the
  // fallback a literal path, as a route type needs.
  const header = { title: 'Wallet history', fallback: '/profile', scrollY } as const;

  // The header appears twice: one scrolls away with the content, the pinned one comes after the
  // scroll view and so lies over it.
  return (
    <View testID="wallet-history" style={styles.page}>
      <HomeRefreshScrollView
        width={width}
        refreshOffset={top}
        refreshing={histories.some(([, { refreshing }]) => refreshing)}
        onRefresh={() => {
          // The spinner stays until the last of the three is done, as one that still refreshes is
          // enough to show it.
          for (const [, { refresh }] of histories) refresh();
        }}
        paddingBottom={bottom + 32}
        scrollY={scrollY}
        statusBarBlur={false}
      >
        <Header {...header} />
        <View style={styles.content}>
          <View style={styles.heading}>
            <Text accessibilityRole="header" style={styles.title}>
              Your wallet activity
            </Text>
            <Text style={styles.text}>Choose the history you’d like to view.</Text>
          </View>
          {histories.map(([category, history]) => (
            <CategoryCard
              key={category}
              category={category}
              caption={captionOf(category, history)}
            />
          ))}
          <Text style={styles.footnote}>Only you can see your wallet history.</Text>
        </View>
      </HomeRefreshScrollView>
      <Header {...header} pinned />
    </View>
  );
}

/**
 * Picks one caption, and the order decides: signed out, first load, failure, notice without items,
 * and then the count.
 */
export function captionOf(
  category: WalletHistoryCategory,
  { items, notice, error, loading, signedIn }: WalletHistoryView,
): string {
  if (!signedIn) return 'Sign in to view your history';
  // A reload with items already there keeps showing their count.
  if (loading && items.length === 0) return 'Loading activity…';
  // Comes before the count, so a failure shows even when older items are still held.
  if (error) return 'Tap to view and retry';
  // With a notice, an empty list isn't proof that there was nothing, so no zero is shown.
  if (notice && items.length === 0) return 'View available history';
  const one = items.length === 1 ? 'transaction' : 'transactions';
  // Pending ones are part of the total: three deposits with one pending read '3 transactions · 1
  // pending'.
  const pending = items.filter((item) => item.pending).length;
  const counted = `${items.length} ${category === 'cashbacks' ? 'activity records' : one}`;
  return pending > 0 ? `${counted} · ${pending} pending` : counted;
}

/**
 * The subtitle isn't drawn on the card; it serves as the hint for screen readers. The category
 * fills the bracketed part of the path, where WalletHistoryCategoryPage reads it.
 */
function CategoryCard({ category, caption }: { category: WalletHistoryCategory; caption: string }) {
  const { title, subtitle, icon } = walletHistoryCategories[category];
  return (
    <InteractionPressable
      testID={`wallet-history-${category}`}
      accessibilityRole="button"
      accessibilityLabel={title}
      accessibilityHint={subtitle}
      onPress={withHaptic(() =>
        router.push({ pathname: '/wallet-history/[category]', params: { category } }),
      )}
      style={styles.card}
    >
      <View style={styles.icon}>
        <Icon source={icon} size={20} color={colors.sky700} />
      </View>
      <View style={styles.texts}>
        <Text style={styles.cardTitle}>{title}</Text>
        <Text style={styles.caption}>{caption}</Text>
      </View>
      <Icon source={walletHistoryAssets.right} size={16} color={colors.textLow} />
    </InteractionPressable>
  );
}

/**
 * The icon's circle is a 44 square with half of that as its radius. The texts take the width left
 * between icon and arrow, and may shrink below their content.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  content: { paddingHorizontal: 16, paddingTop: 28, gap: 12 },
  heading: { gap: 4, paddingBottom: 12 },
  title: { ...textStyles.display, color: colors.textHigh },
  text: { ...textStyles.body, color: colors.textMid },
  card: {
    ...CARD_SURFACE,
    minHeight: 84,
    padding: 16,
    borderRadius: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    backgroundColor: colors.white,
  },
  icon: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.sky100,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  cardTitle: { ...textStyles.subheading, color: colors.textHigh },
  caption: { ...textStyles.caption, color: colors.textMid },
  footnote: { ...textStyles.caption, textAlign: 'center', paddingTop: 8, color: colors.textMid },
});
