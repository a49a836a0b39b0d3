/*
 * Turns a flat list of history items into rows for display: a month row, then the transactions of
 * that month. Items are grouped by a year and month key, and each group is flattened into its
 * heading and its entries.
 */
import { dateText } from '../../lib/dateText';
import { groupBy } from '../../lib/groupBy';
import type { WalletHistoryItem } from '../../money/history/item';

export type HistoryRow =
  | { kind: 'month'; key: string; label: string; count: number }
  | { kind: 'transaction'; key: string; item: WalletHistoryItem; first: boolean; last: boolean };

/**
 * The year is part of the key so that March 2025 and March 2026 stay apart. getMonth counts from
 * zero, so an April 2026 date gives `2026-3`; the key is for grouping, not for display.
 */
const monthOf = ({ at }: WalletHistoryItem): string => {
  const date = new Date(at);
  return `${date.getFullYear()}-${date.getMonth()}`;
};

/** The items under the months of the device's own calendar. */
export function historyRows(items: readonly WalletHistoryItem[]): HistoryRow[] {
  return [...groupBy(items, monthOf)].flatMap(([month, group]): HistoryRow[] => {
    const label = dateText(group[0]?.at ?? '', 'March 2026');
    return [
      { kind: 'month', key: `month:${month}`, label, count: group.length },
      ...group.map((item, place) => ({
        kind: 'transaction' as const,
        key: item.id,
        item,
        first: place === 0,
        last: place === group.length - 1,
      })),
    ];
  });
}
