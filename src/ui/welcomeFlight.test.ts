/*
 * Checks the geometry of the welcome pictures: how far the brand picture rises above a sheet, and
 * where each object starts its flight.
 */
import { heroLift, objectFlight, WELCOME_OBJECTS } from './welcomeFlight';

test.each([
  ['an unmeasured sheet', 1, 844, 0, 0],
  ['a sheet clear of the picture', 1, 844, 200, 0],
  ['a sheet over the picture, with room above', 1, 1000, 500, 100],
  ['a short window, stopping 12 below the trophy', 1, 600, 500, 61],
])('%s', (_, scale, height, sheet, lift) => {
  // For height 1000 and sheet 500 the covered part is 360 + 200 - 500 + 40 = 100, below the room
  // of 205.
  expect(heroLift(scale, height, sheet)).toBeCloseTo(lift);
});

test('a picture laid out where it lands starts on its far square', () => {
  for (const object of WELCOME_OBJECTS) {
    const { near, far } = object;
    const start = objectFlight(object, 2);
    const side = near.side * start.scale;
    // Scaling keeps the centre, so each edge moves in by half the lost side.
    const inset = (near.side - side) / 2;
    expect(side).toBeCloseTo(far.side);
    expect(near.x + inset + start.x / 2).toBeCloseTo(far.x);
    expect(near.y + inset + start.y / 2).toBeCloseTo(far.y);
  }
});
