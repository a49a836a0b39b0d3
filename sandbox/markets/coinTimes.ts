/*
 * Builds the up-or-down questions for Bitcoin's days and Dogecoin's hours, the running one and the
 * one before it, with only the running one shown in lists.
 */
import { DAY, dated, HOUR } from './calendar';
import type { Coin } from './coins';
import { conditionIdOf, slugOf } from './ids';
import { hourSlug, spoken, upOrDown } from './rounds';
import type { Listing } from './types';

/** Days, and hours of a coin without rounds: their names don't tell when they begin. */
export const coinTimesAt = (now: number): Listing[] => [
  ...lastTwo(DAY, now).map((startMs) => {
    const question = dated('Bitcoin Up or Down on {date}?', startMs);
    return listing('BTC', startMs, DAY, now, { question, slug: slugOf(question) });
  }),
  ...lastTwo(HOUR, now).map((startMs) => {
    const question = `Dogecoin Up or Down - ${spoken(startMs, startMs + HOUR)}`;
    return listing('DOGE', startMs, HOUR, now, { question, slug: hourSlug('DOGE', startMs) });
  }),
];

const lastTwo = (lengthMs: number, now: number) => {
  // Rounding down counts from the epoch, so days begin at midnight UTC. At 14:20 the hours are
  // those from 13:00 and 14:00.
  const startMs = Math.floor(now / lengthMs) * lengthMs;
  return [startMs - lengthMs, startMs];
};

/**
 * The start goes into the id because a day's slug names no year and would otherwise give the same
 * id a year later.
 */
const listing = (
  coin: Coin,
  startMs: number,
  lengthMs: number,
  now: number,
  named: { question: string; slug: string },
): Listing => ({
  market: {
    ...upOrDown(coin, startMs, startMs + lengthMs),
    ...named,
    conditionId: conditionIdOf(`${named.slug}/${startMs}`),
    turnoverUsd: 210_000,
    source: 'Binance',
  },
  inLists: startMs + lengthMs > now,
});
