import { heroLift } from './welcomeFlight';

test.each([
  ['an unmeasured sheet', 1, 844, 0, 0],
  ['a sheet clear of the picture', 1, 844, 200, 0],
  ['a sheet over the picture, with room above', 1, 1000, 500, 100],
  ['a short window, stopping 12 below the trophy', 1, 600, 500, 61],
])('%s', (_, scale, height, sheet, lift) => {
  expect(heroLift(scale, height, sheet)).toBeCloseTo(lift);
});
