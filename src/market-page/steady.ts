import { useRef, useSyncExternalStore } from 'react';
import { sameValue } from '../lib/sameValue';

type Store = { subscribe: (listener: () => void) => () => void };

/** Reads a part of a store; the component redraws only when that part has another value. */
export function useSelected<T>({ subscribe }: Store, select: () => T): T {
  const last = useRef<{ value: T }>(undefined);
  const read = () => {
    const value = select();
    if (!last.current || !sameValue(last.current.value, value)) last.current = { value };
    return last.current.value;
  };
  return useSyncExternalStore(subscribe, read, read);
}

/** The same object for as long as every field keeps its identity. */
export function useSteadyRecord<T extends Record<string, unknown>>(next: T): T {
  const last = useRef(next);
  const isSame = Object.keys(next).every((name) => Object.is(next[name], last.current[name]));
  if (!isSame) last.current = next;
  return last.current;
}
