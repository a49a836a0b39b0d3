/*
 * Gives a screen the live state of the markets it follows. The ids become a sorted key, the key a
 * follower on the shared feed, and the follower's snapshots the returned state. Without focus the
 * key is empty and the last state is returned as frozen; after a return, old prices fill in for a
 * while before only live ones count.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { deviceClock } from './clock';
import { liveFeed } from './feed';
import { asLive, type LivePriceState, NO_LIVE_PRICES, withHeldPrices } from './heldPrices';
import { boundedLiveConditionIds } from './ids';
import { createPriceFollower, type LiveCacheEntry } from './priceFollower';
import { useLivePriceFocus } from './useLivePriceFocus';

export const LIVE_REFOCUS_HOLD_MS = 5_000;

/**
 * Shared by the followers made here, so a price that one screen accepted can serve another.
 */
export const liveQuoteCache = new Map<string, LiveCacheEntry>();

export type OutcomeNames = ReadonlyMap<string, readonly string[]>;

const NO_NAMES: OutcomeNames = new Map();

/** True for a short while after the screen has come back into focus. */
function useHolding(focused: boolean): boolean {
  // Holding starts as false, so a first mount in focus isn't taken for a return.
  const [{ wasFocused, holding }, setReturn] = useState({ wasFocused: focused, holding: false });
  // Set during render and not in an effect, so React renders again before it shows a frame without
  // the held prices.
  if (wasFocused !== focused) setReturn({ wasFocused: focused, holding: focused });
  useEffect(() => {
    if (!holding) return;
    const end = () => setReturn({ wasFocused: true, holding: false });
    return deviceClock.after(LIVE_REFOCUS_HOLD_MS, end);
  }, [holding]);
  return holding;
}

export function useLivePriceState(
  ids: readonly string[],
  names: OutcomeNames = NO_NAMES,
  enabled = true,
  /** In lower case: a market whose trades don't count as its price. */
  tradeless: string | null = null,
): LivePriceState {
  const focused = useLivePriceFocus();
  const holding = useHolding(focused);
  // Sorted, so that a list in a new order goes on listening as it does.
  const key = enabled && focused ? boundedLiveConditionIds(ids).sort().join(',') : '';
  // Equal keys give the same array, which keeps the follower. The empty key needs its own case, as
  // splitting it would give one empty id.
  const followedIds = useMemo(() => (key ? key.split(',') : []), [key]);

  // Names are read through the ref when needed, so a new map of names doesn't replace the follower
  // and its subscription.
  const latestNames = useRef(names);
  latestNames.current = names;
  const follower = useMemo(
    () =>
      createPriceFollower({
        ids: followedIds,
        namesOf: (id) => latestNames.current.get(id) ?? [],
        takesTrades: (id) => id !== tradeless,
        feed: liveFeed,
        cache: liveQuoteCache,
        clock: deviceClock,
      }),
    [followedIds, tradeless],
  );
  const live = useSyncExternalStore(follower.subscribe, follower.read);

  const last = useRef(NO_LIVE_PRICES);
  const state = useMemo(() => {
    if (!focused) return { ...last.current, frozen: true };
    if (holding) return withHeldPrices(live, last.current, followedIds);
    return asLive(live);
  }, [focused, holding, live, followedIds]);
  // Runs after the commit and skips frozen states, so the ref keeps what was last shown in focus.
  // Held states are stored too, and the next update during the hold builds on them.
  useLayoutEffect(() => {
    if (!state.frozen) last.current = state;
  }, [state]);
  return state;
}
