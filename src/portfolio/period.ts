import type { InsightsSnapshot, InsightsTimeframe } from '../server/records/insights';
import type { InsightsData } from './insightsData';

export const PERIODS: readonly { key: InsightsTimeframe; label: string }[] = [
  { key: '1d', label: 'Past day' },
  { key: '7d', label: 'Past 7 days' },
  { key: '30d', label: 'Past 30 days' },
  { key: 'lifetime', label: 'All time' },
];

/** What is known of the chosen period, and what to say while that is nothing. */
export type Period = {
  timeframe: InsightsTimeframe;
  isLifetime: boolean;
  label: string;
  data: InsightsData | null;
  agg: InsightsSnapshot | null;
  /** Nothing is known yet, and it is being read. */
  waiting: boolean;
  /** The last read went well, and none is under way. */
  settled: boolean;
  note: string | null;
};

export const periodLabelOf = (timeframe: InsightsTimeframe): string =>
  timeframe === 'lifetime' ? 'All time' : timeframe.toUpperCase();

/** The chosen period's own figures, and not those of another that stand in while it is read. */
export const periodDataOf = (data: InsightsData | null, timeframe: InsightsTimeframe) =>
  data?.timeframe === timeframe ? data : null;

type Shown = { data: InsightsData | null; loading: boolean; error: string | null };

export function periodOf({ data, loading, error }: Shown, timeframe: InsightsTimeframe): Period {
  const own = periodDataOf(data, timeframe);
  const waiting = !own && loading;
  const missing = data ? 'Unavailable for this period' : null;
  return {
    timeframe,
    isLifetime: timeframe === 'lifetime',
    label: periodLabelOf(timeframe),
    data: own,
    agg: own?.agg ?? null,
    waiting,
    settled: !loading && error === null,
    note: own ? null : waiting ? 'Loading…' : missing,
  };
}
