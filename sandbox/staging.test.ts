/** @jest-environment node */
import type { AggQuote, TradeSelection } from '../src/money/quote';
import { validateComparisonPreview, validatePreview } from '../src/money/quoteChecks';
import type { AggOrder } from '../src/server/records/trading';
import { controlOf } from './control';
import { liveControlOf } from './live/control';
import { type SandboxServer, startSandbox } from './server';
import { signedIn } from './testClient';

const EMAIL = 'ann@murn.test';

let server: SandboxServer;
let control: ReturnType<typeof controlOf>;
let ann: Awaited<ReturnType<typeof signedIn>>;
let conditionId: string;

// Each test gets its own server, on a free port that the system picks, with no data file.
// Operations are held so that orders move only when a test advances them, and Ann must be added
// before she can sign in.
beforeEach(async () => {
  server = await startSandbox({ port: 0, dataFile: null });
  control = controlOf(server.url);
  await control.holdOperations(true);
  await control.addPerson({ email: EMAIL, handle: 'ann', cashUsd: 50 });
  ann = await signedIn(server.url, EMAIL);
  ({ conditionId } = await liveControlOf(server.url).example('yes/no'));
});
afterEach(() => server.close());

/**
 * The idempotency key is the path unless given, so two calls to one path share it. Each test sends
 * a single order, for which that is enough.
 */
const post = <T>(path: string, body: unknown, key = path) =>
  ann.call<T>('POST', path, { body, headers: { 'Idempotency-Key': key } });

/**
 * A function, because `conditionId` is only known once `beforeEach` has run. Atomic amounts have
 * six decimals: 25000000 is $25.
 */
const buyFor25 = () => ({ conditionId, outcomeIndex: 0, side: 'buy', amountAtomic: '25000000' });

test('every quote passes the app’s own checks, and a staged saving is exact to the cent', async () => {
  await control.setSaving(conditionId, 'kalshi', 2.3);
  // Ann needs shares at both venues before a sale can be quoted.
  for (const venue of ['polymarket', 'kalshi']) {
    await control.givePosition({ account: EMAIL, conditionId, outcomeIndex: 0, shares: 20, venue });
  }
  const held = { venueMarketOutcomeId: `kalshi:${conditionId}:0` };
  const buying = { conditionId, outcomeIndex: 0, amountUsd: '25', venue: 'all' } as const;
  const selling = { ...buying, ...held, side: 'sell', amountUsd: '15' } as const;
  const sale = { ...held, side: 'sell', amountAtomic: '15000000' };
  // Pairs what is sent to the server with the selection the app would hold for it: the amount is
  // atomic in one and in dollars in the other, and both must mean the same trade.
  const cases: [path: string, body: object, selection: TradeSelection][] = [
    ['quotes', { ...buyFor25(), venue: 'all' }, buying],
    ['quotes', { ...buyFor25(), venue: 'kalshi' }, { ...buying, venue: 'kalshi' }],
    ['quotes', { ...sale, venue: 'all' }, selling],
    ['position-exits/quotes', sale, { ...selling, venue: 'kalshi', positionExit: true }],
  ];
  for (const [path, body, selection] of cases) {
    const { body: quote } = await post(`/api/agg/${path}`, body);
    // Null means that the check found nothing to object to. It is given the sandbox's time, which
    // can be shifted away from the real one.
    expect(validatePreview(quote, selection, server.sandbox.now())).toBeNull();
  }

  const { body: route } = await post<AggQuote>('/api/agg/quotes', { ...buyFor25(), venue: 'all' });
  const { body: alone } = await post<AggQuote>('/api/agg/quotes/compare', buyFor25());
  expect(validateComparisonPreview(alone, buying, server.sandbox.now())).toBeNull();
  const kalshi = alone.venueComparisons.find(({ venue }) => venue === 'kalshi');
  // A missing quote counts as 0 shares for the route or 1 for Kalshi alone, so it ends in a failed
  // comparison and not in NaN.
  const [shares = 0, aloneShares = 1] = [route, kalshi].map((one) => one?.quote?.estimatedShares);
  // The saving is what the route's shares would cost at Kalshi's price, less the $25 paid. If
  // Kalshi alone gave 50 shares and the route 54.6, that is 54.6 × 25 / 50 − 25 = 2.3.
  expect((shares * 25) / aloneShares - 25).toBeCloseTo(2.3, 2);
  const fills = route.quote?.fills ?? [];
  expect(fills.map(({ venue }) => venue)).toEqual(['kalshi', 'polymarket']);
  // Whole hundredths, so that all of it can be sold again.
  expect(fills.map(({ shares: filled }) => Number(filled.toFixed(2)))).toEqual(
    fills.map(({ shares: filled }) => filled),
  );
});

test('an order filled in steps moves cash and shares by no more than was quoted', async () => {
  const { body: quote } = await post<AggQuote>('/api/agg/quotes', buyFor25());
  const { body: sent } = await post<AggOrder>('/api/agg/orders', { quoteId: quote.quoteId });
  // Reads the order and the account's funds into one object, so that each step can check both
  // together.
  const read = async () => {
    const { body } = await ann.call<{ order: AggOrder }>('GET', `/api/agg/orders/${sent.orderId}`);
    const account = await ann.call<{ funds: object }>('GET', '/api/agg/account');
    return { ...body.order, funds: account.body.funds };
  };
  await control.advance({ kind: 'order', to: 'filling', share: 0.5 });
  // Half of the $25 is spent, which leaves 50 − 12.5 = 37.5 in total. Only 25 is available, since
  // the unfilled half stays set aside.
  const half = { totalUsd: expect.closeTo(37.5, 5), availableUsd: 25 };
  expect(await read()).toMatchObject({ state: 'partial', terminal: false, funds: half });

  await control.advance({ kind: 'order', to: 'completed' });
  const order = await read();
  const whole = { totalUsd: 25, availableUsd: 25 };
  expect(order).toMatchObject({ state: 'filled', feeState: 'pending', funds: whole });
  const { body } = await ann.call<{ positions: { shares: number }[] }>('GET', '/api/agg/positions');
  expect(body.positions.map(({ shares }) => shares)).toEqual([quote.quote?.estimatedShares]);
  // The fee is still pending when the order is filled, and becomes final once the clock has moved
  // on by five seconds.
  await control.shiftClock(5000);
  expect(await read()).toMatchObject({ feeState: 'final', totalCostAtomic: '25000000' });
});

test('an order that fails after a fill ends in part', async () => {
  const { body: quote } = await post<AggQuote>('/api/agg/quotes', buyFor25());
  const { body: sent } = await post<AggOrder>('/api/agg/orders', { quoteId: quote.quoteId });
  await control.advance({ kind: 'order', to: 'filling', share: 0.5 });
  await control.advance({ kind: 'order', to: 'failed' });
  const { body } = await ann.call<{ order: AggOrder }>('GET', `/api/agg/orders/${sent.orderId}`);
  // The state is `partial` as in a half-filled order that still runs; only `terminal` tells that
  // this one has ended.
  expect(body.order).toMatchObject({ state: 'partial', stateReason: null, terminal: true });
  expect(Number(body.order.filledSizeAtomic)).toBeGreaterThan(0);
});
