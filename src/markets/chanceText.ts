export type PriceUnit = '%' | '¢';

const isCents = (cents: unknown): cents is number =>
  typeof cents === 'number' && cents >= 0 && cents <= 100;

export function roundTo(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  return Math.round(value * scale) / scale;
}

/** Near its ends a chance keeps two decimals, as 0 and 100 would claim a certainty. */
export function sportsMark(
  probability: number | null | undefined,
  unit: PriceUnit,
  cents?: number | null,
): string {
  const known = isCents(cents) ? `${cents}${unit}` : null;
  if (probability == null) return known ?? '—';
  const isChance = typeof probability === 'number' && probability >= 0 && probability <= 1;
  if (!isChance) return '—';
  const share = probability * 100;
  if (share === 0 || share === 100) return `${share}${unit}`;
  if (share >= 1 && share <= 99) return known ?? `${Math.round(share)}${unit}`;
  const fine = roundTo(share, 2);
  if (fine === 0) return `<0.01${unit}`;
  return fine === 100 ? `>99.99${unit}` : `${fine}${unit}`;
}

/** Speaks only where ordinary rounding would show a chance as certain or as none. */
export function edgeMark(
  probability: number | null | undefined,
  unit: PriceUnit,
  decimals = 0,
): string | null {
  if (typeof probability !== 'number' || !(probability > 0 && probability < 1)) return null;
  const shown = roundTo(probability * 100, decimals);
  return shown === 0 || shown === 100 ? sportsMark(probability, unit) : null;
}

export const chanceText = (probability: number | null | undefined, decimals: number): string =>
  typeof probability === 'number'
    ? (edgeMark(probability, '%', decimals) ?? `${roundTo(probability * 100, decimals)}%`)
    : '—';

/** Whole cents, from the price that the server rounded itself where it gave one. */
export function centsText(
  probability: number | null | undefined,
  cents: number | null | undefined,
): string {
  return edgeMark(probability, '¢') ?? (typeof cents === 'number' ? `${cents}¢` : '—');
}

const askText = (ask: number) => centsText(ask, Math.round(ask * 100));

/** Marks a price that no order book stands behind. */
export const approxLabel = (text: string): string =>
  text === '—' || text.startsWith('~') ? text : `~${text}`;

/** The ask of an order book is exact; null means that nobody sells, undefined that no book is known. */
export function buyLabel(
  ask: number | null | undefined,
  fallback: string,
  format: (ask: number) => string = askText,
): string {
  if (ask === undefined) return approxLabel(fallback);
  return ask === null ? '—' : format(ask);
}
