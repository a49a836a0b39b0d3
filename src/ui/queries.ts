import {
  focusManager,
  type Query,
  QueryCache,
  QueryClient,
  type QueryKey,
  type QueryOptions,
  replaceEqualDeep,
} from '@tanstack/react-query';
import { isRecord } from '../lib/record';
import { sameValue } from '../lib/sameValue';
import { someTimeWithin } from '../lib/someTimeWithin';
import { appActivity, onAppActive } from '../platform/appState';
import { chance } from '../platform/chance';
import { onConnectionBack } from '../server/connection';
import { subscribeOwnChanges } from '../server/ownChanges';
import { hintLeft, isMissing, readRetryDelay, retryHint } from '../server/readRetry';

/** A screen that was covered for long still has what it showed. */
const KEPT_MS = 60 * 60_000;
/** A refusal may have been a mistake of the moment. */
const REFUSED_MS = 60_000;

/** What the server asks for may be one moment for all phones: each waits a little longer. */
export const nextTryMs = (error: unknown, failures: number): number =>
  (readRetryDelay(error, failures) ?? REFUSED_MS) + someTimeWithin(retryHint(error) / 8, chance);

/** When a try began, and after how many changes that the person had made among people. */
type Beginning = { at: number; changes: number };
const NEVER: Beginning = { at: 0, changes: 0 };

/** The beginning of the last try of a query's read, and of the one that brought what it holds. */
const begun = new WeakMap<object, { last: Beginning; held: Beginning }>();

/** Counted, since a clock may be set back. */
let changes = 0;

/** What screens have read from the server; the key of each begins with the person signed in. */
export const queries = new QueryClient({
  queryCache: new QueryCache({
    onSuccess(_, query) {
      const times = begun.get(query);
      if (!times) return;
      // A next page leaves those before it as old as they are.
      const isWhole = !query.state.fetchMeta?.fetchMore;
      if (isWhole) times.held = times.last;
      if (times.held.changes === changes || !isOfPeople(query)) return;
      if (isWhole && query.isActive()) restartRead(query);
      else query.invalidate();
    },
  }),
  defaultOptions: {
    queries: {
      // A phone's word on its connection comes late or never: the server's own silence tells.
      networkMode: 'always',
      gcTime: KEPT_MS,
      retryDelay: (failures, error) => nextTryMs(error, failures + 1),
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
  return (query && begun.get(query)?.held.at) ?? 0;
}

/** A try begins to read the whole, or the first page. */
export function noteBeginning(queryKey: QueryKey): void {
  const query = held(queryKey);
  if (!query) return;
  const last = { at: Date.now(), changes };
  begun.set(query, { held: begun.get(query)?.held ?? NEVER, last });
}

/**
 * A failed read is tried again for as long as a screen shows it; a refusal, where that has nothing
 * else and it may not last.
 */
export const retryWhileShown = (queryKey: QueryKey) => (_: number, error: unknown) => {
  const query = held(queryKey);
  if (!query?.isActive()) return false;
  if (readRetryDelay(error, 1) !== null) return true;
  return query.state.data === undefined && !isMissing(error);
};

/** A regular read ends with a refusal that lasts, where nothing has been read before it. */
export const unlessMissing =
  (everyMs: number | undefined) =>
  ({ state }: Pick<Query, 'state'>) =>
    state.data === undefined && isMissing(state.error) ? false : everyMs;

const hasFailed = ({ state }: Query) => state.fetchFailureCount > 0 || state.status === 'error';
const failureOf = ({ state }: Query) => state.error ?? state.fetchFailureReason;

const failedAt = new WeakMap<object, number>();
queries.getQueryCache().subscribe((event) => {
  if (event.type !== 'updated') return;
  const { type } = event.action;
  if (type === 'failed' || type === 'error') failedAt.set(event.query, Date.now());
});

/** The server has said how long to leave it alone. */
const isHeldBack = (query: Query) =>
  hintLeft((failedAt.get(query) ?? 0) + retryHint(failureOf(query)), Date.now()) > 0;

/** Reads at once, in place of any read under way and of the wait before its next try. */
function restartRead(
  query: Pick<Query, 'cancel' | 'fetch'>,
  meta?: Query['state']['fetchMeta'],
): void {
  query.cancel({ revert: true });
  query.fetch(undefined, { meta: meta ?? undefined }).catch(() => {});
}

const isFirstTry = ({ state }: Query) =>
  state.fetchStatus === 'fetching' && state.fetchFailureCount === 0;

/** Further tries may go on behind the first. */
const firstTry = (query: Query) =>
  new Promise<void>((end) => {
    const stop = queries.getQueryCache().subscribe((event) => {
      const isGone = event.type === 'removed' && event.query === query;
      if (isFirstTry(query) && !isGone) return;
      stop();
      end();
    });
  });

/** For work outside a screen, which hears of a failure while the screen's read goes on. */
export async function fetchOnce<Value>(
  options: QueryOptions<Value, Error, Value, QueryKey> & { queryKey: QueryKey; staleTime: number },
): Promise<Value> {
  const before = held(options.queryKey);
  if (before && !before.isStaleByTime(options.staleTime)) return queries.fetchQuery(options);
  if (before?.isActive()) retryIfFailed(before);
  const reading = queries.fetchQuery(options);
  reading.catch(() => {});
  const query = held(options.queryKey);
  if (query && isFirstTry(query)) await firstTry(query);
  const { fetchStatus, fetchFailureReason } = query?.state ?? {};
  if (fetchStatus === 'fetching' && fetchFailureReason) throw fetchFailureReason;
  return reading;
}

/** Reads the whole anew, whatever was read last; over with the first try. */
export async function rereadWhole(queryKey: QueryKey): Promise<void> {
  const query = held(queryKey);
  if (!query?.isActive()) return;
  restartRead(query);
  await firstTry(query);
}

/** Does again what failed last, be it the whole or the next page. */
export function repeatLastRead(queryKey: QueryKey): void {
  const query = held(queryKey);
  if (query?.isActive()) restartRead(query, { fetchMore: query.state.fetchMeta?.fetchMore });
}

/** Tries at once what had failed, unless that is under way or the server wants it to wait. */
function retryIfFailed(query: Query): void {
  if (!hasFailed(query) || isFirstTry(query) || isHeldBack(query)) return;
  const meta = { ...query.state.fetchMeta, failure: failureOf(query) };
  restartRead(query, meta);
}

export function retryAllFailed(queryKey?: QueryKey): void {
  queries.getQueryCache().findAll({ type: 'active', queryKey }).forEach(retryIfFailed);
}
onConnectionBack(() => retryAllFailed());
// Ahead of the client, which reads anew what is old when the app returns: there, a failure wouldn't stand.
focusManager.subscribe((isPresent) => isPresent && retryAllFailed());
queries.mount();

/** Whether what the person does among people can change it. */
const isOfPeople = ({ queryKey: [owner], meta }: Pick<Query, 'queryKey' | 'meta'>) =>
  owner !== EVERYONE && meta?.steady !== true;

// From the moment a change leaves, what is held is old: the next screen that shows it reads it anew.
subscribeOwnChanges(({ sentAt, isOver }) => {
  if (isOver) changes += 1;
  for (const query of queries.getQueryCache().findAll({ predicate: isOfPeople })) {
    const lastRead = Math.max(begun.get(query)?.last.at ?? 0, query.state.dataUpdatedAt);
    const isReadMeanwhile = lastRead >= sentAt;
    if (isOver && isReadMeanwhile && query.isActive()) restartRead(query);
    else query.invalidate();
  }
});

/** Reads anew all that is in view of people: a change has reached further than its own screen knows. */
export function readPeopleAgain(): void {
  for (const query of queries.getQueryCache().findAll({ type: 'active', predicate: isOfPeople })) {
    restartRead(query);
  }
}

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
