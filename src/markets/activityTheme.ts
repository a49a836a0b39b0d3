/*
 * Chooses the colours and header art of a market inside a post. The category is first reduced to a
 * kind, and for crypto the title may then name a coin with a look of its own. Themes are shared
 * constants, so a caller gets the same object each time and must not change it.
 */
import { murnAssets } from '../ui/murnAssets';
import { colors } from '../ui/theme';
import { marketArtworkCategory } from './categories';
import { coinNamedIn } from './coins';

/** The colours and the header picture of a market inside a post. */
export type ActivityTheme = {
  background: string;
  end: string;
  border: string;
  title: string;
  label: string;
  footer: string;
  /** Take turns when the theme has art; without it each bar keeps its outcome's colour. */
  bars: readonly [string, string];
  /**
   * Colour of the part of a bar that is not filled.
   */
  track: string;
  /**
   * An image asset; null means that the theme has no art.
   */
  art: number | null;
  /** Tilt of the art in degrees. */
  rotation: number;
};

const sports: ActivityTheme = {
  background: colors.embedBlueBg,
  end: colors.embedBlueBg,
  border: colors.embedBlueBorder,
  title: colors.embedBlueTitle,
  label: colors.embedBlueMeta,
  footer: colors.embedBlueTag,
  bars: [colors.embedBarYes, colors.embedBarNo],
  track: '#c3e3f3',
  art: murnAssets.objFootball,
  rotation: -16,
};

const crypto: ActivityTheme = {
  background: '#fae8d9',
  end: '#fff8ed',
  border: '#f5dfc9',
  title: '#290b00',
  label: '#76561b',
  footer: '#f9e4cc',
  bars: ['#c8a27c', '#f1c99e'],
  track: '#f0ddc5',
  art: murnAssets.seBrowseVolume,
  rotation: 22.25,
};

const politics: ActivityTheme = {
  background: '#e9e4f7',
  end: '#f5f1fc',
  border: '#e0d8f1',
  title: '#36244f',
  label: '#79618f',
  footer: '#e3daf2',
  bars: ['#a28aba', '#59436e'],
  track: '#ded3ed',
  art: murnAssets.marketPolitics,
  rotation: 13.59,
};

const culture: ActivityTheme = {
  background: '#f9e3ed',
  end: '#fff3f7',
  border: '#f1d5e2',
  title: '#572d42',
  label: '#96627a',
  footer: '#f3d9e5',
  bars: ['#cb91ac', '#8d4e6b'],
  track: '#efd1df',
  art: murnAssets.marketCulture,
  rotation: 13.59,
};

/**
 * Bitcoin shares the general crypto look, so naming it in a title changes nothing. The satisfies
 * check keeps the exact keys, which lets the lookup by coin be type checked: a coin that
 * coinNamedIn can return needs an entry here.
 */
const coins = {
  BTC: crypto,
  ETH: {
    background: '#e3e8fc',
    end: '#f4f6fe',
    border: '#d8dff9',
    title: '#121a45',
    label: '#4a5a9e',
    footer: '#dae1fb',
    bars: ['#8c9ff0', '#c2cdf8'],
    track: '#d3dbf8',
    art: murnAssets.mThumbEth,
    rotation: 22.25,
  },
  SOL: {
    background: '#ede5fd',
    end: '#f8f3ff',
    border: '#e4d9fb',
    title: '#2b0f4d',
    label: '#6d4ba3',
    footer: '#e7dcfc',
    bars: ['#a77cf2', '#8fe3c4'],
    track: '#e0d4f9',
    art: murnAssets.mThumbSol,
    rotation: 22.25,
  },
  XRP: {
    background: '#e4e7ea',
    end: '#f3f5f7',
    border: '#d9dde1',
    title: '#16191c',
    label: '#525c66',
    footer: '#dce0e4',
    bars: ['#5b646d', '#b5bcc3'],
    track: '#d4d9de',
    art: murnAssets.mThumbXrp,
    rotation: 22.25,
  },
} satisfies Record<string, ActivityTheme>;

/**
 * Serves both technology and unknown categories.
 */
const plain: ActivityTheme = {
  background: colors.bg,
  end: colors.bg,
  border: colors.borderLow,
  title: colors.textHigh,
  label: colors.textMid,
  footer: '#f4f5f5',
  bars: [colors.embedBarYes, colors.embedBarNo],
  track: '#e5e7eb',
  art: null,
  rotation: 0,
};

export function activityThemeFor(
  category: string | null | undefined,
  title: string | null | undefined,
): ActivityTheme {
  const kind = marketArtworkCategory(category);
  // Titles are searched for crypto alone, so a politics market that mentions BTC keeps the
  // politics look. Business counts as crypto too: "Will Solana reach $300?" gets the SOL theme.
  const coin = kind === 'crypto' && coinNamedIn(title);
  if (coin) return coins[coin];
  // Each ArtworkCategory needs an entry here, or the result would be undefined.
  return { sports, crypto, politics, culture, technology: plain, unknown: plain }[kind];
}
