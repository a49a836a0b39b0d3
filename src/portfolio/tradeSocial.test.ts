/*
 * Checks how trades are grouped for reading their counts, and how a missing count is told.
 */
import { ownTrade, readTogether } from './tradeSocial';

test('the counts of hundreds of trades are read in parts, each trade once', () => {
  // Halving the index gives 50 ids, each twice; they split into parts of 20, 20 and 10.
  const rows = Array.from({ length: 100 }, (_, at) => ({ orderId: `trade-${at >> 1}` }));
  const parts = readTogether([{}, ...rows]);
  expect([...new Set([...parts.values()].map((ids) => ids.join()))]).toHaveLength(3);
  expect(parts.get('trade-49')).toEqual(parts.get('trade-40'));
  expect(parts.get('trade-49')).toHaveLength(10);
});

test('a trade without counts has none by another name', () => {
  // Every plain object inherits `constructor`, so a simple lookup would find something.
  expect(ownTrade('ann', 'constructor', {}).trade.post).toBeUndefined();
});
