import type { PublicProfile } from '../server/records/people';

const MISSING = '—';
const UNITS = [
  [1e9, 'b'],
  [1e6, 'm'],
  [1e3, 'k'],
] as const;

/** 950, 1.3k, 2.5m. The unit is chosen before rounding. */
export function countText(count: unknown): string {
  if (typeof count !== 'number' || !Number.isFinite(count) || count < 0) return MISSING;
  const [size, letter] = UNITS.find(([unit]) => count >= unit) ?? [1, ''];
  const steps = letter ? 10 : 1;
  // Multiplied first, so that a half stays a half.
  return `${Math.round((count * steps) / size) / steps}${letter}`;
}

export const percentText = (percent: unknown): string =>
  typeof percent === 'number' && percent >= 0 && percent <= 100
    ? `${Math.round(percent)}%`
    : MISSING;

const isKnown = <T>(value: T | null | undefined): value is T => value != null;

/** How active somebody is, in one line. */
export function profileSummary({ stats, following }: PublicProfile): string {
  const { winRatePct, tradesThisWeek, weeklyBasis } = stats ?? {};
  const parts: string[] = [];
  if (isKnown(winRatePct)) parts.push(`${percentText(winRatePct)} win rate`);
  if (isKnown(tradesThisWeek)) {
    const trades = tradesThisWeek === 1 ? 'trade' : 'trades';
    const when = weeklyBasis === 'order_created' ? 'placed in 7 days' : 'this week';
    parts.push(`${countText(tradesThisWeek)} ${trades} ${when}`);
  }
  return parts.join('  ·  ') || `${countText(following)} following`;
}

/** Says why there is no win rate; null when there is one. */
export function tradingCaption({ stats }: PublicProfile): string | null {
  const { tradeCount, tradesThisWeek, winRatePct, closedPositions } = stats ?? {};
  if (isKnown(winRatePct)) return null;
  if (!isKnown(tradeCount) && !isKnown(tradesThisWeek)) return 'Trading history is unavailable.';
  return closedPositions === 0
    ? 'Win rate appears after a position closes.'
    : 'Some trading history is unavailable.';
}
