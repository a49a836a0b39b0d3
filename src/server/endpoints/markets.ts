/*
 * Reads markets in their many forms and applies the iOS hiding rules to the replies before callers
 * see them. Single markets and events that are hidden turn into a 404 through refuseHidden, while
 * lists are filtered by hideOnIos. Catalog and search pages pass through shownPage, which may read
 * further pages when filtering leaves nothing to show. The remaining calls, such as activity,
 * holders, notes and spot prices, go out without any hiding step here.
 */
import { asSent, orEmpty } from '../../lib/reader';
import {
  HIDDEN_MARKET_CODE,
  HIDDEN_MARKET_MESSAGE,
  hideOnIos,
  isHiddenLabelOnIos,
  isHiddenOnIos,
  rememberHiddenCondition,
  upDownHiddenOnIos,
} from '../../money/hiddenMarkets';
import { ApiError } from '../apiError';
import { failingAs, get } from '../calls';
import { path } from '../path';
import {
  type CatalogQuery,
  type DiscoverLists,
  type MarketDetail,
  type MarketGroups,
  type MarketPage,
  readCryptoSpot,
  readDiscoverLists,
  readEventMarkets,
  readFoundMarket,
  readMarketActivities,
  readMarketChat,
  readMarketDetail,
  readMarketHolders,
  readMarketNotes,
  readMarketPage,
  readMatchBoard,
} from '../records/markets';
import type { RequestOptions } from '../request';

/**
 * Counts the pages read after the first, so one list call makes at most four requests.
 */
const MAX_FURTHER_PAGES = 3;

/**
 * Records the id before throwing, since nothing after the throw would run. The never return type
 * lets callers go on as if the market were shown once the check has passed.
 */
function refuseHidden(conditionId: string): never {
  rememberHiddenCondition(conditionId);
  throw new ApiError(404, HIDDEN_MARKET_CODE, HIDDEN_MARKET_MESSAGE);
}

/**
 * With own set, the market comes back as read, with neither the refusal nor the filtering of
 * related markets. The options are spread after signal, so a signal inside them would replace the
 * separate argument.
 */
export async function getMarket(
  conditionId: string,
  signal?: AbortSignal,
  { own = false, ...options }: { own?: boolean } & RequestOptions = {},
): Promise<MarketDetail> {
  // Built on each call because the reader is made for this conditionId; failingAs gives a bad
  // reply its own code and message.
  const read = failingAs(
    'INVALID_MARKET_DETAIL',
    'Market details are temporarily unavailable.',
    readMarketDetail(conditionId),
  );
  const market = await get(path`/api/markets/${conditionId}`, read, { signal, ...options });
  if (own) return market;
  if (isHiddenOnIos(market)) refuseHidden(conditionId);
  return { ...market, related: hideOnIos(market.related) };
}

export async function getMarketBySlug(slug: string, signal?: AbortSignal) {
  const found = await get(path`/api/markets/by-slug/${slug}`, readFoundMarket, { signal });
  // The slug is laid over the market for the check, and the one asked for stands in when the reply
  // has none. The id remembered on refusal is the one found, as the caller knew just the slug.
  if (isHiddenOnIos({ ...found.market, slug: found.slug ?? slug })) refuseHidden(found.conditionId);
  return found;
}

export async function getMarketEvent(eventId: string) {
  const event = await get(path`/api/market-events/${eventId}`, readEventMarkets);
  if (isHiddenOnIos(event)) refuseHidden(eventId);
  return { ...event, markets: hideOnIos(event.markets) };
}

/**
 * Filters within each group and keeps its name, so a group whose markets are all hidden stays as
 * an empty list.
 */
const shownGroups = (groups: MarketGroups): MarketGroups =>
  Object.fromEntries(Object.entries(groups).map(([name, list]) => [name, hideOnIos(list)]));

export async function getDiscover(): Promise<DiscoverLists> {
  const read = failingAs('INVALID_DISCOVER', 'Discover response unavailable', readDiscoverLists);
  const lists = await get(path`/api/markets/discover`, read);
  // When this rule is off, the reply is returned as it came, without copying any list.
  if (!upDownHiddenOnIos()) return lists;
  const shown: DiscoverLists = {
    ...lists,
    trending: hideOnIos(lists.trending),
    movers: hideOnIos(lists.movers),
    new: hideOnIos(lists.new),
    endingSoon: hideOnIos(lists.endingSoon),
  };
  // The optional lists are replaced only when present, so a missing one stays missing and doesn't
  // turn into an empty list.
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
    // Compares identity, not content: getting the same array back counts as nothing hidden, and
    // the page is returned untouched, even if it is empty.
    if (markets === page.markets) return page;
    // An empty first page is a true end and is returned with its cursor as it stands. An empty
    // page met later doesn't stop the search, because earlier pages had markets that were hidden.
    if (markets.length > 0 || (page.markets.length === 0 && further === 0)) {
      return { ...page, markets };
    }
    // An explicit hasMore of false outweighs a cursor left in the reply; when hasMore is absent,
    // the cursor alone decides.
    const cursor = page.hasMore === false ? null : page.nextCursor;
    // With first and three further pages all hidden, further is 3 here and the loop ends. Clearing
    // the cursor and hasMore keeps the caller from asking again.
    if (!cursor || further === MAX_FURTHER_PAGES) {
      return { ...page, markets: [], nextCursor: null, hasMore: false };
    }
    page = await readNext(cursor);
  }
}

export async function listMarketCatalog(query: CatalogQuery): Promise<MarketPage> {
  // A hidden label would give a list with nothing to show, so the answer is an empty last page and
  // no request is made.
  if ([query.category, query.tag, query.series].some(isHiddenLabelOnIos)) {
    return { markets: [], nextCursor: null, hasMore: false };
  }
  const read = (cursor: string | null | undefined) => {
    const { category, tag, series, sort, limit } = query;
    const form = new URLSearchParams();
    // Leaves out null, undefined and empty values but keeps 0 and false. A query with category
    // "crypto" and limit 20 gives "category=crypto&limit=20".
    for (const [key, value] of Object.entries({ category, tag, series, sort, limit, cursor })) {
      if (value != null && value !== '') form.set(key, String(value));
    }
    return get(() => `/api/markets/list?${form}`, readMarketPage);
  };
  return shownPage(await read(query.cursor), read);
}

export async function searchMarketCatalog(
  text: string,
  limit = 20,
  cursor?: string | null,
): Promise<MarketPage> {
  // The first page of a search is read through orEmpty, while pages reached by a cursor must
  // satisfy readMarketPage itself. The same function serves as readNext for shownPage, so text and
  // limit stay fixed across pages.
  const read = (from?: string | null) =>
    get(
      path`/api/markets/search${{ q: text, limit, cursor: from || undefined }}`,
      from ? readMarketPage : orEmpty('markets', readMarketPage),
    );
  return shownPage(await read(cursor), read);
}

export const getSportsSeries = (limit = 30) =>
  get(path`/api/series${{ sports: true, limit }}`, asSent);
export const getFixtures = (series?: string, limit = 20) =>
  get(path`/api/fixtures${{ limit, series }}`, asSent);

export const getMarketActivity = (conditionId: string, limit = 20, signal?: AbortSignal) =>
  get(path`/api/markets/${conditionId}/activity${{ limit }}`, readMarketActivities, {
    signal,
  });
export const getMarketHolders = (conditionId: string, limit = 5, signal?: AbortSignal) =>
  get(path`/api/markets/${conditionId}/holders${{ limit }}`, readMarketHolders, { signal });
export function getMarketNotes(
  conditionId: string,
  sort: 'liked' | 'newest' = 'liked',
  relatedIds: readonly string[] = [],
) {
  // Drops the market itself from its related ids whatever the letter case: for "0xAB", the list
  // "0xab", "0xCD" leaves "0xCD". If none remain, markets is undefined instead of an empty list.
  const others = relatedIds.filter((id) => id.toLowerCase() !== conditionId.toLowerCase());
  const markets = others.length > 0 ? others : undefined;
  return get(path`/api/markets/${conditionId}/notes${{ sort, markets }}`, readMarketNotes);
}
export const getMarketChat = (conditionId: string, limit = 30) =>
  get(path`/api/chat/${conditionId}/messages${{ limit }}`, readMarketChat);
export const getMatchBoard = (gameKey: string, signal?: AbortSignal, conditionId?: string) =>
  get(path`/api/matches/${gameKey}${{ conditionId }}`, readMatchBoard, { signal });

export const getCryptoSpot = (symbol: string) =>
  get(path`/api/markets/crypto/${symbol}/spot`, readCryptoSpot);
/**
 * The start is cut to whole milliseconds, so 1500.7 is sent as 1500.
 */
export const getCryptoBucket = (
  symbol: string,
  startMs: number,
  variant: string,
  conditionId: string,
  options?: RequestOptions,
) =>
  get(
    path`/api/markets/crypto/${symbol}/bucket${{ startMs: Math.trunc(startMs), variant, conditionId }}`,
    asSent,
    options,
  );
