import { dateText } from '../lib/dateText';
import { groupBy } from '../lib/groupBy';
import { relAge } from '../markets/relAge';
import { isCryptoRoundMarket, upDownHiddenOnIos } from '../money/hiddenMarkets';
import type { NotificationRow as SentNotification } from '../server/records/people';

export type NotificationCategory = 'Trade' | 'Social' | 'Platform';

export type NotificationRow = {
  title: string;
  body: string;
  category: NotificationCategory;
  age: string;
  day: string;
  unread: boolean;
};

export const NOTIFICATION_FILTERS = [
  { key: 'all', label: 'All' },
  { key: 'social', label: 'Social' },
  { key: 'trade', label: 'Trade' },
  { key: 'platform', label: 'Platform' },
];

export function categoryOf(type: string): NotificationCategory {
  if (/order|trade|position|price|trigger|fill/i.test(type)) return 'Trade';
  return /follow|like|comment|post|guild|copy/i.test(type) ? 'Social' : 'Platform';
}

const DAY_MS = 86_400_000;
const midnight = (time: number) => new Date(time).setHours(0, 0, 0, 0);

export function dayOf(time: string | number | null | undefined, now = Date.now()): string {
  const atMs = new Date(time ?? '').getTime();
  if (Number.isNaN(atMs)) return 'Earlier';
  // Rounded, since a day on which the clocks change has 23 or 25 hours.
  const days = Math.round((midnight(now) - midnight(atMs)) / DAY_MS);
  if (days <= 0) return 'Today';
  if (days === 1) return 'Yesterday';
  return dateText(atMs, 'March 4, 2026');
}

/** Rounds that this phone doesn't offer are not spoken of either, but for the viewer's own trades. */
const isShown = ({ type, title, body }: SentNotification) =>
  !upDownHiddenOnIos() ||
  categoryOf(type) === 'Trade' ||
  !isCryptoRoundMarket({ title: `${title ?? ''} ${body ?? ''}` });

export const notificationRows = (
  sent: readonly SentNotification[],
  now = Date.now(),
): NotificationRow[] =>
  sent.filter(isShown).map(({ type, title, body, createdAt, readAt }) => ({
    title: title ?? type,
    body: body ?? '',
    category: categoryOf(type),
    age: relAge(createdAt, now),
    day: dayOf(createdAt, now),
    unread: readAt === null,
  }));

/** The days of the rows that pass the filter, in the order in which they came. */
export const inboxDays = (rows: readonly NotificationRow[], filter: string) =>
  groupBy(
    rows.filter(({ category }) => filter === 'all' || category.toLowerCase() === filter),
    ({ day }) => day,
  );
