/*
 * Shows the history list for the category in the route, and sends any other value to the landing
 * page.
 */
import { Redirect, useLocalSearchParams } from 'expo-router';
import { WalletHistoryList } from './WalletHistoryList';

export function WalletHistoryCategoryPage() {
  const { category } = useLocalSearchParams();
  // The key mounts a fresh list per category, so no open row or scroll position carries over.
  return category === 'withdrawals' || category === 'deposits' || category === 'cashbacks' ? (
    <WalletHistoryList key={category} category={category} />
  ) : (
    <Redirect href="/wallet-history" />
  );
}
