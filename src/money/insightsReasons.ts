/*
 * Turns a reason code into a sentence for the user. The table pairs known codes with their text,
 * and the function at the end looks a code up there. The keys have to match the incoming codes
 * letter for letter, so renaming one here sends its code to the general sentence. Some codes share
 * a text, such as LEGACY_HISTORY_PARTIAL and NATIVE_HISTORY_PARTIAL, so code that must tell cases
 * apart has to compare codes, not sentences. A reason does not by itself mean that no figure is
 * shown: PERIOD_START_PRICE_UNAVAILABLE, for one, says that realized P&L still is.
 */
import { own } from '../lib/record';

/** Why a figure is missing, by the server's code. */
const REASONS: Record<string, string> = {
  CLOSED_COST_BASIS_UNAVAILABLE: 'Closed-trade cost basis is not available yet.',
  CASH_FLOW_BASELINE_UNAVAILABLE: "Percentage returns aren't available for this account yet.",
  PERIOD_PNL_UNAVAILABLE: 'No recorded baseline covers this full period yet.',
  FILL_TIMESTAMPS_UNAVAILABLE: 'The provider does not report fill times for this period.',
  EXACT_FILL_COST_UNAVAILABLE: 'Some fills are missing their executed dollar amount.',
  RECORDED_BUY_COST_UNAVAILABLE: 'Recorded fills are insufficient to calculate return on buy cost.',
  CLOSED_RESULTS_UNAVAILABLE: 'No closed position has a verifiable recorded result yet.',
  PARTIAL_CLOSED_RESULTS: 'Some closed-position results are unavailable.',
  ORDER_TIMESTAMPS_UNAVAILABLE: 'Some orders are missing a valid creation time.',
  CACHED_POSITION_PRICES:
    'Last available provider prices; live quotes are unavailable for some positions.',
  TRADE_PNL_HISTORY_INCOMPLETE:
    'Some positions or trades lack enough data to estimate all-time trading P&L.',
  POSITION_PRICES_UNAVAILABLE: 'Some positions do not have a reliable current price.',
  POSITION_COST_BASIS_UNAVAILABLE: 'The provider is missing the purchase cost for some positions.',
  REALIZED_PNL_INCOMPLETE: 'The provider has not reported complete P&L for closed trades.',
  EXACT_FILL_DETAILS_UNAVAILABLE: 'Some trades are missing their filled amount or purchase cost.',
  NO_RECORDED_FILL: 'No executed trade has been recorded for this order.',
  NUMERIC_RANGE_UNSUPPORTED: 'The recorded amounts are outside the supported calculation range.',
  ORDER_HISTORY_INCOMPLETE: 'Some past trades could not be loaded.',
  POSITION_HISTORY_INCOMPLETE: 'The recorded trades do not cover this entire position.',
  POSITION_COST_BASIS_MISMATCH: 'The recorded purchase costs do not match this position.',
  POSITION_QUANTITY_MISMATCH: 'The recorded trades do not match the shares in this position.',
  TRADE_COST_BASIS_UNAVAILABLE: 'The purchase cost for these sold shares is unavailable.',
  TRADE_FILL_PENDING: 'The trade’s final filled amount is still being confirmed.',
  TRADE_HISTORY_CONFLICT: 'The provider returned conflicting records for this trade.',
  TRADE_IDENTITY_UNAVAILABLE: 'This trade could not be matched to a position.',
  TRADE_SEQUENCE_UNAVAILABLE:
    'The available trade times do not show which purchases preceded this sale.',
  POSITION_MIGRATION_PENDING: 'Position accounting is still being reconciled.',
  HISTORY_ACCUMULATING:
    'History begins with your first complete observation. More points appear as you return.',
  HISTORICAL_EQUITY_UNAVAILABLE: 'No recorded P&L history is available yet.',
  HISTORY_STORAGE_UNAVAILABLE: 'Saved performance history is temporarily unavailable.',
  LEGACY_HISTORY_PARTIAL: 'Partial history · some balances unavailable.',
  LEGACY_HISTORY_COVERAGE_UNKNOWN: 'History coverage unverified.',
  NATIVE_HISTORY_PARTIAL: 'Partial history · some balances unavailable.',
  HISTORY_SCAN_LIMIT: 'History is incomplete. Totals that need the missing pages are unavailable.',
  CONFLICTING_HISTORY: 'Some provider totals don’t match. Refresh to check again.',
  INVALID_HISTORY_CURSOR: 'The provider returned an incomplete history.',
  PROVIDER_HISTORY_UNAVAILABLE: 'Some provider history could not be loaded. Please refresh.',
  PROVIDER_BALANCES_UNAVAILABLE: 'Provider P&L totals could not be loaded. Please refresh.',
  AGG_PNL_UNAVAILABLE: "Your P&L couldn't be loaded. Pull to refresh.",
  AGG_PNL_DAY_PENDING: "Today's figures are still updating. Pull to refresh in a minute.",
  PERIOD_START_PRICE_UNAVAILABLE:
    'A price at the start of this period is unavailable, so only realized P&L is shown.',
  PERIOD_HOLDINGS_UNAVAILABLE: 'Your holdings at the start of this period could not be worked out.',
  PERIOD_COST_BASIS_UNAVAILABLE:
    'The purchase cost of a position held at the start of this period is unavailable.',
  REDEMPTION_HISTORY_UNAVAILABLE: 'Payout history could not be loaded. Please refresh.',
  NO_SETTLED_RESULTS: 'No position settled in this period.',
  AGG_PNL_REFRESH_PENDING: 'A recent sale or payout can take a few minutes to appear in your P&L.',
  PERIOD_SETTLEMENT_UNCERTAIN:
    "A recently settled market can't be placed in this period yet, so only realized P&L is shown.",
};

/**
 * Null, undefined and an empty code give an empty string, so a caller can test the result to learn
 * whether there is a reason at all. The lookup goes through `own` and not plain indexing, because
 * an object literal inherits names such as 'constructor', which would index to a function. A code
 * outside the table gets the general sentence, so the raw code never reaches the reader. For
 * example, 'NO_SETTLED_RESULTS' gives "No position settled in this period.", while
 * 'no_settled_results' gives "This metric could not be verified.", as the match is exact.
 */
export const insightsReason = (code?: string | null): string =>
  code ? (own(REASONS, code) ?? 'This metric could not be verified.') : '';
