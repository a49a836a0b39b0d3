/*
 * Pins down how titles, rung names and slugs are read as coins, dollar levels and time windows,
 * and how a spot price and its change are prepared for display. Most cases are tables of a text
 * and its result, where null or undefined means that the text gives no reading. Only the request
 * for the spot price is replaced.
 */
import type { CryptoSpot } from '../../server/records/markets';
import {
  chartedTarget,
  cryptoOddsWindow,
  detectSymbol,
  fetchSpot,
  levelNote,
  parseStrike,
  spotChangeDisplay,
} from './cryptoMarket';

const mockSpot = jest.fn();
// The arrow looks mockSpot up when it is called, because Jest lifts this line above the constant.
jest.mock('../../server/endpoints/markets', () => ({ getCryptoSpot: () => mockSpot() }));

// Coins match as whole words in either case, so "Solar" is not SOL.
test.each([
  ['ETH or BTC?', 'BTC'],
  ['Solar power', null],
  ['DOGECOIN to the moon', 'DOGE'],
])('the coin of %p is %p', (text, symbol) => expect(detectSymbol(text)).toBe(symbol));

// A k counts even with letters after it, while m, b and t must not run on into a word: "$5kg" is
// 5000 but "$3months" is 3. Zero, or a number without a dollar sign, is no strike.
test.each([
  ['$100k by May?', 100_000],
  ['$1.5K', 1500],
  ['$97,500.25', 97_500.25],
  ['$5kg', 5000],
  ['Will Bitcoin hit $1M?', 1_000_000],
  ['$1.5B cap', 1_500_000_000],
  ['$3 months', 3],
  ['$3months', 3],
  ['$0', null],
  ['100k', null],
])('the strike of %p is %p', (text, strike) => expect(parseStrike(text)).toBe(strike));

// "$84k-86k" has a single dollar sign, so it is the digits on both sides of the dash that give the
// range away.
test.each([
  ['Bitcoin above $84,000 on Friday?', 84_000],
  ['Will Bitcoin hit $1M?', 1_000_000],
  ['Bitcoin between $84,000 and $86,000?', null],
  ['Bitcoin at $84k-86k on Friday?', null],
  ['Will Bitcoin’s market cap pass $2T?', null],
])('the target drawn for %p is %p', (title, target) => expect(chartedTarget(title)).toBe(target));

// The arrow is dropped, and the direction comes from comparing the level with the coin. A distance
// of 1.4 shows as $1, and an equal price counts as above.
test.each([
  ['↑ $100', 98.6, '+$1 above now'],
  ['↑ 100,000', 98_750, '+$1,250 above now'],
  ['↓ 120k', 121_000, '-$1,000 below now'],
  ['$100', 100, '+$0 above now'],
  ['December 31, 2026', 112_026, undefined],
  ['Never', 100, undefined],
])('the rung %p with the coin at %p', (name, usd, note) => expect(levelNote(name, usd)).toBe(note));

test('a spot price is a price above zero or none at all', async () => {
  const spot = { symbol: 'BTC', usd: 98_000, changePct: null };
  // The extra field must not come through, since only known fields are copied.
  mockSpot.mockResolvedValueOnce({ ...spot, extra: 1 });
  expect(await fetchSpot('BTC')).toEqual(spot);
  // The string is refused, not converted to a number.
  for (const usd of [0, -1, undefined, '98000']) {
    mockSpot.mockResolvedValueOnce({ ...spot, usd });
    expect(await fetchSpot('BTC')).toBeNull();
  }
  mockSpot.mockRejectedValueOnce(new Error('offline'));
  expect(await fetchSpot('BTC')).toBeNull();
});

test('a change has a sign only from the exchange itself', () => {
  const coinbase = { period: '24h', source: 'coinbase', provider: 'coinbase-exchange' };
  // Leaving pct out leaves out the exchange's whole record, not just its figure.
  const change = (changePct: number | null, pct?: number, source = 'coinbase') => {
    const exchangeChange24h = pct === undefined ? undefined : { ...coinbase, source, pct };
    const spot: CryptoSpot = { symbol: 'BTC', usd: 1, changePct, exchangeChange24h };
    return spotChangeDisplay(spot);
  };
  expect(change(9, -2.34)).toEqual({ change: '-2.3%', changeLabel: 'Coinbase 24h' });
  expect(change(9, 0.5)).toEqual({ change: '+0.5%', changeLabel: 'Coinbase 24h' });
  // With another source the 5 is passed over, and the plain -2.34 shows without its sign.
  expect(change(-2.34, 5, 'other')).toEqual({ change: '2.3%' });
  expect(change(null)).toEqual({});
});

test('the window of an up-or-down market', () => {
  // The slug ends in the start in seconds. Five minutes later is the one end that agrees with it;
  // a second more gives null.
  const five = 'btc-updown-5m-1700000100';
  const startMs = 1_700_000_100_000;
  const endMs = startMs + 300_000;
  expect(cryptoOddsWindow(five, endMs)).toEqual({ startMs, endMs });
  expect(cryptoOddsWindow(five, endMs + 1000)).toBeNull();
  // This slug holds no timestamp, so the window is the hour before the end.
  const hourly = 'bitcoin-up-or-down-january-5-3pm-et';
  expect(cryptoOddsWindow(hourly, endMs)).toEqual({ startMs: endMs - 3_600_000, endMs });
  // The hourly pattern minds case, so a capital B is enough to fail it.
  expect(cryptoOddsWindow(`B${hourly.slice(1)}`, endMs)).toBeNull();
  expect(cryptoOddsWindow(hourly, 0)).toBeNull();
  expect(cryptoOddsWindow(hourly, 1.5)).toBeNull();
});
