import { useEffect, useState } from 'react';
import { createBoundedCache } from '../../lib/boundedCache';
import type { Holding } from '../../markets/holding';
import { useSignedIn } from '../../session/signedIn';
import type { Viewer } from './viewer';

const lastHeld = createBoundedCache<string, readonly Holding[]>({ max: 50 });
const NOTHING: readonly Holding[] = [];

/** What was held by the page's last visit. It orders the rows: once in sight they keep their places. */
export function useHeldBefore(
  conditionId: string | null,
  { holdings, settled }: Pick<Viewer, 'holdings' | 'settled'>,
): readonly Holding[] {
  const key = `${useSignedIn().version} ${conditionId}`;
  const [before] = useState(() => lastHeld.get(key) ?? NOTHING);
  useEffect(() => {
    if (settled) lastHeld.set(key, holdings);
  }, [key, holdings, settled]);
  return before;
}
