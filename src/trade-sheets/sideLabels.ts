import { sideOf, totalSides } from '../money/marketSides';

const MAX_LENGTH = 512;
const OVER_UNDER = /^(o|over|u|under)\.?\s*(\d+(?:\.\d+)?)$/i;

// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what a label may not hold.
const CONTROL = /[\u0000-\u001f\u007f]/;

const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

/** A side that says more than yes, no, up or down. */
export function sideLabelParam(value: unknown): string | null {
  const text = trimmed(value);
  const usable = text !== '' && text.length <= MAX_LENGTH && !CONTROL.test(text);
  return usable && !sideOf(text) ? text : null;
}

export type OverUnder = { side: 'over' | 'under'; line: string };

export function overUnderSide(value: unknown): OverUnder | null {
  const [, word, line] = OVER_UNDER.exec(trimmed(value)) ?? [];
  if (!word || !line || !Number.isFinite(Number(line))) return null;
  return { side: /^o/i.test(word) ? 'over' : 'under', line };
}

export function overUnderLabel(value: unknown): string | null {
  const side = overUnderSide(value);
  return side && `${side.side === 'over' ? 'Over' : 'Under'} ${side.line}`;
}

/** Both sides of one total that lists "Over" first, each named with its line. */
export function overUnderPair(value: unknown): readonly [over: string, under: string] | null {
  const sides = totalSides(value);
  return sides?.[0].startsWith('Over') ? sides : null;
}

/** What a total calls the side that is only named "Yes" or "No": that may stand for either. */
export const totalSide = (
  name: unknown,
  ...known: (string | null | undefined)[]
): string | null | undefined =>
  sideOf(typeof name === 'string' ? name : null) &&
  known.find((other) => overUnderSide(other) !== null);

/** What a trade is for, in words: "Yes on Lakers", "Over 2.5", "Lakers -3.5". */
export function tradeOutcomeLabel(side?: unknown, selection?: unknown, label?: unknown): string {
  const named = sideLabelParam(label);
  if (named) return named;
  const plain = typeof side === 'string' ? side : '';
  const subject = sideLabelParam(selection);
  const on = subject ? ` on ${subject}` : '';
  const line = overUnderLabel(plain);
  if (line) return line + on;
  return /^(?:yes|no)$/i.test(plain) ? plain + on : plain;
}

/** The side of a receipt: a bare yes or no gives way to what it stood for, where that agrees. */
export function receiptSide(
  outcome?: unknown,
  side?: unknown,
  round?: unknown,
): string | undefined {
  const text = typeof outcome === 'string' ? outcome : '';
  const word = trimmed(text).toLowerCase();
  const known = word === 'yes' || word === 'no';
  if (text !== '' && !known) return text;

  const others = [side, round].map(trimmed);
  const agrees = (isFirst: boolean) => !known || (word === 'yes') === isFirst;
  return (
    others.find((other) => /^(?:up|down)$/i.test(other) && agrees(/^up$/i.test(other))) ??
    others.find((other) => {
      const line = overUnderSide(other);
      return line !== null && agrees(line.side === 'over');
    }) ??
    (text || (typeof side === 'string' && side) || undefined)
  );
}

export function payoutCaption(label?: string | null): string {
  if (!label) return 'Payout if it wins';
  const [, line] = /^((?:over|under) \d+(?:\.\d+)?) on /i.exec(label) ?? [];
  if (line) return `Payout if ${line} wins`;
  return /^(?:yes|no) on /i.test(label) ? `Payout if ${label}` : `Payout if ${label} wins`;
}
