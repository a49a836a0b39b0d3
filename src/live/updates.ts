import { isRecord } from '../lib/record';

type BookSide = {
  name: string;
  bid: number | null;
  ask: number | null;
  mid: number | null;
  lastTrade: number | null;
};

/** On "book:" and a condition id. */
export type BookUpdate = { ts: number; conditionId: string; outcomes: BookSide[] };

/** On "trades:" and a condition id; the probability is that of the first outcome, whichever traded. */
export type TradeUpdate = {
  ts: number;
  probability: number;
  outcome?: string;
  outcomeIndex?: number;
};

/** On "market:" and a condition id. */
export type MarketPriceUpdate = {
  ts: number;
  conditionId?: string;
  outcomes: { name: string; price: number }[];
};

const isPrice = (value: unknown): value is number =>
  typeof value === 'number' && value >= 0 && value <= 1;

const isPriceOrNull = (value: unknown): value is number | null => value === null || isPrice(value);

const isBookSide = (side: unknown): side is BookSide =>
  isRecord(side) &&
  typeof side.name === 'string' &&
  side.name.trim() !== '' &&
  isPriceOrNull(side.bid) &&
  isPriceOrNull(side.ask) &&
  isPriceOrNull(side.mid) &&
  isPriceOrNull(side.lastTrade);

/** A book with one bad side is dropped whole: half a book would name a wrong winner. */
export function readBookUpdate(payload: unknown, id: string): BookUpdate | null {
  if (!isRecord(payload)) return null;
  const { ts, conditionId, outcomes } = payload;
  if (typeof ts !== 'number' || !Array.isArray(outcomes) || outcomes.length === 0) return null;
  if (typeof conditionId !== 'string' || conditionId.toLowerCase() !== id.toLowerCase())
    return null;
  return outcomes.every(isBookSide) ? { ts, conditionId, outcomes } : null;
}

export function readTradeUpdate(payload: unknown): TradeUpdate | null {
  if (!isRecord(payload)) return null;
  const { ts, probability, outcome, outcomeIndex } = payload;
  if (typeof ts !== 'number' || !isPrice(probability)) return null;
  return {
    ts,
    probability,
    ...(typeof outcome === 'string' && { outcome }),
    ...(typeof outcomeIndex === 'number' && { outcomeIndex }),
  };
}

/** Keeps the outcomes that have a price; null when none has. */
export function readMarketPriceUpdate(payload: unknown): MarketPriceUpdate | null {
  if (!isRecord(payload) || !Array.isArray(payload.outcomes)) return null;
  const { ts, conditionId } = payload;
  const outcomes = payload.outcomes.flatMap((outcome: unknown) =>
    isRecord(outcome) && typeof outcome.name === 'string' && isPrice(outcome.price)
      ? [{ name: outcome.name, price: outcome.price }]
      : [],
  );
  if (typeof ts !== 'number' || outcomes.length === 0) return null;
  return { ts, outcomes, ...(typeof conditionId === 'string' && { conditionId }) };
}
