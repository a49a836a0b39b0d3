/*
 * Shows the cash total with a line beneath on how much of it is available and how far that can be
 * relied on. `cashText` words that line from the same data, taking the cases in order: no data,
 * another basis, then the managed one with its staleness and age.
 */
import { StyleSheet, Text, View } from 'react-native';
import { spendablePrice } from '../money/format';
import { serverNow } from '../server/serverClock';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { lastKnownLabel } from '../wallet/lastKnownBalance';
import type { InsightsData } from './insightsData';

function cashText(data: InsightsData | null, loading: boolean): string {
  if (!data) return loading ? 'Loading…' : 'Cash unavailable';
  const { cashBasis, cashStale, availableUsd, cashTotalUsd, cashAgedAt } = data;
  // On any other basis the line speaks of the available amount alone: staleness and age are left
  // out, even if they are set.
  if (cashBasis !== 'agg_managed_v1') {
    return availableUsd === null
      ? 'Available cash unverified'
      : `${spendablePrice(availableUsd)} available`;
  }
  // Stale cash is marked twice: an available amount X reads "Last reported cash · X last reported
  // available", with the age after it if there is one.
  const available =
    availableUsd === null
      ? 'Available cash unavailable'
      : `${spendablePrice(availableUsd)} ${cashStale ? 'last reported available' : 'available'}`;
  // An age is given only beside a known total. It doesn't depend on `cashStale`, so cash that
  // isn't stale can show one too.
  const isAged = cashTotalUsd !== null && cashAgedAt !== null;
  // The time is read while rendering, so the age moves on only when the card renders again.
  const age = isAged ? ` · ${lastKnownLabel(cashAgedAt, serverNow())}` : '';
  return `${cashStale ? 'Last reported cash · ' : ''}${available}${age}`;
}

export function CashCard({ data, loading }: { data: InsightsData | null; loading: boolean }) {
  // A missing total stays null rather than becoming 0, so an unknown balance isn't passed on as an
  // empty one.
  const total = data?.cashTotalUsd ?? null;
  return (
    <View style={styles.card}>
      <Text style={styles.label}>Cash balance</Text>
      <Text style={styles.total}>{spendablePrice(total)}</Text>
      <Text style={styles.label}>{cashText(data, loading)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    padding: 16,
    gap: 2,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  label: { ...textStyles.caption, color: colors.textMid },
  total: { ...textStyles.display, fontVariant: ['tabular-nums'], color: colors.textHigh },
});
