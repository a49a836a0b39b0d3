/*
 * Turns a holding into the texts of a profit-and-loss picture. Holdings with agg show dollars in
 * pnlPct, while others show a percentage there and fall back to dollars when returnText gives
 * null.
 */
import { dateText } from '../../lib/dateText';
import { isFigure } from '../../lib/shape';
import type { Holding } from '../../markets/holding';
import { serverNow } from '../../server/serverClock';
import type { SharingPerson } from './ShareCardFrame';

/** What the picture of a position's profit and loss tells. */
export type PnlShareCard = SharingPerson & {
  marketTitle: string;
  dateLabel: string;
  thumbUri?: string;
  entry: string;
  exit: string;
  pnlPct: string;
  pnlBig: string;
  positive: boolean;
  estimated?: true;
};

const priceText = (price: unknown) => (isFigure(price) ? `$${price.toFixed(2)}` : '—');

/**
 * An entry of 0.40 and an exit of 0.50 give (0.50 / 0.40 − 1) * 100, or +25.00%. A missing, zero
 * or negative entry gives null, as nothing can be divided by it.
 */
function returnText(entry: number | null, exit: number | null): string | null {
  if (!entry || entry <= 0 || exit === null) return null;
  const percent = (exit / entry - 1) * 100;
  const text = percent.toFixed(2);
  // Tested after rounding, so that −0.004 doesn't read as −0.00%.
  if (Number(text) === 0) return '0.00%';
  return `${percent > 0 ? '+' : ''}${text}%`;
}

/** Null when there is no figure that anybody should spread. */
export function pnlShareCard(
  holding: Holding,
  { handle, avatarUri }: SharingPerson,
  tradedAt?: string | null,
  now = serverNow(),
): PnlShareCard | null {
  const { agg, totalPnlUsd: total, currentPrice, avgEntryPrice, imageUrl } = holding;
  if (!isFigure(total) || !isFigure(currentPrice) || agg?.valuationEstimated) return null;

  const isHeld = (holding.currentSharesBalance ?? 0) > 0;
  // With agg and no shares left there is no exit price, and priceText shows a dash.
  const exit = agg && !isHeld ? null : currentPrice;
  const size = Math.abs(total);
  const amount = size.toFixed(size >= 1000 ? 1 : 2);
  // Judged on the rounded amount: a total of −0.004 is shown as $0.00, without a sign and as
  // positive.
  const isZero = Number(amount) === 0;
  const sign = isZero ? '' : total > 0 ? '+' : '−';
  const percent = agg ? null : returnText(avgEntryPrice, exit);
  // A missing or unreadable date parses to NaN and gives way to now; a later one is capped at now.
  const traded = Date.parse(tradedAt ?? '');
  return {
    handle,
    ...(avatarUri && { avatarUri }),
    marketTitle: holding.question || holding.title || 'Market',
    dateLabel: dateText(Number.isNaN(traded) ? now : Math.min(traded, now), 'March 4, 2026'),
    ...(imageUrl && { thumbUri: imageUrl }),
    entry: priceText(avgEntryPrice),
    exit: priceText(exit),
    pnlPct: percent ?? `${sign}$${size.toFixed(2)}`,
    pnlBig: `${sign}$${amount}`,
    positive: isZero || total >= 0,
    ...(agg?.pnlEstimated && { estimated: true }),
  };
}
