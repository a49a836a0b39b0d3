/*
 * Checks that a price within two cents of what the result makes a share worth counts as settled,
 * and one further off as dating from before it.
 */
import { isBeforeResult } from './heldResult';
import { testHolding } from './testHolding';

test.each([
  ['Yes', 0.6, 'No', true],
  ['Yes', 0.99, 'No', true],
  ['Yes', 0.001, 'No', false],
  ['Yes', 0.6, 'Yes', true],
  ['Yes', 0.999, 'Up', false],
  ['Lakers', 0.9, 'Warriors', true],
  ['Lakers', 0.01, 'Warriors', false],
  // Nobody can tell which side that is, so only the price can.
  ['Lakers', 0.6, 'Yes', true],
  ['Lakers', 0.99, 'Yes', false],
])('%s at %d, when %s has won', (outcome, currentPrice, winner, expected) => {
  const holding = testHolding({ kalshi: 10 }, { outcome, currentPrice });
  expect(isBeforeResult(holding, winner)).toBe(expected);
  // A winner of false is still an answer, so the price no longer matters.
  const told = testHolding({ kalshi: 10 }, { outcome, currentPrice }, { winner: false });
  expect(isBeforeResult(told, winner)).toBe(false);
});
