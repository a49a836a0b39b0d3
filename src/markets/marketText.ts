/*
 * Turns the figures of markets and trades into short texts for cards and the feed. The functions
 * are independent of each other, apart from the units and a shared rule on which volume counts.
 * Where data is missing they give null, undefined or an empty string, depending on the function,
 * so that a caller can leave the text out.
 */
import { dateText, isSameYear } from '../lib/dateText';
import { isFigure } from '../lib/shape';
import { displayMoney, fmtUsd } from '../money/format';
import type { MarketSummary } from '../server/records/markets';
import type { FeedTrade } from '../server/records/people';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const ATOMIC_PER_UNIT = 1_000_000;

/** How a question and the name of its line are joined. */
export const LINE_SEPARATORS = [' — ', ' - ', ': '];

/** The time left on a card; embeds in the feed have a rule of their own, `activityTimeLeft`. */
export function fmtTimeLeft(closesAtMs: number | null): string | null {
  if (closesAtMs === null) return null;
  const hours = (closesAtMs - Date.now()) / HOUR;
  // Written as a negation so that NaN, which fails every comparison, also gives null.
  if (!(hours > 0)) return null;
  if (hours < 1) return 'closing soon';
  return hours < 48 ? `${Math.round(hours)}h left` : `${Math.round(hours / 24)}d left`;
}

export function activityTimeLeft(
  { winner, status, closesAtMs }: Pick<MarketSummary, 'winner' | 'status' | 'closesAtMs'>,
  now = Date.now(),
): string | undefined {
  // The winner is looked at before status and time, and a blank name counts as no winner.
  const winnerName = winner?.trim();
  if (winnerName) return `${winnerName} won`;
  if (status === 'closed' || status === 'resolved') return 'Ended';
  if (typeof closesAtMs !== 'number') return undefined;
  // Rounding up keeps the last second at '1m left', and zero is reached once the close has come.
  const minutes = Math.ceil((closesAtMs - now) / MINUTE);
  if (minutes <= 0) return 'Ended';
  if (minutes < 60) return `${minutes}m left`;
  // Rounded before the comparison below, so 2850 minutes become 48 hours and read '2d left'.
  const hours = Math.round(minutes / 60);
  return hours < 48 ? `${hours}h left` : `${Math.round(hours / 24)}d left`;
}

export const activityDate = (time: string | number, now = Date.now()): string =>
  dateText(time, isSameYear(time, now) ? 'Mar 4' : 'Mar 4, 2026');

type Volumes = Pick<MarketSummary, 'kind' | 'event' | 'volumeUsd' | 'volume24hUsd'>;

/**
 * For such a market a missing total stays missing; the callers do not put the 24-hour volume in
 * its place.
 */
const countsTotalVolumeOnly = ({ kind, event }: Pick<MarketSummary, 'kind' | 'event'>) =>
  kind === 'multi' && Boolean(event);

/** The volume that cards and pages of a market name. */
export function shownVolumeUsd(market: Volumes & Pick<MarketSummary, 'liquidityUsd'>) {
  const { volumeUsd, volume24hUsd, liquidityUsd } = market;
  return countsTotalVolumeOnly(market) ? volumeUsd : (volumeUsd ?? volume24hUsd ?? liquidityUsd);
}

export function activityVolumeTag(market: Volumes): string {
  const volume = countsTotalVolumeOnly(market)
    ? market.volumeUsd
    : (market.volumeUsd ?? market.volume24hUsd);
  // Less than a dollar makes no tag, and neither does a volume that is no figure.
  return isFigure(volume) && volume >= 1 ? `${fmtUsd(volume)} Vol` : '';
}

export function feedTradeAmounts({
  filledSizeAtomic,
  costAtomic,
}: Pick<FeedTrade, 'filledSizeAtomic' | 'costAtomic'>): {
  size: string;
  priceCents: number | null;
} {
  const shares = Number(filledSizeAtomic) / ATOMIC_PER_UNIT;
  // The digits are checked first because Number turns null and '' into 0, which would show an
  // unknown cost as a real one of zero.
  const cost =
    typeof costAtomic === 'string' && /^\d+$/.test(costAtomic)
      ? Number(costAtomic) / ATOMIC_PER_UNIT
      : Number.NaN;
  if (!Number.isFinite(cost)) return { size: '', priceCents: null };
  // A cost of 12.5 for 25 shares gives 50. Zero or unreadable shares fail the comparison, which
  // avoids a division by zero and leaves the price null.
  return {
    size: displayMoney(cost),
    priceCents: shares > 0 ? Math.round((cost / shares) * 100) : null,
  };
}

export const tradePill = (
  marketName: string | null | undefined,
  outcome: string,
  priceCents?: number | null,
): string =>
  [marketName?.trim(), outcome, typeof priceCents === 'number' ? `${priceCents}¢` : '']
    .filter(Boolean)
    .join(' · ');

/** Inside an event each outcome is a market, so a trade there is named after its outcome. */
export function tradedMarketName(
  { outcomes, lineName }: Pick<MarketSummary, 'outcomes' | 'lineName'>,
  tradedId: string,
): string | null {
  const traded = outcomes.find(({ id }) => id?.toLowerCase() === tradedId.toLowerCase());
  // Uses || rather than ??, so a name that is blank after trimming also gives way to the next
  // choice.
  return traded?.name.trim() || lineName?.trim() || null;
}

export function withoutLineName(question: string, lineName: string): string {
  // The question must be longer than the suffix, so one that consists of the suffix alone is not
  // cut to nothing.
  const ending = LINE_SEPARATORS.map((separator) => separator + lineName).find(
    (suffix) => question.length > suffix.length && question.endsWith(suffix),
  );
  return ending ? question.slice(0, -ending.length).trim() : question;
}
