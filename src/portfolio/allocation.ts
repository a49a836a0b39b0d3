/*
 * Groups open positions by venue or category and turns the groups into display rows with a look, a
 * share of value and a rate of profit. It also works out how much of an account is in positions
 * and colours the bar for it. The helpers are pure; positions can first be split into one per
 * venue leg, so that the grouping then sees each venue by itself.
 */
import { groupBy } from '../lib/groupBy';
import { own } from '../lib/record';
import { isFigure } from '../lib/shape';
import type { Holding } from '../markets/holding';
import { venueLogos } from '../markets/venueLooks';
import { venueName } from '../money/venueNames';
import { murnAssets } from '../ui/murnAssets';
import { colors } from '../ui/theme';

type Look = {
  glow: string;
  bar: string;
  art: number;
  /** The art is fitted whole and not cropped. */
  contain: boolean;
  /** It stands upright, in a larger box. */
  venueLogo: boolean;
};

export type BreakdownRow = Look & {
  name: string;
  detail: string;
  /** Share of its positions that are in profit. */
  rate: string;
  /** Its part of the open value, from 0 to 1. */
  fill: number;
};

/**
 * Smaller groups beyond these are dropped and not merged, so the shares shown may add up to less
 * than 100%.
 */
const MOST_GROUPS = 5;
const SEGMENTS = 30;

const category = (glow: string, bar: string, art: number, contain = false): Look => ({
  glow,
  bar,
  art,
  contain,
  venueLogo: false,
});
const crypto = category('#ffcea8', '#ff8904', murnAssets.inCatCrypto, true);
const politics = category('#d8a8ff', '#c27aff', murnAssets.inCatPolitics);
const sports = category('#a8caff', colors.blue400, murnAssets.inCatSports);
const PALETTE = [crypto, politics, sports];
const CATEGORIES: Readonly<Record<string, Look>> = { crypto, politics, sports };

/**
 * Returns a list of pairs so that a venue without a logo adds nothing when spread into the table;
 * its groups then get a fallback look.
 */
const venue = (id: string, glow: string, bar: string): [string, Look][] => {
  const logo = venueLogos[id];
  if (!logo) return [];
  const look = { glow, bar, art: logo.source, contain: true, venueLogo: true };
  return [[venueName(id).toLowerCase(), look]];
};
/**
 * Keyed by the lower-case display name and not by the id, because a group's name is what `lookOf`
 * has to search with.
 */
const VENUES: Readonly<Record<string, Look>> = Object.fromEntries([
  ...venue('predict', 'rgba(110, 87, 249, 0.2)', '#6E57F9'),
  ...venue('polymarket', 'rgba(46, 92, 255, 0.2)', '#2E5CFF'),
]);

function lookOf(name: string, isVenue: boolean, place: number): Look {
  const key = name.toLowerCase();
  // Venue looks are tried for venue groups alone, so a category that shares a venue's name doesn't
  // get its logo. Unknown names take turns through the palette: places 0, 1, 2 and 3 give crypto,
  // politics, sports and crypto again.
  const known = (isVenue && own(VENUES, key)) || own(CATEGORIES, key);
  return known || (PALETTE[place % PALETTE.length] ?? crypto);
}

/** One row for each venue that holds a part of a position. */
export const byVenue = (holdings: readonly Holding[]): Holding[] =>
  holdings.flatMap((holding) => {
    // `venueLegs` is taken off the copies, so splitting them a second time leaves them unchanged.
    // Shares and value become the leg's own, and the unrealized result is cleared because it
    // belongs to the whole position.
    const { venueLegs, ...whole } = holding;
    if (!venueLegs?.length) return [holding];
    return venueLegs.map((leg) => ({
      ...whole,
      venue: venueName(leg.venue),
      currentSharesBalance: leg.shares,
      currentValueUsd: leg.valueUsd,
      unrealizedPnlUsd: null,
    }));
  });

const nameOf = ({ agg, venue, category }: Holding) =>
  ((agg ? venue : category) ?? '').trim() || 'Other';
/**
 * Sizes are absolute, so a negative value adds to the total instead of cancelling another; an
 * unknown value counts as 0.
 */
const worthOf = (rows: readonly Holding[]) =>
  rows.reduce((sum, { currentValueUsd }) => sum + Math.abs(currentValueUsd ?? 0), 0);
const percentOf = (part: number, whole: number) =>
  whole > 0 ? Math.round((part / whole) * 100) : 0;

/**
 * One unknown result turns the whole rate into a dash. Breaking even isn't a profit: results of 5,
 * 0 and -2 give 33%.
 */
function rateOf(rows: readonly Holding[]): string {
  const results = rows.map(({ totalPnlUsd }) => totalPnlUsd);
  if (!results.every(isFigure)) return '—';
  return `${percentOf(results.filter((pnl) => pnl > 0).length, rows.length)}%`;
}

/** Where the open positions sit, the largest group first. */
export function toBreakdown(holdings: readonly Holding[]): BreakdownRow[] {
  // A single holding without a value makes the total too small, so no group then shows a
  // percentage or a fill.
  const isValued = holdings.every(({ currentValueUsd }) => isFigure(currentValueUsd));
  const total = worthOf(holdings);
  return [...groupBy(holdings, nameOf)]
    .map(([name, rows], place) => {
      const volume = worthOf(rows);
      const count = `${rows.length} position${rows.length === 1 ? '' : 's'}`;
      const share = isValued ? `${percentOf(volume, total)}% of value` : 'Value unavailable';
      return {
        volume,
        row: {
          name,
          detail: `${count} · ${share}`,
          rate: rateOf(rows),
          fill: isValued && total > 0 ? volume / total : 0,
          ...lookOf(name, Boolean(rows[0]?.agg), place),
        },
      };
    })
    .sort((a, b) => b.volume - a.volume)
    .slice(0, MOST_GROUPS)
    .map(({ row }) => row);
}

/** How much of an account is in positions, in percent; null while either part is unknown. */
export function exposureOf(openValue: number | null, cash: number | null): number | null {
  // An open value of 30 with 90 in cash gives 25. An account of zero or less has no meaningful
  // share and gives null as well.
  if (openValue === null || cash === null || openValue + cash <= 0) return null;
  return percentOf(openValue, openValue + cash);
}

/**
 * Both colours must be written as `#rrggbb`, since the channels are cut out by position. A share
 * outside 0 to 1 is clamped.
 */
export function mixHex(from: string, to: string, share: number): string {
  const part = Math.min(1, Math.max(0, share));
  // Halfway from 00 to ff is 127.5, which rounds to 128 and is written as 80. The padding keeps
  // small channels at two digits.
  const channels = [1, 3, 5].map((at) => {
    const start = Number.parseInt(from.slice(at, at + 2), 16);
    const end = Number.parseInt(to.slice(at, at + 2), 16);
    return Math.round(start + (end - start) * part)
      .toString(16)
      .padStart(2, '0');
  });
  return `#${channels.join('')}`;
}

/** The colours of the exposure bar; its last filled segment is the tip. */
export function exposureSegments(percent: number): { color: string; isTip: boolean }[] {
  // 10 percent fills 3 of the 30 segments and the third is the tip; 1 percent rounds to none, so
  // there is no tip either.
  const filled = Math.round((percent * SEGMENTS) / 100);
  return Array.from({ length: SEGMENTS }, (_, at) => {
    const isTip = at === filled - 1;
    if (at >= filled) return { color: colors.textLow, isTip };
    const shade = filled === 1 ? 1 : at / (filled - 1);
    return { color: isTip ? colors.brand : mixHex('#7aa300', '#c8f200', shade), isTip };
  });
}
