/*
 * Reads price histories and shapes them into the series of the hero's chart. A ladder reads one
 * history per outcome shown, while other markets read a single one and derive the opposite side
 * from it. The readings are keyed by range and ids, so a change of either reads anew.
 */
import { useMemo } from 'react';
import type { ChartSeries, PricePoint } from '../charts/types';
import type { Range } from '../markets/heroTables';
import type { HeroStatement } from '../markets/types';
import { ApiError } from '../server/apiError';
import { getMarketHistory } from '../server/history';
import type { MarketDetail } from '../server/records/markets';
import { isLadder, isTwoWay } from './marketView';
import { useReading } from './useReading';

const EVERY_MS = 30_000;
const NO_POINTS: PricePoint[] = [];

/**
 * The other side of a two-way market, rounded to one decimal: 62.3 becomes 37.7.
 */
const mirrored = (points: PricePoint[]) =>
  points.map(({ atMs, pct }) => ({ atMs, pct: Math.round((100 - pct) * 10) / 10 }));

/** The chances of the leading outcomes over time, as the hero's chart draws them. */
export function useMarketLines(
  market: MarketDetail,
  statements: HeroStatement[],
  range: Range | 'Live',
) {
  const ladder = isLadder(market);
  // Sorting keeps the reading's key the same when the statements merely change places.
  const ids = ladder
    ? statements.flatMap(({ outcomeId }) => outcomeId ?? []).sort()
    : [market.conditionId];
  const { value, error, waiting } = useReading(
    ids.length > 0 ? [range, ...ids].join() : null,
    async (signal) => {
      const histories = await Promise.all(
        ids.map((id) => getMarketHistory(id, range.toUpperCase(), signal)),
      );
      return new Map(histories.map(({ points }, at) => [ids[at], points]));
    },
    { everyMs: EVERY_MS },
  );
  const own = value?.get(market.conditionId);
  const opposite = useMemo(() => (own ? mirrored(own) : NO_POINTS), [own]);

  const series = statements
    .filter(({ outcomeIndex }) => ladder || outcomeIndex === 0 || isTwoWay(market))
    .map(({ id, outcomeId, outcomeIndex, color, neutral, percent }): ChartSeries => {
      const shown = Number.parseFloat(percent?.replace(/[<>]/, '') ?? '');
      const side = outcomeIndex === 0 ? own : opposite;
      return {
        id,
        color,
        dashed: neutral,
        points: (ladder ? value?.get(outcomeId) : side) ?? NO_POINTS,
        standIn: Number.isNaN(shown) ? undefined : shown,
      };
    });
  // A history that cannot be read as one counts as none; any other failure is told.
  const isUnusable = error instanceof ApiError && error.code === 'INVALID_MARKET_HISTORY';
  return {
    series,
    chartLoading: waiting,
    chartEmptyLabel: error && !isUnusable ? 'Price history unavailable' : undefined,
  };
}
