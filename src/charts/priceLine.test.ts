/*
 * Tests the live price line from viewport to path: laying points out, moving them into a following
 * viewport, revealing the curve up to a clock, thinning, fitting and quote playback. Most plots
 * are 110 wide, which leaves 100 pixels between the insets, so that expected positions can be
 * worked out by hand.
 */
import {
  followingFitPoints,
  followingPriceCoordinates,
  livePriceViewport,
  priceLineGeometry,
  priceLinePath,
  priceLineValueAt,
  quotePlaybackStep,
  rebasePriceCoordinates,
  revealedPriceLine,
  revealedTip,
  thinnedPriceLine,
} from './priceLine';

const at = (atMs: number, pct: number) => ({ atMs, pct });
const ROUND = { startMs: 0, endMs: 300_000 };

test('the viewport widens with the round and keeps room ahead of the clock', () => {
  const early = livePriceViewport(ROUND, -5);
  // The clock is held at the start, and the least history of 10 s then reaches back before the
  // round. A ninth of it, 1111.11 ms, lies ahead.
  expect(early).toEqual({ startMs: -10_000, endMs: expect.closeTo(1111.11), atMs: 0 });
  const later = livePriceViewport(ROUND, 120_000);
  // A fifth of the round caps the history at 60 s, even though 120 s have passed.
  expect(later).toEqual({ startMs: 60_000, endMs: expect.closeTo(126_666.67), atMs: 120_000 });
  expect(livePriceViewport(ROUND, 999_999).atMs).toBe(300_000);
});

test('places points, and nothing on a plot too small', () => {
  const range = { min: 0, max: 100 };
  const points = [at(0, 0), at(300_000, 100), at(300_001, 50)];
  const geometry = priceLineGeometry(points, 110, 60, ROUND, range);
  // The third point lies one millisecond outside the round and is left out.
  expect(geometry).toEqual({ times: [0, 300_000], coordinates: [5, 55, 105, 5] });
  expect(priceLineGeometry(points, 10, 60, ROUND, range).times).toEqual([]);
});

test('writes a path, or none when any number is off', () => {
  expect(priceLinePath([1, 2.345, 3, 4, 5])).toBe('M1,2.35 L3,4');
  expect(priceLinePath([1, 2, Number.NaN, 4])).toBe('');
  expect(priceLinePath([1])).toBe('');
});

test('a following line runs flat from its last point to the clock', () => {
  const viewport = { startMs: 100_000, endMs: 200_000, atMs: 190_000 };
  // Laid across 300 s these stand at 100 s and 150 s. The viewport starts at 100 s and spans 100
  // s, so they move to 5 and 55, and the clock at 190 s to 95.
  const laidOut = [5 + 100 / 3, 20, 5 + 150 / 3, 30];
  const close = (values: number[]) => values.map((value) => expect.closeTo(value));
  expect(followingPriceCoordinates(laidOut, ROUND, 110, viewport)).toEqual(
    close([5, 20, 55, 30, 95, 30]),
  );
  expect(followingPriceCoordinates(laidOut, ROUND, 110, viewport, false)).toHaveLength(4);
});

test('samples the line on screen at new times', () => {
  // The times -5 and 20 lie outside the line and are held at its ends; 5 falls half-way.
  expect(rebasePriceCoordinates([0, 10], [0, 0, 100, 50], [-5, 5, 10, 20])).toEqual([
    0, 0, 50, 25, 100, 50, 100, 50,
  ]);
  expect(rebasePriceCoordinates([3], [7, 8], [1, 9])).toEqual([7, 8, 7, 8]);
  // One coordinate for one time is not a pair, so nothing can be sampled.
  expect(rebasePriceCoordinates([3], [7], [1])).toEqual([]);
});

describe('the revealed line', () => {
  const plot = { startMs: 0, endMs: 1000 };
  // Of the two points at 100 the first counts here, which is why the tip starts at the bottom, at
  // 105.
  const points = [at(100, 0), at(100, 70), at(900, 100)];
  const reveal = (atMs: number) => revealedPriceLine(points, 110, 110, plot, [0, 100], atMs);

  test.each([
    ['before the first point', 50, { path: '', visible: false }],
    ['on the first point', 100, { path: 'M15,105', visible: true, tipX: 15, tipY: 105 }],
    ['half-way', 500, { tipX: 55, tipY: 55, startX: 15 }],
    ['past the end', 5000, { tipX: 95, tipY: 5 }],
  ])('%s', (_name, atMs, expected) => {
    expect(reveal(atMs)).toMatchObject(expected);
  });

  test('stands at the value that scrubbing reads', () => {
    const trace = [at(100, 0), at(900, 100)];
    // These times fall on both sides of the half-way mark, where the curve changes from one cubic
    // to the other.
    for (const atMs of [300, 500, 640, 700]) {
      const value = priceLineValueAt(trace, atMs) ?? Number.NaN;
      expect(reveal(atMs).tipY).toBeCloseTo(105 - value);
      expect(revealedTip(trace, 110, 110, plot, [0, 100], atMs)?.y).toBeCloseTo(105 - value);
    }
    // 300 is a quarter of the way from 100 to 900, and 4 × 0.25³ × 100 is 6.25.
    expect(priceLineValueAt(trace, 300)).toBe(6.25);
    expect(priceLineValueAt(trace, 99)).toBeNull();
  });
});

test('thins a long trace, and keeps its extremes and its newest part', () => {
  // Four points a second for 300 s, with a single spike that thinning must not lose.
  const trace = Array.from({ length: 1200 }, (_, i) => at(i * 250, i === 1000 ? 500 : i % 7));
  const thin = thinnedPriceLine(trace, ROUND);
  expect(thin.length).toBeLessThan(220);
  expect(thin).toContain(trace[1000]);
  expect(thin.slice(-3)).toEqual(trace.slice(-3));
  // The history is 60 s here and 1.2 times that is kept, 72 s, plus one point before the cut.
  expect(thin[0]?.atMs).toBeLessThan(299_750 - 72_000);
  const short = trace.slice(0, 75);
  expect(thinnedPriceLine(short, ROUND)).toBe(short);
});

test('fits to what the viewport will show, from its very edge', () => {
  const trace = [at(0, 10), at(100_000, 20), at(200_000, 30)];
  // The clock runs 3 s behind, at 200 s, and shows 60 s of history, so the left edge is at 140 s,
  // between two points.
  expect(followingFitPoints(trace, ROUND, 203_000)).toEqual([
    at(140_000, expect.any(Number)),
    trace[2],
  ]);
  // Here the viewport starts at 227 s, past every point, so the newest stands alone.
  expect(followingFitPoints(trace, ROUND, 290_000)).toEqual([trace[2]]);
  expect(followingFitPoints([], ROUND, 5)).toEqual([]);
});

describe('quote playback', () => {
  // Each row gives the clock, its speed, the target and the frame's length. At 3000 behind, the
  // wanted speed is exactly 1, so 16 ms move the clock by 16; at 12,000 behind it jumps to 3000
  // before the target.
  test.each([
    ['never stays past its target', [50, 1, 40, 16], { atMs: 40, speed: 0 }],
    ['runs in real time three seconds behind', [0, 1, 3000, 16], { atMs: 16, speed: 1 }],
    ['jumps when far behind', [0, 1, 12_000, 16], { atMs: 9000, speed: 1 }],
    ['arrives', [0, 0, 0.3, 16], { atMs: 0.3, speed: 0 }],
  ])('%s', (_name, [atMs = 0, speed = 0, target = 0, elapsed = 0], expected) => {
    expect(quotePlaybackStep(atMs, speed, target, elapsed)).toEqual(expected);
  });

  test('settles behind quotes that come every second, and never goes back', () => {
    let clock = { atMs: 0, speed: 0 };
    // The target moves only once a second while frames come every 16 ms, so the clock has to
    // bridge the gaps smoothly.
    for (let now = 0; now < 60_000; now += 16) {
      const next = quotePlaybackStep(clock.atMs, clock.speed, Math.floor(now / 1000) * 1000, 16);
      expect(next.atMs).toBeGreaterThanOrEqual(clock.atMs);
      clock = next;
    }
    expect(59_000 - clock.atMs).toBeGreaterThan(1500);
    expect(59_000 - clock.atMs).toBeLessThan(4500);
  });
});
