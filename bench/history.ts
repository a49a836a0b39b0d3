/*
 * Times the preparing of chart histories against a plain copy of the same points, and returns the
 * ratio of their best rounds. Both jobs add the lengths of their results to one shared checksum,
 * which shows at the end whether points went missing.
 */
import { prepareChartHistory } from '../src/charts/history';
import type { PricePoint } from '../src/charts/types';

const POINTS = 10_000;
const ROUNDS = 200;
const LISTS = 10;

function makeHistory(): PricePoint[] {
  return Array.from({ length: POINTS }, (_, i) => ({
    atMs: 1_700_000_000_000 + i * 60_000,
    pct: 50 + 40 * Math.sin(i / 300),
  }));
}

function copy(points: PricePoint[]): PricePoint[] {
  const copied: PricePoint[] = [];
  for (const { atMs, pct } of points) copied.push({ atMs, pct });
  return copied;
}

let checksum = 0;

/** Every list is new, because a prepared one is answered from memory. */
function timed(work: (points: PricePoint[]) => PricePoint[], lists: PricePoint[][]): number {
  const start = performance.now();
  for (const points of lists) checksum += work(points).length;
  return performance.now() - start;
}

export function historyBench(): { name: string; value: number; limit: number } {
  const history = makeHistory();
  const best = { prepared: Number.POSITIVE_INFINITY, copied: Number.POSITIVE_INFINITY };
  for (let round = 0; round < ROUNDS; round++) {
    // `slice` makes new arrays around the same point objects, so neither job may change a point.
    const lists = Array.from({ length: LISTS }, () => history.slice());
    best.copied = Math.min(best.copied, timed(copy, lists));
    best.prepared = Math.min(
      best.prepared,
      timed((points) => prepareChartHistory(points).points, lists),
    );
  }
  // Two jobs over 200 rounds of 10 lists with 10,000 points make 40,000,000, so preparing has to
  // keep every point.
  if (checksum !== 2 * ROUNDS * LISTS * POINTS) throw new Error('The bench lost points.');
  // Module state, so it is cleared for a second run.
  checksum = 0;
  return {
    name: 'preparing a history of 10,000 points, against copying it',
    value: best.prepared / best.copied,
    limit: 3,
  };
}
