/*
 * Keeps rows that were read a short while ago, so that a full list has something to show at once.
 * Rows of a single category are remembered here under section and category, while those of all
 * categories come from the discover state passed in. Both go through the same limit on age and the
 * same check for open markets when they are asked for.
 */
import type { MarketSummary } from '../server/records/markets';
import type { DiscoverState } from './discoverStore';
import { type MarketListSelection, marketCategory } from './marketLists';

const USABLE_MS = 5 * 60_000;

type Seed = { rows: readonly MarketSummary[]; fetchedAt: number };

/**
 * Checked on the way out, since a market may close after its row was kept.
 */
const isShown = (market: MarketSummary, now: number) => {
  const { conditionId, question, outcomes, winner, tradeable, status, closesAtMs } = market;
  return (
    Boolean(conditionId) &&
    typeof question === 'string' &&
    Array.isArray(outcomes) &&
    !winner &&
    tradeable !== false &&
    status !== 'closed' &&
    status !== 'resolved' &&
    (closesAtMs == null || (Number.isFinite(closesAtMs) && closesAtMs > now))
  );
};

/** What Home has read lately, so that the full list opens with rows in it. */
export function createMarketListSeeds({ now }: { now: () => number }) {
  const seeds = new Map<string, Seed>();

  function seedOf(
    { section, category }: MarketListSelection,
    { source, sections, fetchedAt }: DiscoverState,
  ): Seed | undefined {
    if (section !== 'trending' && section !== 'popular') return undefined;
    if (category.key !== 'all') return seeds.get(`${section}/${category.key}`);
    // Lists restored from a snapshot don't count, only those read from the network.
    if (source !== 'network' || !sections || fetchedAt === null) return undefined;
    return { rows: sections[section] ?? [], fetchedAt };
  }

  return {
    rememberMarketListSeed(
      section: string,
      category: string,
      rows: readonly MarketSummary[],
    ): void {
      const isKept =
        (section === 'trending' || section === 'popular') &&
        category !== 'all' &&
        marketCategory(category) !== undefined;
      // A copy, so later changes to the caller's array don't reach the seed.
      if (isKept) seeds.set(`${section}/${category}`, { rows: [...rows], fetchedAt: now() });
    },
    marketListSeed(selection: MarketListSelection, discover: DiscoverState): MarketSummary[] {
      const seed = seedOf(selection, discover);
      const at = now();
      // NaN fails both comparisons below, and so does a negative age after the clock was set back.
      const age = seed ? at - seed.fetchedAt : Number.NaN;
      if (!seed || !(age >= 0 && age <= USABLE_MS)) return [];
      return seed.rows.filter((market) => isShown(market, at));
    },
  };
}

export const { rememberMarketListSeed, marketListSeed } = createMarketListSeeds({
  now: () => Date.now(),
});
