/*
 * Pins down which gaps count as holes, how the price is held across them and which points may
 * still join a drawn trace. Several checks compare array identity, since an unchanged trace must
 * come back as the same array.
 */
import { appendDrawnPoints, heldPriceLine, isTraceHole } from './priceTrace';

/**
 * The price equals the second, so it tells which point a held or merged one came from.
 */
const trace = (...seconds: number[]) => seconds.map((s) => ({ atMs: s * 1000, pct: s }));
const seconds = (points: { atMs: number }[]) => points.map(({ atMs }) => atMs / 1000);

// The third row's 10 s gap stays under 2.5 times the usual 5 s; the fourth's 7 s exceeds 2.5 times
// 1 s.
test.each([
  ['an ordinary gap', trace(0, 6), 1, false],
  ['a long gap on its own', trace(0, 10), 1, true],
  ['a gap that is usual here', trace(0, 5, 10, 20, 25, 30), 3, false],
  ['a gap among close points', trace(0, 1, 2, 3, 10, 11, 12), 4, true],
])('%s', (_name, points, index, expected) => {
  expect(isTraceHole(points, index)).toBe(expected);
});

test('holds the price across a gap', () => {
  const points = trace(0, 1, 2, 3, 10, 11, 12);
  const held = heldPriceLine(points);
  expect(seconds(held)).toEqual([0, 1, 2, 3, 9, 10, 11, 12]);
  expect(held[4]?.pct).toBe(3);
  expect(heldPriceLine(points)).toBe(held);
  expect(seconds(heldPriceLine(trace(0, 10)))).toEqual([0, 8, 10]);
  const whole = trace(0, 1, 2);
  expect(heldPriceLine(whole)).toBe(whole);
});

test('never rewrites what was drawn, and fills only gaps', () => {
  const drawn = trace(1, 2, 3, 10, 11);
  const revised = trace(1, 1.5, 3, 10, 11).map((point) => ({ ...point, pct: 99 }));
  expect(appendDrawnPoints(drawn, revised)).toBe(drawn);
  // Sorted, this batch is 0, 2.5, 7, 7, 12: 2.5 lies between drawn neighbours with no hole, and
  // the second 7 is a duplicate.
  const merged = appendDrawnPoints(drawn, trace(12, 2.5, 7, 0, 7));
  expect(seconds(merged)).toEqual([0, 1, 2, 3, 7, 10, 11, 12]);
  expect(merged[1]).toBe(drawn[0]);
});

test('keeps the newest 5000 points', () => {
  const full = appendDrawnPoints([], trace(...Array.from({ length: 5001 }, (_, i) => i + 10)));
  expect([full.length, full[0]?.pct]).toEqual([5000, 11]);
  expect(appendDrawnPoints(full, trace(1, 2))).toBe(full);
});
