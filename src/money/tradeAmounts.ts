/*
 * Turns amounts into exact millionths and decides from them whether a quote may be executed for
 * the user's selection. Typed text, held shares and percentages all go through decimal text and
 * BigInt, so results are cut down and not raised by rounding. executableTrade joins the account,
 * quote, expiry and cash checks, and hands a position exit to a stricter comparison. The remaining
 * functions label a locked trade, find the held side of a market and sort server refusals.
 */
import { sameText } from '../lib/sameText';
import { type AggAccount, executionReady, spendableBalance } from './evidence';
import { type SideIndex, sideIndexOf } from './marketSides';
import type { AggQuote, TradeSelection } from './quote';

const ATOMIC_DECIMALS = 6;
const ATOMIC_UNIT = 10n ** BigInt(ATOMIC_DECIMALS);
const MAX_SHARE_TEXT = 100;

/**
 * The lookahead demands a digit at the start or right after a leading dot, so a lone dot fails.
 * Text that does not match leaves both parts empty, and the padded zeros are then stripped away,
 * so it ends as null just like a typed zero. "1.5" becomes "1" plus "500000", that is "1500000".
 * No leading zeros remain, which lets callers compare results as text.
 */
export function tradeAmountAtomic(text: string): string | null {
  const [, whole = '', fraction = ''] = /^(?=\.?\d)(\d*)(?:\.(\d{0,6}))?$/.exec(text) ?? [];
  const digits = (whole + fraction.padEnd(ATOMIC_DECIMALS, '0')).replace(/^0+/, '');
  return digits === '' ? null : digits;
}

/**
 * Rounds first and steps back a cent if that went above the amount. 1.239 gives 124 cents, 1.24 is
 * too high, so the result is 1.23. Flooring directly would turn 0.29 into 0.28.
 */
export function floorCents(amount: number): number {
  const cents = Math.round(amount * 100);
  return (cents / 100 > amount ? cents - 1 : cents) / 100;
}

/**
 * Works on the number's printed digits to avoid floating-point multiplication; decimals past the
 * sixth are cut. 25 percent of 10 is 10000000 * 25 / 100 = 2500000, printed as "2.500000". The
 * percent must be a whole number, because BigInt throws on a fraction.
 */
export function sellAmountForPercent(amount: number | null, percent: number): string | null {
  if (amount === null || !Number.isFinite(amount) || amount <= 0) return null;
  const [, whole, fraction = ''] = /^(\d+)(?:\.(\d+))?$/.exec(String(amount)) ?? [];
  // Very small and very large numbers print with an exponent, do not match and are given up here.
  if (whole === undefined) return null;
  const atomic = BigInt(whole + fraction.slice(0, ATOMIC_DECIMALS).padEnd(ATOMIC_DECIMALS, '0'));
  // The limit applies to the whole amount before the percentage is taken, so a small share of a
  // larger amount is refused too.
  if (atomic > BigInt(Number.MAX_SAFE_INTEGER)) return null;
  const part = (atomic * BigInt(percent)) / 100n;
  if (part === 0n) return null;
  return `${part / ATOMIC_UNIT}.${String(part % ATOMIC_UNIT).padStart(ATOMIC_DECIMALS, '0')}`;
}

/**
 * The end index is -4, which drops four of the six decimals: "6.172800" becomes "6.17". Anything
 * under one cent gives null.
 */
export function centsForPercent(amount: number | null, percent: number): string | null {
  const cents = sellAmountForPercent(amount, percent)?.slice(0, 2 - ATOMIC_DECIMALS);
  return cents === undefined || cents === '0.00' ? null : cents;
}

export function sellPositionAmount(shares: unknown): string | null {
  if (typeof shares !== 'number' && typeof shares !== 'string') return null;
  if (typeof shares === 'string') {
    // Number would also accept blank text, surrounding spaces and hexadecimal, so the pattern
    // admits plain decimals with an optional exponent. The length is tested first, which bounds
    // the text the pattern has to read.
    if (shares.length > MAX_SHARE_TEXT || !/^(\d+(\.\d*)?|\.\d+)([eE][+-]?\d+)?$/.test(shares))
      return null;
  }
  const value = Number(shares);
  if (!Number.isFinite(value) || value <= 0) return null;
  // A sum such as 0.1 + 0.2 is meant as its nearest value with six decimals.
  const nearest = Number(value.toFixed(ATOMIC_DECIMALS));
  // The tolerance grows with the value, as floating-point error does, but stops at 1e-12. 0.1 +
  // 0.7 is 0.7999999999999999, within about 1.8e-15 of 0.8, so it becomes 0.8; cutting its digits
  // would give 0.799999. A larger difference is taken as real and is cut.
  const noise = Math.min(8 * Number.EPSILON * Math.max(1, value), 1e-12);
  const amount = sellAmountForPercent(Math.abs(value - nearest) <= noise ? nearest : value, 100);
  // Six decimals are present at this point, so stripping stops at the dot: "100.000000" becomes
  // "100", not "1".
  return amount?.replace(/\.?0+$/, '') ?? null;
}

/**
 * When the selection names a venue's own outcome, that id alone decides, conditionId and index are
 * not compared, and a buy cannot match.
 */
export function quoteMatchesSelection(quote: AggQuote, selection: TradeSelection): boolean {
  if (selection.venueMarketOutcomeId) {
    return (
      selection.side === 'sell' && quote.venueMarketOutcomeId === selection.venueMarketOutcomeId
    );
  }
  return (
    sameText(quote.conditionId, selection.conditionId) &&
    quote.outcomeIndex === selection.outcomeIndex
  );
}

/**
 * Holds a quote to the one position being sold: same venue, same outcome, enough sellable shares
 * and a single fill in the same venue market. The fill may be smaller than requested but not
 * larger, and must equal the estimated shares.
 */
export function positionExitQuoteMatches(quote: AggQuote, selection: TradeSelection): boolean {
  const { venue, venueMarketOutcomeId } = selection;
  if (selection.side !== 'sell' || !venueMarketOutcomeId || venue === 'all') return false;
  if (quote.side !== 'sell' || quote.selectedVenue !== venue) return false;
  if (quote.venueMarketOutcomeId !== venueMarketOutcomeId) return false;

  const requested = tradeAmountAtomic(selection.amountUsd);
  // The sellable count may come as a number or text with an exponent, so it is normalised first.
  // An unusable count becomes null and refuses the quote on the next line.
  const sellable = tradeAmountAtomic(sellPositionAmount(quote.sellableShares) ?? '');
  if (requested === null || sellable === null || BigInt(sellable) < BigInt(requested)) return false;

  const fills = quote.quote?.fills;
  const fill = Array.isArray(fills) && fills.length === 1 ? fills[0] : undefined;
  if (fill?.venue !== venue || fill.venueMarketOutcomeId !== venueMarketOutcomeId) return false;
  if (!quote.venueMarketId || fill.venueMarketId !== quote.venueMarketId) return false;
  // Shares with more than six decimals convert to null here, so such a fill is refused instead of
  // being rounded.
  const filled = tradeAmountAtomic(String(fill.shares));
  return (
    filled !== null &&
    BigInt(filled) <= BigInt(requested) &&
    filled === tradeAmountAtomic(String(quote.quote?.estimatedShares))
  );
}

/**
 * Each check can only refuse, and the cash check stands last because a sale returns before it. The
 * same now serves readiness, expiry and balance, so they are judged at one moment.
 */
export function executableTrade(
  account: AggAccount,
  quote: AggQuote | null,
  selection: TradeSelection,
  now = Date.now(),
): boolean {
  const side = selection.side ?? 'buy';
  if (!executionReady(account, now) || !quote?.quoteId || quote.source !== 'agg') return false;
  if (quote.executable !== true || quote.previewOnly !== false) return false;
  if (quote.status !== 'quoted' || quote.providerStatus !== 'ok' || quote.side !== side)
    return false;
  if (!quoteMatchesSelection(quote, selection)) return false;
  // This adds to the match above: a selection marked as a position exit has to pass both.
  if (selection.positionExit && !positionExitQuoteMatches(quote, selection)) return false;
  if (quote.selectedVenue !== selection.venue) return false;
  const amount = tradeAmountAtomic(selection.amountUsd);
  // Both sides are atomic text, so the quote must have been priced for exactly the amount now
  // selected.
  if (amount === null || quote.amountAtomic !== amount) return false;
  // The negated comparison also refuses NaN, and a quote that expires exactly at now is already
  // too old.
  if (typeof quote.expiresAtMs !== 'number' || !(quote.expiresAtMs > now)) return false;
  if (side === 'sell') return true;
  const spendable = spendableBalance(account, now);
  // With managed funds of unknown availability the server checks the cash itself.
  return spendable === null
    ? Boolean(account.managedFunds)
    : Number(selection.amountUsd) <= spendable;
}

/**
 * The order sets the priority: a message about the region beats both flags, and the request limit
 * shows only when neither flag is set.
 */
export function lockedTradeLabel(
  message: string | null,
  { restricted, notReady, fallback }: { restricted: boolean; notReady: boolean; fallback: string },
): string {
  if (/region/i.test(message ?? '')) return 'Unavailable in your region';
  if (restricted) return 'Account restricted';
  if (notReady) return 'Verify trading funds';
  if (/\btoo many (quote )?requests\b/i.test(message ?? '')) return 'Too many quotes — wait';
  return fallback;
}

/** The side that is held, where the market has two and one alone has that name. */
export function heldOutcomeIndex(
  outcomes: readonly { name: string; outcomeIndex?: number }[] | null | undefined,
  name: string,
): SideIndex | null {
  if (outcomes?.length !== 2) return null;
  const [held, ...others] = outcomes.filter((outcome) => sameText(outcome.name, name));
  return held && others.length === 0 ? sideIndexOf(held, outcomes.indexOf(held)) : null;
}

/**
 * Both the position and the market must carry the given conditionId; otherwise the index could
 * point into the outcomes of a different market.
 */
export function sellOutcomeHint(
  conditionId: string,
  position: { conditionId: string; outcome?: string | null },
  market: { conditionId: string; outcomes: readonly { name: string }[] } | null,
): SideIndex | null {
  if (!market || !position.outcome) return null;
  if (!sameText(position.conditionId, conditionId) || !sameText(market.conditionId, conditionId))
    return null;
  return heldOutcomeIndex(market.outcomes, position.outcome);
}

type Refusal = { status?: unknown; code?: unknown };

/**
 * Status and code count as a pair, so a listed code under another status is not final.
 */
const DEFINITE_REFUSALS: readonly [status: number, code: string][] = [
  [409, 'AGG_QUOTE_EXPIRED'],
  [409, 'AGG_INSUFFICIENT_FUNDS'],
  [404, 'AGG_QUOTE_NOT_FOUND'],
];

/**
 * This pair is absent from DEFINITE_REFUSALS, so isDefiniteRefusal answers false for it and
 * callers have to ask for it separately.
 */
export function isRegionRefusal({ status, code }: Refusal): boolean {
  return status === 409 && code === 'AGG_VENUE_REGION_RESTRICTED';
}

/**
 * Status 429 is final whatever its code.
 */
export function isDefiniteRefusal({ status, code }: Refusal): boolean {
  return (
    status === 429 ||
    DEFINITE_REFUSALS.some((refusal) => refusal[0] === status && refusal[1] === code)
  );
}
