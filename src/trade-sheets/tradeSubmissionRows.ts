/*
 * Turns the details of a sent trade into label and value rows. Order type, amount and venue come
 * first; two estimate rows follow if an estimate was kept. Figures out of range become null before
 * they reach the display helpers.
 */
import { displayShares } from '../markets/shares';
import { recordedAtomicUsd } from '../money/atomic';
import { displayMoney, displaySharePrice } from '../money/format';
import { venueDisplayName } from '../money/venueNames';
import type { FactoidRow } from './FactoidList';

/** What was asked for, as it stood the moment it was sent. */
export type TradeSubmissionDetails = {
  action: 'buy' | 'sell';
  venue: string;
  /** Millionths of a dollar for a buy, of a share for a sell. */
  amountAtomic: string | null;
  estimate?: {
    shares: number | null;
    averagePrice: number | null;
    valueUsd: number | null;
  };
};

/**
 * About 9.007 billion, the largest amount whose millionths still fit a safe integer.
 */
const MOST = Number.MAX_SAFE_INTEGER / 1_000_000;

const plausible = (figure: number | null): number | null =>
  figure !== null && Number.isFinite(figure) && figure >= 0 && figure <= MOST ? figure : null;

const priceOf = (price: number | null): string => {
  // A share price above 1 is dropped as well: 0.62 passes, while 1.2 is shown as if no price were
  // known.
  const value = plausible(price);
  return displaySharePrice(value !== null && value <= 1 ? value : null);
};

export function tradeSubmissionRows(
  details: TradeSubmissionDetails | null | undefined,
  recovering = false,
): FactoidRow[] {
  // A trade being recovered gets no rows, even when details are at hand.
  if (!details || recovering) return [];
  const { action, venue, amountAtomic, estimate } = details;
  const buys = action === 'buy';
  // Dollars and shares are both counted in millionths, so one reader serves buys and sells.
  const amount = recordedAtomicUsd(amountAtomic);
  const rows: FactoidRow[] = [
    { label: 'Order type', value: `Market ${action}` },
    buys
      ? { label: 'Maximum spend', value: displayMoney(amount) }
      : { label: 'Shares to sell', value: displayShares(amount) },
    { label: 'Venue', value: venue === 'all' ? 'Auto' : venueDisplayName(venue) },
  ];
  if (!estimate) return rows;
  return [
    ...rows,
    buys
      ? { label: 'Estimated shares', value: displayShares(plausible(estimate.shares)) }
      : { label: 'Est. sale value', value: displayMoney(plausible(estimate.valueUsd)) },
    { label: 'Est. avg. fill price', value: priceOf(estimate.averagePrice) },
  ];
}
