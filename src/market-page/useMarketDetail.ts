import { useEffect } from 'react';
import { isRecord } from '../lib/record';
import { sameText } from '../lib/sameText';
import { rememberMarketDetail } from '../markets/recentDetails';
import { seedMarket } from '../markets/seeds';
import { isHiddenMarketError } from '../money/hiddenMarkets';
import { ApiError } from '../server/apiError';
import { getMarket } from '../server/endpoints/markets';
import { marketDiagnostic } from '../server/marketDiagnostic';
import { goBack } from '../ui/goBack';
import { createReading } from '../ui/reading';
import { useReading } from '../ui/useReading';

const EVERY_MS = 30_000;

const marketDetail = createReading('market', async (conditionId: string, signal) => {
  try {
    const detail = await getMarket(conditionId, signal);
    if (sameText(detail.conditionId, conditionId)) {
      rememberMarketDetail(detail);
      return detail;
    }
    throw new ApiError(502, 'INVALID_MARKET_DETAIL', 'Market details are temporarily unavailable.');
  } catch (error) {
    if (!signal.aborted && !isHiddenMarketError(error)) {
      const { status, code } = isRecord(error) ? error : {};
      marketDiagnostic('detail.failed', { conditionId, status, code });
    }
    throw error;
  }
});

/** The server's record of the page's market, read again and again while somebody looks. */
export function useMarketDetail(conditionId: string | null) {
  const reading = useReading(marketDetail, conditionId, { everyMs: EVERY_MS });
  const { value: detail, error } = reading;
  // A tap on one of them opens its page at once.
  useEffect(() => detail?.related.forEach(seedMarket), [detail]);
  const isHidden = isHiddenMarketError(error);
  useEffect(() => {
    if (isHidden) goBack();
  }, [isHidden]);
  return reading;
}
