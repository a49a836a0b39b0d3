import type { LivePrices } from './priceFollower';

/** What a screen shows of its live prices. */
export type LivePriceState = LivePrices & {
  /** Ids whose price is the last one shown before the screen was left. */
  held: ReadonlySet<string>;
  /** Out of focus: the last state, no longer live. */
  frozen: boolean;
};

const NONE_HELD: ReadonlySet<string> = new Set();

export const asLive = (live: LivePrices): LivePriceState => ({
  ...live,
  held: NONE_HELD,
  frozen: false,
});

export const NO_LIVE_PRICES = asLive({
  prices: new Map(),
  statuses: new Map(),
  decided: new Map(),
  books: new Map(),
});

/** Fills the gaps of a screen that just came back with what it showed before. */
export function withHeldPrices(
  live: LivePrices,
  last: LivePriceState,
  ids: readonly string[],
): LivePriceState {
  const prices = new Map(live.prices);
  const statuses = new Map(live.statuses);
  const decided = new Map(live.decided);
  const held = new Set<string>();
  for (const id of ids) {
    const before = last.prices.get(id);
    if (!before || prices.has(id) || statuses.get(id) === 'unavailable') continue;
    const winner = decided.get(id) ?? last.decided.get(id);
    prices.set(id, before);
    statuses.delete(id);
    if (winner !== undefined) decided.set(id, winner);
    held.add(id);
  }
  return { prices, statuses, decided, books: live.books, held, frozen: false };
}
