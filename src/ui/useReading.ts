import { useEffect, useSyncExternalStore } from 'react';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import { usePushSession } from '../push/session';
import type { HeldReading, Reading, ReadingState } from '../server/reading';

export type ShownReading<Value> = ReadingState<Value> & {
  /** Nothing has come of it yet, neither a value nor a failure. */
  waiting: boolean;
  /** Reads anew: after a pull, a "Try again", or a change that the reader made. */
  again: () => void;
};

const nothing: HeldReading<never> = {
  state: () => NOTHING,
  subscribe: () => () => {},
  follow: () => () => {},
  again: () => {},
};
const NOTHING: ReadingState<never> = { busy: false, refreshing: false };

/**
 * What a screen reads from the server, followed while the screen is focused and the app is not in
 * the background. It belongs to the person signed in. Null args read nothing.
 */
export function useReading<Args, Value>(
  reading: Reading<Args, Value>,
  args: Args | null,
  { everyMs }: { everyMs?: number } = {},
): ShownReading<Value> {
  const isShown = useLivePriceFocus();
  const { ready, identity, version } = usePushSession().auth;
  const isSignedIn = ready && identity !== null;
  const held = isSignedIn && args !== null ? reading.of(version, args) : nothing;
  const state = useSyncExternalStore<ReadingState<Value>>(held.subscribe, held.state, held.state);
  useEffect(() => (isShown ? held.follow(everyMs) : undefined), [held, isShown, everyMs]);
  const waiting = args !== null && state.value === undefined && state.error === undefined;
  return { ...state, waiting, again: held.again };
}
