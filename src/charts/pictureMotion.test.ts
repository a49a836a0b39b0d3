/*
 * Plays a live line through its whole window in 3001 frames. For each frame a picture painted at
 * the stepped clock is moved to the running clock's viewport, and the tip must land where direct
 * drawing would put it.
 */
import { pictureClock, pictureMove } from './pictureMotion';
import { livePriceViewport } from './priceLine';

const WIDTH = 300;
const xOf = (atMs: number, { startMs, endMs }: { startMs: number; endMs: number }) =>
  5 + ((atMs - startMs) / (endMs - startMs)) * (WIDTH - 10);

test.each([
  ['five minutes', 300_000],
  ['four hours', 14_400_000],
])('a picture is moved to where its line belongs, and seldom painted: %s', (_name, length) => {
  const window = { startMs: 1_790_000_000_000, endMs: 1_790_000_000_000 + length };
  const painted = new Set<number>();
  for (let frame = 0; frame <= 3000; frame++) {
    const shown = livePriceViewport(window, window.startMs + (frame / 3000) * length);
    const clock = pictureClock(window, shown);
    painted.add(clock);
    const picture = livePriceViewport(window, clock);
    const { translateX, scaleX } = pictureMove(WIDTH, picture, shown);
    expect(scaleX).toBeLessThanOrEqual(1);
    expect(scaleX).toBeGreaterThan(0.95);
    expect(picture.startMs).toBeLessThanOrEqual(shown.startMs);
    // The picture must cover the clock, or the line's tip would be cut off.
    expect(picture.endMs).toBeGreaterThanOrEqual(shown.atMs);
    // Scaling happens about the middle of the view, so the offset from the middle is scaled before
    // the shift is added.
    const moved = WIDTH / 2 + (xOf(shown.atMs, picture) - WIDTH / 2) * scaleX + translateX;
    expect(moved).toBeCloseTo(xOf(shown.atMs, shown), 1);
  }
  expect(painted.size).toBeLessThan(250);
});
