/*
 * Turns chart values into text, and sums up each named line by its first and last point.
 */
import { displayMoney, displayPrice } from '../money/format';
import type { ChartSeries, ChartValueMode } from './types';

/**
 * Cuts binary noise such as 0.30000000000000004 down to 0.3 before it is formatted.
 */
const DIGITS_OF_AN_ESTIMATE = 15;

export type ValueForm = { mode: ChartValueMode; priceDigits?: number };

export function valueText(value: number, { mode, priceDigits }: ValueForm, estimated = false) {
  if (mode === 'percent') return `${Math.round(value)}%`;
  if (mode === 'price') return displayPrice(value, priceDigits);
  return estimated
    ? `Est. ${displayMoney(Number(value.toPrecision(DIGITS_OF_AN_ESTIMATE)))}`
    : displayMoney(value);
}

/** What the named lines did, in words; nothing where no line is drawn. */
export function chartReading(lines: readonly ChartSeries[], form: ValueForm): string | undefined {
  const readings = lines.flatMap(({ name, points }) => {
    const [first, last] = [points[0], points.at(-1)];
    // The same object at both ends means a single point, which has no change to tell.
    if (!name || !first || !last || first === last) return [];
    const [from, to] = [first, last].map(({ pct }) => valueText(pct, form));
    // Compares the texts, not the numbers: 40.2 to 40.4 percent reads as staying at 40%.
    if (from === to) return [`${name} stayed at ${to}`];
    return [`${name} ${last.pct > first.pct ? 'rose' : 'fell'} from ${from} to ${to}`];
  });
  return readings.length > 0 ? `Chart: ${readings.join('; ')}` : undefined;
}
