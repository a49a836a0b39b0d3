import { isFigure } from '../lib/shape';
import type { CoinSymbol } from '../markets/coins';
import type { RoundLength } from './roundLengths';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

export const ROUND_LENGTH_MS: Readonly<Record<RoundLength, number>> = {
  '5m': 5 * MINUTE,
  '15m': 15 * MINUTE,
  '4h': 4 * HOUR,
};
/** Four-hour rounds begin on New York's clock, which leaves any whole hour possible. */
const GRID_MS = { ...ROUND_LENGTH_MS, '4h': HOUR };

export const ROUND_BUY_MARGIN_MS = 30_000;
export const ROUND_CLOSING_NOTE = `This round is closing. Buys stop ${ROUND_BUY_MARGIN_MS / 1000} seconds before the end.`;

/** The coins with rounds, whatever the length, in the order in which they are shown. */
export const FIVE_MINUTE_COINS = ['BTC', 'ETH', 'SOL', 'XRP'] as const satisfies CoinSymbol[];
export const FIVE_MINUTE_SLUG = /^(?:btc|eth|sol|xrp)-updown-5m-\d{9,12}$/;

export const isFiveMinuteCoin = (value: unknown): value is CoinSymbol =>
  FIVE_MINUTE_COINS.some((coin) => coin === value);

export const isRoundLength = (value: unknown): value is RoundLength =>
  typeof value === 'string' && Object.hasOwn(ROUND_LENGTH_MS, value);

export type RoundWindow = { slug: string; startMs: number; endMs: number };

function sundayMs(year: number, month: number, nth: number): number {
  const first = new Date(Date.UTC(year, month, 1)).getUTCDay();
  return Date.UTC(year, month, 1 + ((7 - first) % 7) + 7 * (nth - 1));
}

/** Phones without a time-zone database must find the same rounds as the server. */
export function newYorkOffsetMs(atMs: number): number {
  const year = new Date(atMs).getUTCFullYear();
  const isSummer =
    atMs >= sundayMs(year, 2, 2) + 7 * HOUR && atMs < sundayMs(year, 10, 1) + 6 * HOUR;
  return (isSummer ? -4 : -5) * HOUR;
}

export function roundStartMs(length: RoundLength, nowMs: number): number {
  const lengthMs = ROUND_LENGTH_MS[length];
  if (length !== '4h') return Math.floor(nowMs / lengthMs) * lengthMs;
  let start = Math.floor(nowMs / HOUR) * HOUR;
  // In the night that the clocks change, the grid is an hour off for one round.
  for (let step = 0; step < 5 && (start + newYorkOffsetMs(start)) % lengthMs !== 0; step++) {
    start -= HOUR;
  }
  return nowMs < start + lengthMs ? start : start + lengthMs;
}

export function roundWindow(coin: string, length: RoundLength, nowMs: number): RoundWindow {
  const startMs = roundStartMs(length, nowMs);
  return {
    slug: `${coin.toLowerCase()}-updown-${length}-${startMs / 1000}`,
    startMs,
    endMs: startMs + ROUND_LENGTH_MS[length],
  };
}

/** Whole seconds, and never less than none. */
export const roundSecondsLeft = (endMs: number, nowMs: number): number =>
  Math.max(0, Math.ceil((endMs - nowMs) / 1000));

export function formatRoundCountdown(
  seconds: number,
  { padMinutes = false }: { padMinutes?: boolean } = {},
): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  const two = (value: number) => String(value).padStart(2, '0');
  const [hours, minutes] = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60];
  const rest = two(whole % 60);
  if (hours > 0) return `${hours}:${two(minutes)}:${rest}`;
  return `${padMinutes ? two(minutes) : minutes}:${rest}`;
}

/** Tells a round's length and the second it starts at. */
export const ROUND_SLUG = /^(?:btc|eth|sol|xrp)-updown-(5m|15m|4h)-(\d{9,12})$/;

function partsOf(slug: string): { length: RoundLength; startMs: number } | null {
  const [, length, start] = ROUND_SLUG.exec(slug) ?? [];
  const startMs = Number(start) * 1000;
  return isRoundLength(length) && startMs % GRID_MS[length] === 0 ? { length, startMs } : null;
}

export const roundLengthOfSlug = (slug: string): RoundLength | null =>
  partsOf(slug)?.length ?? null;

export function roundEndMsOfSlug(slug: string): number | null {
  const parts = partsOf(slug.toLowerCase());
  return parts && parts.startMs + ROUND_LENGTH_MS[parts.length];
}

export const roundBuysClosed = (endMs: number | null | undefined, now: number): boolean =>
  isFigure(endMs) && now >= endMs - ROUND_BUY_MARGIN_MS;
