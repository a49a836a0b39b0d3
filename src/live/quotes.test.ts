/*
 * Checks the pure steps between a payload and a price: reading a book, pricing its sides, finding
 * a decided winner, and turning a trade into quotes. The tables pair an input with its expected
 * result, and no feed or clock takes part.
 */
import { bookOutcomes, decidedBookSide, ownTradeOutcomes } from './quotes';
import { readBookUpdate } from './updates';

const empty = { bid: null, ask: null, mid: null, lastTrade: null };
const book = (...sides: object[]) => ({
  ts: 1,
  conditionId: '0xA',
  outcomes: sides.map((side, at) => ({ name: `Team ${at}`, ...empty, ...side })),
});

test.each([
  ['the middle first', { bid: 0.4, ask: 0.6, mid: 0.5, lastTrade: 0.9 }, 0.5],
  ['the last trade, held within the book', { bid: 0.4, ask: 0.6, lastTrade: 0.7 }, 0.6],
  ['the last trade of an empty book', { lastTrade: 0.3 }, 0.3],
  ['the last trade of a crossed book', { bid: 0.6, ask: 0.5, lastTrade: 0.9 }, 0.9],
  ['no price', { bid: 0.4, ask: 0.6 }, undefined],
])('a book gives %s', (_, side, price) => {
  expect(bookOutcomes(book(side))[0]?.price).toBe(price);
});

test('only a book of two is ever decided', () => {
  const won = { bid: 0.995 };
  const lost = { ask: 0.005 };
  expect(decidedBookSide(book(won, lost))).toBe('Team 0');
  expect(decidedBookSide(book(lost, won))).toBe('Team 1');
  // An ask of 0.02 is above the limit of 0.01, so the other side hasn't lost yet and a bid of
  // 0.995 alone isn't enough.
  expect(decidedBookSide(book(won, { ask: 0.02 }))).toBeNull();
  expect(decidedBookSide(book(won, lost, lost))).toBeNull();
});

// The probability is that of the first outcome even when the second traded. For "Heat" at index 1,
// "Lakers" gets 0.1234 and "Heat" gets 1 - 0.1234 = 0.8766, rounded to 0.877. With three names the
// rest can't be split, so only the first is priced.
test.each([
  [{ outcome: 'No', outcomeIndex: 1, probability: 0.62 }, ['Yes', 'No'], { Yes: 0.62, No: 0.38 }],
  [{ outcome: 'Up', outcomeIndex: 0, probability: 0.4 }, [], { Up: 0.4 }],
  [{ outcome: 'No', outcomeIndex: 1, probability: 0.4 }, [], { Yes: 0.4 }],
  [
    { outcome: 'Heat', outcomeIndex: 1, probability: 0.1234 },
    ['Lakers', 'Heat'],
    { Lakers: 0.1234, Heat: 0.877 },
  ],
  [{ outcome: 'Over 2.5', outcomeIndex: 0, probability: 0.8 }, ['Yes', 'No'], {}],
  [{ outcome: 'Yes', probability: 0.8 }, ['No', 'Yes'], { Yes: 0.8, No: 0.2 }],
  [{ outcome: 'No', probability: 0.8 }, ['Yes', 'No'], { Yes: 0.8, No: 0.2 }],
  [{ probability: 0.8 }, ['No', 'Yes'], { Yes: 0.8, No: 0.2 }],
  [{ outcome: 'Ajax', outcomeIndex: 0, probability: 0.2 }, ['Ajax', 'PSV', 'Draw'], { Ajax: 0.2 }],
])('a trade prices the first outcome, whichever side traded: %j', (trade, names, prices) => {
  const quotes = ownTradeOutcomes({ ts: 1, ...trade }, names);
  expect(Object.fromEntries(quotes.map(({ name, price }) => [name, price]))).toEqual(prices);
});

test.each([
  ['another market', { ...book({ mid: 0.5 }), conditionId: '0xb' }],
  ['no outcomes', book()],
  ['a price above 1', book({ mid: 0.5 }, { mid: 1.5 })],
  ['a missing price', { ...book(), outcomes: [{ name: 'Yes', bid: null, ask: null, mid: 0.5 }] }],
  ['a blank name', book({ name: ' ', mid: 0.5 })],
])('a book with %s is dropped whole', (_, payload) => {
  // The book helper writes "0xA" and the reader is asked for "0xa". Case is ignored, so only the
  // first row fails for its id.
  expect(readBookUpdate(payload, '0xa')).toBeNull();
});
