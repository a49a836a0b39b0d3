import { useRef } from 'react';

/** The same object for as long as every field keeps its identity. */
export function useSteadyRecord<T extends Record<string, unknown>>(next: T): T {
  const last = useRef(next);
  const isSame = Object.keys(next).every((name) => Object.is(next[name], last.current[name]));
  if (!isSame) last.current = next;
  return last.current;
}
