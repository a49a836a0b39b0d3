import { useEffect } from 'react';
import { fieldsOf } from '../lib/record';
import { useMarketRecord } from '../markets/marketRecord';
import { seedMarket } from '../markets/seeds';
import { isHiddenMarketError } from '../money/hiddenMarkets';
import { marketDiagnostic } from '../server/marketDiagnostic';
import { goBack } from '../ui/goBack';

/** Whoever comes back to the page sees it read anew; the viewer's positions are read after it. */
const OFTEN = { everyMs: 30_000, freshMs: 1_000, showsReads: true };

/** The server's record of the page's market, read again and again while somebody looks. */
export function useMarketDetail(conditionId: string | null) {
  const reading = useMarketRecord(conditionId, OFTEN);
  const { value: detail, error } = reading;
  // A tap on one of them opens its page at once.
  useEffect(() => detail?.related.forEach(seedMarket), [detail]);
  const isHidden = isHiddenMarketError(error);
  useEffect(() => {
    if (isHidden) goBack();
  }, [isHidden]);
  useEffect(() => {
    if (error === undefined || isHidden) return;
    const { status, code } = fieldsOf(error);
    marketDiagnostic('detail.failed', { conditionId, status, code });
  }, [error, isHidden, conditionId]);
  return reading;
}
