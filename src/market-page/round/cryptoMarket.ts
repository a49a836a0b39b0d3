import { own } from '../../lib/record';
import { isFigure } from '../../lib/shape';
import { displayPrice, groupedNumber } from '../../money/format';
import { ROUND_LENGTH_MS } from '../../rounds/roundRules';
import { getCryptoSpot } from '../../server/endpoints/markets';
import type { CryptoSpot } from '../../server/records/markets';

export { getCryptoPriceHistory as fetchPriceHistory } from '../../server/history';

const COINS = [
  ['BTC', /\b(?:btc|bitcoin)\b/i],
  ['ETH', /\b(?:eth|ethereum)\b/i],
  ['SOL', /\b(?:sol|solana)\b/i],
  ['DOGE', /\b(?:doge|dogecoin)\b/i],
  ['XRP', /\b(?:xrp|ripple)\b/i],
] as const;
export type PricedCoin = (typeof COINS)[number][0];

const SCALES: Record<string, number> = { k: 1e3, m: 1e6, b: 1e9, t: 1e12 };

const HOUR = 3_600_000;
export const MONTHS =
  'january|february|march|april|may|june|july|august|september|october|november|december';
export const HOURLY_SLUG = new RegExp(
  `^(?:bitcoin|ethereum|solana|xrp)-up-or-down-(?:${MONTHS})-\\d{1,2}-(?:\\d{4}-)?(?:[1-9]|1[0-2])(?:am|pm)-et$`,
);

/** Of several coins the first of the table, whatever their order in the text. */
export const detectSymbol = (text: string): PricedCoin | null =>
  COINS.find(([, words]) => words.test(text))?.[0] ?? null;

/** The first price in dollars that a text names: "$1.5M" is 1,500,000. */
export function parseStrike(text: string): number | null {
  const [, digits, scale = ''] = /\$([\d,]+(?:\.\d+)?)(k|[mbt](?!\p{L}))?/iu.exec(text) ?? [];
  if (digits === undefined) return null;
  const value = Number(digits.replaceAll(',', '')) * (SCALES[scale.toLowerCase()] ?? 1);
  return Number.isFinite(value) && value > 0 ? value : null;
}

const PRICE = /\$\s?\d/g;
const NO_LEVEL = /\bbetween\b|\d[km]?\s*(?:–|—|-|to)\s*\$?\d|\bmarket cap\b/i;

/** The level to draw beside a coin's price. A range has two, and what all coins are worth is none. */
export const chartedTarget = (title: string): number | null =>
  title.match(PRICE)?.length === 1 && !NO_LEVEL.test(title) ? parseStrike(title) : null;

/** With all the decimals that the title has. */
export const targetLabel = (level: number): string => `$${groupedNumber(level, 8)}`;

/** How far the price level that names a ladder's rung is from the coin's price. */
export function levelNote(rungName: string, coinUsd: number): string | undefined {
  const name = rungName.replace(/[↑↓]/g, '').trim();
  // A date or a count is no level: without a dollar sign the number must stand alone.
  const level =
    parseStrike(name) ?? (/^[\d,]+(?:\.\d+)?k?$/i.test(name) && parseStrike(`$${name}`));
  if (!level) return undefined;
  const isAbove = level >= coinUsd;
  const distance = displayPrice(Math.abs(level - coinUsd), 0);
  return isAbove ? `+${distance} above now` : `-${distance} below now`;
}

/** Null for a price that can't be had, whatever the reason. */
export async function fetchSpot(symbol: string): Promise<CryptoSpot | null> {
  try {
    const spot = await getCryptoSpot(symbol);
    if (!Number.isFinite(spot.usd) || spot.usd <= 0) return null;
    const { exchangeChange24h } = spot;
    return {
      symbol: spot.symbol,
      usd: spot.usd,
      changePct: spot.changePct,
      ...(exchangeChange24h && { exchangeChange24h }),
    };
  } catch {
    return null;
  }
}

/** Only an exchange's own figure says which way the price went; the plain one has lost its sign. */
export function spotChangeDisplay({ changePct, exchangeChange24h }: CryptoSpot): {
  change?: string;
  changeLabel?: string;
} {
  const { period, source, provider, pct } = exchangeChange24h ?? {};
  const isCoinbase = period === '24h' && source === 'coinbase' && provider === 'coinbase-exchange';
  if (isCoinbase && isFigure(pct)) {
    return { change: `${pct > 0 ? '+' : ''}${pct.toFixed(1)}%`, changeLabel: 'Coinbase 24h' };
  }
  if (typeof changePct !== 'number' || !Number.isFinite(changePct)) return {};
  return { change: `${Math.abs(changePct).toFixed(1)}%` };
}

/** The time that an up-or-down market is about, if its slug and its end agree. */
export function cryptoOddsWindow(
  slug: string,
  endMs: number,
): { startMs: number; endMs: number } | null {
  if (!Number.isSafeInteger(endMs) || endMs <= 0) return null;
  const [, length, startSeconds] = /-(5m|15m|4h)-(\d{9,12})$/.exec(slug) ?? [];
  if (startSeconds !== undefined) {
    const startMs = Number(startSeconds) * 1000;
    return startMs + (own(ROUND_LENGTH_MS, length) ?? 0) === endMs ? { startMs, endMs } : null;
  }
  return HOURLY_SLUG.test(slug) ? { startMs: endMs - HOUR, endMs } : null;
}
