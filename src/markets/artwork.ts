/*
 * Supplies pictures for markets that have none of their own. One lookup gives a tile with
 * background and scale by category alone; the other picks a balloon and also reads the title, so
 * that a coin or a sport can be told apart.
 */
import { murnAssets } from '../ui/murnAssets';
import { colors } from '../ui/theme';
import { type ArtworkCategory, isAboutCoins, marketArtworkCategory } from './categories';
import { coinNamedIn, FIVE_MINUTE_THEMES } from './coins';

/** What stands in for a market's own picture. */
export type MarketArtwork = { source: number; background: string; scale: number };

const ARTWORK: Record<ArtworkCategory, MarketArtwork> = {
  sports: { source: murnAssets.seBrowseTrending, background: colors.skyTile, scale: 1.35 },
  politics: { source: murnAssets.marketPolitics, background: '#e9e4f7', scale: 1 },
  crypto: { source: murnAssets.seBrowseVolume, background: '#fae8d9', scale: 1 },
  culture: { source: murnAssets.marketCulture, background: '#e9e4f7', scale: 1 },
  technology: { source: murnAssets.seBrowseNewest, background: '#e9e4f7', scale: 1 },
  unknown: { source: murnAssets.murn, background: colors.mintTile, scale: 1 },
};

export const marketArtworkFor = (category: string | null | undefined): MarketArtwork =>
  ARTWORK[marketArtworkCategory(category)];

/** The balloon beside a market's title when the market has no picture. */
export function marketHeroBalloon(
  category: string | null | undefined,
  title: string | null | undefined,
): number {
  switch (marketArtworkCategory(category)) {
    case 'crypto': {
      // A named coin wins over the category, so a Business market about Solana gets Solana's
      // thumb. Without one, Crypto falls back to the Bitcoin thumb and Finance to the general
      // picture.
      const coin = coinNamedIn(title);
      if (coin) return murnAssets[FIVE_MINUTE_THEMES[coin].thumb];
      return isAboutCoins(category) ? murnAssets.mThumbBtc : murnAssets.pnlMurn;
    }
    case 'sports': {
      // The whole category is searched, not just its first part: "Sports · NFL" is filed under
      // sports, but its second half picks the football.
      const words = `${category ?? ''} ${title ?? ''}`;
      if (/\b(?:nba|basketball)\b/i.test(words)) return murnAssets.inCatSports;
      return /\b(?:nfl|super bowl)\b/i.test(words) ? murnAssets.objFootball : murnAssets.objTrophy;
    }
    case 'politics':
      return murnAssets.mThumbVoting;
    case 'culture':
      return murnAssets.objHollywood;
    case 'technology':
      return murnAssets.seBrowseNewest;
    default:
      return murnAssets.pnlMurn;
  }
}
