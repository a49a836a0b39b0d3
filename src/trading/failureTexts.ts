/*
 * Turns failure statuses and codes into the sentences a person reads, with one table for the
 * trading provider's statuses and one for the server's codes. Codes that call for the same advice
 * point to one shared constant, so an edit to that constant changes the text for each of them. The
 * constants have to stand above the server table, because its object literal reads them as the
 * module loads. A code without an entry yields undefined in spite of the `string` value type, so a
 * lookup needs its own fallback.
 */
import { OPERATION_PENDING_MESSAGE } from '../money/texts';

/** By the trading provider's own statuses. */
export const PROVIDER_STATUS_COPY: Readonly<Record<string, string>> = {
  geo_blocked: 'Venue restricted for this quote',
  insufficient_balance: 'Execution balance is not verified in this preview',
  insufficient_depth: 'This amount can’t be filled right now.',
  no_orderbooks: 'No order book available',
  insufficient_input_amount: 'Amount too small. Minimum unavailable.',
  min_order_size_violated: 'Below venue minimum. Minimum unavailable.',
  outcome_ambiguous: 'The outcome match is not confirmed',
  market_inactive: 'This market is not active',
  engine_unavailable: 'Quote provider is temporarily unavailable',
  solver_error: 'Quote provider could not compute a route',
  infeasible: 'No route can fill this amount right now',
  checker_rejected: 'The provider could not confirm a route for this amount',
  invalid_input: 'The provider did not accept this amount or outcome',
  insufficient_position: 'Not enough shares are available to sell',
  no_bids_above_min_price: 'No buyers are bidding above the minimum price',
};

/**
 * Shared by REQUEST_TOO_LARGE, AGG_INVALID_REQUEST and AGG_INVALID_INPUT, where the request itself
 * was turned down. VALIDATION_FAILED keeps a separate text because it can point to the amount or
 * venue.
 */
export const NOT_ACCEPTED = 'The trade details were not accepted. Refresh the quote and try again.';
/**
 * Stands for both AGG_PILOT_ACCOUNT_REQUIRED and AGG_EXECUTION_NOT_READY. It speaks of the
 * account, so the two region codes have sentences of their own and must not be pointed here.
 */
const NOT_ENABLED =
  'Trading isn’t enabled for this account yet. You can still browse markets and prices.';
/**
 * TRADING_HALTED and MONEY_HALTED both end here, so the wording has to hold for either halt and
 * doesn't tell them apart.
 */
const PAUSED = 'Trading is temporarily paused. Please check again shortly.';
/**
 * For ACCOUNT_STATUS_UNAVAILABLE and its AGG_ twin. The check gave no answer, so the text must not
 * suggest that the account is restricted.
 */
const STATUS_UNKNOWN = 'Your account status could not be checked. Please try again.';
/**
 * Asks the person to do something, unlike the balance texts below, which report a check that
 * failed. AGG_FUNDING_UNVERIFIED and AGG_FUNDING_NOT_ACTIVE use it.
 */
export const VERIFY_BALANCE = 'Verify your existing balance to activate trading.';
/**
 * Five codes share this one, from AGG_FUNDING_VERIFICATION_UNAVAILABLE to INVALID_FUNDING_TTL.
 * Unavailable and invalid evidence read the same to the person, since the advice is the same:
 * refresh, then retry.
 */
export const BALANCE_UNVERIFIED =
  'Your trading balance could not be verified. Refresh your balance and try again.';
/**
 * Sends the person to the previous trade first, for stale evidence, missing cash coverage and an
 * unverified reservation. AGG_INSUFFICIENT_FUNDS gives similar advice but states that the balance
 * changed, which these three codes can't claim.
 */
const BALANCE_UNCONFIRMED =
  'Your available balance could not be confirmed for this trade. Check the previous trade, then try again.';
/**
 * Serves the code with and without the AGG_ prefix. AGG_LIMIT_EXPIRED is another matter: there the
 * order's own end time has passed, and refreshing a quote wouldn't help.
 */
const EXPIRED = 'This quote expired. Refresh for current prices.';
/**
 * Points to the order activity and not to another try, because a trade has already been submitted.
 * Both AGG_IDEMPOTENCY_CONFLICT and AGG_CONFLICT lead here.
 */
const CONFLICT = 'This trade conflicts with one already submitted. Check your order activity.';
/**
 * Tells of an incomplete check, not of missing positions, for AGG_POSITION_CENSUS_INCOMPLETE and
 * AGG_POSITION_IDENTITY_UNAVAILABLE. The matching failure for pending orders has its own sentence
 * in the table.
 */
const POSITIONS_UNCHECKED = 'Your positions could not be fully checked. Try again shortly.';

/** By the codes of the server. */
export const QUOTE_ERROR_COPY: Readonly<Record<string, string>> = {
  AGG_EXECUTION_UNAVAILABLE: 'Murn’s trading service didn’t respond. Try again in a moment.',
  AGG_UNAVAILABLE: 'Murn’s trading service had a problem. Try again in a moment.',
  AGG_PROVIDER_UNAVAILABLE:
    'The trading provider isn’t responding right now. Try again in a moment.',
  AGG_INVALID_RESPONSE:
    'The trading provider sent an answer Murn could not check. Try again in a moment.',
  AGG_IDENTITY_MISMATCH:
    'The trading provider’s answer didn’t match this trade. Check your order activity before trying again.',
  AGG_MARKET_LOOKUP_UNAVAILABLE:
    'This market could not be looked up right now. Try again in a moment.',
  REQUEST_TIMEOUT: 'Murn didn’t respond in time. Check your connection, then try again.',
  RATE_LIMITED: 'Requests are temporarily unavailable. Try again shortly.',
  AUTH_UNAVAILABLE: 'Your sign-in could not be checked right now. Try again shortly.',
  REQUEST_TOO_LARGE: NOT_ACCEPTED,
  AGG_INVALID_REQUEST: NOT_ACCEPTED,
  AGG_INVALID_INPUT: NOT_ACCEPTED,
  AGG_CLIENT_IP_UNAVAILABLE:
    'Murn couldn’t confirm your connection’s location, which trading requires. Check your internet connection, then try again.',
  AGG_PILOT_ACCOUNT_REQUIRED: NOT_ENABLED,
  AGG_EXECUTION_NOT_READY: NOT_ENABLED,
  GEO_RESTRICTED: 'Murn isn’t available in your region.',
  AGG_VENUE_REGION_RESTRICTED: 'This venue is not available in your region.',
  TRADING_HALTED: PAUSED,
  MONEY_HALTED: PAUSED,
  ACCOUNT_STATUS_UNAVAILABLE: STATUS_UNKNOWN,
  AGG_ACCOUNT_STATUS_UNAVAILABLE: STATUS_UNKNOWN,
  UNAUTHORIZED: 'Sign in to preview prices.',
  PRIVY_ACCESS_TOKEN_REQUIRED: 'Your sign-in has expired. Sign in again to trade.',
  AGG_WALLETS_PREPARING: 'Your trading wallets are still being set up. Try again in a minute.',
  AGG_EXISTING_WALLETS_REQUIRED:
    'Your Murn wallets need to finish setting up before you can trade. Try again shortly.',
  AGG_WALLET_MISMATCH:
    'Your trading wallets could not be matched to your account. Contact support before trading.',
  AGG_FUNDING_UNVERIFIED: VERIFY_BALANCE,
  AGG_FUNDING_NOT_ACTIVE: VERIFY_BALANCE,
  AGG_FUNDING_VERIFICATION_UNAVAILABLE: BALANCE_UNVERIFIED,
  AGG_FUNDING_EVIDENCE_INVALID: BALANCE_UNVERIFIED,
  AGG_MANAGED_CASH_INVALID: BALANCE_UNVERIFIED,
  INVALID_FUNDING_EVIDENCE: BALANCE_UNVERIFIED,
  INVALID_FUNDING_TTL: BALANCE_UNVERIFIED,
  AGG_INSUFFICIENT_FUNDS:
    'Your available balance changed before this trade was accepted. Check the previous trade, then refresh your balance.',
  AGG_FUNDING_EVIDENCE_STALE: BALANCE_UNCONFIRMED,
  AGG_CASH_COVERAGE_UNAVAILABLE: BALANCE_UNCONFIRMED,
  AGG_RESERVATION_UNVERIFIED: BALANCE_UNCONFIRMED,
  AGG_QUOTE_UNAVAILABLE: 'Prices are temporarily unavailable. Try again.',
  AGG_QUOTE_INVALID: 'The provider could not return a reliable quote. Try again.',
  AGG_QUOTE_NOT_FOUND: 'This quote is no longer available. Refresh for a new quote.',
  AGG_QUOTE_EXPIRED: EXPIRED,
  QUOTE_EXPIRED: EXPIRED,
  AGG_QUOTE_EXCEEDS_BUDGET: 'The price moved above your amount. Refresh the quote and try again.',
  AGG_OUTCOME_MISMATCH: 'This outcome no longer matches the market. Refresh and try again.',
  AGG_OUTCOME_UNAVAILABLE: 'This outcome isn’t available to trade right now.',
  MARKET_NOT_FOUND: 'This outcome is not available for quoting.',
  VALIDATION_FAILED: 'The amount or venue was not accepted.',
  AGG_UNSUPPORTED_PRECISION: 'That amount has too many decimal places. Enter a shorter amount.',
  AGG_IDEMPOTENCY_CONFLICT: CONFLICT,
  AGG_CONFLICT: CONFLICT,
  AGG_NOT_FOUND:
    'This quote or order is no longer available. Refresh the quote or check your order activity.',
  AGG_ORDER_NOT_FOUND: 'This order could not be found. Refresh your order activity.',
  AGG_ORDER_IDENTITY_MISMATCH:
    'This order does not match your saved trade. Check your order activity.',
  AGG_OPERATION_PENDING: OPERATION_PENDING_MESSAGE,
  AGG_LIMIT_ORDERS_UNAVAILABLE: 'Limit orders aren’t available yet.',
  AGG_LIMIT_EXPIRED: 'This limit order’s end time has passed. Choose a later time.',
  AGG_POSITION_EXIT_INVALID:
    'This exit could not be verified. Return to Portfolio and review the position again.',
  AGG_POSITION_NOT_OWNED:
    'This position is no longer available in your account. Refresh Portfolio.',
  AGG_INSUFFICIENT_POSITION:
    'The available shares have changed. Refresh the quote and enter a smaller amount.',
  AGG_EXIT_POSITION_UNAVAILABLE: 'This position is no longer open for selling. Refresh Portfolio.',
  AGG_EXIT_SELLABLE_UNAVAILABLE: 'Your available shares could not be verified. Try again shortly.',
  AGG_EXIT_ORDERS_PENDING:
    'An order is still pending. Check your order activity before selling this position.',
  AGG_EXIT_ORDER_CENSUS_INCOMPLETE:
    'Your pending orders could not be fully checked. Try again shortly.',
  AGG_POSITION_CENSUS_INCOMPLETE: POSITIONS_UNCHECKED,
  AGG_POSITION_IDENTITY_UNAVAILABLE: POSITIONS_UNCHECKED,
  AGG_REDEMPTION_INELIGIBLE:
    'This position isn’t eligible for a payout right now. Review it in Portfolio.',
  AGG_REDEMPTION_RECONCILIATION_REQUIRED:
    'This market has settled, so it can’t be traded here. Review your position in Portfolio.',
  AGG_REDEMPTION_IDENTITY_MISMATCH:
    'This redemption does not match your position. Refresh Portfolio.',
  AGG_REDEMPTION_CUSTODY_UNSUPPORTED:
    'This position can’t be paid out through Murn yet. Review it in Portfolio.',
  AGG_REDEMPTION_CHAIN_UNAVAILABLE:
    'Payouts for this position aren’t available right now. Try again later.',
};
