import { useRef } from 'react';

/** The same list for as long as it holds the same records. */
export function useSteadyList<T>(next: readonly T[]): readonly T[] {
  const last = useRef(next);
  const { current } = last;
  const isSame = next.length === current.length && next.every((item, at) => item === current[at]);
  if (!isSame) last.current = next;
  return last.current;
}
