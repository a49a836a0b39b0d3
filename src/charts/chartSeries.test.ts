/*
 * Checks how series are made fit to draw, which window is shown and where a band finds room among
 * loading lines. Several tests use `toBe` on purpose: identity is part of the contract, since
 * later work is skipped when a list or line is the same object.
 */
import { createChartSeries, drawnWindow, placeBand } from './chartSeries';

const points = (...values: number[]) => values.map((pct, i) => ({ atMs: i * 1000, pct }));
const odds = { valueMode: 'percent', cryptoPrice: false } as const;

test('a line whose values do not fit its mode vanishes, and the rest of it stays', () => {
  const normalise = createChartSeries();
  const list = [{ color: '#000', points: points(50, 101), current: 40, standIn: 120 }];
  // The 101 empties the whole line, while `current` and `standIn` are judged one by one: 40 stays
  // and 120 goes.
  expect(normalise(list, odds)).toEqual([
    { color: '#000', points: [], current: 40, standIn: undefined },
  ]);
  const money = [{ color: '#000', points: points(-5, 3) }];
  expect(normalise(money, { ...odds, valueMode: 'money' })[0]?.points).toHaveLength(2);
  expect(normalise(money, { ...odds, valueMode: 'price' })[0]?.points).toHaveLength(0);
});

test('unchanged lines keep their identity', () => {
  const normalise = createChartSeries();
  const [a, b] = [
    { id: 'a', color: '#f5a623', points: points(1, 2) },
    { id: 'b', color: '#000', points: points(3, 4) },
  ];
  const first = normalise([a, b], odds);
  // The copies are new objects but share their `points` arrays, and those are compared by
  // reference.
  expect(normalise([{ ...a }, { ...b }], odds)).toBe(first);
  const next = normalise([a, { ...b, points: points(3, 5) }], odds);
  expect(next[0]).toBe(first[0]);
  expect(next[1]).not.toBe(first[1]);
});

test('a coin keeps the shape it was drawn with, until its window changes', () => {
  const normalise = createChartSeries();
  const read = (values: number[], endMs: number) =>
    normalise([{ id: 'btc', color: '#000', points: points(...values) }], {
      valueMode: 'price',
      cryptoPrice: true,
      domain: { startMs: 0, endMs },
    })[0]?.points.map(({ pct }) => pct);
  expect(read([1, 2, 3], 9000)).toEqual([1, 2, 3]);
  // The first three times were already drawn and keep 1, 2 and 3; just the point at 3000 is new.
  // The next call has another window end, which discards the kept trace.
  expect(read([9, 9, 9, 4], 9000)).toEqual([1, 2, 3, 4]);
  expect(read([9, 9], 8000)).toEqual([9, 9]);
});

test('the window ends at the newest point when asked to', () => {
  const list = [{ color: '', points: points(1, 2, 3) }];
  const domain = { startMs: 0, endMs: 9000 };
  expect(drawnWindow(list, domain, false)).toBe(domain);
  expect(drawnWindow(list, domain, true)).toEqual({ startMs: 0, endMs: 2000 });
  expect(drawnWindow(list, undefined, false)).toEqual({ startMs: 0, endMs: 2000 });
  expect(drawnWindow([{ color: '', points: points(1) }], undefined, false)).toBeUndefined();
});

test('keeps a band clear of loading lines while there is room', () => {
  // A level at 60 leaves gaps of 60 and 98, and the band is centred in the larger: 60 + (98 - 32)
  // / 2 = 93. It stays there for a level at 80, but one at 100 runs through it and sends it to
  // (100 - 32) / 2 = 34.
  expect(placeBand(null, 32, 158, [60])).toEqual({ top: 93, clear: true });
  expect(placeBand(93, 32, 158, [80])).toEqual({ top: 93, clear: true });
  expect(placeBand(93, 32, 158, [100])).toEqual({ top: 34, clear: true });
  expect(placeBand(null, 52, 158, [40, 80, 120]).clear).toBe(false);
});
