/*
 * Checks that a history is accepted or rejected as a whole, put in order once, searched by time
 * and thinned for drawing.
 */
import { chartHistory, nearestPoint, pointIndex, prepareChartHistory } from './history';
import { lttb } from './plot';

const at = (atMs: number, pct = atMs) => ({ atMs, pct });

// One bad entry empties the result, even beside good ones. 9e15 is a finite number but lies past
// the 8.64e15 milliseconds that a JavaScript date can hold.
test.each([
  ['no list', null],
  ['a missing value', [at(1), { atMs: 2 }]],
  ['a value that is no number', [at(1), at(2, Number.NaN)]],
  ['a time as text', [at(1), { atMs: '2', pct: 3 }]],
  ['a time beyond all dates', [at(1), at(9e15)]],
  ['an empty place', [at(1), null]],
])('rejects a history with %s whole', (_name, input) => {
  expect(chartHistory(input)).toEqual([]);
});

test('orders a history, keeps the last of a time, and does it once', () => {
  const input = [at(3, 30), at(1, 99), at(2, 20), at(1, 10)];
  const prepared = prepareChartHistory(input);
  expect(prepared.points).toEqual([at(1, 10), at(2, 20), at(3, 30)]);
  // The 99 was replaced by a later value for the same time, so it is missing from `max` but still
  // counts in `inputMax`.
  expect(prepared).toMatchObject({ min: 10, max: 30, inputMin: 10, inputMax: 99 });
  expect(prepareChartHistory(input)).toBe(prepared);
  expect(prepareChartHistory(prepared.points)).toBe(prepared);
});

test('finds points by time', () => {
  const points = [at(10), at(20), at(30)];
  // The index is that of the first point at or after the time, and the list's length when there is
  // none.
  expect([5, 10, 11, 31].map((time) => pointIndex(points, time))).toEqual([0, 0, 1, 3]);
  // 15 lies midway between two points, and the earlier one wins.
  expect([5, 15, 16, 99].map((time) => nearestPoint(points, time)?.atMs)).toEqual([10, 10, 20, 30]);
  expect(nearestPoint([], 5)).toBeNull();
});

test('thins a long line and keeps its ends and its peak', () => {
  const line = Array.from({ length: 1000 }, (_, x) => ({
    x,
    y: x === 503 ? 80 : Math.sin(x / 50),
  }));
  const thin = lttb(line, 400);
  expect(thin).toHaveLength(400);
  expect([thin[0], thin[399]]).toEqual([line[0], line[999]]);
  expect(thin).toContain(line[503]);
  expect(lttb(line, 1000)).toBe(line);
});
