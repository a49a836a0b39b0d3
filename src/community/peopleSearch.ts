/*
 * Keeps the text of a search box together with the people found for it. Each call of `search`
 * empties the result at once and starts a new wait of 350 ms, so a request goes out only when
 * typing pauses.
 */
import { createState } from '../lib/state';
import type { Person } from '../server/records/people';

const REST_MS = 350;
const LEAST_LETTERS = 2;

type Search = (query: string) => Promise<{ users: Person[] }>;
type State = { query: string; people: readonly Person[]; failed: boolean };

/** Finds people while somebody types. */
export function createPeopleSearch(searchUsers: Search) {
  const state = createState<State>({ query: '', people: [], failed: false });
  let timer: ReturnType<typeof setTimeout> | undefined;
  let latest = {};

  function search(query: string): void {
    clearTimeout(timer);
    const own = {};
    // Clearing the timer can't recall a request already sent. Each search therefore takes a new
    // object as its token, and an answer whose token is no longer the latest is dropped.
    latest = own;
    state.set({ query, people: [], failed: false });
    const wanted = query.trim();
    if (wanted.length < LEAST_LETTERS) return;
    timer = setTimeout(async () => {
      const found = await searchUsers(wanted).then(
        ({ users }) => ({ people: users }),
        () => ({ failed: true }),
      );
      if (latest === own) state.set(found);
    }, REST_MS);
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    search,
    retry: () => search(state.get().query),
    close: () => {
      clearTimeout(timer);
      latest = {};
    },
  };
}

export type PeopleSearch = ReturnType<typeof createPeopleSearch>;
