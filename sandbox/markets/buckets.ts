import type { Sandbox } from '../sandbox';
import { MINUTE, SECOND } from './calendar';
import { coinUsd } from './coins';
import { type Round, roundMarket } from './rounds';

const STEPS = { '5m': SECOND, '15m': SECOND, '1h': 5 * SECOND, '4h': 10 * SECOND };

/** The coin's price since a round began, as the round is judged by it. */
export function bucketOf(sandbox: Sandbox, round: Round, conditionId: string) {
  const { coin, length, startMs, endMs } = round;
  const now = sandbox.now();
  const completed = now >= endMs;
  const points: { atMs: number; usd: number }[] = [];
  const until = Math.min(now, endMs);
  // The last minute is told second by second, so that a long round moves as well.
  for (let atMs = startMs; atMs <= until; atMs += atMs < until - MINUTE ? STEPS[length] : SECOND) {
    points.push({ atMs, usd: coinUsd(coin, atMs) });
  }
  const hourly = length === '1h';
  return {
    conditionId,
    symbol: coin,
    variant: length,
    startMs,
    endMs,
    marketId: String(Number.parseInt(roundMarket(round).conditionId.slice(2, 12), 16)),
    source: 'polymarket',
    provider: hourly ? 'binance' : 'chainlink-twap',
    quoteAsset: hourly ? 'USDT' : 'USD',
    historyFidelity: 'sampled',
    completed,
    openPrice: now >= startMs ? coinUsd(coin, startMs) : null,
    closePrice: completed ? coinUsd(coin, endMs) : null,
    points,
  };
}
