/*
 * Turns raw failures and market records into the few facts that the rest of the program may act
 * on: the smallest order, the venues left out, and whether trying again makes sense. Readers
 * return null when a required part is malformed, and do not repair it. The market's record and a
 * refused quote both lead to the same reader of minimum orders, so an amount has one form
 * whichever way it came.
 */
import { isConditionId } from '../lib/conditionId';
import { isOpaqueId } from '../lib/opaqueId';
import { fieldsOf, isRecord } from '../lib/record';
import { sameText } from '../lib/sameText';
import type { MinimumOrder, QuoteRefusal, RouteFallback, TradeSelection } from './quote';
import { canonicalDecimal } from './quoteState';
import { tradeAmountAtomic } from './tradeAmounts';
import { isNamedVenue, isVenueId } from './venueNames';

const RETRYABLE_STATUSES = ['engine_unavailable', 'solver_error'];
const MARKET_KINDS = ['binary', 'multi', 'game'];
export const TRANSIENT_QUOTE_CODES = [
  'AGG_EXECUTION_UNAVAILABLE',
  'AGG_UNAVAILABLE',
  'AGG_PROVIDER_UNAVAILABLE',
  'AGG_INVALID_RESPONSE',
  'AGG_MARKET_LOOKUP_UNAVAILABLE',
  'AUTH_UNAVAILABLE',
  'AGG_QUOTE_UNAVAILABLE',
  'RATE_LIMITED',
  'REQUEST_TIMEOUT',
];

function appliesTo(
  { venue, venueMarketOutcomeId }: MinimumOrder,
  selection: TradeSelection,
): boolean {
  // A selection without an outcome id accepts the order once the venue fits. With another outcome
  // id, the held ids can still make it fit, but just when all venues were asked.
  const onEveryVenue = selection.venue === 'all';
  if (!onEveryVenue && selection.venue !== venue) return false;
  const asked = selection.venueMarketOutcomeId;
  if (!asked || asked === venueMarketOutcomeId) return true;
  return onEveryVenue && selection.heldOutcomeIds?.includes(venueMarketOutcomeId) === true;
}

export function minimumOrderOf(raw: unknown, selection?: TradeSelection): MinimumOrder | null {
  if (!isRecord(raw) || raw.unit !== 'shares' || !isNamedVenue(raw.venue)) return null;
  const { venue, venueMarketOutcomeId, amount } = raw;
  if (!isOpaqueId(venueMarketOutcomeId) || venueMarketOutcomeId.trim() === '') return null;
  // Allows up to 12 whole digits and 6 decimals, with digits on both sides of the point: 5.25
  // passes, while .5, 5. and 1e3 do not.
  if (typeof amount !== 'string' || !/^\d{1,12}(?:\.\d{1,6})?$/.test(amount)) return null;
  // The pattern lets 0.0 through; the conversion is what turns it away.
  if (tradeAmountAtomic(amount) === null) return null;
  const order: MinimumOrder = {
    venue,
    venueMarketOutcomeId,
    amount: canonicalDecimal(amount),
    unit: 'shares',
  };
  // Without a selection the order is read for its form alone, as refusedQuote does; with one, it
  // must also apply to it.
  return !selection || appliesTo(order, selection) ? order : null;
}

const isVenueMarketId = (value: unknown) =>
  isOpaqueId(value) && !/\s/.test(value) && value !== '.' && value !== '..';

/**
 * Returns null both when nothing fits and when two or more rows do, so a duplicate is never
 * settled by list order.
 */
const only = <T>(list: readonly T[], fits: (row: T) => boolean): T | null => {
  const [found, another] = list.filter(fits);
  return found === undefined || another !== undefined ? null : found;
};

/** The smallest order that the market's own record names for the selected outcome. */
export function marketMinimumOrderOf(
  detail: unknown,
  selection: TradeSelection,
): MinimumOrder | null {
  const isSelected = (id: unknown) => isConditionId(id) && sameText(id, selection.conditionId);
  if (!isRecord(detail) || !isSelected(detail.conditionId)) return null;
  const { kind, minimumOrders, outcomes, event } = detail;
  if (!MARKET_KINDS.some((known) => known === kind)) return null;
  if (!Array.isArray(minimumOrders) || !Array.isArray(outcomes)) return null;

  const entry: unknown = only(
    minimumOrders,
    (row) =>
      isRecord(row) && isSelected(row.conditionId) && row.outcomeIndex === selection.outcomeIndex,
  );
  if (!isRecord(entry) || entry.venue !== 'polymarket' || !isVenueMarketId(entry.venueMarketId))
    return null;
  const { tokenId } = entry;
  // A decimal number without leading zeros, of at most 78 digits. It stays text, because a number
  // would lose digits at that length.
  if (typeof tokenId !== 'string' || !/^(?:0|[1-9]\d{0,77})$/.test(tokenId)) return null;

  const marketCount = isRecord(event) ? event.marketCount : null;
  // In an event of several markets an outcome row carries a condition id; otherwise it carries the
  // token id. A multi market whose event counts one market, or has no whole count, is read the
  // second way.
  const isOneOfMany = kind === 'multi' && Number.isInteger(marketCount) && Number(marketCount) > 1;
  const named = only(outcomes, (outcome) => {
    const id = isRecord(outcome) ? outcome.id : null;
    return isOneOfMany ? isSelected(id) : id === tokenId;
  });
  // The outcome row just proves that the entry belongs to this market. The amount comes from the
  // entry, which must still pass the selection's venue and outcome rules.
  return named === null ? null : minimumOrderOf(entry, selection);
}

export function routeFallbackOf(raw: unknown): RouteFallback | null {
  if (!isRecord(raw) || raw.reason !== 'unfundable_route') return null;
  const { reason, used, excludedVenues } = raw;
  if (typeof used !== 'boolean' || !Array.isArray(excludedVenues)) return null;
  // Unknown names and the word all are dropped without rejecting the rest, and the set keeps one
  // of each: kalshi, all, kalshi becomes kalshi.
  const venues = excludedVenues.filter(isVenueId).filter((venue) => venue !== 'all');
  return { reason, used, excludedVenues: [...new Set(venues)] };
}

export function refusedQuote(failure: unknown): QuoteRefusal | null {
  if (!isRecord(failure) || failure.status !== 409 || failure.code !== 'AGG_QUOTE_UNAVAILABLE')
    return null;
  const details = fieldsOf(failure.details);
  const status = details.providerStatus;
  // Just lower-case letters and underscores count as a status. "Solver error" becomes null, and a
  // null status is never retryable.
  const providerStatus =
    typeof status === 'string' && /^[a-z_]{1,64}$/.test(status) ? status : null;
  // A minimum order that arrives with another status is ignored. When there is none, the spread
  // below adds no key at all, so callers see it as absent and not as null.
  const minimumOrder =
    providerStatus === 'min_order_size_violated' ? minimumOrderOf(details.minimumOrder) : null;
  return {
    providerStatus,
    retryable: providerStatus !== null && RETRYABLE_STATUSES.includes(providerStatus),
    routeFallback: routeFallbackOf(details.routeFallback),
    ...(minimumOrder && { minimumOrder }),
  };
}

/**
 * The order of the tests decides. An abort comes first, because it has no status and would
 * otherwise pass as a lost connection. A missing or zero status means that no answer came, which
 * may pass.
 */
export function isTransientQuoteFailure(failure: unknown): boolean {
  if (!isRecord(failure)) return true;
  const { name, status, code } = failure;
  if (name === 'AbortError') return false;
  if (typeof status !== 'number' || status === 0) return true;
  // This settles every other status below 500 before the code is read, so RATE_LIMITED with 429 is
  // not transient, but with 503 it is.
  if (status < 500) return false;
  return (
    typeof code !== 'string' || /^HTTP_5\d\d$/.test(code) || TRANSIENT_QUOTE_CODES.includes(code)
  );
}
