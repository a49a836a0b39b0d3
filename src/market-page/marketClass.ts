import { type FiveMinuteTheme, fiveMinuteTheme } from '../markets/coins';
import type { ChartKeyEntry } from '../markets/types';
import { ROUND_LENGTHS, type RoundLength } from '../rounds/roundLengths';
import { ROUND_LENGTH_MS } from '../rounds/roundRules';
import { colors } from '../ui/theme';
import type { MarketPageView } from './pageView';
import { cryptoOddsWindow, detectSymbol, type PricedCoin, parseStrike } from './round/cryptoMarket';

/** What a market's words say of it, which decides most of what its page shows. */
export type MarketClass = {
  coin: PricedCoin | null;
  strike: number | null;
  upOrDown: boolean;
  /** About a coin's price: bought on one card for both sides, and without lists of holders. */
  coinMarket: boolean;
  /** Of up-or-down markets only. */
  window: { startMs: number; endMs: number } | null;
  roundLength: RoundLength | null;
};

export function marketClassOf({
  kind,
  title,
  category,
  slug = '',
  closesAtMs = 0,
}: Pick<MarketPageView, 'kind' | 'title' | 'category' | 'slug' | 'closesAtMs'>): MarketClass {
  const coin = detectSymbol(`${title} ${category}`);
  const isBinary = kind === 'binary';
  const strike = isBinary ? parseStrike(title) : null;
  const upOrDown = coin !== null && isBinary && /up or down/i.test(title);
  const window = upOrDown ? cryptoOddsWindow(slug, closesAtMs) : null;
  const lengthMs = window && window.endMs - window.startMs;
  return {
    coin,
    strike,
    upOrDown,
    coinMarket: upOrDown || (coin !== null && strike !== null),
    window,
    roundLength: ROUND_LENGTHS.find((length) => ROUND_LENGTH_MS[length] === lengthMs) ?? null,
  };
}

/** A round of minutes or hours on a coin that has colours of its own here. */
export const roundThemeOf = ({ coin, roundLength }: MarketClass): FiveMinuteTheme | null =>
  roundLength && fiveMinuteTheme(coin);

/** The colours and the name of the coin whose price is charted. */
export const assetThemeOf = ({ coin, coinMarket }: MarketClass): FiveMinuteTheme | null =>
  coinMarket ? fiveMinuteTheme(coin) : null;

/** Decimals of the coin's price: cents say little of one that costs a few. */
export const priceDigits = ({ coin }: MarketClass): number =>
  fiveMinuteTheme(coin)?.digits ?? (coin === 'DOGE' ? 4 : 2);

/** How the key of a coin's chart calls it. */
export function coinKeyOf(pageId: string, marketClass: MarketClass): ChartKeyEntry {
  const theme = assetThemeOf(marketClass);
  return {
    id: `${pageId.toLowerCase()}:asset:${marketClass.coin}`,
    label: `${theme?.name ?? marketClass.coin} price`,
    color: theme?.line ?? colors.textHigh,
  };
}

/** The rows that are markets of their own, once the leading ones are drawn as such. */
export const ladderRowsOf = ({
  statements,
  outcomes,
}: Pick<MarketPageView, 'statements' | 'outcomes'>): { id: string; name: string }[] =>
  statements.some(({ conditionId }) => conditionId)
    ? outcomes.flatMap(({ id, name }) => (id ? [{ id, name }] : []))
    : [];
