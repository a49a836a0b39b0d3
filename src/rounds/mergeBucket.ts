/*
 * Joins an older and a newer tape of prices into a new one. Both become marks by time, each firm
 * or provisional; the newer marks are laid over the older, then provisional leftovers are removed
 * and the result is sorted and cut to MOST_POINTS. The variant '4h' also compares stretches of
 * firm prices, so that points of different density do not mix.
 */
import { type CryptoBucket, MOST_POINTS } from './cryptoBucket';

type Stretch = { firstMs: number; lastMs: number };
type Mark = { usd: number; isFirm: boolean };

function marksOf({ points, provisionalAtMs = [] }: CryptoBucket): [number, Mark][] {
  const provisional = new Set(provisionalAtMs);
  return points.map(({ atMs, usd }) => [atMs, { usd, isFirm: !provisional.has(atMs) }]);
}

const firmTimes = (marks: Iterable<[number, Mark]>) =>
  [...marks].flatMap(([atMs, { isFirm }]) => (isFirm ? [atMs] : []));

/** Where the tape has firm prices at its usual distance. */
function authoritativeStretches(marks: [number, Mark][]): Stretch[] {
  const times = firmTimes(marks);
  const gaps = times.slice(1).map((atMs, at) => atMs - (times[at] ?? atMs));
  // The lower median, so one hole does not widen the usual distance: gaps of 10, 10 and 40 seconds
  // give 10 and a tolerance of 20, and the gap of 40 starts a new stretch. With fewer than two
  // gaps each time stands alone.
  const usual = [...gaps].sort((a, b) => a - b)[Math.floor((gaps.length - 1) / 2)] ?? 0;
  const tolerance = gaps.length < 2 ? 0 : 2 * usual;
  const stretches: Stretch[] = [];
  for (const atMs of times) {
    const last = stretches.at(-1);
    if (last && atMs - last.lastMs <= tolerance) last.lastMs = atMs;
    else stretches.push({ firstMs: atMs, lastMs: atMs });
  }
  return stretches;
}

const isInside = (stretches: readonly Stretch[], atMs: number) =>
  stretches.some(({ firstMs, lastMs }) => firstMs <= atMs && atMs <= lastMs);

/** A tape grows: a short reply erases nothing that was shown, and firm prices replace others. */
export function mergeBucket(older: CryptoBucket | null, newer: CryptoBucket): CryptoBucket {
  if (!older) return newer;
  const isLong = newer.variant === '4h';
  const [before, after] = [marksOf(older), marksOf(newer)];
  // Old parts of a long tape come back thinned, and must not mix with what stood there.
  const beforeFirm = isLong ? authoritativeStretches(before) : [];
  const afterFirm = isLong ? authoritativeStretches(after) : [];

  // Old points inside a new firm stretch go, even firm ones. For other lengths the list is empty
  // and nothing goes here.
  const marks = new Map(before.filter(([atMs]) => !isInside(afterFirm, atMs)));
  for (const [atMs, mark] of after) {
    const isSettled =
      marks.get(atMs)?.isFirm || isInside(beforeFirm, atMs) || isInside(afterFirm, atMs);
    // A firm price is written in any case, a provisional one only where nothing firm has settled
    // that time.
    if (mark.isFirm || !isSettled) marks.set(atMs, mark);
  }

  const firm = firmTimes(marks);
  const span: Stretch[] =
    isLong || firm.length === 0 ? [] : [{ firstMs: Math.min(...firm), lastMs: Math.max(...firm) }];
  // Sorting comes before the cut, which keeps the latest points.
  const kept = [...marks]
    .filter(([atMs, { isFirm }]) => isFirm || !isInside(span, atMs))
    .sort(([a], [b]) => a - b)
    .slice(-MOST_POINTS);
  // A newer open price wins, but a close price once known stays, and completed does not fall back
  // to false.
  return {
    ...newer,
    completed: older.completed || newer.completed,
    openPrice: newer.openPrice ?? older.openPrice,
    closePrice: older.closePrice ?? newer.closePrice,
    points: kept.map(([atMs, { usd }]) => ({ atMs, usd })),
    provisionalAtMs: kept.flatMap(([atMs, { isFirm }]) => (isFirm ? [] : [atMs])),
  };
}
