/*
 * Turns typed text into one search over markets, people and guilds, and gathers the three readings
 * into a single object for the page. Typing updates the query at once, but the readings get a
 * request only when the text has rested and is long enough. Their values, errors and refresh flags
 * are then combined, with blocked people and unlisted guilds taken out on the way.
 */
import { useEffect, useMemo, useState } from 'react';
import { isListed } from '../../people/guilds/isListed';
import { useModerationSlot } from '../../people/moderationSlot';
import { searchUsers } from '../../server/endpoints/accounts';
import { getGuilds } from '../../server/endpoints/guilds';
import { searchMarketCatalog } from '../../server/endpoints/markets';
import { createPages, createReading } from '../../ui/reading';
import { usePages, useReading } from '../../ui/useReading';
import { marketsOf, nextMarkets } from '../lists/marketPages';

const LEAST_QUERY = 2;
const TYPING_MS = 350;
const PAGE_SIZE = 25;
const MOST_GUILDS = 10;

/** What is typed another time is looked for anew, and otherwise only when somebody pulls. */
type Asked = { text: string; typedAt: number };
const freshMs = Number.POSITIVE_INFINITY;

const foundMarkets = createPages(
  'found markets',
  ({ text }: Asked, cursor) => searchMarketCatalog(text, PAGE_SIZE, cursor),
  { freshMs, steady: true, fromStart: true, next: nextMarkets },
);
const foundPeople = createReading(
  'found people',
  async ({ text }: Asked) => (await searchUsers(text)).users,
  { freshMs },
);
const foundGuilds = createReading(
  'found guilds',
  async ({ text }: Asked) => (await getGuilds(text, undefined, MOST_GUILDS)).guilds,
  { freshMs },
);

/** Looks for markets, people and guilds once the typing pauses. */
export function useMarketSearch() {
  const [typed, setTyped] = useState({ query: '', typedAt: 0 });
  // Starts as the same object as the typed one; the two are compared by reference, so each call to
  // type begins a new pause even if the text is equal.
  const [settled, setSettled] = useState(typed);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(typed), TYPING_MS);
    return () => clearTimeout(timer);
  }, [typed]);

  const { query, typedAt } = typed;
  const text = query.trim();
  const isShort = text.length < LEAST_QUERY;
  // Null asks for nothing. That holds from the first keystroke until 350 ms after the last, so an
  // unfinished word is not sent.
  const asked = isShort || settled !== typed ? null : { text, typedAt };
  const markets = usePages(foundMarkets, asked);
  const people = useReading(foundPeople, asked);
  const guilds = useReading(foundGuilds, asked);

  const { isBlocked } = useModerationSlot();
  const { value: pages } = markets;
  // Keeps the same array while the pages are the same, so a render for another reason doesn't pass
  // on a new list.
  const found = useMemo(() => pages && marketsOf(pages), [pages]);
  // Only one message is given: guilds go before people, and people before markets.
  const failure =
    (guilds.error && 'Guild results could not load') ||
    (people.error && 'People results could not load') ||
    (markets.error && 'Could not search markets');
  // Blocking is applied to what was read, not to the request, so a changed block list needs no new
  // search.
  const peopleFound = people.value?.filter(({ userId }) => !isBlocked(userId));
  const guildsFound = guilds.value?.filter((guild) => isListed(guild, isBlocked));
  const type = (next: string) => setTyped({ query: next, typedAt: Date.now() });
  // Failed people or guilds become empty lists, while failed markets stay undefined. The end is
  // found by counting without the last page: if pages ab, bc and a hold three markets with or
  // without the last, it brought nothing new. A lone first page doesn't count as that.
  return {
    /** As it was typed. */
    query,
    text,
    isShort,
    error: failure ? `${failure}. Check your connection and try again.` : null,
    /** Undefined until they have come. */
    markets: found,
    people: peopleFound ?? (people.error ? [] : undefined),
    guilds: guildsFound ?? (guilds.error ? [] : undefined),
    hasMore: markets.hasMore,
    /** The last page brought nothing new, and there is no other. */
    exhausted:
      !markets.hasMore &&
      pages !== undefined &&
      pages.length > 1 &&
      marketsOf(pages.slice(0, -1)).length === found?.length,
    paging: markets.paging,
    pagingFailed: markets.nextError !== undefined,
    refreshing: markets.refreshing || people.refreshing || guilds.refreshing,
    type,
    // The same text with a new time makes a different request, which waits out the typing pause
    // again.
    retry: () => type(query),
    /** Keeps what is shown until the new results replace it. */
    refresh() {
      for (const { again } of [markets, people, guilds]) again();
    },
    // After a failed page the attempt is repeated; otherwise the next page is asked for.
    loadMore: () => (markets.nextError ? markets.tryMore() : markets.more()),
  };
}
export type MarketSearch = ReturnType<typeof useMarketSearch>;
