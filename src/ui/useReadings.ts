/*
 * Turns a list of arguments into held readings of the signed-in person and gives back their states
 * as one array in the same order. Each reading has two separate ties: a subscription, held whether
 * or not the screen is shown, that redraws on news, and a follow that lasts only while it is
 * shown. Without a signed-in person the list counts as empty.
 */
import { useCallback, useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { useLivePriceFocus } from '../live/useLivePriceFocus';
import { usePushSession } from '../push/session';
import type { HeldReading, Reading, ReadingState } from '../server/reading';

/**
 * `useReading` for as many things as a screen comes to need, each read once. One more on the list
 * leaves the others as they are.
 */
export function useReadings<Args, Value>(
  reading: Reading<Args, Value>,
  list: readonly Args[],
): readonly ReadingState<Value>[] {
  const isShown = useLivePriceFocus();
  const { ready, identity, version } = usePushSession().auth;
  const isSignedIn = ready && identity !== null;
  const held = useMemo(
    () => (isSignedIn ? list.map((args) => reading.of(version, args)) : []),
    [isSignedIn, list, reading, version],
  );

  const subscribe = useCallback(
    (listener: () => void) => {
      const stops = held.map((each) => each.subscribe(listener));
      return () => {
        for (const stop of stops) stop();
      };
    },
    [held],
  );
  const last = useRef<readonly ReadingState<Value>[]>([]);
  // React compares snapshots by identity, so the last array is handed back until a state or the
  // length differs; a new array on each call would redraw without end.
  const read = () => {
    const states = held.map(({ state }) => state());
    const isSame =
      states.length === last.current.length &&
      states.every((state, at) => state === last.current[at]);
    if (!isSame) last.current = states;
    return last.current;
  };

  const [followed] = useState(() => new Map<HeldReading<Value>, () => void>());
  // This has no cleanup on purpose: a changed list starts what is missing and stops what was
  // dropped, while readings on both lists run on. Unmounting therefore needs the effect below.
  useEffect(() => {
    const wanted = isShown ? held : [];
    for (const each of wanted) if (!followed.has(each)) followed.set(each, each.follow());
    for (const [each, stop] of followed) {
      if (wanted.includes(each)) continue;
      stop();
      followed.delete(each);
    }
  }, [followed, held, isShown]);
  useEffect(
    () => () => {
      for (const stop of followed.values()) stop();
      followed.clear();
    },
    [followed],
  );
  return useSyncExternalStore(subscribe, read, read);
}
