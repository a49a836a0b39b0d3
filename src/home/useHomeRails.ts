/*
 * Builds the trending and popular rails for the chosen category. The category "all" takes both
 * from the discover lists, while another category reads one catalog list for each rail. Either way
 * the result is brought into one source shape, which useRail passes through the remembered order,
 * rids of rounds and cuts to length. The version and rank given to nextRailOrder let it decide
 * whether the cards may move.
 */
import { useMemo, useRef } from 'react';
import { rememberMarketListSeed } from '../markets/marketListSeeds';
import type { MarketCategoryKey } from '../markets/marketLists';
import { FIVE_MINUTE_SLUG } from '../rounds/roundRules';
import { listMarketCatalog } from '../server/endpoints/markets';
import type { MarketSummary } from '../server/records/markets';
import { createReading } from '../ui/reading';
import { useReading } from '../ui/useReading';
import { nextRailOrder, orderRailCards, type RailOrder } from './railOrder';
import { useDiscover } from './useDiscover';

const RAIL_LENGTH = 10;
const REFRESH_MS = 60_000;

export type RailSection = 'trending' | 'popular';

export type Rail = {
  section: RailSection;
  markets: readonly MarketSummary[];
  /** Why there may be no markets; a list that has more shows none of them here. */
  status: 'loading' | 'error' | 'empty' | 'more';
};

type Source = Pick<Rail, 'markets' | 'status'> & { version: unknown; provisional: boolean };

const NONE: readonly MarketSummary[] = [];

const categoryLists = createReading(
  'category list',
  async ([sort, category]: [RailSection, string]) => {
    const page = await listMarketCatalog({ sort, category, limit: RAIL_LENGTH });
    rememberMarketListSeed(sort, category, page.markets);
    return page;
  },
);

function useCategoryRail(section: RailSection, category: MarketCategoryKey) {
  // The pair is remembered so that a render with the same section and category hands useReading
  // the same array.
  const args = useMemo((): [RailSection, string] => [section, category], [section, category]);
  const { value, error, readAt, pull } = useReading(
    categoryLists,
    category === 'all' ? null : args,
    { everyMs: REFRESH_MS },
  );
  const markets = value?.markets ?? NONE;
  // Only looked at when a value came without an error: no markets but hasMore set gives "more", so
  // the list isn't called empty.
  const empty = value?.hasMore ? 'more' : 'empty';
  const status = error ? 'error' : value ? empty : 'loading';
  return { source: { markets, status, version: readAt, provisional: false } as const, pull };
}

function useDiscoverRails(enabled: boolean): Record<RailSection, Source> {
  const { sections, source, fetchedAt, status } = useDiscover(enabled);
  // The shared NONE, rather than a new array, keeps the memo below from running again on each
  // render without lists.
  const { trending = NONE, popular } = sections ?? {};
  // Servers that rank nothing as popular have a longer list of what is trending.
  const second = useMemo(
    () => popular ?? trending.slice(RAIL_LENGTH, 2 * RAIL_LENGTH),
    [popular, trending],
  );
  // Lists from the network count as "empty" even if a later read failed; an error shows only while
  // the source is something else.
  const shared = {
    status: source === 'network' ? 'empty' : status === 'error' ? 'error' : 'loading',
    version: fetchedAt,
    provisional: source === 'snapshot',
  } as const;
  return {
    trending: { ...shared, markets: trending },
    popular: { ...shared, markets: second },
  };
}

type Options = {
  category: MarketCategoryKey;
  rank: number;
  /** Rounds have a rail of their own, and are left out here; null while that isn't shown. */
  rounds: { btcMarket: string | null } | null;
};

function useRail(
  section: RailSection,
  { markets, status, version, provisional }: Source,
  { category, rank, rounds }: Options,
): Rail {
  // Kept in a ref and advanced during render, so the new order applies to this very render without
  // asking for another.
  const order = useRef<RailOrder>(null);
  order.current = nextRailOrder(order.current, {
    scope: `${section}:${category}`,
    version,
    rank,
    provisional,
    ids: markets.map(({ conditionId }) => conditionId),
  });
  const { ids } = order.current;
  const isApart = rounds !== null;
  const btcMarket = rounds?.btcMarket;
  // The cut comes after the filter, so later markets move up: of 12 with 2 left out, 10 still
  // show. The order itself is kept over all ids, so showing or hiding the rounds rail doesn't
  // disturb it.
  const shown = useMemo(
    () =>
      orderRailCards(markets, ids)
        .filter(
          ({ conditionId, slug }) =>
            !isApart || (conditionId !== btcMarket && !FIVE_MINUTE_SLUG.test(slug)),
        )
        .slice(0, RAIL_LENGTH),
    [markets, ids, isApart, btcMarket],
  );
  return { section, markets: shown, status };
}

/** The two rails of a category, in an order that holds while someone looks at them. */
export function useHomeRails(isFocused: boolean, options: Options) {
  const { category } = options;
  const isAll = category === 'all';
  // Hooks must run on every render, so both kinds of source are called whatever the category; the
  // flag here and the null arguments in useCategoryRail mark the one not in use.
  const discover = useDiscoverRails(isFocused && isAll);
  const trending = useCategoryRail('trending', category);
  const popular = useCategoryRail('popular', category);
  const rails = [
    useRail('trending', isAll ? discover.trending : trending.source, options),
    useRail('popular', isAll ? discover.popular : popular.source, options),
  ] as const;
  return {
    rails,
    pullCategory: () => Promise.all([trending.pull(), popular.pull()]),
  };
}
