export const REFERRAL_CODE_BASE_SIZE = 32;
export const REFERRAL_CODE_MIN_SIZE = 20;
export const REFERRAL_CODE_MAX_FONT_MULTIPLIER = 1.3;
export const REFERRAL_HERO_PADDING = 16;
export const REFERRAL_CARD_PAD_H = 4;
/** Before the code in its row. */
export const REFERRAL_ROW_LEAD = 16;
export const REFERRAL_ROW_GAP = 4;
/** The copy and the share button together. */
export const REFERRAL_ICONS_WIDTH = 64;

const LETTER_SPACING = -0.02;
const LINE_HEIGHT = 1.25;
/** Kept free beside the code. */
const MARGIN = 4;

/** Widths in thousandths of the font size. */
const WIDTHS: Readonly<Record<string, number>> = {
  A: 747,
  B: 686,
  C: 777,
  D: 736,
  E: 627,
  F: 637,
  G: 785,
  H: 717,
  I: 269,
  J: 474,
  K: 691,
  L: 630,
  M: 865,
  N: 738,
  O: 827,
  P: 656,
  Q: 823,
  R: 683,
  S: 645,
  T: 662,
  U: 729,
  V: 719,
  W: 1022,
  X: 736,
  Y: 683,
  Z: 662,
  0: 684,
  1: 400,
  2: 655,
  3: 667,
  4: 713,
  5: 667,
  6: 687,
  7: 595,
  8: 645,
  9: 687,
  _: 713,
  '-': 608,
  '.': 302,
};
const WIDEST = 1022;

export function referralCodeWidth(code: string, fontSize: number): number {
  const glyphs = [...code.toUpperCase()].reduce(
    (sum, glyph) => sum + (WIDTHS[glyph] ?? WIDEST) / 1000,
    0,
  );
  return (glyphs + LETTER_SPACING * [...code].length) * fontSize;
}

export const referralCodeRoom = (heroWidth: number): number =>
  heroWidth -
  2 * REFERRAL_HERO_PADDING -
  2 * REFERRAL_CARD_PAD_H -
  REFERRAL_ROW_LEAD -
  REFERRAL_ROW_GAP -
  REFERRAL_ICONS_WIDTH;

/** The largest type in which a code stands on one line; `wrap` when none is small enough. */
export function fitReferralCode(code: string, width: number, fontScale = 1) {
  const scale = fontScale > 0 ? Math.min(fontScale, REFERRAL_CODE_MAX_FONT_MULTIPLIER) : 1;
  const isTooWide = (size: number) => referralCodeWidth(code, size) * scale > width - MARGIN;
  let fontSize = REFERRAL_CODE_BASE_SIZE;
  while (fontSize > REFERRAL_CODE_MIN_SIZE && isTooWide(fontSize)) fontSize -= 1;
  return {
    fontSize,
    lineHeight: Math.round(fontSize * LINE_HEIGHT),
    letterSpacing: fontSize * LETTER_SPACING,
    wrap: isTooWide(fontSize),
  };
}
