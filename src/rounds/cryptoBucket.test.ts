/*
 * Checks which price replies cryptoBucketOf takes or refuses and how mergeBucket joins two
 * accepted tapes. The helper accepted builds a reply with testBucket, passes it through
 * cryptoBucketOf and hands the result to the assertions or on to a merge. Times are given as
 * seconds after START, and seconds turns the points back into such pairs.
 */
import { cryptoBucketOf } from './cryptoBucket';
import { mergeBucket } from './mergeBucket';
import type { RoundLength } from './roundLengths';
import { START, testBucket } from './testRound';

const END = START + 300_000;
const at = (second: number) => START + second * 1000;

function accepted(
  prices: [number, number][],
  change: Record<string, unknown> = {},
  { length = '5m', now = Number.MAX_SAFE_INTEGER }: { length?: RoundLength; now?: number } = {},
) {
  const reply = testBucket(prices, change, length);
  // The window comes from a bucket without the change, so a changed conditionId or symbol really
  // differs from what is asked for.
  const { conditionId, symbol, variant, startMs, endMs } = testBucket([], {}, length);
  return cryptoBucketOf(reply, { conditionId, symbol, variant, startMs, endMs }, now);
}

const seconds = (bucket: ReturnType<typeof accepted>) =>
  bucket?.points.map(({ atMs, usd }) => [(atMs - START) / 1000, usd]);

test('a tape tells nothing that has not happened yet', () => {
  const whole = { completed: true, closePrice: 105 };
  const prices: [number, number][] = [
    [60, 101],
    [0, 100],
    [300, 105],
    [60, 101],
  ];
  // At second 60 the point of second 300 is still to come and is left out. The two equal points of
  // second 60 become one, and the order is put right.
  const early = accepted(prices, whole, { now: at(60) });
  expect(early).toMatchObject({ completed: false, openPrice: 100, closePrice: null });
  expect(seconds(early)).toEqual([
    [0, 100],
    [60, 101],
  ]);
  // An accepted tape passes again unchanged, even with the clock at END, because what was cut off
  // at second 60 is no longer in it.
  expect(early && cryptoBucketOf(early, early, END)).toEqual(early);
  expect(accepted(prices, whole, { now: START - 1 })).toMatchObject({
    openPrice: null,
    points: [],
  });
  expect(accepted(prices, whole, { now: END })).toMatchObject({ completed: true, closePrice: 105 });
});

test.each([
  ['another market', { conditionId: `0x${'1'.repeat(64)}` }],
  ['another coin', { symbol: 'ETH' }],
  ['another feed', { provider: 'binance', quoteAsset: 'USDT' }],
  ['a price of nothing', { openPrice: 0 }],
  ['a point past the end', { points: [{ atMs: END + 1, usd: 1 }] }],
  [
    'two prices of one moment',
    {
      points: [
        { atMs: START, usd: 1 },
        { atMs: START, usd: 2 },
      ],
    },
  ],
  ['a correction of nothing', { provisionalAtMs: [at(5)] }],
  [
    'a live price that is not the latest',
    { liveReference: { source: 'agg', atMs: START, usd: 100 } },
  ],
])('a reply with %s is refused', (_, change) => {
  const prices: [number, number][] = [
    [0, 100],
    [1, 101],
  ];
  // The same prices pass without the change, so the refusal below is due to the change alone.
  expect(accepted(prices)).not.toBeNull();
  expect(accepted(prices, change)).toBeNull();
});

test('a tape grows, and firm prices drive out those that were not', () => {
  const older = accepted(
    [
      [0, 100],
      [5, 107],
      [9, 109],
    ],
    { provisionalAtMs: [at(5), at(9)] },
  );
  // The firm prices at 4 and 6 enclose the provisional one at 5, which goes; the provisional one
  // at 9 lies after them and stays.
  const newer = accepted([
    [4, 104],
    [6, 106],
  ]);
  if (!older || !newer) throw new Error('Both are good.');
  expect(seconds(mergeBucket(older, newer))).toEqual([
    [0, 100],
    [4, 104],
    [6, 106],
    [9, 109],
  ]);
  const short = accepted([[6, 106]], { openPrice: null });
  expect(short && mergeBucket(newer, short)).toMatchObject({
    openPrice: 100,
    points: newer.points,
  });
});

test('where a long tape comes back thinned, the new one stands', () => {
  const long = { length: '4h' } as const;
  const older = accepted(
    [
      [0, 1],
      [1, 2],
      [2, 3],
      [60, 4],
    ],
    {},
    long,
  );
  // Firm points 10 seconds apart form one stretch from 0 to 20, so the old points at 1 and 2 go.
  // The one at 60 is outside and stays.
  const newer = accepted(
    [
      [0, 1],
      [10, 5],
      [20, 6],
    ],
    {},
    long,
  );
  expect(older && newer && seconds(mergeBucket(older, newer))).toEqual([
    [0, 1],
    [10, 5],
    [20, 6],
    [60, 4],
  ]);
});
