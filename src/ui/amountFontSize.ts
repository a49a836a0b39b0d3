export const LARGEST_AMOUNT = 72;
const GLYPH_WIDTH = 0.66;

/** As large as a row holds the amount and the dollar sign before it. */
export function amountFontSize(rowWidth: number, length: number): number {
  if (rowWidth === 0) return LARGEST_AMOUNT;
  const fitting = Math.floor((rowWidth - 4) / ((Math.max(1, length) + 1) * GLYPH_WIDTH));
  return Math.max(1, Math.min(LARGEST_AMOUNT, fitting));
}
