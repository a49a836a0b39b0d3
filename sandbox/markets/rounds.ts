/*
 * Describes rounds that ask whether a coin ends a fixed stretch of time at or above the price it
 * began with. A round is no more than coin, length, start and end, worked out from a moment by
 * roundAt and kept nowhere. Its slug and its id both carry enough to find it again, through
 * roundOfSlug and roundOfId, and roundMarket turns it into a market whose chance and winner are
 * read from the coin's price. Starts follow UTC steps, except that four-hour rounds follow the
 * clock in New York.
 */
import { HOUR, MINUTE } from './calendar';
import { COINS, type Coin, coinUsd, usualMove } from './coins';
import { numberedId, numberIn } from './ids';
import type { Market } from './types';
import { normalBelow } from './walk';

/**
 * The position in this list is the last digit of the number in a round's id, so reordering it
 * changes existing ids. LENGTHS supplies the digit before it in the same way.
 */
export const ROUND_COINS = ['BTC', 'ETH', 'SOL', 'XRP'] as const;
export const ROUND_LENGTHS = { '5m': 5 * MINUTE, '15m': 15 * MINUTE, '4h': 4 * HOUR, '1h': HOUR };
export type RoundLength = keyof typeof ROUND_LENGTHS;
export const isRoundLength = (text: string): text is RoundLength =>
  Object.hasOwn(ROUND_LENGTHS, text);

export type RoundCoin = (typeof ROUND_COINS)[number];
export type Round = { coin: RoundCoin; length: RoundLength; startMs: number; endMs: number };

/** A round can be looked up this long before it begins. */
const AHEAD_MS = 24 * HOUR;
/** The slug of an hour has no year, and one night has two of the same name: the nearest is meant. */
const NEAREST_HOURS = Array.from({ length: 8 * 24 }, (_, index) => 24 - index).sort(
  (a, b) => Math.abs(a) - Math.abs(b),
);
const LENGTHS: RoundLength[] = ['5m', '15m', '4h', '1h'];
const COIN_TURNOVER = { BTC: 1, ETH: 0.4, SOL: 0.2, XRP: 0.15 };

export function roundAt(coin: RoundCoin, length: RoundLength, atMs: number): Round {
  const startMs = length === '4h' ? fourHourStart(atMs) : floorTo(atMs, ROUND_LENGTHS[length]);
  return roundFrom(coin, length, startMs);
}

export function roundSlug({ coin, length, startMs }: Round): string {
  return length === '1h'
    ? hourSlug(coin, startMs)
    : `${coin.toLowerCase()}-updown-${length}-${startMs / 1000}`;
}

export function roundOfSlug(slug: string, now: number): Round | null {
  const [, coinText = '', length = '', seconds] =
    /^(btc|eth|sol|xrp)-updown-(5m|15m|4h)-(\d{9,12})$/.exec(slug) ?? [];
  if (seconds && isRoundLength(length)) {
    const coin = ROUND_COINS.find((each) => each.toLowerCase() === coinText);
    return coin ? existing(coin, length, Number(seconds) * 1000, now) : null;
  }
  if (!slug.includes('-up-or-down-')) return null;
  const coin = ROUND_COINS.find((each) => slug.startsWith(`${COINS[each].slug}-up-or-down-`));
  if (!coin) return null;
  const current = floorTo(now, HOUR);
  // Tries the hours in the order 0, 1, -1, 2, -2 and so on, from 24 ahead to 167 back, and takes
  // the first whose slug is equal. Older hours give null.
  for (const hours of NEAREST_HOURS) {
    const startMs = current + hours * HOUR;
    if (hourSlug(coin, startMs) === slug) return roundFrom(coin, '1h', startMs);
  }
  return null;
}

/**
 * Undoes the sum in roundId: 170000010012 ends in 2 for SOL, has 1 before it for 15m, and leaves
 * 1700000100 as the start in seconds. Digits beyond either list give null.
 */
export function roundOfId(conditionId: string, now: number): Round | null {
  const number = numberIn(conditionId);
  const coin = ROUND_COINS[number % 10];
  const length = LENGTHS[Math.floor(number / 10) % 10];
  if (!coin || !length) return null;
  const round = existing(coin, length, Math.floor(number / 100) * 1000, now);
  // The number alone is not enough. The id is built again from the round and has to match as a
  // whole.
  return round && roundId(round) === conditionId.toLowerCase() ? round : null;
}

export function roundMarket(round: Round): Market {
  const { coin, length, startMs, endMs } = round;
  return {
    ...upOrDown(coin, startMs, endMs),
    conditionId: roundId(round),
    slug: roundSlug(round),
    question: `${COINS[coin].name} Up or Down - ${spoken(startMs, endMs)}`,
    turnoverUsd:
      (length === '4h' ? 640_000 : length === '5m' ? 90_000 : 180_000) * COIN_TURNOVER[coin],
    source: length === '1h' ? 'Binance' : 'Chainlink',
  };
}

/** Whether a coin costs more at the end of a time than at its beginning. */
export function upOrDown(coin: Coin, startMs: number, endMs: number) {
  const { name } = COINS[coin];
  // An equal price counts as Up, in line with the rules text below.
  const won = () => coinUsd(coin, endMs) >= coinUsd(coin, startMs);
  return {
    names: ['Up', 'Down'],
    category: 'Crypto',
    tags: ['Crypto', name, 'Up or Down'],
    art: { emoji: '⏱️', tint: '#f8d3a8' },
    kind: 'binary',
    opensAtMs: startMs - AHEAD_MS,
    beginsAtMs: startMs,
    closesAtMs: endMs,
    settlesAtMs: endMs + 5000,
    chanceAt: (atMs) => {
      if (atMs <= startMs) return 0.5;
      const ahead = Math.log(coinUsd(coin, atMs) / coinUsd(coin, startMs));
      return normalBelow(ahead / usualMove(coin, endMs - atMs));
    },
    winner: () => (won() ? 0 : 1),
    venues: ['polymarket'],
    rules: `This market resolves to “Up” if the price of ${name} at the end of the round is at least its price at the beginning, and to “Down” otherwise.`,
  } satisfies Partial<Market>;
}

const roundId = (round: Round): string =>
  numberedId(
    roundSlug(round),
    (round.startMs / 1000) * 100 +
      LENGTHS.indexOf(round.length) * 10 +
      ROUND_COINS.indexOf(round.coin),
  );

const roundFrom = (coin: RoundCoin, length: RoundLength, startMs: number): Round => ({
  coin,
  length,
  startMs,
  endMs: startMs + ROUND_LENGTHS[length],
});

function existing(
  coin: RoundCoin,
  length: RoundLength,
  startMs: number,
  now: number,
): Round | null {
  // Working the round out again from its own start shows whether that start lies on a boundary:
  // for 15m, 1700000100 seconds stays as it is, while 1700000101 falls back to 1700000100 and is
  // refused. There is a limit ahead but none for the past.
  const round = roundAt(coin, length, startMs);
  return round.startMs === startMs && startMs <= now + AHEAD_MS ? round : null;
}

const floorTo = (value: number, step: number): number => Math.floor(value / step) * step;

/** Four-hour rounds begin at midnight in New York, 4 am and so on. */
function fourHourStart(atMs: number): number {
  // Adding the offset gives a time whose UTC hours read like the New York clock. From 10:20 am
  // there the start goes back from 10 to 9 to 8, the first hour that 4 divides.
  let start = floorTo(atMs, HOUR);
  for (let step = 0; step < 5 && (start + newYorkOffset(start)) % (4 * HOUR) !== 0; step++) {
    start -= HOUR;
  }
  // When clocks go back, midnight and 4 am lie five hours apart. The hour left over then belongs
  // to a round that starts four hours after midnight, at 3 am by the new time.
  return atMs < start + 4 * HOUR ? start : start + 4 * HOUR;
}

function newYorkOffset(atMs: number): number {
  const year = new Date(atMs).getUTCFullYear();
  const sunday = (month: number, nth: number) => {
    const first = new Date(Date.UTC(year, month, 1)).getUTCDay();
    return Date.UTC(year, month, 1 + ((7 - first) % 7) + 7 * (nth - 1));
  };
  // Months count from 0, so these are the second Sunday of March and the first of November. 2 am
  // in New York is 7:00 UTC before the spring change and 6:00 UTC before the autumn one.
  const summer = atMs >= sunday(2, 2) + 7 * HOUR && atMs < sunday(10, 1) + 6 * HOUR;
  return (summer ? -4 : -5) * HOUR;
}

const clock = new Intl.DateTimeFormat('en-US', {
  timeZone: 'America/New_York',
  month: 'long',
  day: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
});

function clockParts(atMs: number) {
  const parts = new Map(clock.formatToParts(atMs).map(({ type, value }) => [type, value]));
  const part = (type: Intl.DateTimeFormatPartTypes) => parts.get(type) ?? '';
  return {
    month: part('month'),
    day: part('day'),
    hour: part('hour'),
    minute: part('minute'),
    half: part('dayPeriod'),
  };
}

/**
 * The hour has no minutes or leading zero, and lower case covers the month and the am or pm: a
 * slug ends like “march-5-3pm-et”. roundOfSlug compares this text exactly, so a change of format
 * breaks the lookup.
 */
export function hourSlug(coin: Coin, startMs: number): string {
  const { month, day, hour, half } = clockParts(startMs);
  return `${COINS[coin].slug}-up-or-down-${month}-${day}-${hour}${half}-et`.toLowerCase();
}

export function spoken(startMs: number, endMs: number): string {
  const from = clockParts(startMs);
  const to = clockParts(endMs);
  return `${from.month} ${from.day}, ${from.hour}:${from.minute}${from.half}-${to.hour}:${to.minute}${to.half} ET`;
}
