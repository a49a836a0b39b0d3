/*
 * Keeps the state of one search outside of any component and tells subscribers about each change.
 * Typing, retrying and refreshing all go through one inner function, which cancels the waiting
 * timer, marks a new run and later sends three requests side by side. Each reply is published as
 * it comes, but only while its run is still the current one. Loading more joins the current run
 * instead of starting its own, so a new search also discards a page that is on its way.
 */
import { createListeners } from '../../lib/listeners';
import type { ListedGuild } from '../../server/records/guilds';
import type { MarketPage, MarketSummary } from '../../server/records/markets';
import type { Person } from '../../server/records/people';
import { mergeMarkets, nextCursorOf } from '../lists/pagedMarkets';

export const LEAST_QUERY = 2;

const TYPING_MS = 350;
const PAGE_SIZE = 25;
const MOST_GUILDS = 10;

type Results = {
  /** Null until they have come. */
  markets: readonly MarketSummary[] | null;
  people: readonly Person[] | null;
  guilds: readonly ListedGuild[] | null;
  /**
   * Null both before the first page and after the last one, so no further page can be asked for in
   * either case.
   */
  cursor: string | null;
};

export type SearchState = Results & {
  /** As it was typed. */
  query: string;
  error: string | null;
  /** The last page brought nothing new, and there is no other. */
  exhausted: boolean;
  paging: boolean;
  pagingFailed: boolean;
  refreshing: boolean;
};

type Setup = {
  searchMarkets: (query: string, limit: number, cursor?: string) => Promise<MarketPage>;
  searchPeople: (query: string) => Promise<{ users: Person[] }>;
  searchGuilds: (
    query: string,
    window: undefined,
    limit: number,
  ) => Promise<{ guilds: ListedGuild[] }>;
};

const NO_RESULTS: Results = { markets: null, people: null, guilds: null, cursor: null };
const NO_PAGING = { exhausted: false, paging: false, pagingFailed: false };

const failureOf = (subject: string) => `${subject}. Check your connection and try again.`;

/** Looks for markets, people and guilds once the typing pauses. */
export function createMarketSearch({ searchMarkets, searchPeople, searchGuilds }: Setup) {
  const changed = createListeners();
  let state: SearchState = {
    ...NO_RESULTS,
    ...NO_PAGING,
    query: '',
    error: null,
    refreshing: false,
  };
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** Replies to an earlier search come too late. */
  let run = {};

  // Replaces the state object rather than changing it, so a subscriber can compare references.
  function publish(change: Partial<SearchState>): void {
    state = { ...state, ...change };
    changed.emit();
  }

  function search(change: Partial<SearchState>, waitMs: number): void {
    clearTimeout(timer);
    // A fresh object is equal to nothing but itself, which makes it a token for this search
    // without any counter.
    const own = {};
    run = own;
    // The change is spread last, so a refresh can override the cleared flag, and the query is in
    // place before it is read below.
    publish({ ...NO_PAGING, refreshing: false, error: null, ...change });
    const text = state.query.trim();
    if (text.length < LEAST_QUERY) {
      publish({ refreshing: false });
      return;
    }
    // Turns a rejection into an outcome of its own, so one failed request doesn't end the wait for
    // the others.
    const take = async <T>(reply: Promise<T>, use: (reply: T) => void, fail: () => void) => {
      const outcome = await reply.then(
        (value) => () => use(value),
        () => fail,
      );
      if (run === own) outcome();
    };
    timer = setTimeout(async () => {
      // During a refresh, failed markets leave the earlier ones shown, while failed people or
      // guilds become empty lists. If several fail, the last failure to arrive gives the message.
      await Promise.all([
        take(
          searchMarkets(text, PAGE_SIZE),
          (page) => publish({ markets: page.markets, cursor: nextCursorOf(page) }),
          () => publish({ error: failureOf('Could not search markets') }),
        ),
        take(
          searchPeople(text),
          ({ users }) => publish({ people: users }),
          () => publish({ people: [], error: failureOf('People results could not load') }),
        ),
        take(
          searchGuilds(text, undefined, MOST_GUILDS),
          ({ guilds }) => publish({ guilds }),
          () => publish({ guilds: [], error: failureOf('Guild results could not load') }),
        ),
      ]);
      // Checks the flag as well, so that an ordinary search sends no needless change at its end.
      if (run === own && state.refreshing) publish({ refreshing: false });
    }, waitMs);
  }

  return {
    subscribe: changed.add,
    state: () => state,
    type: (query: string) => search({ ...NO_RESULTS, query }, TYPING_MS),
    retry: () => search(NO_RESULTS, TYPING_MS),
    /** Keeps what is shown until the new results replace it. */
    refresh(): void {
      if (!state.refreshing) search({ refreshing: true }, 0);
    },

    async loadMore(): Promise<void> {
      const { cursor, paging, markets } = state;
      if (cursor === null || paging || !markets) return;
      // Remembers the run without replacing it, as a new token would discard the replies of the
      // search itself.
      const own = run;
      publish({ paging: true, pagingFailed: false });
      try {
        const page = await searchMarkets(state.query.trim(), PAGE_SIZE, cursor);
        if (run !== own) return;
        const all = mergeMarkets(markets, page.markets);
        const next = nextCursorOf(page);
        // A cursor that repeats would fetch the same page forever, so it counts as the end.
        const goesOn = next !== null && next !== cursor;
        publish({
          markets: all,
          cursor: goesOn ? next : null,
          exhausted: !goesOn && all.length === markets.length,
          paging: false,
        });
      } catch {
        // The cursor is kept, so calling this again asks for the same page.
        if (run === own) publish({ paging: false, pagingFailed: true });
      }
    },

    close(): void {
      // Stops a search that hasn't begun, and the new token below drops the replies of one that
      // has.
      clearTimeout(timer);
      run = {};
    },
  };
}
export type MarketSearch = ReturnType<typeof createMarketSearch>;
