import { hasUniqueMarketOutcomeIds, normalizeMarketOutcomeLabels } from '../money/hiddenMarkets';
import type { MarketDetail, MarketSummary } from '../server/records/markets';

const ROOM = 300;

export type SeedDetail = MarketDetail & { history: never[] };

/** Markets that lists have shown, so that a tap opens the page before its detail has arrived. */
export function createMarketSeeds() {
  const seeds = new Map<string, MarketSummary>();

  function seedMarket(market: MarketSummary | null | undefined): void {
    if (!market?.conditionId || !hasUniqueMarketOutcomeIds(market.outcomes)) return;
    if (seeds.size > ROOM) {
      const [oldest] = seeds.keys();
      if (oldest !== undefined) seeds.delete(oldest);
    }
    seeds.set(market.conditionId.toLowerCase(), market);
  }

  function marketSeedDetail(conditionId: string): SeedDetail | null {
    const market = seeds.get(conditionId.toLowerCase());
    // The list that owns the record may have changed it since.
    if (!market || !hasUniqueMarketOutcomeIds(market.outcomes)) return null;
    return {
      ...market,
      outcomes: normalizeMarketOutcomeLabels(market.outcomes),
      rules: { resolvesAtMs: market.closesAtMs ?? null, source: null, text: null, disputed: false },
      history: [],
      related: [],
    };
  }

  return { seedMarket, marketSeedDetail };
}

export const { seedMarket, marketSeedDetail } = createMarketSeeds();
