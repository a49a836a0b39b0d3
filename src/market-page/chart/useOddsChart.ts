/*
 * Gathers what a hero needs to draw the odds: the series, the stretch of time and the texts on the
 * state of loading. The replies first give the viewport; its end then serves as the time of the
 * live prices when the series are built. The state of the reads is adjusted for a market that is
 * over before it is turned into the loading props.
 */
import { useMemo } from 'react';
import { usePage } from '../page';
import { useLiveView } from '../pageLive';
import { useServerTime } from '../useServerTime';
import { useChart, useChartReplies } from './chart';
import { chartLines } from './chartLines';
import { type ChartFeedback, chartRateLimitLabel } from './chartReads';
import type { HeroChartProps } from './HeroChart';
import { historyViewport } from './historyViewport';

const SLOW = 'Price history is taking longer than expected.';
/**
 * A constant list keeps the memos below from running again on each render while there are no
 * replies.
 */
const NO_REPLIES: never[] = [];

type Reads = {
  pending: boolean;
  refreshing: boolean;
  slow: boolean;
  feedback: ChartFeedback | null;
};

/** How a chart of read lines looks while they load, wait or are missing. */
export function useChartActivity(
  reads: Reads | null,
  emptyLabel: string | undefined,
): HeroChartProps {
  // Called before the early return, since hooks must run in the same order whether or not there
  // are reads.
  const limitLabel = useServerTime(() =>
    reads?.feedback ? chartRateLimitLabel(reads.feedback, Date.now()) : undefined,
  );
  if (!reads) return {};
  const { pending, refreshing, slow, feedback } = reads;
  return {
    chartLoading: pending,
    chartRefreshing: refreshing,
    chartActivityPaused: feedback !== null && !feedback.retrieving,
    chartActivityLabel: limitLabel ?? (slow ? SLOW : undefined),
    chartEmptyLabel: emptyLabel,
  };
}

/** The chances over time, as any hero draws them. */
export function useOddsChart(): HeroChartProps {
  const { conditionId, view, marketClass } = usePage();
  const { isOver } = useChart();
  const { chances, targets } = useChartReplies();
  // A market that is over gives null here, so its lines are built from the page's statements and
  // no live price is put at their end.
  const liveStatements = useLiveView(({ statements }) => (isOver ? null : statements));
  const values = chances?.values ?? NO_REPLIES;

  const viewport = useMemo(() => {
    const replies = values.flatMap((value) => value ?? []);
    const windows = replies.flatMap(({ windowStartMs, windowEndMs }) =>
      windowStartMs === null || windowEndMs === null ? [] : [{ windowStartMs, windowEndMs }],
    );
    // The window reaches from the earliest start to the latest end of the replies. One that lacks
    // either bound is left out, and without any there is no window.
    const window = windows.length > 0 && {
      startMs: Math.min(...windows.map(({ windowStartMs }) => windowStartMs)),
      endMs: Math.max(...windows.map(({ windowEndMs }) => windowEndMs)),
    };
    return historyViewport(replies, window || undefined, marketClass.upOrDown);
  }, [values, marketClass.upOrDown]);
  const endMs = viewport.domain?.endMs;

  const series = useMemo(() => {
    if (!conditionId) return undefined;
    // An id that is not among the targets gives -1, which reads as undefined and so as no history.
    const placeOf = (id: string) => targets.indexOf(id);
    return chartLines(
      { ...view, statements: liveStatements ?? view.statements },
      {
        conditionId,
        pointsOf: (id) => values[placeOf(id)]?.points,
        isAwaited: (id) => chances?.awaited[placeOf(id)] === true && !values[placeOf(id)],
        pricedAtMs: liveStatements ? endMs : undefined,
      },
    );
  }, [conditionId, view, liveStatements, targets, values, chances?.awaited, endMs]);

  // What is over gets no more prices: the range stays empty, however often it is read again.
  const isEmpty =
    isOver && values.length > 0 && values.every((value) => value?.points.length === 0);
  // Retries of an empty range would otherwise make the chart look busy again and again.
  const reads = chances && isEmpty ? { ...chances, pending: false, refreshing: false } : chances;
  const isBusy = reads?.pending || reads?.refreshing;
  // The failure is told once nothing is pending or refreshing, so it does not show beside a
  // loading chart.
  const failure = reads?.unavailable && !isBusy ? 'Price history unavailable' : undefined;
  return {
    series,
    domain: viewport.domain,
    chartRangeLabel: viewport.rangeLabel,
    ...useChartActivity(reads, failure),
  };
}
