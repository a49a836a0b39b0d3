import { DAY } from './calendar';
import { seedOf } from './random';
import { walk } from './walk';

export const COINS = {
  BTC: { name: 'Bitcoin', slug: 'bitcoin', usd: 108_000, yearly: 0.42, digits: 2 },
  ETH: { name: 'Ethereum', slug: 'ethereum', usd: 3_900, yearly: 0.6, digits: 2 },
  SOL: { name: 'Solana', slug: 'solana', usd: 182, yearly: 0.72, digits: 3 },
  XRP: { name: 'XRP', slug: 'xrp', usd: 2.45, yearly: 0.7, digits: 5 },
  DOGE: { name: 'Dogecoin', slug: 'dogecoin', usd: 0.21, yearly: 0.8, digits: 6 },
} as const;

export type Coin = keyof typeof COINS;
export const isCoin = (symbol: string): symbol is Coin => Object.hasOwn(COINS, symbol);

const YEAR = 365 * DAY;
const LONGEST = 2 * YEAR;

/** What a coin costs at a moment, moving as wildly as its `yearly` volatility says. */
export function coinUsd(coin: Coin, atMs: number): number {
  const { usd, yearly, digits } = COINS[coin];
  const moved = 1.4 * yearly * walk(seedOf(coin), atMs, LONGEST);
  return Number((usd * Math.exp(moved)).toFixed(digits));
}

/** How far, as a share of its price, a coin usually moves in a time. */
export const usualMove = (coin: Coin, ms: number): number =>
  COINS[coin].yearly * Math.sqrt(Math.max(ms, 1000) / YEAR);
