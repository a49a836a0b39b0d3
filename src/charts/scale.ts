/*
 * Works out a chart's vertical range and the texts of its three guide lines. The values of the
 * series are first gathered into one low and high, then widened: live charts snap to round steps,
 * calm ones get a margin that grows with the movement. A range held by the caller replaces the
 * result. The labels are written for whichever range won, prices with just enough decimals to
 * differ, up to a limit.
 */
import { displayMoney, groupedAmount } from '../money/format';
import { prepareChartHistory } from './history';
import type { ChartRefLine, ChartSeries, ChartValueMode, ValueRange } from './types';

export type ChartYScale = { yMin: number; yMax: number; labels: [string, string, string] };

type ScaleSeries = Pick<ChartSeries, 'points' | 'current' | 'standIn'>;

type ScaleOptions = {
  live: boolean;
  valueMode: ChartValueMode;
  refLine?: ChartRefLine | null;
  /** A coin's price, drawn in the look of the coin rounds. */
  cryptoPrice?: boolean;
  heldYDomain?: ValueRange | null;
};

const MOST_DECIMALS = 4;
/**
 * Low above high stands for no values yet; the first value included replaces both ends.
 */
const NOTHING: ValueRange = { min: Number.POSITIVE_INFINITY, max: Number.NEGATIVE_INFINITY };

export function valueFits(mode: ChartValueMode, value: unknown): value is number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return false;
  if (mode === 'percent') return value >= 0 && value <= 100;
  return mode === 'money' || value > 0;
}

/** A round step that divides the range into about two. */
export function niceStep(range: number): number {
  // Epsilon keeps the logarithm finite when the range is zero.
  const half = Math.max(range, Number.EPSILON) / 2;
  const magnitude = 10 ** Math.floor(Math.log10(half));
  const share = half / magnitude;
  // A range of 8 has half 4, which rounds up to 5; a share above 5 takes the next power of ten.
  const round = [1, 2, 2.5, 5].find((step) => share <= step) ?? 10;
  return magnitude * round;
}

function gather(series: ScaleSeries[], { cryptoPrice, refLine }: ScaleOptions): ValueRange {
  let { min, max } = NOTHING;
  const include = (low?: number, high = low) => {
    if (low === undefined || high === undefined || Number.isNaN(low)) return;
    min = Math.min(min, low);
    max = Math.max(max, high);
  };
  for (const { points, current, standIn } of series) {
    const history = prepareChartHistory(points);
    include(history.min, history.max);
    if (cryptoPrice) continue;
    if (Number.isFinite(current)) include(current);
    if (Number.isFinite(standIn) && history.points.length === 0) include(standIn);
  }
  if (!cryptoPrice && refLine) include(refLine.value);
  return { min, max };
}

function liveRange({ min: low, max: high }: ValueRange, mode: ChartValueMode): ValueRange {
  // A flat line still gets a height: 8 points for odds, otherwise 0.5, or 0.04% of the top value
  // if that is more.
  const least = mode === 'percent' ? 8 : Math.max(0.5, 0.0004 * (high || 1));
  const range = Math.max(high - low, least);
  const step = niceStep(range);
  const min = Math.floor((low - 0.12 * range) / step) * step;
  let max = Math.ceil((high + 0.12 * range) / step) * step;
  // An even count of steps puts the middle line on a round value too.
  if (Math.round((max - min) / step) % 2 === 1) max += step;
  return mode === 'percent' ? { min: Math.max(0, min), max: Math.min(100, max) } : { min, max };
}

function calmRange(
  { min: low, max: high }: ValueRange,
  { valueMode: mode, cryptoPrice }: ScaleOptions,
): ValueRange {
  if (cryptoPrice) {
    // A flat 64,000 counts as a move of 16, for a margin of 3.2 on each side.
    const margin = 0.2 * Math.max(Math.min(20, 0.00025 * Math.abs(high)), high - low);
    return { min: low - margin, max: high + margin };
  }
  const least = mode === 'percent' ? 2 : 0.0002 * (high || 1);
  const margin = Math.max(least, 0.15 * (high - low));
  const [min, max] = [low - margin, high + margin];
  if (mode === 'percent') {
    const floor = Math.max(0, Math.floor(min));
    const ceiling = Math.min(100, Math.ceil(max));
    // Widens upwards only and stops at 100, so 99.5 alone gives 97 to 100, less than 4.
    return { min: floor, max: ceiling - floor < 4 ? Math.min(100, floor + 4) : ceiling };
  }
  const floor = mode === 'price' ? 0 : Number.NEGATIVE_INFINITY;
  if (max - min >= 1) return { min: Math.max(floor, min), max };
  const middle = (min + max) / 2;
  let room = 0.5;
  // A single price of 0.5 has no movement and gets its own size as room, 0 to 1.
  if (mode === 'price') {
    // A coin of a few cents moves by less than a cent, and that must be seen.
    room = Math.min(room, high > low ? Math.max(max - middle, middle / 20) : middle);
  }
  // For larger values 0.05% outweighs 0.5: a flat 2,000 in money gets 1 on each side.
  const half = Math.max(room, 0.0005 * Math.abs(middle));
  return { min: Math.max(floor, middle - half), max: middle + half };
}

function plainPrice(value: number, decimals: number): string {
  const rounded = decimals === 0 ? Math.round(value) : Number(value.toFixed(decimals));
  // Rounding a small negative value gives minus zero, which could bring a sign into the label.
  return groupedAmount(rounded === 0 ? 0 : rounded, decimals);
}

/** The fewest decimals that tell the labels apart. */
function fewestDecimals(values: number[], most: number, write: typeof plainPrice): number {
  for (let decimals = 0; decimals < most; decimals++) {
    if (new Set(values.map((value) => write(value, decimals))).size === values.length) {
      return decimals;
    }
  }
  return most;
}

const inThousands = (value: number, decimals: number) => (value / 1000).toFixed(decimals);

function moneyLabel(value: number): string {
  const magnitude = Math.abs(value);
  if (magnitude < 0.005) return displayMoney(0);
  // The sign is taken off before formatting and put back after, so an amount of -0.007 reads
  // -$0.01, without the less-than sign.
  return `${value < 0 ? '-' : ''}${displayMoney(magnitude).replace('<$0.01', '$0.01')}`;
}

function labeller(values: number[], mode: ChartValueMode): (value: number) => string {
  if (mode === 'percent') return (value) => `${Math.round(value)}%`;
  if (mode === 'money') return moneyLabel;
  const thousands = Math.max(...values) < 10_000 ? 0 : fewestDecimals(values, 2, inThousands);
  // Decimals are chosen from all three labels at once, so one scale keeps one precision on each
  // side of ten thousand.
  const plain = fewestDecimals(values, MOST_DECIMALS, plainPrice);
  return (value) =>
    value >= 10_000 ? `${inThousands(value, thousands)}k` : plainPrice(value, plain);
}

/** The chart's vertical range, and the labels of its top, middle and bottom lines. */
export function chartScale(series: ScaleSeries[], options: ScaleOptions): ChartYScale {
  const { live, valueMode, heldYDomain } = options;
  const gathered = gather(series, options);
  const hasValues = gathered.min <= gathered.max;
  let range: ValueRange = { min: 0, max: 100 };
  if (hasValues) range = live ? liveRange(gathered, valueMode) : calmRange(gathered, options);
  const { min: yMin, max: yMax } = heldYDomain ?? range;
  if (valueMode === 'money' && !hasValues) return { yMin, yMax, labels: ['', '', ''] };
  const middle = (yMax + yMin) / 2;
  const label = labeller([yMax, middle, yMin], valueMode);
  return { yMin, yMax, labels: [label(yMax), label(middle), label(yMin)] };
}
