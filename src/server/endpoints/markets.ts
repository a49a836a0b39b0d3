import {
  HIDDEN_MARKET_CODE,
  HIDDEN_MARKET_MESSAGE,
  hasUniqueMarketOutcomeIds,
  hideOnIos,
  isHiddenLabelOnIos,
  isHiddenOnIos,
  normalizeMarketOutcomeLabels,
  rememberHiddenCondition,
  upDownHiddenOnIos,
} from '../../money/hiddenMarkets';
import { ApiError } from '../apiError';
import { get } from '../calls';
import { path } from '../path';
import type {
  CatalogQuery,
  CryptoSpot,
  DiscoverLists,
  MarketActivity,
  MarketChatMessage,
  MarketDetail,
  MarketGroups,
  MarketHolders,
  MarketNote,
  MarketPage,
  MarketSummary,
} from '../records/markets';
import type { RequestOptions } from '../request';

const MAX_FURTHER_PAGES = 3;

function refuseHidden(conditionId: string): never {
  rememberHiddenCondition(conditionId);
  throw new ApiError(404, HIDDEN_MARKET_CODE, HIDDEN_MARKET_MESSAGE);
}

export async function getMarket(
  conditionId: string,
  signal?: AbortSignal,
  { own = false }: { own?: boolean } = {},
): Promise<MarketDetail> {
  const market = await get<MarketDetail | null>(path`/api/markets/${conditionId}`, { signal });
  if (!market || !hasUniqueMarketOutcomeIds(market.outcomes)) {
    throw new ApiError(502, 'INVALID_MARKET_DETAIL', 'Market details are temporarily unavailable.');
  }
  if (!own && isHiddenOnIos(market)) refuseHidden(conditionId);
  const outcomes = normalizeMarketOutcomeLabels(market.outcomes);
  const labelled = outcomes === market.outcomes ? market : { ...market, outcomes };
  const related = own ? market.related : hideOnIos(market.related);
  return related?.length === market.related?.length ? labelled : { ...labelled, related };
}

export async function getMarketBySlug(slug: string, signal?: AbortSignal) {
  const found = await get<{ conditionId: string; slug: string; market: MarketSummary }>(
    path`/api/markets/by-slug/${slug}`,
    { signal },
  );
  if (isHiddenOnIos({ ...found?.market, slug: found?.slug ?? slug })) {
    refuseHidden(found?.conditionId ?? slug);
  }
  return found;
}

export async function getMarketEvent(eventId: string) {
  const event = await get<{ id: string; markets: MarketSummary[] }>(
    path`/api/market-events/${eventId}`,
  );
  if (isHiddenOnIos(event)) refuseHidden(eventId);
  const markets = hideOnIos(event?.markets);
  return markets === event?.markets ? event : { ...event, markets };
}

const shownGroups = (groups: MarketGroups): MarketGroups =>
  Object.fromEntries(Object.entries(groups).map(([name, list]) => [name, hideOnIos(list)]));

export async function getDiscover(): Promise<DiscoverLists> {
  const lists = await get<DiscoverLists>(path`/api/markets/discover`);
  if (!lists || !upDownHiddenOnIos()) return lists;
  const shown: DiscoverLists = {
    ...lists,
    trending: hideOnIos(lists.trending),
    movers: hideOnIos(lists.movers),
    new: hideOnIos(lists.new),
    endingSoon: hideOnIos(lists.endingSoon),
  };
  if (lists.popular) shown.popular = hideOnIos(lists.popular);
  if (lists.byCategory) shown.byCategory = shownGroups(lists.byCategory);
  if (lists.byCategoryPopular) shown.byCategoryPopular = shownGroups(lists.byCategoryPopular);
  return shown;
}

/** A page whose markets are all hidden gives way to the next one, so that no list ends early. */
export async function shownPage(
  first: MarketPage,
  readNext: (cursor: string) => Promise<MarketPage>,
): Promise<MarketPage> {
  let page = first;
  for (let further = 0; ; further++) {
    const markets = hideOnIos(page.markets);
    if (markets === page.markets) return page;
    if (markets.length > 0 || (page.markets.length === 0 && further === 0)) {
      return { ...page, markets };
    }
    const cursor = page.hasMore === false ? null : page.nextCursor;
    if (!cursor || further === MAX_FURTHER_PAGES) {
      return { ...page, markets: [], nextCursor: null, hasMore: false };
    }
    page = await readNext(cursor);
  }
}

export async function listMarketCatalog(query: CatalogQuery): Promise<MarketPage> {
  if ([query.category, query.tag, query.series].some(isHiddenLabelOnIos)) {
    return { markets: [], nextCursor: null, hasMore: false };
  }
  const read = (cursor: string | null | undefined) => {
    const { category, tag, series, sort, limit } = query;
    const form = new URLSearchParams();
    for (const [key, value] of Object.entries({ category, tag, series, sort, limit, cursor })) {
      if (value !== undefined && value !== null && value !== '') form.set(key, String(value));
    }
    return get<MarketPage>(() => `/api/markets/list?${form}`);
  };
  return shownPage(await read(query.cursor), read);
}

export async function searchMarketCatalog(
  text: string,
  limit = 20,
  cursor?: string | null,
): Promise<MarketPage> {
  const read = (from?: string | null) =>
    get<MarketPage>(path`/api/markets/search${{ q: text, limit, cursor: from || undefined }}`);
  return shownPage(await read(cursor), read);
}

export const getSportsSeries = (limit = 30) => get(path`/api/series${{ sports: true, limit }}`);
export const getFixtures = (series?: string, limit = 20) =>
  get(path`/api/fixtures${{ limit, series }}`);

export const getMarketActivity = (conditionId: string, limit = 20, signal?: AbortSignal) =>
  get<{ items: MarketActivity[] }>(path`/api/markets/${conditionId}/activity${{ limit }}`, {
    signal,
  });
export const getMarketHolders = (conditionId: string, limit = 5, signal?: AbortSignal) =>
  get<MarketHolders>(path`/api/markets/${conditionId}/holders${{ limit }}`, { signal });
export function getMarketNotes(
  conditionId: string,
  sort: 'liked' | 'newest' = 'liked',
  relatedIds: readonly string[] = [],
) {
  const others = relatedIds.filter((id) => id.toLowerCase() !== conditionId.toLowerCase());
  const markets = others.length > 0 ? others : undefined;
  return get<{ notes: MarketNote[]; markets?: unknown }>(
    path`/api/markets/${conditionId}/notes${{ sort, markets }}`,
  );
}
export const getMarketChat = (conditionId: string, limit = 30) =>
  get<{ messages: MarketChatMessage[] }>(path`/api/chat/${conditionId}/messages${{ limit }}`);
export const getMatchBoard = (gameKey: string, signal?: AbortSignal, conditionId?: string) =>
  get(path`/api/matches/${gameKey}${{ conditionId }}`, { signal });

export const getCryptoSpot = (symbol: string) =>
  get<CryptoSpot>(path`/api/markets/crypto/${symbol}/spot`);
export const getCryptoBucket = (
  symbol: string,
  startMs: number,
  variant: string,
  conditionId: string,
  options?: RequestOptions,
) =>
  get(
    path`/api/markets/crypto/${symbol}/bucket${{ startMs: Math.trunc(startMs), variant, conditionId }}`,
    options,
  );
