/*
 * Checks what a held position offers and where a tap on it leads, with positions built from a map
 * of venue to size. The cases run from one combined sale and its limit of eight legs through the
 * payout states to legs that are too small or have no outcome id.
 */
import { testHolding } from '../markets/testHolding';
import type { AggPosition } from '../server/records/insights';
import { heldPositionRoute, positionOffer } from './heldPosition';
import { parseSellLegs } from './sellLegs';

/**
 * Throws when the holding carries no position, so that the tests get a non-null type and a broken
 * fixture fails at once.
 */
function held(venues: Record<string, number>, change: Partial<AggPosition> = {}): AggPosition {
  const { agg } = testHolding(venues, {}, change);
  if (!agg) throw new Error('No position.');
  return agg;
}

const WON = { winner: true, redeemStatus: 'eligible', payoutEligible: true } as const;

test('one sale takes in every venue, the largest first', () => {
  // The sizes add up to 4.4444444, which the route gives with six decimals while each leg keeps
  // its seven.
  const position = held({ kalshi: 1.1111111, limitless: 3.3333333 });
  expect(heldPositionRoute(position, { combined: true, buyOrderId: 'order' })).toEqual({
    pathname: '/trade/sell',
    params: {
      venueMarketOutcomeId: 'limitless-outcome',
      outcome: 'Yes',
      title: 'Will it rain?',
      shares: '4.444444',
      legs: JSON.stringify([
        { venue: 'limitless', venueMarketOutcomeId: 'limitless-outcome', shares: 3.3333333 },
        { venue: 'kalshi', venueMarketOutcomeId: 'kalshi-outcome', shares: 1.1111111 },
      ]),
      buyOrderId: 'order',
    },
  });
  // A restricted account gets no combined sale even when one is asked for; the venues are then
  // sold separately, each route marked as an exit.
  const restricted = positionOffer(position, { combined: true, accountRestricted: true });
  expect(restricted).toMatchObject({
    sales: [{ route: { params: { positionExit: '1', venue: 'kalshi' } } }, {}],
  });
});

test('one sale over many venues takes in the eight largest', () => {
  const all =
    'polymarket kalshi limitless opinion predict probable myriad hyperliquid novig prophetx';
  // Sizes run from 1 to 10, so the eight largest are 3 to 10 and sum to 52.
  const position = held(Object.fromEntries(all.split(' ').map((venue, at) => [venue, at + 1])));
  const offer = positionOffer(position, { combined: true });
  expect(offer).toMatchObject({ kind: 'sell', route: { params: { shares: '52' } } });
  expect(offer).toHaveProperty('venues.length', 8);
  const route = heldPositionRoute(position, { combined: true });
  const params = route && typeof route === 'object' ? route.params : {};
  // Reads the legs back with the parser for that parameter, so that writer and reader must agree.
  expect(parseSellLegs(params?.legs, params?.venueMarketOutcomeId)).toHaveLength(8);
});

test.each<[string, AggPosition, object, string | null]>([
  ['won', held({ kalshi: 2 }, WON), { kind: 'claim' }, '/trade/redeem'],
  [
    'on its way to be paid',
    held({ kalshi: 2 }, { ...WON, redeemStatus: 'pending' }),
    { text: 'Payout is processing. Check Pending for its status.' },
    null,
  ],
  [
    'paid by the venue itself',
    held({ limitless: 2 }, { ...WON, payoutEligible: false }),
    { text: 'Paid out automatically by the venue' },
    null,
  ],
  ['settled', held({ kalshi: 2 }, { settled: true }), { kind: 'nothing' }, null],
  ['too small to sell', held({ polymarket: 0.004 }), { dust: 1, unnamed: false, sales: [] }, null],
  [
    'too small at one of its venues',
    held({ polymarket: 0.004, kalshi: 2 }),
    { dust: 1 },
    '/trade/sell',
  ],
])('a position that is %s', (_case, position, offer, pathname) => {
  expect(positionOffer(position)).toMatchObject(offer);
  const route = heldPositionRoute(position);
  expect(route && typeof route === 'object' ? route.pathname : null).toBe(pathname);
});

test('without a venue’s id there is nothing to sell or claim', () => {
  const position = held({ kalshi: 2 }, WON);
  // The position is still won and eligible, but a claim needs at least one id, so the offer falls
  // through to the venue list.
  for (const leg of position.venues) leg.venueMarketOutcomeId = null;
  expect(positionOffer(position)).toMatchObject({ unnamed: true, sales: [] });
});
