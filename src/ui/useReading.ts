import {
  type QueryKey,
  type UseQueryResult,
  useInfiniteQuery,
  useQueries,
  useQuery,
} from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useSignedIn } from '../session/signedIn';
import { subscribeMoneySettled } from '../wallet/tradingAccount';
import {
  changePerson,
  queries,
  readAtOf,
  repeatLastRead,
  rereadWhole,
  standingFailure,
  unlessMissing,
} from './queries';
import { expireMoney, type Pages, type Reading, unlessJustRefused } from './reading';
import { useLatest } from './useLatest';

export type ReadingState<Value> = {
  /** The last good one; a failure leaves it. */
  value?: Value;
  /** What the last try failed with; others follow by themselves where that may help. */
  error?: unknown;
  /** It is being read; told where `showsReads` asks for it. */
  isReading?: boolean;
};

export type ReadingOptions = { everyMs?: number; freshMs?: number; showsReads?: boolean };

export type ShownReading<Value> = ReadingState<Value> & {
  /** When the reading of the value began. */
  readAt: number;
  /** Nothing has come of it yet, neither a value nor a failure. */
  waiting: boolean;
  /** Somebody waits for a read under way; the regular ones behind a good value go unseen. */
  busy: boolean;
  /** Somebody asked for news of the value that stands, and they are on their way. */
  refreshing: boolean;
  /** Reads anew: after a pull, a "Try again", or a change that the reader made. */
  again: () => void;
  /** `again` for a pull of several things: over with the first try, however it went. */
  pull: () => Promise<void>;
};

/** What one person has read goes before the next one looks. */
export function ReadingSession(): null {
  const { version } = useSignedIn();
  // Before any screen of the next one begins to read.
  useLayoutEffect(() => changePerson(version), [version]);
  useEffect(() => subscribeMoneySettled(expireMoney), []);
  return null;
}

/** What a screen is drawn anew for while nobody waits; that a read comes and goes is not. */
const NEWS = ['data', 'error', 'failureReason', 'isFetchingNextPage', 'hasNextPage'] as const;

/** Ends the screen's part in a read while another screen covers it. */
function useReader(isWanted: boolean, showsReads = false) {
  const subscribed = useIsFocused();
  const { ready, identity, version } = useSignedIn();
  const isAwaited = useRef(true);
  return {
    person: version,
    isWanted,
    isAwaited,
    shared: {
      subscribed,
      enabled: isWanted && ready && identity !== null,
      notifyOnChangeProps: () =>
        isAwaited.current ? 'all' : [...NEWS, ...(showsReads ? (['dataUpdatedAt'] as const) : [])],
    },
  };
}

type Reader = ReturnType<typeof useReader>;
type Result<Data> = Pick<
  UseQueryResult<Data>,
  | 'data'
  | 'error'
  | 'failureReason'
  | 'failureCount'
  | 'isFetching'
  | 'dataUpdatedAt'
  | 'errorUpdateCount'
>;

const errorOf = ({ error, failureReason }: Pick<Result<unknown>, 'error' | 'failureReason'>) =>
  error ?? failureReason ?? undefined;

function useShownReading<Data>(result: Result<Data>, queryKey: QueryKey, reader: Reader) {
  const { data: value, isFetching, failureCount, dataUpdatedAt, errorUpdateCount } = result;
  const outcome = `${dataUpdatedAt} ${errorUpdateCount}`;
  const [askedAfter, setAskedAfter] = useState<string>();
  const standing = standingFailure(queryKey);
  const error = errorOf(result) ?? standing;
  const isFirstTry = isFetching && failureCount === 0 && standing === undefined;
  const refreshing = isFirstTry && value !== undefined && askedAfter === outcome;
  const isAwaited = value === undefined || error !== undefined || askedAfter === outcome;
  useLayoutEffect(() => {
    reader.isAwaited.current = isAwaited;
  });

  const latest = useLatest({ outcome, queryKey });
  const pull = useCallback(() => {
    reader.isAwaited.current = true;
    setAskedAfter(latest.current.outcome);
    return rereadWhole(latest.current.queryKey);
  }, [latest, reader.isAwaited]);
  const again = useCallback(() => void pull(), [pull]);
  return {
    value,
    error,
    readAt: readAtOf(queryKey),
    waiting: reader.isWanted && value === undefined && error === undefined,
    busy: isFirstTry && (value === undefined || error !== undefined || refreshing),
    refreshing,
    again,
    pull,
  };
}

/**
 * What a screen reads from the server, followed while the screen is focused and the app is not in
 * the background. It belongs to the person signed in. Null args read nothing. `freshMs` stands in
 * for the reading's own. With `showsReads`, `readAt` also tells of reads that bring nothing new.
 */
export function useReading<Args, Value>(
  reading: Reading<Args, Value>,
  args: Args | null,
  { everyMs, freshMs, showsReads }: ReadingOptions = {},
): ShownReading<Value> {
  const reader = useReader(args !== null, showsReads);
  const query = reading.query(args, reader.person);
  const age = { refetchInterval: unlessMissing(everyMs), staleTime: freshMs ?? query.staleTime };
  const result = useQuery({ ...query, ...reader.shared, ...age }, queries);
  return useShownReading(result, query.queryKey, reader);
}

/**
 * `useReading` for as many things as a screen comes to need, each read once. `freshMs` stands in
 * for the reading's own.
 */
export function useReadings<Args, Value>(
  reading: Reading<Args, Value>,
  list: readonly Args[],
  {
    isWanted = true,
    freshMs,
    showsReads = false,
  }: { isWanted?: boolean; freshMs?: number; showsReads?: boolean } = {},
): readonly ReadingState<Value>[] {
  const { person, shared } = useReader(isWanted);
  return useQueries(
    {
      queries: list.map((args) => {
        const query = reading.query(args, person);
        return {
          ...query,
          staleTime: freshMs ?? query.staleTime,
          enabled: shared.enabled,
          retryOnMount: unlessJustRefused,
        };
      }),
      subscribed: shared.subscribed,
      combine: showsReads ? statesAndReads<Value> : statesOf<Value>,
    },
    queries,
  );
}

const statesOf = <Value>(results: UseQueryResult<Value>[]): ReadingState<Value>[] =>
  results.map((result) => ({ value: result.data, error: errorOf(result) }));

const statesAndReads = <Value>(results: UseQueryResult<Value>[]): ReadingState<Value>[] =>
  results.map((result) => ({
    value: result.data,
    error: errorOf(result),
    isReading: result.isFetching,
  }));

/**
 * `useReading` of a list in pages: `value` are those read so far. What is not wanted for now is
 * not read, and stays as it is.
 */
export function usePages<Args, Page>(
  list: Pages<Args, Page>,
  args: Args | null,
  { isWanted = true }: { isWanted?: boolean } = {},
) {
  const reader = useReader(args !== null && isWanted);
  const query = list.query(args, reader.person);
  const result = useInfiniteQuery({ ...query, ...reader.shared }, queries);
  const { isFetching, isFetchingNextPage, isFetchNextPageError, hasNextPage, fetchNextPage } =
    result;
  const ofNext = isFetchingNextPage || isFetchNextPageError;
  const shown = useShownReading(result, query.queryKey, reader);
  const nextError = ofNext ? shown.error : undefined;
  return {
    ...shown,
    value: shown.value?.pages,
    error: ofNext ? undefined : shown.error,
    hasMore: hasNextPage,
    /** The next page is on its way. */
    paging: isFetchingNextPage && nextError === undefined,
    /** What the next page failed with; it is tried again by itself, and by `tryMore`. */
    nextError,
    /** Comes as often as somebody scrolls to the end. */
    more() {
      if (hasNextPage && !isFetching && nextError === undefined) void fetchNextPage();
    },
    tryMore: () => repeatLastRead(query.queryKey),
  };
}
