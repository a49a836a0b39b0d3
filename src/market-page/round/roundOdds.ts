import type { PricePoint } from '../../charts/types';
import { createState } from '../../lib/state';
import type { LiveQuote } from '../../live/quotes';
import { chanceText, roundTo } from '../../markets/chanceText';
import { sideOf, type TradeSideName } from '../../money/marketSides';
import { serverNow } from '../../server/serverClock';

const MOST_APART = 0.05;
/** Shorter than the time between two looks, so that each has a point of its own. */
const SLOT_MS = 500;
const FLAT_AFTER_MS = 200;

type Quotes = readonly LiveQuote[] | undefined;
export type OddsPair = { yes: LiveQuote; no: LiveQuote };

function onlyOf(side: TradeSideName, quotes: Quotes): LiveQuote | undefined {
  const [quote, ...more] = quotes?.filter(({ name }) => sideOf(name) === side) ?? [];
  return more.length === 0 ? quote : undefined;
}

/** Both sides, or null while one of them is not known. */
export function namedOddsPair(quotes: Quotes): OddsPair | null {
  const yes = onlyOf('yes', quotes);
  const no = onlyOf('no', quotes);
  return yes && no ? { yes, no } : null;
}

/** Two sides that don't add up were not told of the same moment: neither price can be trusted. */
export function coherentOddsPair(quotes: Quotes): OddsPair | null {
  const pair = namedOddsPair(quotes);
  const isCoherent = pair && Math.abs(roundTo(pair.yes.price + pair.no.price - 1, 6)) <= MOST_APART;
  return isCoherent ? pair : null;
}

const isOpen = (price: number | undefined): price is number =>
  price !== undefined && price > 0 && price < 1;

/** A chance to win as traders read it: never certain, never none. */
const winChanceText = (price: number | undefined): string =>
  isOpen(price) ? chanceText(price, 1).replace(/^[<>]/, '') : '—';

export function winChances(quotes: Quotes): { yes: string; no: string } {
  const pair = namedOddsPair(quotes);
  return { yes: winChanceText(pair?.yes.price), no: winChanceText(pair?.no.price) };
}

export const isSideOpen = (quotes: Quotes, side: string): boolean => {
  const named = quotes?.filter(({ name }) => name.toLowerCase() === side.toLowerCase()) ?? [];
  return named.length === 1 && isOpen(named[0]?.price);
};

export type OddsLines = { up: PricePoint[]; down: PricePoint[] };

const pctOf = ({ price }: LiveQuote) => roundTo(price * 100, 1);

/** Keeps one point for each slot of time, the latest; what is older than the tape's end is late. */
export function pushTick(tape: PricePoint[], atMs: number, pct: number, slotMs: number): void {
  const last = tape.at(-1);
  if (last && atMs < last.atMs) return;
  if (last && Math.floor(last.atMs / slotMs) === Math.floor(atMs / slotMs)) tape.pop();
  tape.push({ atMs, pct });
}

/** The odds as they were while somebody looked. */
export function createOddsTape() {
  const lines = createState<OddsLines>({ up: [], down: [] });
  return {
    subscribe: lines.subscribe,
    lines: lines.get,
    note(atMs: number, { yes, no }: OddsPair): void {
      const up = [...lines.get().up];
      const down = [...lines.get().down];
      pushTick(up, atMs, pctOf(yes), SLOT_MS);
      pushTick(down, atMs, pctOf(no), SLOT_MS);
      lines.set({ up, down });
    },
  };
}

/** The tape, led by the history of the time before it. */
export function ledBy(
  history: readonly PricePoint[],
  tape: readonly PricePoint[],
): readonly PricePoint[] {
  const tapeStartMs = tape[0]?.atMs ?? Number.POSITIVE_INFINITY;
  return [...history.filter(({ atMs }) => atMs < tapeStartMs), ...tape];
}

/** What lies in a window; when extended, the last price holds until now. */
export function tapeWindow(
  points: readonly PricePoint[],
  startMs: number,
  endMs: number,
  extend = false,
): PricePoint[] {
  const shown = points.filter(({ atMs }) => atMs >= startMs && atMs <= endMs);
  const last = shown.at(-1);
  const now = serverNow();
  if (!extend || !last || now > endMs || now - last.atMs <= FLAT_AFTER_MS) return shown;
  return [...shown, { atMs: now, pct: last.pct }];
}
