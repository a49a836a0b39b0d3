import { sameText } from '../lib/sameText';

/** A market's two sides as trades count them: yes and up are 0, no and down 1. */
export type SideIndex = 0 | 1;
export type TradeSideName = 'yes' | 'no';

type Name = string | null | undefined;
type Sided = { name: Name; outcomeIndex?: number | null };

const SIDES = ['yes', 'no'] as const;

const firstSide = (...told: (number | null | undefined)[]): SideIndex | null =>
  told.find((index) => index === 0 || index === 1) ?? null;

export const sideName = (index: SideIndex | null): TradeSideName | null =>
  index === null ? null : SIDES[index];

/** Which side a name stands for, where it is such a word. */
export function sideOf(name: Name): TradeSideName | null {
  if (/^\s*(?:yes|up)\s*$/i.test(name ?? '')) return 'yes';
  return /^\s*(?:no|down)\s*$/i.test(name ?? '') ? 'no' : null;
}

/** What an outcome says of its side by itself, wherever it is listed. */
export function ownSideIndex({ name, outcomeIndex }: Sided): SideIndex | null {
  const word = sideOf(name);
  return firstSide(outcomeIndex, word && SIDES.indexOf(word));
}

/**
 * The one rule for which side of its market an outcome is: what the server's index tells comes
 * first, then the words that say it themselves, then the market's own order.
 */
export const sideIndexOf = (outcome: Sided, place: number): SideIndex | null =>
  firstSide(ownSideIndex(outcome), place);

/** What a name says of a total: its side, and its line where it has one. */
export function totalOf(name: unknown): { side?: 'Over' | 'Under'; line?: string } {
  const text = typeof name === 'string' ? name.trim() : '';
  const [, word, line] = /^(over|under|o|u)\.?\s*(\d+(?:\.\d+)?)?$/i.exec(text) ?? [];
  return word ? { side: /^o/i.test(word) ? 'Over' : 'Under', line } : {};
}

/** What a total calls its sides, in its own order; null unless they are both sides of one line. */
export function totalSides(sides: unknown): readonly [string, string] | null {
  if (!Array.isArray(sides) || sides.length !== 2) return null;
  const [first, second] = [totalOf(sides[0]), totalOf(sides[1])];
  const isPair = first.side && second.side && first.side !== second.side;
  if (!isPair || !first.line || Number(first.line) !== Number(second.line)) return null;
  return [`${first.side} ${first.line}`, `${second.side} ${first.line}`];
}

/** "O 2.5", "Over 2.5" and a bare "Over" are one side of a total. */
function isSameName(one: Name, other: Name): boolean {
  const [first, second] = [totalOf(one), totalOf(other)];
  const isOneLine = !first.line || !second.line || Number(first.line) === Number(second.line);
  const isOneSide = first.side !== undefined && first.side === second.side;
  return (isOneSide && isOneLine) || sameText(one?.trim(), other?.trim());
}

/** The outcomes as trades count them; a market may list its sides the other way round. */
export function inSideOrder<Outcome extends Sided>(
  outcomes: readonly Outcome[],
): readonly Outcome[] {
  const [first, second, ...others] = outcomes;
  if (!first || !second || others.length > 0) return outcomes;
  const isReversed = (ownSideIndex(first) ?? (ownSideIndex(second) === 0 ? 1 : 0)) === 1;
  return isReversed ? [second, first] : outcomes;
}

/** The same for a name alone, by what its market calls its sides. */
export const sideIndexNamed = (name: Name, sides: readonly Name[]): SideIndex | null =>
  sideIndexOf(
    { name },
    sides.findIndex((side) => isSameName(side, name)),
  );
