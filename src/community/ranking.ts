/*
 * Turns leaderboard entries and guild figures into the texts and the order that the boards show. A
 * missing figure is kept apart from zero throughout: it reads as a dash, is left out of a line, or
 * takes a guild off the board.
 */
import { displayChange, groupedAmount } from '../money/format';
import { type GuildMetric, guildMetricValue } from '../people/guilds/guildFigures';
import type { GuildPeriodStats, ListedGuild } from '../server/records/guilds';
import type { LeaderboardEntry } from '../server/records/people';

export type Board = {
  entries: LeaderboardEntry[];
  viewer?: LeaderboardEntry | null;
  viewerJoined?: boolean;
};

/** Realized profit; cents only where they matter. */
export function boardPnl(dollars: number | null | undefined): string {
  if (typeof dollars !== 'number') return '—';
  // Rounding the absolute value treats gains and losses alike, and comes before the choice of
  // decimals: 999.996 gives 1000 and is shown without cents.
  const cents = Math.round(Math.abs(dollars) * 100) / 100;
  return displayChange(Math.sign(dollars) * cents, cents < 1000 ? 2 : 0);
}

type Traded = Pick<LeaderboardEntry, 'winRatePct' | 'marketsTraded'>;

/**
 * An unknown part becomes `false` and is filtered out, so the dot stands only between two known
 * parts. Zero is known and reads "0 trades".
 */
export const boardStats = ({ winRatePct, marketsTraded }: Traded): string =>
  [
    typeof winRatePct === 'number' && `${Math.round(winRatePct)}% win rate`,
    typeof marketsTraded === 'number' && `${marketsTraded} trade${marketsTraded === 1 ? '' : 's'}`,
  ]
    .filter(Boolean)
    .join(' · ');

type Active = Pick<
  LeaderboardEntry,
  'marketsTraded' | 'wins' | 'losses' | 'totalPnlUsd' | 'volumeUsd'
>;

/**
 * A loss counts as activity too, since any profit other than zero is truthy. The counts must be
 * above zero, and missing ones count as zero.
 */
export const hasActivity = (entry: Active): boolean => {
  const { marketsTraded, wins, losses, totalPnlUsd, volumeUsd } = entry;
  return Boolean(
    totalPnlUsd || [marketsTraded, wins, losses, volumeUsd].some((count) => (count ?? 0) > 0),
  );
};

/** The viewer's own row, which the server may send apart from the board. */
export const viewerEntry = (
  { entries, viewer }: Board,
  viewerId: string | null,
): LeaderboardEntry | undefined =>
  viewer ?? (viewerId ? entries.find(({ userId }) => userId === viewerId) : undefined);

/**
 * Zero takes the plus sign.
 */
export const guildMoney = (dollars: number): string =>
  `${dollars < 0 ? '-' : '+'}$${groupedAmount(Math.abs(dollars), 0)}`;

export function guildMetricLabel(
  stats: GuildPeriodStats | null | undefined,
  metric: GuildMetric,
): string {
  const value = guildMetricValue(stats, metric);
  if (value === null) return '—';
  if (metric === 'Winrate') return `${value.toFixed(1)}%`;
  return metric === 'Volume' ? `$${groupedAmount(value, 0)}` : guildMoney(value);
}

/** The guilds that have a figure, the highest first. */
export function guildBoard(guilds: readonly ListedGuild[], metric: GuildMetric): ListedGuild[] {
  return guilds
    .flatMap((guild) => {
      // The figure is worked out once per guild and carried through the sort. `flatMap` makes a
      // new array, so sorting leaves the caller's list as it was, and equal figures keep their
      // order.
      const value = guildMetricValue(guild.stats, metric);
      return value === null ? [] : [{ guild, value }];
    })
    .sort((a, b) => b.value - a.value)
    .map(({ guild }) => guild);
}
