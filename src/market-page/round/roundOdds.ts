import type { PricePoint } from '../../charts/types';
import { createState } from '../../lib/state';
import type { LiveQuote } from '../../live/quotes';
import { chanceText, roundTo } from '../chanceText';

const MOST_APART = 0.05;

type Quotes = readonly LiveQuote[] | undefined;
export type Odds = { up: number; down: number };

function onlyPrice(quotes: Quotes, names: RegExp): number | undefined {
  const [quote, ...more] = quotes?.filter(({ name }) => names.test(name)) ?? [];
  return more.length === 0 ? quote?.price : undefined;
}

/** What both sides cost, or null while one of them is not known. */
export function oddsOf(quotes: Quotes): Odds | null {
  const up = onlyPrice(quotes, /^(?:yes|up)$/i);
  const down = onlyPrice(quotes, /^(?:no|down)$/i);
  return up === undefined || down === undefined ? null : { up, down };
}

/** Two sides that don't add up were not told of the same moment: neither price can be trusted. */
export function areSound(quotes: Quotes): boolean {
  const odds = oddsOf(quotes);
  return odds !== null && Math.abs(roundTo(odds.up + odds.down - 1, 6)) <= MOST_APART;
}

const isOpen = (price: number | undefined): price is number =>
  price !== undefined && price > 0 && price < 1;

/** A chance to win as traders read it: never certain, never none. */
const winChanceText = (price: number | undefined): string =>
  isOpen(price) ? chanceText(price, 1).replace(/^[<>]/, '') : '—';

export function winChances(quotes: Quotes): { yes: string; no: string } {
  const odds = oddsOf(quotes);
  return { yes: winChanceText(odds?.up), no: winChanceText(odds?.down) };
}

export const isSideOpen = (quotes: Quotes, side: string): boolean => {
  const named = quotes?.filter(({ name }) => name.toLowerCase() === side.toLowerCase()) ?? [];
  return named.length === 1 && isOpen(named[0]?.price);
};

export type OddsLines = { up: PricePoint[]; down: PricePoint[] };

const pctOf = (price: number) => roundTo(price * 100, 1);

/** The odds as they were while somebody looked. */
export function createOddsTape() {
  const lines = createState<OddsLines>({ up: [], down: [] });
  return {
    subscribe: lines.subscribe,
    lines: lines.get,
    note(atMs: number, { up, down }: Odds): void {
      // A clock that was set back tells the same time twice.
      const before = lines.get();
      if (atMs <= (before.up.at(-1)?.atMs ?? 0)) return;
      lines.set({
        up: [...before.up, { atMs, pct: pctOf(up) }],
        down: [...before.down, { atMs, pct: pctOf(down) }],
      });
    },
  };
}

/** The tape through a window, led by the history of the time before it. */
export function tapeWindow(
  history: readonly PricePoint[],
  tape: readonly PricePoint[],
  { startMs, endMs }: { startMs: number; endMs: number },
): PricePoint[] {
  const tapeStartMs = tape[0]?.atMs ?? Number.POSITIVE_INFINITY;
  const before = history.filter(({ atMs }) => atMs < tapeStartMs);
  return [...before, ...tape].filter(({ atMs }) => atMs >= startMs && atMs <= endMs);
}
