/*
 * Finds when the match behind an order starts, going from order to market to match board, and
 * keeps each answer by order id. A separate check combines that start with a missing order book to
 * tell that trading closed because play began.
 */
import { isConditionId } from '../lib/conditionId';
import { isFigure } from '../lib/shape';
import { getMarket, getMatchBoard } from '../server/endpoints/markets';
import { getAggOrder } from '../server/endpoints/trading';

export const MATCH_STARTED_NO_BOOK =
  'This match has started and the venue has closed trading on it. Your shares stay put until the market settles.';
export const TRADING_CLOSED = 'Trading closed';

const MAX_KEPT = 100;

/**
 * A start equal to `now` counts as started; an unknown start never does.
 */
export const matchStartedWithoutBook = (
  noBook: boolean,
  startMs: number | null,
  now: number,
): boolean => noBook && startMs !== null && Number.isFinite(startMs) && startMs <= now;

export const buyOrderParam = (value: unknown): string | null =>
  typeof value === 'string' && /^[\w-]{1,128}$/.test(value) ? value : null;

type Readers = {
  getAggOrder: typeof getAggOrder;
  getMarket: typeof getMarket;
  getMatchBoard: typeof getMatchBoard;
};

/** When the match begins that an order was placed on; null when it wasn't placed on one. */
export async function readMatchStart(
  orderId: string,
  readers: Readers = { getAggOrder, getMarket, getMatchBoard },
): Promise<number | null> {
  const { order } = await readers.getAggOrder(orderId);
  const marketId = order?.venueMarketId;
  if (!isConditionId(marketId)) return null;
  const { kind, sports } = await readers.getMarket(marketId);
  if (kind !== 'game' || !sports?.gameKey) return null;
  const { startTimeMs } = await readers.getMatchBoard(sports.gameKey, undefined, marketId);
  return isFigure(startTimeMs) ? startTimeMs : null;
}

const held = new Map<string, Promise<number | null>>();

/** The same, asked once an order; a failure may be asked again. */
export function matchStartOf(orderId: string): Promise<number | null> {
  const known = held.get(orderId);
  if (known) return known;
  // Reaching the limit empties the whole map, not just its oldest entry.
  if (held.size >= MAX_KEPT) held.clear();
  const start = readMatchStart(orderId);
  held.set(orderId, start);
  // The map may have been cleared and refilled meanwhile, so a late failure removes its own entry
  // only. The caller still sees the rejection, and a null answer stays kept.
  start.catch(() => {
    if (held.get(orderId) === start) held.delete(orderId);
  });
  return start;
}
