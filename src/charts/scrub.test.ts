/*
 * Runs a scrub time through anchors to hits and checks what each line reports, then checks which
 * drags start a scrub. Odds report stored points, money may report an estimate between them, and
 * bounded segments stay silent outside their own time.
 */
import { monotoneSampler } from './monotone';
import { isSidewaysDrag, scrubAnchors, scrubHit } from './scrub';
import type { ChartSeries, ChartValueMode } from './types';

/**
 * Points lie 10 ms apart, so 5 is half-way between the first two.
 */
const line = (from: number, values: number[], rest: Partial<ChartSeries> = {}): ChartSeries => ({
  color: '#000',
  points: values.map((pct, i) => ({ atMs: from + i * 10, pct })),
  ...rest,
});

/**
 * Each hit comes back as time, value and whether it is an estimate; an empty list means no line
 * gave an anchor.
 */
function read(list: ChartSeries[], atMs: number, valueMode: ChartValueMode, isFollowing = false) {
  const samplers = list.map(({ points }) =>
    monotoneSampler(points.map((point) => ({ x: point.atMs, y: point.pct }))),
  );
  return scrubAnchors(list, atMs, { valueMode, isFollowing, isTape: false }).map((anchor) => {
    const hit = scrubHit(anchor, { list, samplers });
    return hit && [hit.atMs, hit.pct, hit.estimated];
  });
}

test('odds snap to the nearest point, the earlier one half-way', () => {
  const list = [line(0, [1, 2, 3])];
  expect(read(list, 5, 'percent')).toEqual([[0, 1, false]]);
  expect(read(list, 6, 'percent')).toEqual([[10, 2, false]]);
  expect(read(list, 25, 'percent')).toEqual([]);
  expect(read(list, 25, 'percent', true)).toEqual([[20, 3, false]]);
});

test('money between two samples is an estimate on the curve', () => {
  expect(read([line(0, [10, 20])], 5, 'money')).toEqual([[5, 15, true]]);
  expect(read([line(0, [10, 20])], 10, 'money')).toEqual([[10, 20, false]]);
  // Past the last point money holds the last value even without following, unlike odds.
  expect(read([line(0, [10, 20])], 99, 'money')).toEqual([[10, 20, false]]);
});

test('a segment answers only for its own time', () => {
  const [early, late] = [
    line(0, [1, 2], { id: 'early', scrubId: 'total', bounded: true }),
    line(50, [5, 6], { id: 'late', scrubId: 'total', bounded: true }),
  ];
  expect(read([early, late], 60, 'money')).toEqual([[60, 6, false]]);
  // 30 falls between the segments, 0 to 10 and 50 to 60, so neither answers.
  expect(read([early, late], 30, 'money')).toEqual([]);
});

test('what lies outside the window or is gone gives no hit', () => {
  const list = [line(0, [1, 2])];
  const anchor = { id: '0', atMs: 10 };
  expect(scrubHit(anchor, { list, samplers: [], window: { startMs: 0, endMs: 9 } })).toBeNull();
  expect(scrubHit({ id: '0', atMs: 11 }, { list, samplers: [] })).toBeNull();
});

test('only a sideways drag scrubs', () => {
  const start = { x: 100, y: 100 };
  // Moving 9 sideways and 5 down scrubs; 8 sideways isn't enough, and 12 fails against 10 down, so
  // sideways must clearly outweigh vertical.
  expect(isSidewaysDrag(start, { x: 109, y: 105 })).toBe(true);
  expect(isSidewaysDrag(start, { x: 108, y: 100 })).toBe(false);
  expect(isSidewaysDrag(start, { x: 88, y: 110 })).toBe(false);
});
