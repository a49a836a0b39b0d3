/*
 * Checks how positions are told apart by venue: legs, dust and sold venues of an open position,
 * one row for each part of a closed one, and the entry price worked out from recorded fills.
 * Positions come from the shared fixture, whose price of 0.5 explains the expected values; orders
 * come from a local builder that dates each one a day after the one before.
 */
import type { InsightsOrder } from '../server/records/insights';
import { testHolding } from './testHolding';
import { venueHoldings } from './venueHoldings';

/**
 * Shared by all tests, so ids differ and the order of the calls is the order of the trades. The
 * rows of the table below are built while the tests are registered, before any test body runs.
 */
let day = 0;
function fill(
  side: 'buy' | 'sell',
  shares: number,
  usd: number | null,
  venue = 'kalshi',
): InsightsOrder {
  day += 1;
  const createdAt = `2026-01-${String(day).padStart(2, '0')}T00:00:00Z`;
  return {
    id: `order-${day}`,
    positionId: 'position',
    venue,
    side,
    status: 'filled',
    journalOrderId: null,
    question: null,
    outcome: null,
    image: null,
    venueMarketId: null,
    quoteId: null,
    clientOrderId: null,
    createdAt,
    updatedAt: createdAt,
    sharesRaw: String(shares * 1e6),
    costRaw: usd === null ? null : String(usd * 1e6),
  };
}

test('a position held at several venues has a leg for each that counts', () => {
  // With 0.004 shares myriad lies below the limit of 0.01: it gets no leg, is listed as dust, and
  // counts among the venues no longer held, without a date as there is no sale.
  const [row] = venueHoldings([testHolding({ kalshi: 2, polymarket: 5, myriad: 0.004 })]);
  expect(row).toMatchObject({
    venue: 'Polymarket + Kalshi',
    venueDust: [{ venue: 'myriad', shares: 0.004 }],
    venueSold: [{ venue: 'myriad', soldAt: null }],
  });
  // The largest leg comes first, each valued at its shares times 0.5.
  expect(row?.venueLegs?.map(({ shares, valueUsd }) => [shares, valueUsd])).toEqual([
    [5, 2.5],
    [2, 1],
  ]);
  // Where no part reaches the limit, all of them become legs and none is dust.
  const [dust] = venueHoldings([testHolding({ kalshi: 0.003, polymarket: 0.004 })]);
  expect(dust).toMatchObject({ venueLegs: [{ shares: 0.004 }, { shares: 0.003 }] });
  expect(dust).not.toHaveProperty('venueDust');
});

test('a venue that has paid a won position out was not sold at', () => {
  // Both empty venues belong to a winner, but only polymarket lacks a sale, so only it counts as
  // paid out.
  const won = testHolding({ kalshi: 2, polymarket: 0, myriad: 0 }, {}, { winner: true });
  const [row] = venueHoldings([won], [fill('buy', 1, 1, 'myriad'), fill('sell', 1, 1, 'myriad')]);
  expect(row?.venueSold).toEqual([
    { venue: 'polymarket', soldAt: null, paidOut: true },
    { venue: 'myriad', soldAt: expect.any(String) },
  ]);
});

test('parts of one venue are one, and a closed position falls apart into its venues', () => {
  const holding = testHolding({ polymarket: 2 });
  const part = holding.agg?.venues[0];
  if (!holding.agg || !part) throw new Error('The fixture has no venue.');
  // The same venue, market and outcome twice, with 2 and 3 shares, must add up to a single part of
  // 5.
  const twice = { ...holding.agg, venues: [part, { ...part, size: 3 }] };
  expect(venueHoldings([{ ...holding, agg: twice }])).toMatchObject([
    { venue: 'Polymarket', agg: { venues: [{ size: 5 }] } },
  ]);

  const closed = venueHoldings([
    testHolding({ polymarket: 0, kalshi: 1 }, {}, { status: 'closed' }),
  ]);
  // An empty part is surely worth 0, while the worth of one with shares left is unknown, hence
  // null.
  expect(closed).toMatchObject([
    { venue: 'Polymarket', currentValueUsd: 0, totalPnlUsd: null, venueScoped: true },
    { venue: 'Kalshi', currentValueUsd: null, venueMetricsUnavailable: true },
  ]);
  expect(closed[0]?.positionId).toBe(
    '["position","polymarket","polymarket-market","polymarket-outcome"]',
  );
});

// The first case in numbers: 20 shares cost 10, selling 5 leaves 15 that cost 7.5, so 0.5 each. In
// the last, 10 recorded shares can't account for the 15 held.
test.each([
  [
    'what is left keeps its share of the cost',
    [fill('buy', 10, 4), fill('buy', 10, 6), fill('sell', 5, 3)],
    0.5,
  ],
  ['more was sold than bought', [fill('buy', 5, 2), fill('sell', 6, 3), fill('buy', 15, 6)], null],
  ['a fill lacks its cost', [fill('buy', 15, null)], null],
  ['the fills are not all of it', [fill('buy', 10, 4)], null],
])('the entry price when %s', (_, orders, price) => {
  // The single polymarket share is needed, since a position at one venue only gets no legs; with
  // 15 shares kalshi is the first of them.
  const [row] = venueHoldings([testHolding({ kalshi: 15, polymarket: 1 })], orders);
  expect(row?.venueLegs?.[0]?.entryPrice).toBe(price);
});
