/*
 * Pins Up's share, and that malformed or out-of-range chances, or two zeros, give null instead of
 * a number.
 */
import { upShare } from './winChance';

test.each([
  ['50%', '50%', 50],
  ['60%', '30%', (60 / 90) * 100],
  ['0%', '99.96%', 0],
  ['0%', '0%', null],
  ['101%', '5%', null],
  ['-1%', '5%', null],
  ['50 %', '50%', null],
  ['50', '50%', null],
  ['—', '50%', null],
])('Up %s against Down %s fills %p', (up, down, share) => expect(upShare(up, down)).toBe(share));
