import { isConditionId } from '../lib/conditionId';
import { sameText } from '../lib/sameText';
import { upDownHiddenOnIos } from '../money/hiddenMarkets';
import { ApiError } from '../server/apiError';
import { getMarket } from '../server/endpoints/markets';
import type { MarketDetail } from '../server/records/markets';
import { createReading } from '../ui/reading';
import { type ReadingOptions, type ShownReading, useReading } from '../ui/useReading';

const readingOf = (own: boolean) =>
  createReading('market', (id: string, signal) => getMarket(id, signal, { own }), {
    // What one screen has just read need not be read again by the sheet it opens.
    freshMs: 30_000,
    steady: true,
  });

/** A market as the server has it, the same for every screen. */
export const marketRecord = readingOf(false);

/** The same for one that the person has traded in, which no iPhone hides. */
export const ownMarketRecord = upDownHiddenOnIos() ? readingOf(true) : marketRecord;

const OTHER_MARKET = new ApiError(
  502,
  'INVALID_MARKET_DETAIL',
  'Market details are temporarily unavailable.',
);

/** The record of this very market; the server may answer with one that only lists it. */
export function useMarketRecord(
  conditionId: string | null | undefined,
  { own = false, ...options }: { own?: boolean } & ReadingOptions = {},
): ShownReading<MarketDetail> {
  const id = isConditionId(conditionId) ? conditionId : null;
  const reading = useReading(own ? ownMarketRecord : marketRecord, id, options);
  const isOther = reading.value !== undefined && !sameText(reading.value.conditionId, id);
  return isOther ? { ...reading, value: undefined, error: OTHER_MARKET } : reading;
}
