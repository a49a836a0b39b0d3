/*
 * Carries trading from quote to order, along with balances, insights, redemptions and withdrawals.
 * Quotes are checked locally and then posted; orders go through submit, which adds the idempotency
 * key and trace fields. Each money request that has a resolve counterpart shares its id and key
 * with it, so callers must hold on to both until the outcome is known. The one piece of shared
 * state is a short list of insight snapshots, filled by getAggInsights and read per user.
 */
import { asSent } from '../../lib/reader';
import { isRecord } from '../../lib/record';
import { type AggAccount, readAggAccount } from '../../money/evidence';
import type { ComparisonRequest, TradeSelection } from '../../money/quote';
import { tradeAmountAtomic } from '../../money/tradeAmounts';
import { quotingVenues } from '../../money/venueNames';
import type { LegacyWithdrawalRequest, WithdrawalPreviewRequest } from '../../money/withdrawals';
import { ApiError } from '../apiError';
import { failingAs, get, movingMoney, post } from '../calls';
import { type Path, path } from '../path';
import { quoteBudget } from '../quoteBudget';
import { type InsightsSnapshot, type InsightsTimeframe, readInsights } from '../records/insights';
import {
  type LegacyBalance,
  readLegacyBalance,
  readOrderReply,
  readOrders,
} from '../records/trading';
import type { RequestOptions } from '../request';
import { type TradeTraceFields, tradeTraceIntent } from '../tradeTrace';

/**
 * Besides the venues that quote, "all" is accepted as a choice, so code reading this list can't
 * treat each entry as a single venue.
 */
export const BUY_QUOTE_VENUES: readonly string[] = ['all', ...quotingVenues];
export const WITHDRAWAL_REQUEST_TIMEOUT_MS = 45_000;
export const LEGACY_PORTFOLIO_RETIRED = true;

/**
 * In basis points, so 100 allows one percent. Quotes, position exits and comparisons all send this
 * value, which keeps their prices comparable.
 */
export const slippageBps = 100;
/**
 * The limit covers all users together, not each user.
 */
const MAX_SNAPSHOTS = 4;

/**
 * Gives local refusals the same error type and a 400 status, so callers can handle them like a
 * refusal from the server.
 */
const refused = (message: string) => new ApiError(400, 'VALIDATION_FAILED', message);

/**
 * Merges instead of replacing: trace fields already in the options are kept, and those given here
 * win where both name the same field. Undefined options are fine, as spreading undefined adds
 * nothing.
 */
const traced = (options: RequestOptions | undefined, fields: TradeTraceFields): RequestOptions => ({
  ...options,
  trace: { ...options?.trace, ...fields },
});

/**
 * Converts the dollar amount once for quotes and comparisons alike. Any falsy result is refused
 * here, before a request goes out.
 */
function quotedAmount(selection: ComparisonRequest): string {
  const amountAtomic = tradeAmountAtomic(selection.amountUsd);
  if (!amountAtomic) throw refused('Enter a valid trade amount.');
  return amountAtomic;
}

/**
 * Serves sells as well as buys; side falls back to buy. The checks run before any request, and
 * since the function is async each refusal arrives as a rejected promise.
 */
export async function getBuyQuote(
  selection: TradeSelection,
  signal?: AbortSignal,
): Promise<unknown> {
  const { conditionId, outcomeIndex, venue, venueMarketOutcomeId } = selection;
  const side = selection.side ?? 'buy';
  const amountAtomic = quotedAmount(selection);
  // An outcome id names something already held, so it makes sense only for a sell. With side left
  // out, the default of buy leads to a refusal here.
  if (venueMarketOutcomeId && side !== 'sell') throw refused('Choose a held outcome to sell.');
  if (selection.positionExit) {
    // An exit must name one held outcome at one venue, so "all" is refused even though ordinary
    // quotes accept it.
    if (side !== 'sell' || !venueMarketOutcomeId || venue === 'all') {
      throw refused('Open a specific held venue position from Portfolio.');
    }
    // Counted after the checks, so a refused selection doesn't use up any of the quote budget.
    quoteBudget.note();
    // Neither side nor venue is sent: this address serves exits alone, and the outcome id
    // identifies the position.
    const exit = { venueMarketOutcomeId, amountAtomic, slippageBps };
    return post(path`/api/agg/position-exits/quotes`, asSent, exit, { signal });
  }
  if (!BUY_QUOTE_VENUES.includes(venue)) {
    throw refused('Choose a supported trading venue.');
  }
  quoteBudget.note();
  // A held outcome id takes the place of the condition and index pair; the two forms aren't sent
  // together.
  const target = venueMarketOutcomeId ? { venueMarketOutcomeId } : { conditionId, outcomeIndex };
  const order = { ...target, side, amountAtomic, venue, slippageBps };
  return post(path`/api/agg/quotes`, asSent, order, { signal });
}

/**
 * Compares buys only, with side fixed and no venue sent, so it can't be used to price a sell.
 */
export async function getVenueComparisons(
  selection: ComparisonRequest,
  signal?: AbortSignal,
): Promise<unknown> {
  const { conditionId, outcomeIndex } = selection;
  const amountAtomic = quotedAmount(selection);
  const order = { conditionId, outcomeIndex, side: 'buy', amountAtomic, slippageBps };
  return post(path`/api/agg/quotes/compare`, asSent, order, { signal });
}

/** Sends money's way: always under its key, and followed past the time limit. */
const submit = (
  to: Path,
  body: unknown,
  idempotencyKey: string,
  fields: TradeTraceFields,
  options?: RequestOptions,
) =>
  post(to, asSent, body, {
    ...movingMoney(idempotencyKey, traced(options, fields)),
    lateTradeReply: true,
  });

/**
 * The quote id goes out twice, in the body for the server and in the trace fields. The key comes
 * from the caller, who needs the same one for resolveAggTradeIntent.
 */
export const placeAggOrder = (quoteId: string, key: string, options?: RequestOptions) =>
  submit(path`/api/agg/orders`, { quoteId }, key, { operation: 'order.submit', quoteId }, options);
export const placeAggPositionExit = (quoteId: string, key: string, options?: RequestOptions) =>
  submit(
    path`/api/agg/position-exits`,
    { quoteId },
    key,
    { operation: 'exit.submit', quoteId },
    options,
  );
/**
 * Asks what became of an earlier submission, so quoteId and key must be those of that submission;
 * a fresh key would not refer to it.
 */
export const resolveAggTradeIntent = (quoteId: string, key: string, options?: RequestOptions) =>
  submit(
    path`/api/agg/order-intents/resolve`,
    { quoteId },
    key,
    { operation: 'order.resolve', quoteId },
    options,
  );
/**
 * The body is opaque here and may hold no quote id, so the trace reference is derived from the key
 * instead.
 */
export const resolveAggLimitIntent = (body: unknown, key: string, options?: RequestOptions) =>
  submit(
    path`/api/agg/limit-order-intents/resolve`,
    body,
    key,
    { operation: 'limit.resolve', intentRef: tradeTraceIntent(key) },
    options,
  );

export const getAggOrder = (orderId: string, options?: RequestOptions) =>
  get(
    path`/api/agg/orders/${orderId}`,
    readOrderReply,
    traced(options, { operation: 'order.poll', orderId }),
  );
export const getAggOrders = () => get(path`/api/agg/orders`, readOrders);
/**
 * Takes no options from the caller, so traced starts from undefined and the request carries just
 * its trace fields.
 */
export const cancelAggOrder = (orderId: string) =>
  post(
    path`/api/agg/orders/${orderId}/cancel`,
    readOrderReply,
    {},
    traced(undefined, { operation: 'order.cancel', orderId }),
  );
export const getAggPositions = () => get(path`/api/agg/positions`, asSent);

export const getLegacyBalance = (userId: string, options?: RequestOptions) =>
  get(path`/api/users/${userId}/balance`, readLegacyBalance, options);
export const getOrder = (userId: string, orderId: string, options?: RequestOptions) =>
  get(
    path`/api/users/${userId}/orders/${orderId}`,
    readOrderReply,
    traced(options, { operation: 'legacy.poll', orderId }),
  );
/**
 * Fills in a missing id from orderId, so an order with only orderId "a1" comes out with id "a1" as
 * well. An id that is present is kept, and the rest of the reply passes through.
 */
export async function getUserOrders(userId: string, limit = 50) {
  const read = failingAs('INVALID_ORDERS', 'Orders are temporarily unavailable.', readOrders);
  const reply = await get(path`/api/users/${userId}/orders${{ limit }}`, read);
  const orders = reply.orders.map((order) => ({ ...order, id: order.id ?? order.orderId }));
  return { ...reply, orders };
}
export const getBalanceHistory = (userId: string, range = 'MAX') =>
  get(path`/api/users/${userId}/balance-history${{ range }}`, asSent);
export const getPortfolio = (userId: string, timeframe = 'lifetime', options?: RequestOptions) =>
  get(path`/api/users/${userId}/portfolio${{ timeframe }}`, asSent, options);
/**
 * Builds its options without submit, so it has the key and a trace but not the lateTradeReply flag
 * that the agg orders get.
 */
export const placeOrder = (body: unknown, idempotencyKey: string) =>
  post(
    path`/api/orders`,
    asSent,
    body,
    traced(movingMoney(idempotencyKey), { operation: 'legacy.submit' }),
  );
export const getSellPreview = (userId: string, conditionId: string, outcome?: string) =>
  get(
    path`/api/users/${userId}/positions/${conditionId}/sell-preview${{ shares: 'all', outcome }}`,
    asSent,
  );

/**
 * Lives as long as the module and holds snapshots of different users side by side, so reads should
 * go through positionSnapshotsFor.
 */
let snapshots: InsightsSnapshot[] = [];

/**
 * Replies that don't fit are ignored without an error, so remembering can't make a successful read
 * fail. Source, timeframe, user, a parseable date and both lists must be in place.
 */
export function rememberPositionSnapshot(reply: InsightsSnapshot): void {
  if (!isRecord(reply) || reply.source !== 'agg' || reply.timeframe !== 'lifetime') return;
  if (typeof reply.userId !== 'string' || Number.isNaN(Date.parse(reply.observedAt))) return;
  if (!Array.isArray(reply.positions) || !Array.isArray(reply.orders)) return;
  // Remembering the same object again moves it to the end: a, b, c, d with b again becomes a, c,
  // d, b. A new e then pushes out a. Sameness is by identity, so two equal replies take two
  // places.
  snapshots = [...snapshots.filter((held) => held !== reply), reply].slice(-MAX_SNAPSHOTS);
}

/**
 * Gives the snapshots in the order they were last remembered, oldest first, or an empty list for a
 * user with none.
 */
export const positionSnapshotsFor = (userId: string) =>
  snapshots.filter((snapshot) => snapshot.userId === userId);

export async function getAggInsights(
  timeframe: InsightsTimeframe = 'lifetime',
  options?: RequestOptions,
): Promise<InsightsSnapshot> {
  const reply = await get(path`/api/agg/insights${{ timeframe }}`, readInsights, options);
  // Other timeframes are returned but not remembered, matching the check inside
  // rememberPositionSnapshot.
  if (timeframe === 'lifetime') rememberPositionSnapshot(reply);
  return reply;
}
/** A server that doesn't know the contract yet answers with a single snapshot. */
export const getAggInsightsBundle = (options?: RequestOptions) =>
  get(path`/api/agg/insights${{ timeframe: 'lifetime', contract: 2 }}`, asSent, options);

export const getAggAccount = (options?: RequestOptions) =>
  get(path`/api/agg/account`, readAggAccount, options);
export const verifyAggFunding = (options?: RequestOptions) =>
  post(path`/api/agg/funding/verify`, readAggAccount, {}, options);

/**
 * Guards against a balance that belongs to another account, for instance after a switch of user. A
 * missing balance fails the same way, with a plain Error and not an ApiError.
 */
export async function ownedLegacyBalance(
  userId: string,
  options?: RequestOptions,
): Promise<LegacyBalance> {
  const balance = await getLegacyBalance(userId, options);
  if (balance?.userId === userId) return balance;
  throw new Error('Balance account did not match. Refresh your account.');
}

/**
 * Succeeds only when the authority is agg and no reason is given; agg together with a reason still
 * counts as a failure.
 */
export async function refreshActivatedAccount(options?: RequestOptions): Promise<AggAccount> {
  const account = await verifyAggFunding(options);
  const { authority, reason } = account;
  if (authority === 'agg' && !reason) return account;
  throw new ApiError(
    503,
    typeof reason === 'string' && reason ? reason : 'FUNDING_VERIFICATION_REQUIRED',
    'Trading funds could not be refreshed. Please try again.',
  );
}

/**
 * The ownership check comes first, so no verification is posted for a mismatched account. Null
 * means the balance isn't under agg authority and nothing was refreshed; it isn't an error.
 */
export async function refreshAggFunding(
  userId: string,
  options?: RequestOptions,
): Promise<AggAccount | null> {
  const { fundingAuthority } = await ownedLegacyBalance(userId, options);
  return fundingAuthority === 'agg' ? refreshActivatedAccount(options) : null;
}

export const createAggRedemption = (
  venueMarketOutcomeIds: string[],
  idempotencyKey: string,
  options?: RequestOptions,
) =>
  post(
    path`/api/agg/redemptions`,
    asSent,
    { venueMarketOutcomeIds },
    movingMoney(idempotencyKey, options),
  );
/**
 * Must be given the ids and key used for createAggRedemption, as both go out again in the same
 * form.
 */
export const resolveAggRedemptionIntent = (
  venueMarketOutcomeIds: string[],
  idempotencyKey: string,
  options?: RequestOptions,
) =>
  post(
    path`/api/agg/redemption-intents/resolve`,
    asSent,
    { venueMarketOutcomeIds },
    movingMoney(idempotencyKey, options),
  );
export const getAggRedemption = (id: string, options?: RequestOptions) =>
  get(path`/api/agg/redemptions/${id}`, asSent, options);
export const getAggRedemptions = (options?: RequestOptions) =>
  get(path`/api/agg/redemptions`, asSent, options);

/**
 * Moves no money, so it has no idempotency key, but it shares the longer time limit of the
 * withdrawal itself.
 */
export const previewAggWithdrawal = (request: WithdrawalPreviewRequest) =>
  post(path`/api/agg/withdrawals/preview`, asSent, request, {
    timeoutMs: WITHDRAWAL_REQUEST_TIMEOUT_MS,
  });
/**
 * Works from a preview id, so previewAggWithdrawal has to come first. The time limit is set after
 * the spread and therefore overrides any timeoutMs in the caller's options.
 */
export const createAggWithdrawal = (
  previewId: string,
  idempotencyKey: string,
  options?: RequestOptions,
) =>
  post(
    path`/api/agg/withdrawals`,
    asSent,
    { previewId },
    { ...movingMoney(idempotencyKey, options), timeoutMs: WITHDRAWAL_REQUEST_TIMEOUT_MS },
  );
/**
 * Unlike createAggWithdrawal, it sets no time limit of its own and leaves that to the options and
 * movingMoney.
 */
export const resolveAggWithdrawalIntent = (
  previewId: string,
  idempotencyKey: string,
  options?: RequestOptions,
) =>
  post(
    path`/api/agg/withdrawal-intents/resolve`,
    asSent,
    { previewId },
    movingMoney(idempotencyKey, options),
  );
export const getAggWithdrawal = (id: string, options?: RequestOptions) =>
  get(path`/api/agg/withdrawals/${id}`, asSent, options);
export const getAggWithdrawals = (options?: RequestOptions) =>
  get(path`/api/agg/withdrawals`, asSent, options);

/**
 * Sends the whole request under a user's address, with no preview id, unlike the agg withdrawal.
 */
export const createWithdrawal = (
  userId: string,
  request: LegacyWithdrawalRequest,
  idempotencyKey: string,
  options?: RequestOptions,
) =>
  post(
    path`/api/users/${userId}/withdrawals`,
    asSent,
    request,
    movingMoney(idempotencyKey, options),
  );
export const getWithdrawals = (userId: string, limit = 20, options?: RequestOptions) =>
  get(path`/api/users/${userId}/withdrawals${{ limit }}`, asSent, options);
