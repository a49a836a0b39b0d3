import {
  focusManager,
  type Query,
  QueryCache,
  QueryClient,
  type QueryKey,
  replaceEqualDeep,
} from '@tanstack/react-query';
import { isRecord } from '../lib/record';
import { sameValue } from '../lib/sameValue';
import { appActivity, onAppActive } from '../platform/appState';
import { onConnectionBack } from '../server/connection';
import { readRetryDelay } from '../server/readRetry';

/** A screen that was covered for long still has what it showed. */
const KEPT_MS = 60 * 60_000;

/** When the last try of a query's read began, and the one that brought what it holds. */
const begun = new WeakMap<object, { last: number; held: number }>();

/** What screens have read from the server; the key of each begins with the person signed in. */
export const queries = new QueryClient({
  queryCache: new QueryCache({
    onSuccess(_, query) {
      const times = begun.get(query);
      // A next page leaves those before it as old as they are.
      if (times && !query.state.fetchMeta?.fetchMore) times.held = times.last;
    },
  }),
  defaultOptions: {
    queries: {
      // A phone's word on its connection comes late or never: the server's own silence tells.
      networkMode: 'always',
      gcTime: KEPT_MS,
      retry: (failures, error) => readRetryDelay(error, failures + 1) !== null,
      retryDelay: (failures, error) => readRetryDelay(error, failures + 1) ?? 0,
      // The same news again keep their identity, so that nothing is drawn for them.
      structuralSharing: (held, fresh) =>
        sameValue(held, fresh) ? held : replaceEqualDeep(held, fresh),
    },
  },
});

focusManager.setEventListener((setPresent) =>
  onAppActive(() => setPresent(appActivity() !== 'background')),
);

const held = (queryKey: QueryKey) => queries.getQueryCache().find({ queryKey });

/** When the reading began that brought what is held. */
export function readAtOf(queryKey: QueryKey): number {
  const query = held(queryKey);
  return (query && begun.get(query)?.held) ?? 0;
}

/** A try begins to read the whole, or the first page. */
export function noteBeginning(queryKey: QueryKey): void {
  const query = held(queryKey);
  if (query) begun.set(query, { held: begun.get(query)?.held ?? 0, last: Date.now() });
}

const hasFailed = ({ state }: Query) => state.fetchFailureCount > 0 || state.status === 'error';

/** Reads at once, in place of any read under way and of the wait before its next try. */
function fetchNow(query: Query, meta?: Query['state']['fetchMeta']): void {
  query.cancel({ revert: true });
  query.fetch(undefined, { meta: meta ?? undefined }).catch(() => {});
}

/** Further tries may go on behind the first. */
const firstTry = (query: Query) =>
  new Promise<void>((end) => {
    const stop = queries.getQueryCache().subscribe((event) => {
      const { fetchStatus, fetchFailureCount } = query.state;
      const isGone = event.type === 'removed' && event.query === query;
      if (fetchStatus === 'fetching' && fetchFailureCount === 0 && !isGone) return;
      stop();
      end();
    });
  });

export async function readAgain(queryKey: QueryKey): Promise<void> {
  const query = held(queryKey);
  if (!query?.isActive()) return;
  fetchNow(query);
  await firstTry(query);
}

/** Does again what failed last, be it the whole or the next page. */
export function retryHeld(queryKey: QueryKey): void {
  const query = held(queryKey);
  if (query?.isActive()) fetchNow(query, { fetchMore: query.state.fetchMeta?.fetchMore });
}

function tryFailed(): void {
  for (const query of queries.getQueryCache().findAll({ type: 'active' })) {
    if (!hasFailed(query)) continue;
    const { error, fetchFailureReason, fetchMeta } = query.state;
    const meta = { ...fetchMeta, failure: error ?? fetchFailureReason };
    fetchNow(query, meta);
  }
}
onConnectionBack(tryFailed);
// Ahead of the client, which reads anew what is old when the app returns: there, a failure wouldn't stand.
focusManager.subscribe((isPresent) => isPresent && tryFailed());
queries.mount();

/** What had failed before the try under way, which nobody asked for: it stands until that ends. */
export function standingFailure(queryKey: QueryKey): unknown {
  const { fetchStatus, fetchMeta } = held(queryKey)?.state ?? {};
  return fetchStatus === 'fetching' && isRecord(fetchMeta) ? fetchMeta.failure : undefined;
}

/** Begins the key of what is the same for all, and stays when the person changes. */
export const EVERYONE = 'everyone';

let person = 0;
export const currentPerson = () => person;

/** What the person before has read goes. */
export function changePerson(next: number): void {
  person = next;
  queries.removeQueries({
    predicate: ({ queryKey: [owner] }) => owner !== next && owner !== EVERYONE,
  });
}
