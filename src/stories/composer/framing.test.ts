/*
 * Checks the framing arithmetic with a wide photo on a tall stage, where there is room to move
 * sideways only.
 */
import { coverSize, FILLED, settle, wholeZoom, zoomAround } from './framing';

const STAGE = { width: 90, height: 160 };
const wide = coverSize({ width: 400, height: 200 }, STAGE);

test('a photo covers the story, or is seen whole, and never leaves it', () => {
  expect(wide).toEqual({ width: 320, height: 160 });
  expect(wholeZoom(wide, STAGE)).toBeCloseTo(90 / 320);
  // Sideways (320 - 90) / 2 = 115 is spare; vertically nothing is, so y returns to 0.
  expect(settle({ zoom: 1, x: 999, y: 50 }, wide, STAGE)).toEqual({ zoom: 1, x: 115, y: 0 });
  expect(settle({ zoom: 0.01, x: 5, y: 5 }, wide, STAGE)).toEqual({ zoom: 90 / 320, x: 0, y: 0 });
  expect(settle({ zoom: 99, x: 0, y: 0 }, wide, STAGE).zoom).toBe(4);
});

test('what lies under the fingers stays there', () => {
  const at = { x: 20, y: -10 };
  // Gives x = 20 - 20 × 2 = -20 and y = 10.
  const closer = zoomAround(FILLED, 2, at);
  // The spot 20 right of the middle is drawn 40 from the photo's own middle.
  expect(closer.x + 2 * 20).toBe(at.x);
  expect(closer.y + 2 * -10).toBe(at.y);
});
