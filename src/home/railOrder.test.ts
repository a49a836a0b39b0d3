/*
 * Checks how a rail keeps or changes the order of its cards, and where cards without a price go.
 */
import { testMarket } from '../server/records/testMarket';
import { nextRailOrder, orderRailCards } from './railOrder';

const order = (ids: string, more = {}) => ({
  scope: 'trending:all',
  version: 1,
  rank: 0,
  provisional: false,
  ids: [...ids],
  ...more,
});

test.each([
  ['keeps the places while its data refresh', {}, { version: 2 }, 'abd', 0],
  ['takes the new order once it may', {}, { version: 2, rank: 1 }, 'dba', 1],
  ['waits for new data to do so', {}, { rank: 1 }, 'abd', 0],
  ['starts afresh in another category', {}, { scope: 'trending:sports' }, 'dba', 0],
  ['gives up provisional places', { provisional: true }, { version: 2 }, 'dba', 0],
])('a rail %s', (_, before, now, ids, rank) => {
  // The new ids "dbad" count as d, b, a. Where places are kept, c drops out, a and b stay and d
  // joins at the end: "abd". Where the new order is taken, it is "dba".
  const next = nextRailOrder(order('abc', before), order('dbad', now));
  expect(next).toMatchObject({ ids: [...ids], rank });
});

test('cards without a price follow the others', () => {
  const market = (conditionId: string, probability: number | null) =>
    testMarket({
      conditionId,
      outcomes: [{ id: '1', name: 'Yes', probability, priceCents: null }],
    });
  // A probability of 0 is still a price, so z keeps its lead; x has none and goes last.
  const markets = [market('x', null), market('y', 0.2), market('z', 0)];
  const ids = orderRailCards(markets, ['z', 'x', 'y']).map(({ conditionId }) => conditionId);
  expect(ids).toEqual(['z', 'y', 'x']);
});
