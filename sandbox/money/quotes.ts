import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { bodyOf, textOf } from '../access';
import { type TradedOutcome, tradedOutcome } from '../markets/trading';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { parseVenueOutcomeId, venueMarketId, venueOutcomeId } from '../venueOutcome';
import { amountOf, usd } from './amounts';
import { availableShares, sameOutcome, tradingWallet } from './wallet';
import type { Micros, Position, Quote, QuotedFill, Wallet } from './world';

const QUOTE_LIFE_MS = 30_000;
const REFRESH_AFTER_MS = 12_000;
const QUOTES_KEPT = 50;
const FEE = 0.01;
/** Above this a buy on the Auto route is spread over two venues. */
const SPLIT_ABOVE: Micros = 100_000_000;
const DEPTH: Micros = 10_000_000_000;
/** How much dearer each further venue is, and every dollar of an order on one venue. */
const VENUE_STEP = 0.004;
const DOLLAR_STEP = 1 / 25_000;

type Selection = Pick<Quote, 'side' | 'exit' | 'conditionId' | 'outcomeIndex' | 'venue' | 'amount'>;

export function quoteEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.post('/api/agg/quotes', (request) => {
    const wallet = tradingWallet(sandbox, request);
    const body = bodyOf(request);
    const { side = 'buy' } = body;
    if (side !== 'buy' && side !== 'sell') throw new Refusal(400, 'VALIDATION_FAILED');
    const held = textOf(body.venueMarketOutcomeId);
    if (held && side === 'buy') throw new Refusal(400, 'VALIDATION_FAILED');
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
    if (!held) throw new Refusal(409, 'AGG_POSITION_EXIT_INVALID');
    const outcome = outcomeAsked(sandbox, held);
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
      expiresAtMs: fetchedAtMs + QUOTE_LIFE_MS,
      venueComparisons: comparisons(outcome, amount),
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
  const outcome = tradedOutcome(sandbox, conditionId, Number(asked?.outcomeIndex ?? -1));
  if (!outcome) throw new Refusal(404, 'MARKET_NOT_FOUND');
  return outcome;
}

function answer(
  sandbox: Sandbox,
  wallet: Wallet,
  selection: Selection,
  outcome: TradedOutcome,
  heldId: string | undefined,
) {
  if (!outcome.tradeable || outcome.won !== null) throw unavailable('market_inactive');
  const buying = selection.side === 'buy';
  const held = buying ? [] : sellablePositions(wallet, selection, heldId);
  const fills = buying
    ? buyFills(outcome, selection)
    : sellFills(wallet, outcome, held, selection.amount);
  const fetchedAt = sandbox.now();
  const quote: Quote = {
    ...selection,
    id: randomUUID(),
    fetchedAt,
    expiresAt: fetchedAt + QUOTE_LIFE_MS,
    fills,
    usedBy: null,
  };
  wallet.quotes = [...wallet.quotes.slice(1 - QUOTES_KEPT), quote];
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
    ...(!buying && { sellableShares: usd(sum(held.map((one) => availableShares(wallet, one)))) }),
    outcomeName: outcome.outcome,
    fetchedAtMs: fetchedAt,
    refreshAtMs: fetchedAt + REFRESH_AFTER_MS,
    expiresAtMs: quote.expiresAt,
    quote: totals(quote, fills, buying),
    venueComparisons: buying ? comparisons(outcome, quote.amount) : [],
    matchedMarkets: matched(outcome),
    warnings: [],
  };
}

function buyFills(outcome: TradedOutcome, { venue, amount }: Selection): QuotedFill[] {
  if (outcome.ask === null) throw unavailable('no_orderbooks');
  if (amount > DEPTH) throw unavailable('insufficient_depth');
  if (venue !== 'all') return [buyOn(outcome, venue, amount)];
  const [first, second] = outcome.venues;
  if (!first) throw unavailable('no_orderbooks');
  if (!second || amount <= SPLIT_ABOVE) return [buyOn(outcome, first, amount)];
  const most = Math.round(amount * 0.7);
  return [buyOn(outcome, first, most), buyOn(outcome, second, amount - most)];
}

function buyOn(outcome: TradedOutcome, venue: string, amount: Micros): QuotedFill {
  const place = outcome.venues.indexOf(venue);
  if (place < 0 || outcome.ask === null) throw unavailable('no_orderbooks');
  const dearer = 1 + place * VENUE_STEP + usd(amount) * DOLLAR_STEP;
  const price = Math.min(0.999, roundPrice(outcome.ask * dearer));
  const subtotal = Math.floor(amount / (1 + FEE));
  const shares = Math.floor(subtotal / price);
  if (shares === 0) throw unavailable('insufficient_input_amount');
  return { venue, shares, price, subtotal, fee: amount - subtotal };
}

function sellablePositions(wallet: Wallet, selection: Selection, heldId: string | undefined) {
  const named = (one: Position) => venueOutcomeId(one) === heldId;
  return wallet.positions
    .filter((one) => sameOutcome(one, selection) && availableShares(wallet, one) > 0)
    .filter((one) => selection.venue === 'all' || one.venue === selection.venue)
    .filter((one) => !selection.exit || named(one))
    .sort((one, other) => Number(named(other)) - Number(named(one)) || other.shares - one.shares);
}

function sellFills(
  wallet: Wallet,
  outcome: TradedOutcome,
  held: Position[],
  amount: Micros,
): QuotedFill[] {
  const price = outcome.bid;
  if (price === null) throw unavailable('no_orderbooks');
  const fills: QuotedFill[] = [];
  let left = amount;
  for (const position of held) {
    const shares = Math.min(left, availableShares(wallet, position));
    const subtotal = Math.floor(shares * price);
    left -= shares;
    if (shares > 0) {
      fills.push({
        venue: position.venue,
        shares,
        price,
        subtotal,
        fee: Math.floor(subtotal * FEE),
      });
    }
  }
  if (left > 0) throw unavailable('insufficient_position');
  return fills;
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

function comparisons(outcome: TradedOutcome, amount: Micros) {
  return outcome.venues.map((venue) => {
    const priced = outcome.ask !== null && outcome.tradeable && amount <= DEPTH;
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

const unavailable = (providerStatus: string) =>
  new Refusal(409, 'AGG_QUOTE_UNAVAILABLE', { providerStatus });

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);

const roundPrice = (price: number) => Math.round(price * 10_000) / 10_000;
