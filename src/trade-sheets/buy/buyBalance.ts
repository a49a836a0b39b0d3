/*
 * Turns up to three balance readings into the figures that the buy sheet shows, fills in and
 * compares with, and into a line on how fresh they are. The fallbacks differ by purpose: showing a
 * balance accepts whichever reading exists, while "Max" takes only the current balance or cash
 * marked as maxable.
 */
import type { BuyQuoteState } from '../../money/quote';
import { quoteAmount } from '../../money/quoteState';
import { floorCents } from '../../money/tradeAmounts';
import type { AggTradingState } from '../../trading/useAggTrading';

type Money = Pick<AggTradingState, 'balance' | 'readCash' | 'lastKnown' | 'buyableUsd'>;

const MOST = 100_000;

/**
 * An unknown limit leaves the balance as it is, and an unknown balance stays unknown: (50, 30)
 * gives 30, (50, null) gives 50, (null, 30) gives null.
 */
const lesser = (a: number | null, b: number | null): number | null =>
  a === null || b === null ? a : Math.min(a, b);

/** What there is to spend. */
export function buyBalance(money: Money, amount: string, refusal: BuyQuoteState['refusal']) {
  const { balance, readCash, lastKnown, buyableUsd } = money;
  const known = balance ?? readCash?.availableUsd ?? lastKnown?.availableUsd ?? null;
  const base = balance ?? (readCash?.maxable ? readCash.availableUsd : null);
  const usable = lesser(base, buyableUsd);
  // Text that is no amount becomes NaN, and NaN compares as false, so it can't count as a
  // shortage.
  const typed = Number(quoteAmount(amount) ?? Number.NaN);
  const refused = refusal?.providerStatus === 'insufficient_balance';

  // With a base of 20 and 25 typed, shortUsd is 20. A weaker reading is trusted for this only
  // after a refusal for insufficient balance.
  let shortUsd: number | null = null;
  if (base !== null && typed > base) shortUsd = base;
  else if (refused && known !== null && typed > known) shortUsd = known;
  return {
    known,
    /** The most that "Max" may fill in. */
    max: usable === null ? null : Math.min(MOST, floorCents(usable)),
    available: lastKnown ? known : lesser(known, buyableUsd),
    /** The balance, when the typed amount is above it. */
    shortUsd,
  };
}

export type BuyBalance = ReturnType<typeof buyBalance>;

/** How old the shown balance is, or that a new one is on its way. */
export function balanceStatus(money: Money & { loading: boolean }): string | null {
  const { balance, readCash, lastKnown, loading } = money;
  if (!loading) return lastKnown?.label ?? readCash?.label ?? null;
  if (balance != null) return 'Updating balance…';
  if (readCash) return readCash.label ? `${readCash.label} · Updating…` : 'Updating balance…';
  return lastKnown ? `${lastKnown.label} · Updating balance…` : 'Loading trading balance…';
}
