import { useMemo, useRef, useState } from 'react';
import { sameValue } from '../lib/sameValue';

/**
 * A copy of each record, the same one as before while nothing in it changes, so that memoised rows
 * are redrawn only for their own news. `copy` must be memoised.
 */
export function useSteadyCopies<Source extends object, Copy extends object>(
  records: readonly Source[],
  copy: (record: Source) => Copy,
): Copy[] {
  const [copies] = useState(() => new WeakMap<Source, Copy>());
  const last = useRef<Copy[]>([]);
  return useMemo(() => {
    const next = records.map((record) => {
      const made = copy(record);
      const before = copies.get(record);
      if (before && sameValue(before, made)) return before;
      copies.set(record, made);
      return made;
    });
    const same =
      next.length === last.current.length && next.every((c, at) => c === last.current[at]);
    if (!same) last.current = next;
    return last.current;
  }, [records, copy, copies]);
}
