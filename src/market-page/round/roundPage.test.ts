import { cryptoBucketOf } from '../../rounds/cryptoBucket';
import { START, testBucket } from '../../rounds/testRound';
import { liveSlugForLane } from '../sports/liveSlug';
import { areSound, createOddsTape, isSideOpen, tapeWindow, winChances } from './roundOdds';
import { roundPrice, roundTimes } from './roundPrice';

const quotes = (up: number, down: number) => [
  { name: 'Up', price: up },
  { name: 'Down', price: down },
];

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
  expect(areSound(quotes(0.6, 0.45))).toBe(true);
  expect(areSound(quotes(0.6, 0.46))).toBe(false);
  expect(areSound([{ name: 'Up', price: 0.5 }])).toBe(false);
  const twice = [...quotes(0.6, 0.4), { name: 'up', price: 0.6 }];
  expect([isSideOpen(twice, 'Up'), isSideOpen(twice, 'Down')]).toEqual([false, true]);
  expect(winChances(twice).yes).toBe('—');
});

test('the odds chart begins with the history and goes on with the tape', () => {
  const tape = createOddsTape();
  tape.note(30, { up: 0.6, down: 0.4 });
  tape.note(20, { up: 0.1, down: 0.9 });
  tape.note(40, { up: 0.7, down: 0.3 });
  const history = [0, 10, 20, 35].map((atMs) => ({ atMs, pct: 50 }));
  const drawn = tapeWindow(history, tape.lines().up, { startMs: 10, endMs: 40 });
  expect(drawn.map(({ atMs, pct }) => [atMs, pct])).toEqual([
    [10, 50],
    [20, 50],
    [30, 60],
    [40, 70],
  ]);
});

test('a round tells its last price, how old it is, and how it ended', () => {
  const end = START + 300_000;
  const bucketAt = (second: number, change = {}) => {
    const { conditionId, symbol, variant, startMs, endMs, ...rest } = testBucket([[0, 99]], change);
    const window = { conditionId, symbol, variant, startMs, endMs };
    return cryptoBucketOf({ ...window, ...rest }, window, START + second * 1000);
  };
  const at = (second: number, bucket = bucketAt(second)) =>
    roundPrice({ bucket, endMs: end, loaded: true, theme: null }, START + second * 1000);
  expect(at(45)).toEqual({ value: '$99.00', label: 'Current price', stale: false });
  expect(at(46)).toEqual({ value: '$99.00', label: 'Price delayed', stale: true });
  expect(at(300)).toMatchObject({ value: '$99.00', label: 'Last price' });
  const whole = bucketAt(300, { completed: true, closePrice: 105 });
  expect(at(300, whole)).toMatchObject({ value: '$105.00', label: 'Final price' });
  expect(at(1, null)).toEqual({ value: 'Price unavailable', label: 'Current price' });
});

test('the time of a round names its half of the day once', () => {
  const times = (from: string, to: string) => roundTimes(Date.parse(from), Date.parse(to));
  expect(times('2026-01-05T15:05', '2026-01-05T15:10')).toBe('3:05–3:10PM');
  expect(times('2026-01-05T11:55', '2026-01-05T12:00')).toBe('11:55AM–12:00PM');
});

test.each([
  ['btc-updown-5m-1700000100', 'btc-updown-5m-1768408200'],
  ['bitcoin-up-or-down-january-5-2026-3pm-et', 'bitcoin-up-or-down-january-14-11am-et'],
  ['will-it-rain', null],
])('what runs now in place of %s', (slug, live) => {
  expect(liveSlugForLane(slug, Date.parse('2026-01-14T16:34:56Z'))).toBe(live);
});
