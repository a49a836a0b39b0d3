import { own } from '../lib/record';
import type { MurnAssetKey } from '../ui/murnAssets';

export type CoinSymbol = 'BTC' | 'ETH' | 'SOL' | 'XRP';

/** The look of a coin that has up-or-down rounds. */
export type FiveMinuteTheme = {
  name: string;
  line: string;
  tile: readonly [string, string];
  /** Top of the round card's background, which fades to white. */
  tint: string;
  thumb: MurnAssetKey;
  /** Decimals of the coin's prices in dollars. */
  digits: number;
  /** Most decimals of the price to beat. */
  targetDigits: number;
  /** Dollars; a calmer price than this does not fill the round's chart. */
  minSpan: number;
};

export const FIVE_MINUTE_THEMES: Readonly<Record<CoinSymbol, FiveMinuteTheme>> = {
  BTC: {
    name: 'Bitcoin',
    line: '#ff9900',
    tile: ['#f49b25', '#f49b25'],
    tint: '#fffaf2',
    thumb: 'mThumbBtc',
    digits: 2,
    targetDigits: 0,
    minSpan: 20,
  },
  ETH: {
    name: 'Ethereum',
    line: '#627eea',
    tile: ['#627eea', '#627eea'],
    tint: '#f4f6fe',
    thumb: 'mThumbEth',
    digits: 2,
    targetDigits: 2,
    minSpan: 0.6,
  },
  SOL: {
    name: 'Solana',
    line: '#9945ff',
    tile: ['#9945ff', '#14f195'],
    tint: '#f8f3ff',
    thumb: 'mThumbSol',
    digits: 2,
    targetDigits: 2,
    minSpan: 0.03,
  },
  XRP: {
    name: 'XRP',
    line: '#23292f',
    tile: ['#23292f', '#23292f'],
    tint: '#f3f5f7',
    thumb: 'mThumbXrp',
    digits: 4,
    targetDigits: 4,
    minSpan: 0.0004,
  },
};

export const fiveMinuteTheme = (symbol: string | null | undefined): FiveMinuteTheme | null =>
  own(FIVE_MINUTE_THEMES, symbol) ?? null;

const COIN_WORDS: Record<string, CoinSymbol> = {
  bitcoin: 'BTC',
  btc: 'BTC',
  ethereum: 'ETH',
  eth: 'ETH',
  solana: 'SOL',
  sol: 'SOL',
  xrp: 'XRP',
  ripple: 'XRP',
};
const COIN_WORD = new RegExp(`\\b(?:${Object.keys(COIN_WORDS).join('|')})\\b`, 'i');

export const coinNamedIn = (title: string | null | undefined): CoinSymbol | undefined =>
  own(COIN_WORDS, title?.match(COIN_WORD)?.[0].toLowerCase());
