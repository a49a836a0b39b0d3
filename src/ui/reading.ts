import {
  CancelledError,
  type InfiniteData,
  type Query,
  type QueryKey,
  skipToken,
  type UseInfiniteQueryOptions,
  type UseQueryOptions,
} from '@tanstack/react-query';
import { readRetryDelay } from '../server/readRetry';
import {
  currentPerson,
  fetchOnce,
  nextTryMs,
  noteBeginning,
  queries,
  retryAllFailed,
  retryWhileShown,
} from './queries';

/** Parts of a screen that open together read once. */
const TOGETHER_MS = 1_000;

/** What the server refused while the screen opened is not asked for again by the part that shows it. */
export const unlessJustRefused = ({ state }: Pick<Query, 'state'>) =>
  readRetryDelay(state.error, 1) !== null || Date.now() - state.errorUpdatedAt > TOGETHER_MS;

let made = 0;
/** Readings keep apart even where two rooms gave theirs the same name. */
function ownName(name: string): string {
  made += 1;
  return `${name} ${made}`;
}

type Known<Value> = { value: Value; readAt: number };

type Options<Args, Value> = {
  /** How old a value may be when a screen comes back to it, before it is read again. */
  freshMs?: number;
  /** For figures of money, which must not come back when they are old. */
  keptMs?: number;
  /** Nothing that the person does among people changes it. */
  steady?: boolean;
  /** However often it has failed, the next try comes as soon as after the first failure. */
  keepsTrying?: boolean;
  /** It tells of the person's own money or trades, and is old once some of that has settled. */
  ofMoney?: boolean;
  /** What can be shown before the first read. */
  known?: (args: Args) => Known<Value> | null | undefined;
};

/** Shows at once what the server has confirmed, and reads it again. */
function changeHeld<Held>(queryKey: QueryKey, update: (held: Held) => Held): void {
  queries.setQueriesData<Held>({ queryKey }, (held) => (held === undefined ? held : update(held)));
  void queries.invalidateQueries({ queryKey });
}

const firstRetryDelay = (_: number, error: unknown) => nextTryMs(error, 1);

/** For `moneySettled`: screens that show money or trades read anew, and the others when they are back. */
export const expireMoney = () =>
  void queries.invalidateQueries({ predicate: ({ meta }) => meta?.ofMoney === true });

/** Something that screens read from the server. `args` are plain data, and tell what is read. */
export function createReading<Args, Value>(
  title: string,
  read: (args: Args, signal: AbortSignal) => Promise<Value>,
  {
    freshMs = TOGETHER_MS,
    keptMs,
    steady,
    ofMoney,
    keepsTrying = false,
    known,
  }: Options<Args, Value> = {},
) {
  const name = ownName(title);
  const keyOf = (args?: Args) => [currentPerson(), name, ...(args === undefined ? [] : [args])];
  const query = (args: Args, person = currentPerson()) => {
    const queryKey = [person, name, args];
    return {
      queryKey,
      queryFn({ signal }: { signal: AbortSignal }) {
        noteBeginning(queryKey);
        return read(args, signal);
      },
      staleTime: freshMs,
      retry: retryWhileShown(queryKey),
      meta: { steady, ofMoney },
      ...(keptMs === undefined ? null : { gcTime: keptMs }),
      ...(keepsTrying ? { retryDelay: firstRetryDelay } : null),
    };
  };
  /**
   * For work outside a screen: what is held and fresh enough, or else read now. `signal` tells that
   * nobody waits for it any more.
   */
  async function readOutside(args: Args, signal?: AbortSignal): Promise<Value> {
    const person = currentPerson();
    try {
      return await fetchOnce(query(args));
    } catch (error) {
      if (!(error instanceof CancelledError) || signal?.aborted) throw error;
      if (person !== currentPerson()) throw new Error('Another person has signed in.');
      // It was the read of a screen that has been left, or that reads anew.
      return readOutside(args, signal);
    }
  }
  return {
    /** For a screen, which reads nothing where there are no `args`. */
    query(args: Args | null, person: number): UseQueryOptions<Value, Error, Value, QueryKey> {
      if (args === null) return { queryKey: [person, name], queryFn: skipToken };
      return {
        ...query(args, person),
        initialData: () => known?.(args)?.value,
        initialDataUpdatedAt: () => known?.(args)?.readAt,
      };
    },
    read: readOutside,
    /** For a screen that is about to show it, and goes on with it where this fails. */
    readAhead: (args: Args) => void queries.prefetchQuery(query(args)),
    /** Something that the person did has changed it; without `args`, wherever it is held. */
    change: (update: (value: Value) => Value, args?: Args) => changeHeld(keyOf(args), update),
    /** The server has told what it is now, and needs no asking: for what each read would make anew. */
    settle: (value: Value, args: Args) => void queries.setQueryData(keyOf(args), value),
    /** What is held may be old: screens that show it read it again. */
    expire(args?: Args): Promise<void> {
      const done = queries.invalidateQueries({ queryKey: keyOf(args) });
      retryAllFailed(keyOf(args));
      return done;
    },
  };
}
export type Reading<Args, Value> = ReturnType<typeof createReading<Args, Value>>;

type PagesOptions<Page> = {
  freshMs?: number;
  steady?: boolean;
  ofMoney?: boolean;
  /** Reading the list anew reads one page in place of all, which may hold more: it is told them. */
  fromStart?: boolean;
  /** Where the next page begins; nothing after the last one. */
  next: (last: Page, all: Page[]) => string | null | undefined;
};

/**
 * A list that screens read page by page, as far as someone asks for. `held` are the pages that a
 * first page is read in place of.
 */
export function createPages<Args, Page>(
  title: string,
  read: (
    args: Args,
    cursor: string | null,
    signal: AbortSignal,
    held: readonly Page[],
  ) => Promise<Page>,
  { freshMs = TOGETHER_MS, steady, ofMoney, fromStart = false, next }: PagesOptions<Page>,
) {
  type Held = InfiniteData<Page, string | null>;
  const name = ownName(title);
  const extent = fromStart ? { pages: 1 } : null;
  function query(
    args: Args | null,
    person: number,
  ): UseInfiniteQueryOptions<Page, Error, Held, QueryKey, string | null> {
    const queryKey = args === null ? [person, name] : [person, name, args];
    const readPage = (of: Args, cursor: string | null, signal: AbortSignal) => {
      if (cursor !== null) return read(of, cursor, signal, []);
      noteBeginning(queryKey);
      return read(of, cursor, signal, queries.getQueryData<Held>(queryKey)?.pages ?? []);
    };
    return {
      queryKey,
      queryFn:
        args === null ? skipToken : ({ pageParam, signal }) => readPage(args, pageParam, signal),
      staleTime: freshMs,
      retry: retryWhileShown(queryKey),
      meta: { steady, ofMoney },
      ...extent,
      initialPageParam: null,
      getNextPageParam: next,
    };
  }
  return {
    query,
    /** For a screen that is about to show it, and goes on with it where this fails. */
    readAhead: (args: Args) =>
      void queries.prefetchInfiniteQuery({
        ...query(args, currentPerson()),
        initialPageParam: null,
      }),
    change: (update: (page: Page) => Page) =>
      changeHeld<Held>([currentPerson(), name], (held) => ({
        ...held,
        pages: held.pages.map(update),
      })),
    /** What is held may be old. */
    expire: () => queries.invalidateQueries({ queryKey: [currentPerson(), name] }),
  };
}
export type Pages<Args, Page> = ReturnType<typeof createPages<Args, Page>>;
