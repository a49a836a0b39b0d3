import { useRef, useSyncExternalStore } from 'react';
import { sameValue } from '../lib/sameValue';

/** What a store says to `read`: the same object, and nothing drawn, until it says something else. */
export function useShown<T>(subscribe: (listener: () => void) => () => void, read: () => T): T {
  const held = useRef<{ value: T } | null>(null);
  const get = () => {
    const value = read();
    if (!held.current || !sameValue(held.current.value, value)) held.current = { value };
    return held.current.value;
  };
  return useSyncExternalStore(subscribe, get, get);
}
