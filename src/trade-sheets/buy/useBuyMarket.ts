/*
 * Takes a market's record from the recent ones, or fetches it for a signed-in person and remembers
 * it. A record of another market is never returned, and a failed fetch leaves the result null.
 */
import { useEffect, useState } from 'react';
import { isConditionId } from '../../lib/conditionId';
import { sameText } from '../../lib/sameText';
import { recentMarketDetail, rememberMarketDetail } from '../../markets/recentDetails';
import { getMarket } from '../../server/endpoints/markets';
import type { MarketDetail } from '../../server/records/markets';

/** The market's record, from the page that opened the sheet where it has just read it. */
export function useBuyMarket(conditionId: string, isSignedIn: boolean): MarketDetail | null {
  // The initializer runs on mount only; a later change of conditionId goes through the fetch
  // below.
  const [market, setMarket] = useState(() => recentMarketDetail(conditionId));
  const isCurrent = market !== null && sameText(market.conditionId, conditionId);

  useEffect(() => {
    if (!isSignedIn || isCurrent || !isConditionId(conditionId)) return;
    const abort = new AbortController();
    getMarket(conditionId, abort.signal).then(
      (detail) => {
        // An answer can still arrive after the abort, and one for a different market must be
        // neither remembered nor shown.
        if (abort.signal.aborted || !sameText(detail.conditionId, conditionId)) return;
        rememberMarketDetail(detail);
        setMarket(detail);
      },
      // The sheet can do without it.
      () => {},
    );
    return () => abort.abort();
  }, [conditionId, isCurrent, isSignedIn]);

  return isCurrent ? market : null;
}
