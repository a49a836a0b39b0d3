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
export function boardPnl(dollars: number): string {
  const cents = Math.round(Math.abs(dollars) * 100) / 100;
  return displayChange(Math.sign(dollars) * cents, cents < 1000 ? 2 : 0);
}

type Traded = Pick<LeaderboardEntry, 'winRatePct' | 'marketsTraded'>;

export const boardStats = ({ winRatePct, marketsTraded }: Traded): string =>
  [
    winRatePct === null ? '' : `${Math.round(winRatePct)}% win rate`,
    marketsTraded === null ? '' : `${marketsTraded} trade${marketsTraded === 1 ? '' : 's'}`,
  ]
    .filter(Boolean)
    .join(' · ');

type Active = Pick<
  LeaderboardEntry,
  'marketsTraded' | 'wins' | 'losses' | 'totalPnlUsd' | 'volumeUsd'
>;

export const hasActivity = ({
  marketsTraded,
  wins = 0,
  losses = 0,
  totalPnlUsd,
  volumeUsd = 0,
}: Active): boolean =>
  (marketsTraded ?? 0) > 0 || wins + losses > 0 || totalPnlUsd !== 0 || volumeUsd > 0;

/** The viewer's own row, which the server may send apart from the board. */
export const viewerEntry = (
  { entries, viewer }: Board,
  viewerId: string | null,
): LeaderboardEntry | undefined =>
  viewer ?? (viewerId ? entries.find(({ userId }) => userId === viewerId) : undefined);

export function guildMetricLabel(
  stats: GuildPeriodStats | null | undefined,
  metric: GuildMetric,
): string {
  const value = guildMetricValue(stats, metric);
  if (value === null) return '—';
  if (metric === 'Winrate') return `${value.toFixed(1)}%`;
  const sign = metric === 'Volume' ? '' : value < 0 ? '-' : '+';
  return `${sign}$${groupedAmount(Math.abs(value), 0)}`;
}

/** The guilds that have a figure, the highest first. */
export function guildBoard(guilds: readonly ListedGuild[], metric: GuildMetric): ListedGuild[] {
  return guilds
    .flatMap((guild) => {
      const value = guildMetricValue(guild.stats, metric);
      return value === null ? [] : [{ guild, value }];
    })
    .sort((a, b) => b.value - a.value)
    .map(({ guild }) => guild);
}
