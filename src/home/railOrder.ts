import { sameValue } from '../lib/sameValue';
import type { MarketSummary } from '../server/records/markets';

/** The order that a rail keeps while someone looks at it. */
export type RailOrder = {
  /** Another one starts afresh. */
  scope: string;
  /** When the rail's data were read. */
  version: unknown;
  /** Another one lets the next data reorder the rail. */
  rank: number;
  /** What stands there waits for its first real data. */
  provisional: boolean;
  ids: readonly string[];
};

export function nextRailOrder(previous: RailOrder | null | undefined, next: RailOrder): RailOrder {
  const asSent = { ...next, ids: [...new Set(next.ids)] };
  if (previous?.scope !== next.scope) return asSent;
  const isNews = !Object.is(previous.version, next.version);
  if (isNews && (previous.rank !== next.rank || previous.provisional)) return asSent;

  const present = new Set(asSent.ids);
  const known = new Set(previous.ids);
  const ids = [
    ...previous.ids.filter((id) => present.has(id)),
    ...asSent.ids.filter((id) => !known.has(id)),
  ];
  return {
    ...asSent,
    rank: previous.rank,
    ids: sameValue(ids, previous.ids) ? previous.ids : ids,
  };
}

export const railCardPriced = ({ outcomes }: Pick<MarketSummary, 'outcomes'>): boolean =>
  !outcomes?.length || outcomes.some(({ probability }) => Number.isFinite(probability));

/** Cards without a price follow those that have one. */
export function orderRailCards<Card extends MarketSummary>(
  markets: readonly Card[],
  ids: readonly string[],
): Card[] {
  const places = new Map(ids.map((id, place) => [id, place]));
  return markets
    .map((market, at) => ({
      market,
      late: railCardPriced(market) ? 0 : 1,
      place: places.get(market.conditionId) ?? ids.length + at,
    }))
    .sort((a, b) => a.late - b.late || a.place - b.place)
    .map(({ market }) => market);
}
