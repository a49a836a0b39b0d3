/*
 * Covers typed amounts, the state a selection starts in, and the key that tells requests apart.
 * The base selection is valid and loads at once, so a change to it is what causes any other start.
 */
import type { TradeSelection } from './quote';
import { buyQuoteKey, initialBuyQuoteState, quoteAmount } from './quoteState';

/**
 * Mixed case on purpose, so that the key test shows case being ignored.
 */
const MARKET = `0x${'aB'.repeat(32)}`;
const buy: TradeSelection = { conditionId: MARKET, outcomeIndex: 0, amountUsd: '5', venue: 'all' };

test('typed amounts', () => {
  // The first four are accepted and the last six refused: zero, over the limit, a third decimal,
  // and three texts that are not plain numbers.
  const typed = ['007.50', '.5', '5.', '100000.00', '0.00', '100000.01', '1.234', '', '.', '1e3'];
  expect(typed.map((text) => quoteAmount(text))).toEqual([
    '7.5',
    '0.5',
    '5',
    '100000',
    ...Array(6).fill(null),
  ]);
  expect(quoteAmount('0.000001', 'sell')).toBe('0.000001');
});

// A sale of a held outcome needs no condition id, but a purchase with the same fields does. The
// last row fails because its venue is still all.
test.each<[string, Partial<TradeSelection>, string | null]>([
  ['loading', {}, null],
  ['idle', { amountUsd: '' }, null],
  ['invalid', { amountUsd: '0' }, 'Enter an amount'],
  ['invalid', { amountUsd: '0', side: 'sell' }, 'Enter up to'],
  ['invalid', { conditionId: '0xab' }, 'Choose a live market'],
  ['loading', { conditionId: '', side: 'sell', venueMarketOutcomeId: 'vo' }, null],
  ['invalid', { conditionId: '', venueMarketOutcomeId: 'vo' }, 'Choose a live market'],
  [
    'invalid',
    { positionExit: true, side: 'sell', venueMarketOutcomeId: 'vo' },
    'Open a specific held venue position',
  ],
])('begins %s for %j', (status, change, error) => {
  const state = initialBuyQuoteState({ ...buy, ...change });
  expect(state).toMatchObject({ status, preview: null });
  expect(state.error ?? '').toContain(error ?? '');
});

test('one key for one request', () => {
  expect(buyQuoteKey({ ...buy, conditionId: MARKET.toUpperCase(), side: 'buy' })).toBe(
    buyQuoteKey(buy),
  );
  // The key takes the amount as written, so 5.0 and 5 are different requests unless the caller
  // rewrites them first.
  expect(buyQuoteKey({ ...buy, amountUsd: '5.0' })).not.toBe(buyQuoteKey(buy));
});
