/*
 * Builds the fixtures that tests of rounds share: a market as the app lists it, and a price reply
 * as the server sends it. Both take their condition id from the round's start, so a market and a
 * bucket of the same start belong together. The last argument of changes overrides any field of
 * the market.
 */
import type { MarketSummary } from '../server/records/markets';
import type { RoundLength } from './roundLengths';
import { roundWindow } from './roundRules';

/**
 * A multiple of 900 seconds, so five-minute and fifteen-minute rounds both begin here. It isn't a
 * whole hour.
 */
export const START = 1_700_000_100_000;

/**
 * The decimal digits are padded to 64, which gives each start an id of its own.
 */
export const conditionIdOf = (startMs: number) => `0x${String(startMs).padStart(64, '0')}`;

/** The market of the BTC round that runs at a time. */
export function testRound(atMs: number, change: Partial<MarketSummary> = {}): MarketSummary {
  const { slug, startMs, endMs } = roundWindow('BTC', '5m', atMs);
  const side = (id: string, name: string) => ({ id, name, probability: 0.5, priceCents: 50 });
  return {
    conditionId: conditionIdOf(startMs),
    slug,
    question: 'Bitcoin Up or Down',
    kind: 'binary',
    category: 'Crypto',
    outcomes: [side('0', 'Up'), side('12', 'Down')],
    status: 'open',
    tradeable: true,
    winner: null,
    closesAtMs: endMs,
    volumeUsd: null,
    volume24hUsd: null,
    liquidityUsd: null,
    imageUrl: null,
    venues: ['polymarket'],
    ...change,
  };
}

/** What the server says of a round's prices, given as seconds from its start and dollars. */
export function testBucket(
  prices: [number, number][],
  change: Record<string, unknown> = {},
  length: RoundLength | '1h' = '5m',
) {
  // Includes the hour, which ROUND_LENGTH_MS doesn't have.
  const lengthMs = { '5m': 300_000, '15m': 900_000, '1h': 3_600_000, '4h': 14_400_000 }[length];
  const isHour = length === '1h';
  return {
    conditionId: conditionIdOf(START),
    symbol: 'BTC',
    variant: length,
    startMs: START,
    endMs: START + lengthMs,
    marketId: '7',
    source: 'polymarket',
    provider: isHour ? 'binance' : 'chainlink-twap',
    quoteAsset: isHour ? 'USDT' : 'USD',
    historyFidelity: 'sampled',
    completed: false,
    openPrice: 100,
    closePrice: null,
    points: prices.map(([second, usd]) => ({ atMs: START + second * 1000, usd })),
    ...change,
  };
}
