import { useEffect, useState } from 'react';
import { isRecord } from '../lib/record';
import { sameText } from '../lib/sameText';
import { liveFeed } from '../live/feed';

/** The result as the oracle told it while the page was open; the server's record comes later. */
export function useOracleOutcome(conditionId: string | null, focused: boolean): string | null {
  const [result, setResult] = useState<{ conditionId: string; outcome: string } | null>(null);
  useEffect(() => {
    if (!conditionId || !focused) return;
    return liveFeed.on(`oracle:${conditionId.toLowerCase()}`, (update) => {
      if (!isRecord(update) || !sameText(update.conditionId, conditionId)) return;
      const { outcome } = update;
      if (typeof outcome === 'string' && outcome) setResult({ conditionId, outcome });
    });
  }, [conditionId, focused]);
  return result?.conditionId === conditionId ? result.outcome : null;
}
