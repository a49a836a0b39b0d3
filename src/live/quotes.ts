import { sameText } from '../lib/sameText';
import { inSideOrder, sideIndexNamed } from '../money/marketSides';
import type { BookUpdate, TradeUpdate } from './updates';

/** One outcome's live price; lists are in outcome order and replaced whole, never edited. */
export type LiveQuote = {
  name: string;
  price: number;
  /** Only on quotes from an order book; null when nobody sells. */
  ask?: number | null;
};

const WON_BID = 0.99;
const LOST_ASK = 0.01;

type BookSide = BookUpdate['outcomes'][number];

function priceOf({ bid, ask, mid, lastTrade }: BookSide): number | null {
  if (mid !== null || lastTrade === null) return mid;
  const [low, high] = [bid ?? 0, ask ?? 1];
  return low <= high ? Math.min(Math.max(lastTrade, low), high) : lastTrade;
}

export function bookOutcomes({ outcomes }: BookUpdate): LiveQuote[] {
  return outcomes.flatMap((side) => {
    const price = priceOf(side);
    return price === null ? [] : [{ name: side.name, price, ask: side.ask }];
  });
}

const hasWon = ({ bid, ask }: BookSide) => ask === null && bid !== null && bid >= WON_BID;
const hasLost = ({ bid, ask }: BookSide) => bid === null && ask !== null && ask <= LOST_ASK;

/** The outcome that a two-sided book treats as the winner before the market has resolved. */
export function decidedBookSide({ outcomes }: BookUpdate): string | null {
  const [first, second] = outcomes;
  if (!first || !second || outcomes.length !== 2) return null;
  if (hasWon(first) && hasLost(second)) return first.name;
  return hasWon(second) && hasLost(first) ? second.name : null;
}

/** The probability is that of the first outcome, whichever was traded. */
export function tradeOutcomes(
  { probability, outcome = '', outcomeIndex }: TradeUpdate,
  names: readonly string[] = [],
): LiveQuote[] {
  const nameBeside = (taken: string) => names.find((name) => !sameText(name, taken));
  const first = outcomeIndex === 0 && outcome ? outcome : (nameBeside(outcome) ?? 'Yes');
  const second = nameBeside(first);
  const quotes = [{ name: first, price: probability }];
  if (second !== undefined) {
    quotes.push({ name: second, price: Math.round((1 - probability) * 1000) / 1000 });
  }
  return quotes;
}

/** A trade's quotes, without those that would give an outcome the price of another. */
export function ownTradeOutcomes(trade: TradeUpdate, names: readonly string[]): LiveQuote[] {
  const ordered = inSideOrder(names.map((name) => ({ name }))).map(({ name }) => name);
  const { outcome, outcomeIndex = sameText(outcome, ordered[0]) ? 0 : 1 } = trade;
  const isKnown = names.length === 0 || names.some((name) => sameText(name, outcome));
  if (outcome && outcomeIndex === 0 && !isKnown) return [];
  const quotes = tradeOutcomes({ ...trade, outcomeIndex }, ordered);
  return names.length > 2 ? quotes.slice(0, 1) : quotes;
}

type Quoted = { name: string; ask?: number | null };

/**
 * Both sides of an answer that is a market of its own, by the names that its record lists, or else
 * by the order of the quotes.
 */
export function sideQuotes<Quote extends Quoted>(
  quotes: readonly Quote[] = [],
  sides?: readonly string[],
): { yes?: Quote; no?: Quote } {
  // Of a book's two sides, the one that is left may be either; a trade prices the first.
  const isWhole = quotes.length > 1 || quotes[0]?.ask === undefined;
  const names = sides ?? (isWhole ? quotes.map(({ name }) => name) : []);
  const [yes, no] = [0, 1].map((index) =>
    quotes.find(({ name }) => sideIndexNamed(name, names) === index),
  );
  return { yes, no };
}

export function sameQuotes(
  a: readonly LiveQuote[] | null | undefined,
  b: readonly LiveQuote[],
): boolean {
  return (
    a?.length === b.length &&
    a.every(({ name, price }, at) => name === b[at]?.name && price === b[at]?.price)
  );
}
