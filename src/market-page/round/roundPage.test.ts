/*
 * Checks how a round's odds, prices and times are read and put into words. The odds cases build Up
 * and Down quotes and pass them through the pair, tape and window functions; the others hand in
 * the moment as an argument, so no clock has to be faked.
 */
import { cryptoBucketOf } from '../../rounds/cryptoBucket';
import { START, testBucket } from '../../rounds/testRound';
import { liveSlugForLane } from '../sports/liveSlug';
import {
  coherentOddsPair,
  createOddsTape,
  isSideOpen,
  ledBy,
  namedOddsPair,
  tapeWindow,
  winChances,
} from './roundOdds';
import { roundPrice, roundTimes } from './roundPrice';

/**
 * The sides are named as in a round; the odds functions map Up to yes and Down to no.
 */
const quotes = (up: number, down: number) => [
  { name: 'Up', price: up },
  { name: 'Down', price: down },
];

// Near the edges the text stops at 0.01% and 99.99%, without the "<" or ">" sign. A price of
// exactly 1 is not open and gives a dash.
test.each([
  [0.5234, '52.3%'],
  [0.5, '50%'],
  [0.00004, '0.01%'],
  [0.0004, '0.04%'],
  [0.9996, '99.96%'],
  [0.99996, '99.99%'],
  [1, '—'],
])('a side at %d wins with a chance of %s', (price, text) => {
  expect(winChances(quotes(price, 0.5)).yes).toBe(text);
});

test('prices that disagree are no odds, and a side told twice is no side', () => {
  // The sum is 0.05 over 1, just at the limit. Floating point can put it a hair above, which the
  // rounding to six places takes away; 0.46 makes it 0.06 and fails.
  expect(coherentOddsPair(quotes(0.6, 0.45))).not.toBeNull();
  expect(coherentOddsPair(quotes(0.6, 0.46))).toBeNull();
  expect(coherentOddsPair([{ name: 'Up', price: 0.5 }])).toBeNull();
  // Names are compared without regard to case, so "up" doubles "Up" and leaves Down as the one
  // side told once.
  const twice = [...quotes(0.6, 0.4), { name: 'up', price: 0.6 }];
  expect([isSideOpen(twice, 'Up'), isSideOpen(twice, 'Down')]).toEqual([false, true]);
  expect(winChances(twice).yes).toBe('—');
});

test('the odds chart begins with the history and goes on with the tape', () => {
  const tape = createOddsTape();
  const note = (atMs: number, up: number) => {
    const pair = namedOddsPair(quotes(up, 1 - up));
    if (pair) tape.note(atMs, pair);
  };
  note(3000, 0.6);
  // Earlier than the tape's end at 3000, so it is dropped.
  note(2000, 0.1);
  note(4000, 0.65);
  // 4000 and 4100 both fall in slot 8 of 500 ms, so this point replaces the one before.
  note(4100, 0.7);
  // The tape starts at 3000, which cuts off the history's 3500; the window then drops 0 and keeps
  // both of its ends, 1000 and 4100.
  const history = [0, 1000, 2000, 3500].map((atMs) => ({ atMs, pct: 50 }));
  const drawn = tapeWindow(ledBy(history, tape.lines().up), 1000, 4100);
  expect(drawn.map(({ atMs, pct }) => [atMs, pct])).toEqual([
    [1000, 50],
    [2000, 50],
    [3000, 60],
    [4100, 70],
  ]);
});

test('a round tells its last price, how old it is, and how it ended', () => {
  const end = START + 300_000;
  // A bucket with one price of 99 at the round's start, as it stands the given seconds later.
  const bucketAt = (second: number, change = {}) => {
    const { conditionId, symbol, variant, startMs, endMs, ...rest } = testBucket([[0, 99]], change);
    const window = { conditionId, symbol, variant, startMs, endMs };
    return cryptoBucketOf({ ...window, ...rest }, window, START + second * 1000);
  };
  const at = (second: number, bucket = bucketAt(second)) =>
    roundPrice({ bucket, endMs: end, loaded: true, theme: null }, START + second * 1000);
  // Exactly 45 seconds is not yet late, since the comparison is strict.
  expect(at(45)).toEqual({ value: '$99.00', label: 'Current price', stale: false });
  expect(at(46)).toEqual({ value: '$99.00', label: 'Price delayed', stale: true });
  expect(at(300)).toMatchObject({ value: '$99.00', label: 'Last price' });
  const whole = bucketAt(300, { completed: true, closePrice: 105 });
  expect(at(300, whole)).toMatchObject({ value: '$105.00', label: 'Final price' });
  expect(at(1, null)).toEqual({ value: 'Price unavailable', label: 'Current price' });
});

test('the time of a round names its half of the day once', () => {
  const times = (from: string, to: string) => roundTimes(Date.parse(from), Date.parse(to));
  // Both ends are PM, so the start loses its half; across noon both keep theirs. Times without a
  // zone are parsed as local time.
  expect(times('2026-01-05T15:05', '2026-01-05T15:10')).toBe('3:05–3:10PM');
  expect(times('2026-01-05T11:55', '2026-01-05T12:00')).toBe('11:55AM–12:00PM');
});

// At 16:34:56 UTC the five-minute round that began at 16:30 has four seconds left, and in New York
// it is the 11am hour.
test.each([
  ['btc-updown-5m-1700000100', 'btc-updown-5m-1768408200'],
  ['bitcoin-up-or-down-january-5-2026-3pm-et', 'bitcoin-up-or-down-january-14-11am-et'],
  ['will-it-rain', null],
])('what runs now in place of %s', (slug, live) => {
  expect(liveSlugForLane(slug, Date.parse('2026-01-14T16:34:56Z'))).toBe(live);
});
