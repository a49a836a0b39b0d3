/*
 * Tests that the curve stays within its points, that the sampler agrees with the path written out,
 * and that short or repeated input gives usable output.
 */
import { monotonePath, monotonePathLength, monotoneSampler } from './monotone';

const at = (...pairs: [number, number][]) => pairs.map(([x, y]) => ({ x, y }));

test('never rises above the points it joins', () => {
  const heightAt = monotoneSampler(at([0, 0], [1, 1], [2, 0]));
  const heights = Array.from({ length: 201 }, (_, i) => heightAt(i / 100) ?? Number.NaN);
  expect(Math.max(...heights)).toBe(1);
  expect(Math.min(...heights)).toBe(0);
});

test('samples the very curve that is drawn', () => {
  const points = at([0, 0], [300, 400], [600, 500], [1200, 100]);
  const numbers =
    monotonePath(points)
      .match(/-?[\d.]+/g)
      ?.map(Number) ?? [];
  // The move takes numbers 0 and 1 and each curve six more, so the second curve's heights stand at
  // 7, 9, 11 and 13.
  const heightAt = monotoneSampler(points);
  // The middle of the second segment, from its four control points.
  const [y0 = 0, y1 = 0, y2 = 0, y3 = 0] = [numbers[7], numbers[9], numbers[11], numbers[13]];
  // Half-way, a cubic weighs its control points 1, 3, 3 and 1 over 8. The path is rounded to a
  // tenth, hence the loose comparison.
  expect(heightAt(450)).toBeCloseTo((y0 + 3 * y1 + 3 * y2 + y3) / 8, 0);
  expect([heightAt(-1), heightAt(300), heightAt(9999)]).toEqual([0, 400, 100]);
  expect([heightAt(Number.NaN), monotoneSampler([])(1)]).toEqual([null, null]);
});

test('draws few and repeated points', () => {
  expect(monotonePath([])).toBe('');
  expect(monotonePath(at([1, 2]))).toBe('M1.0,2.0');
  expect(monotonePath(at([1, 2], [1, 5], [4, 5]))).not.toMatch(/NaN|Infinity/);
  expect(monotonePathLength(at([0, 0], [3, 4], [6, 8]))).toBeCloseTo(10);
});
