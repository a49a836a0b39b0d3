/*
 * Reads one market through a shared reading that can start from a recently remembered detail.
 * Invalid condition ids ask for nothing.
 */
import { isConditionId } from '../lib/conditionId';
import { sameText } from '../lib/sameText';
import { recentMarketDetail, rememberMarketDetail } from '../markets/recentDetails';
import { getMarket } from '../server/endpoints/markets';
import type { MarketDetail } from '../server/records/markets';
import { createReading } from '../ui/reading';
import { useReading } from '../ui/useReading';

type Wanted = { conditionId: string; own: boolean };

const marketRecord = createReading(
  'traded market record',
  async ({ conditionId, own }: Wanted, signal): Promise<MarketDetail> => {
    const detail = await getMarket(conditionId, signal, { own });
    // An answer for another market is thrown away before it can be remembered or shown.
    if (!sameText(detail.conditionId, conditionId)) throw new Error('Another market was sent.');
    // An own read may return a market hidden from others, so it stays out of the recent details.
    if (!own) rememberMarketDetail(detail);
    return detail;
  },
  {
    freshMs: 60_000,
    keptMs: 60_000,
    known({ conditionId }) {
      const value = recentMarketDetail(conditionId);
      return value && { value, readAt: Date.now() };
    },
  },
);

/** The market as the server has it. One that the person has traded in is never hidden: `own`. */
export function useMarketRecord(conditionId: string | null | undefined, own = false) {
  const wanted = isConditionId(conditionId) ? { conditionId, own } : null;
  const { value, error } = useReading(marketRecord, wanted);
  // A failed read counts as unreadable only when there is no value; otherwise the market stays on
  // show.
  return { market: value ?? null, unreadable: value === undefined && error !== undefined };
}
