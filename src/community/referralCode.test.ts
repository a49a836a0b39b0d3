/*
 * Checks the type size, line height and wrapping of referral codes, with W as the widest letter.
 */
import { fitReferralCode, referralCodeRoom, referralCodeWidth } from './referralCode';

// A hero of 390 leaves 262 for the code after the margin. Eight W take 8.016 times the size, so
// 256.5 at 32. Scale 2 is capped at 1.3, which brings the size down to 25.
test.each([
  [8, 390, 1, 32, 40, false],
  [8, 390, 2, 25, 31, false],
  [12, 390, 1, 21, 26, false],
  [16, 390, 1, 20, 25, true],
  [8, 360, Number.NaN, 28, 35, false],
])('a code of %i W in a hero of %i at type scale %d', (length, hero, scale, size, line, wrap) => {
  const fit = fitReferralCode('w'.repeat(length), referralCodeRoom(hero), scale);
  expect(fit).toMatchObject({ fontSize: size, lineHeight: line, wrap });
  expect(fit.letterSpacing).toBeCloseTo(-0.02 * size);
});

test('a character outside the table is as wide as a W', () => {
  expect(referralCodeWidth('é ', 20)).toBe(referralCodeWidth('ww', 20));
});
