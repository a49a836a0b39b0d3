import { useEffect, useRef, useState } from 'react';
import { readHeldShares } from '../../trading/heldShares';
import { useLatest } from '../../ui/useLatest';
import { moneySettled } from '../../wallet/tradingAccount';

const MAX_TRIES = 3;

type Options = {
  /** The holding and the venue; another scope begins anew. */
  scope: string;
  outcomeIds: readonly string[];
  /** The quote refused because fewer shares are held. */
  insufficient: boolean;
  requestedShares: string;
  onHeld: (shares: number) => void;
};

/** Finds out how many shares are really held, once a quote says that it isn't as many as thought. */
export function useHeldRecovery(options: Options) {
  const { scope, outcomeIds, insufficient, requestedShares } = options;
  const latest = useLatest(options);
  const tried = useRef({ scope, shares: new Set<string>() });
  const reading = useRef(false);
  const [checking, setChecking] = useState(false);
  const [gone, setGone] = useState<string | null>(null);

  async function recover(): Promise<void> {
    if (reading.current || outcomeIds.length === 0) return;
    reading.current = true;
    setChecking(true);
    const isCurrent = () => latest.current.scope === scope;
    const held = await readHeldShares(outcomeIds, isCurrent).catch(() => null);
    reading.current = false;
    setChecking(false);
    if (held === null || !isCurrent()) return;
    setGone(held > 0 ? null : scope);
    if (held > 0) latest.current.onHeld(held);
    // Sold or paid out elsewhere, while screens still offer it.
    else moneySettled();
  }

  const recoverLatest = useLatest(recover);
  const canRead = outcomeIds.length > 0 && !checking;
  useEffect(() => {
    if (!insufficient || !canRead) return;
    if (tried.current.scope !== scope) tried.current = { scope, shares: new Set() };
    const { shares } = tried.current;
    if (shares.has(requestedShares) || shares.size >= MAX_TRIES) return;
    shares.add(requestedShares);
    void recoverLatest.current();
  }, [insufficient, canRead, scope, requestedShares, recoverLatest]);

  return { checking, gone: gone === scope, recover: () => void recover() };
}
