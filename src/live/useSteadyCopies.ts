import { useMemo, useState } from 'react';
import { sameValue } from '../lib/sameValue';
import { useSteadyList } from './useSteadyList';

/**
 * A copy of each record, the same one as before while nothing in it changes, so that memoised rows
 * are redrawn only for their own news. `copy` must be memoised.
 */
export function useSteadyCopies<Source extends object, Copy extends object>(
  records: readonly Source[],
  copy: (record: Source) => Copy,
): readonly Copy[] {
  const [copies] = useState(() => new WeakMap<Source, Copy>());
  const next = useMemo(
    () =>
      records.map((record) => {
        const made = copy(record);
        const before = copies.get(record);
        if (before && sameValue(before, made)) return before;
        copies.set(record, made);
        return made;
      }),
    [records, copy, copies],
  );
  return useSteadyList(next);
}
