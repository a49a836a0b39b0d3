import { useEffect, useState } from 'react';

/** When something was first so, or null as long as it never was. */
export function useFirstTime(isSo: boolean): number | null {
  const [since, setSince] = useState<number | null>(null);
  useEffect(() => {
    if (isSo) setSince((before) => before ?? Date.now());
  }, [isSo]);
  return since;
}
