/*
 * Gives the start time of an order's match, or null as long as none has been found.
 */
import { useEffect, useState } from 'react';
import { matchStartOf } from './matchStart';

export function useMatchStart(orderId: string | null, enabled: boolean): number | null {
  const [found, setFound] = useState<{ orderId: string; startMs: number | null } | null>(null);
  const known = found !== null && found.orderId === orderId ? found : null;
  // An answer already held for this order, even a null one, isn't asked for again.
  const wanted = enabled && !known ? orderId : null;

  useEffect(() => {
    if (wanted === null) return;
    let current = true;
    matchStartOf(wanted).then(
      (startMs) => current && setFound({ orderId: wanted, startMs }),
      () => {},
    );
    // A late answer for an order no longer wanted is dropped.
    return () => {
      current = false;
    };
  }, [wanted]);

  return known?.startMs ?? null;
}
