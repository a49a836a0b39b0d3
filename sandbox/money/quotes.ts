/*
 * Answers requests for prices, and stores those that can be traded on as quotes in the wallet. A
 * request is first resolved to a traded outcome, then answer has the fills worked out, checks a
 * buy for size and cash, and keeps the quote with its fills so that an order can later be made
 * from its id. Comparisons take a shorter path: they price a buy on each venue and store nothing.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { own } from '../../src/lib/record';
import { bodyOf, textOf } from '../access';
import { MINIMUM_SHARES } from '../markets/detail';
import { type TradedOutcome, tradedOutcome } from '../markets/trading';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { parseVenueOutcomeId, venueMarketId, venueOutcomeId } from '../venueOutcome';
import { amountOf, micros, usd } from './amounts';
import { buyFills, buyOn, canBuy, sellFills, unavailable } from './quoteFills';
import { availableCash, availableShares, sameOutcome, tradingWallet } from './wallet';
import type { Micros, Position, Quote, QuotedFill, Wallet } from './world';

const QUOTE_LIFE_MS = 30_000;
const REFRESH_AFTER_MS = 10_000;
/**
 * A quote pushed out of this number can no longer be found by an order, even before it expires.
 */
const QUOTES_KEPT = 50;

type Selection = Pick<Quote, 'side' | 'exit' | 'conditionId' | 'outcomeIndex' | 'venue' | 'amount'>;

export function quoteEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.post('/api/agg/quotes', (request) => {
    const wallet = tradingWallet(sandbox, request);
    const body = bodyOf(request);
    const { side = 'buy' } = body;
    if (side !== 'buy' && side !== 'sell') throw new Refusal(400, 'VALIDATION_FAILED');
    const held = textOf(body.venueMarketOutcomeId);
    // A held outcome id names shares to sell, so it makes no sense on a buy.
    if (held && side === 'buy') throw new Refusal(400, 'VALIDATION_FAILED');
    // On a sale the held id, when given, decides the outcome, and the market fields of the body
    // are not read.
    const outcome = outcomeAsked(sandbox, held ? parseVenueOutcomeId(held) : body);
    const selection = {
      side,
      exit: false,
      conditionId: outcome.conditionId,
      outcomeIndex: outcome.outcomeIndex,
      venue: textOf(body.venue) ?? 'all',
      amount: amountOf(body.amountAtomic),
    } as const;
    return answer(sandbox, wallet, selection, outcome, held);
  });

  app.post('/api/agg/position-exits/quotes', (request) => {
    const wallet = tradingWallet(sandbox, request);
    const { venueMarketOutcomeId, amountAtomic } = bodyOf(request);
    const held = parseVenueOutcomeId(textOf(venueMarketOutcomeId) ?? '');
    // An exit must name the very holding it leaves, where an ordinary sale can do without.
    if (!held) throw new Refusal(409, 'AGG_POSITION_EXIT_INVALID');
    const outcome = outcomeAsked(sandbox, held);
    // The parsed id gives the venue and the outcome index; conditionId is then replaced by that of
    // the outcome found.
    const selection = {
      ...held,
      conditionId: outcome.conditionId,
      side: 'sell',
      exit: true,
      amount: amountOf(amountAtomic),
    } as const;
    return answer(sandbox, wallet, selection, outcome, textOf(venueMarketOutcomeId));
  });

  app.post('/api/agg/quotes/compare', (request) => {
    // The wallet itself is not used: a comparison does not look at cash, and its quotes have a
    // null id, so none can be submitted.
    tradingWallet(sandbox, request);
    const body = bodyOf(request);
    const outcome = outcomeAsked(sandbox, body);
    const amount = amountOf(body.amountAtomic);
    const fetchedAtMs = sandbox.now();
    return {
      source: 'agg',
      comparisonOnly: true,
      previewOnly: true,
      executable: false,
      side: 'buy',
      conditionId: outcome.conditionId,
      outcomeIndex: outcome.outcomeIndex,
      selectedVenue: 'all',
      amountAtomic: String(amount),
      fetchedAtMs,
      refreshAtMs: fetchedAtMs + REFRESH_AFTER_MS,
      expiresAtMs: fetchedAtMs + QUOTE_LIFE_MS,
      venueComparisons: buyComparisons(outcome, amount),
      matchedMarkets: matched(outcome),
      warnings: [],
    };
  });
}

function outcomeAsked(
  sandbox: Sandbox,
  asked: { conditionId?: unknown; outcomeIndex?: unknown } | null,
): TradedOutcome {
  const conditionId = textOf(asked?.conditionId)?.toLowerCase() ?? '';
  // A missing or null index becomes -1. Number(null) would be 0 and could pick an outcome nobody
  // asked for.
  const outcome = tradedOutcome(sandbox, conditionId, Number(asked?.outcomeIndex ?? -1));
  if (!outcome) throw new Refusal(404, 'MARKET_NOT_FOUND');
  const best = own(sandbox.world.money.savings, conditionId)?.venue;
  // The venue with the saving moves to the front, and the set drops its second mention: a, b with
  // b best becomes b, a. The place matters, because buyOn makes later venues dearer and an Auto
  // buy starts with the first. The outcome is copied, so the one looked up keeps its own order.
  return best ? { ...outcome, venues: [...new Set([best, ...outcome.venues])] } : outcome;
}

function answer(
  sandbox: Sandbox,
  wallet: Wallet,
  selection: Selection,
  outcome: TradedOutcome,
  heldId: string | undefined,
) {
  // A market with a known result gives no quotes, even if it is still marked as tradeable.
  if (!outcome.tradeable || outcome.won !== null) throw unavailable('market_inactive');
  const buying = selection.side === 'buy';
  const held = buying ? [] : sellablePositions(wallet, selection, heldId);
  const fills = buying
    ? buyFills(outcome, selection, own(sandbox.world.money.savings, outcome.conditionId))
    : sellFills(wallet, outcome, held, selection.amount);
  // Sales skip this, since sellFills already refuses more shares than are available.
  if (buying) refuseSmallOrUnpaid(wallet, selection, fills);
  const fetchedAt = sandbox.now();
  const quote: Quote = {
    ...selection,
    id: randomUUID(),
    fetchedAt,
    expiresAt: fetchedAt + QUOTE_LIFE_MS,
    fills,
    usedBy: null,
  };
  // Keeps the last 49 and adds the new one, which makes 50. An order holds its own reference to
  // its quote, so it does not lose it here.
  wallet.quotes = [...wallet.quotes.slice(1 - QUOTES_KEPT), quote];
  // Stands after the checks, so a refused request leaves the wallet as it was.
  sandbox.changed();
  return {
    source: 'agg',
    quoteId: quote.id,
    side: quote.side,
    conditionId: quote.conditionId,
    outcomeIndex: quote.outcomeIndex,
    ...(heldId && { venueMarketOutcomeId: heldId }),
    ...(fills[0] && { venueMarketId: venueMarketId(fills[0].venue, quote.conditionId) }),
    selectedVenue: quote.venue,
    amountAtomic: String(quote.amount),
    ...(buying && { amountUsd: String(usd(quote.amount)) }),
    status: 'quoted',
    providerStatus: 'ok',
    executable: true,
    previewOnly: false,
    ...(!buying && {
      sellableShares: usd(sum(held.map((one) => availableShares(wallet, one)))),
      sellVenueAvailability: sellablePositions(wallet, { ...selection, venue: 'all' }, heldId).map(
        (one) => ({ venue: one.venue, availableShares: usd(availableShares(wallet, one)) }),
      ),
    }),
    outcomeName: outcome.outcome,
    fetchedAtMs: fetchedAt,
    refreshAtMs: fetchedAt + REFRESH_AFTER_MS,
    expiresAtMs: quote.expiresAt,
    quote: totals(quote, fills, buying),
    venueComparisons: buying ? buyComparisons(outcome, quote.amount) : [],
    matchedMarkets: matched(outcome),
    warnings: [],
  };
}

function refuseSmallOrUnpaid(
  wallet: Wallet,
  { amount, ...outcome }: Selection,
  fills: QuotedFill[],
) {
  const [first] = fills;
  // The minimum goes for all fills together, though the refusal names the first venue. It is
  // checked before the cash, so a buy that is both too small and unpaid is refused for its size.
  if (first && sum(fills.map(({ shares }) => shares)) < micros(Number(MINIMUM_SHARES))) {
    const { venue } = first;
    throw unavailable('min_order_size_violated', {
      minimumOrder: {
        venue,
        venueMarketOutcomeId: venueOutcomeId({ ...outcome, venue }),
        amount: MINIMUM_SHARES,
        unit: 'shares',
      },
    });
  }
  if (amount > availableCash(wallet)) throw unavailable('insufficient_balance');
}

function sellablePositions(wallet: Wallet, selection: Selection, heldId: string | undefined) {
  const named = (one: Position) => venueOutcomeId(one) === heldId;
  // The filter makes a new array, so the sort does not reorder the wallet's own positions.
  return wallet.positions
    .filter((one) => sameOutcome(one, selection) && availableShares(wallet, one) > 0)
    .filter((one) => selection.venue === 'all' || one.venue === selection.venue)
    .filter((one) => !selection.exit || named(one))
    .sort((one, other) => Number(named(other)) - Number(named(one)) || other.shares - one.shares);
}

function totals(
  { conditionId, outcomeIndex }: Pick<Quote, 'conditionId' | 'outcomeIndex'>,
  fills: QuotedFill[],
  buying: boolean,
) {
  const shares = sum(fills.map((fill) => fill.shares));
  const subtotal = sum(fills.map((fill) => fill.subtotal));
  const fees = sum(fills.map((fill) => fill.fee));
  return {
    estimatedShares: usd(shares),
    estimatedAvgPrice: Math.min(1, subtotal / shares),
    subtotalUsd: usd(subtotal),
    totalUsd: usd(buying ? subtotal + fees : subtotal - fees),
    venueFeesUsd: usd(fees),
    feeBreakdown: {
      venueFeesUsd: usd(fees),
      bridgeFeesUsd: 0,
      executionGasUsd: 0,
      appFeeUsd: 0,
      setupCostsUsd: 0,
      executionReserveUsd: 0,
    },
    fills: fills.map(({ venue, ...fill }) => ({
      venue,
      venueMarketOutcomeId: venueOutcomeId({ venue, conditionId, outcomeIndex }),
      venueMarketId: venueMarketId(venue, conditionId),
      shares: usd(fill.shares),
      avgPrice: fill.price,
      subtotalUsd: usd(fill.subtotal),
      venueFeeUsd: usd(fill.fee),
    })),
  };
}

function buyComparisons(outcome: TradedOutcome, amount: Micros) {
  return outcome.venues.map((venue) => {
    // Asked before buyOn, which throws without an ask, so that a venue without a price gets a
    // status and the answer still goes out.
    const priced = canBuy(outcome, amount);
    return {
      venue,
      venueMarketOutcomeId: venueOutcomeId({ ...outcome, venue }),
      status: priced ? 'ok' : 'no_orderbooks',
      reason: null,
      minimumOrder: null,
      quote: priced
        ? { id: null, ...totals(outcome, [buyOn(outcome, venue, amount)], true) }
        : null,
    };
  });
}

const matched = (outcome: TradedOutcome) =>
  outcome.venues.map((venue) => ({
    venue,
    venueMarketId: venueMarketId(venue, outcome.conditionId),
  }));

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);
