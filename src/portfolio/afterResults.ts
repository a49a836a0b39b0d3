import { sameText } from '../lib/sameText';
import type { MarketResults } from '../live/marketResults';
import { isBeforeResult, withoutFigures } from '../markets/heldResult';
import type { Holding } from '../markets/holding';
import { DUST_SHARES } from '../markets/venueHoldings';
import type { InsightsSnapshot } from '../server/records/insights';
import { aggTotals, type InsightsData } from './insightsData';
import { isOpen } from './positionLists';
import { conditionIdOf } from './positionRows';

/** The markets whose results would change what the portfolio shows. */
export const heldMarkets = (data: InsightsData | null): string[] =>
  (data?.positions ?? []).filter(isOpen).flatMap((holding) => conditionIdOf(holding) ?? []);

/** Whether other venues, which have not decided yet, hold a part of it too. */
const isHeldElsewhere = ({ agg }: Holding, marketId: string): boolean =>
  agg?.venues.some(
    ({ venueMarketId, size }) => size >= DUST_SHARES && !sameText(venueMarketId, marketId),
  ) === true;

const UPDATING = { value: null, reason: 'AGG_PNL_DAY_PENDING' };

/** A result moves a position from what may yet be earned to what was: neither is known any more. */
function withoutSums(snapshot: InsightsSnapshot): InsightsSnapshot {
  const { metrics } = snapshot;
  return {
    ...snapshot,
    metrics: {
      ...metrics,
      positionsValueUsd: UPDATING,
      unrealizedPnlUsd: UPDATING,
      realizedPnlUsd: UPDATING,
      totalPnlUsd: UPDATING,
      returnPct: UPDATING,
      ...(metrics.tradingPnlUsd && { tradingPnlUsd: UPDATING }),
      ...(metrics.partialPeriodPnlUsd && { partialPeriodPnlUsd: UPDATING }),
      ...(metrics.partialPeriodRealizedPnlUsd && { partialPeriodRealizedPnlUsd: UPDATING }),
    },
  };
}

/**
 * The portfolio without the figures that a result has overtaken, and the markets they are of: a
 * lost position must not show a gain until the server has counted it.
 */
export function afterResults(
  data: InsightsData | null,
  results: MarketResults,
): { data: InsightsData | null; outdated: string[] } {
  const outdated = new Map<Holding, string>();
  for (const holding of data?.positions ?? []) {
    const id = conditionIdOf(holding)?.toLowerCase() ?? '';
    const winner = results.get(id);
    if (!winner || !isOpen(holding) || isHeldElsewhere(holding, id)) continue;
    if (isBeforeResult(holding, winner)) outdated.set(holding, id);
  }
  if (!data?.agg || outdated.size === 0) return { data, outdated: [] };
  const agg = withoutSums(data.agg);
  return {
    data: {
      ...data,
      positions: data.positions.map((holding) =>
        outdated.has(holding) ? withoutFigures(holding) : holding,
      ),
      agg,
      totals: aggTotals(agg),
      // Its last point is the total as it stood.
      history: agg.pnlBasis ? data.history.slice(0, -1) : data.history,
    },
    outdated: [...outdated.values()],
  };
}
