import { displayMoney } from '../money/format';
import type { QuoteTotals } from '../money/quote';
import { floorCents } from '../money/tradeAmounts';
import { sellQuoteEstimate } from '../trading/sellQuotes';

/** By way of millionths, so that 1.005 counts as 1.01, as it is written. */
const toCents = (usd: number): number => Math.round(Math.round(usd * 1_000_000) / 10_000) / 100;

const about = (usd: number | null): string => (usd === null ? '—' : `~${displayMoney(usd)}`);

/**
 * What a sale would bring in, before and after the venue's fees: the proceeds are what the first
 * two leave as they are written. Beside an amount that was rounded down, the value is as well.
 */
export function saleFigures(quote: QuoteTotals | null, roundsDown = false) {
  const { venueFeesUsd, proceedsUsd } = sellQuoteEstimate(quote);
  const subtotal = quote?.subtotalUsd;
  const value = typeof subtotal === 'number' && roundsDown ? floorCents(subtotal) : subtotal;
  let proceeds = proceedsUsd;
  if (proceedsUsd !== null && venueFeesUsd !== null && typeof value === 'number') {
    const left = toCents(toCents(value) - toCents(venueFeesUsd));
    if (left > 0) proceeds = left;
  }
  return { value: displayMoney(value), fees: about(venueFeesUsd), proceeds: about(proceeds) };
}
