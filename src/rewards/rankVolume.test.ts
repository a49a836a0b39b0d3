/*
 * Checks rankVolume well below, just below and past a threshold of $250.
 */
import { rankVolume } from './rankVolume';

test.each([
  [78.6, { traded: 79, missing: 171 }],
  [249.99, { traded: 249, missing: 1 }],
  [251, { traded: 251, missing: 0 }],
])('of $250, %d leaves what is missing', (volumeUsd, steps) => {
  expect(rankVolume(volumeUsd, 250)).toEqual(steps);
});
