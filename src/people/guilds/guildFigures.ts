/*
 * Turns a guild's raw figures into short texts for cards, and gives the bare number by which
 * guilds are ranked. Figures that are missing or not finite show as a dash.
 */
import { figureOrNull } from '../../lib/shape';
import type { GuildPeriodStats } from '../../server/records/guilds';

export type GuildStatItem = { label: string; value: string };
export type GuildMetric = 'PnL' | 'Volume' | 'Winrate';

/**
 * An unknown count gives empty text, while 0 gives "0 members".
 */
export const memberText = (count?: number): string =>
  count === undefined ? '' : `${count} member${count === 1 ? '' : 's'}`;

/** The time that a guild's figures tell of. */
export const GUILD_PERIODS = { '7d': 'Past 7 days', '30d': 'Past 30 days' };

const MISSING = '—';

function dollars(value: number | null | undefined): string {
  if (typeof value !== 'number' || !Number.isFinite(value)) return MISSING;
  const size = Math.abs(value);
  // The form is chosen before rounding: 999.6 becomes "1000" and 1000 becomes "1.0k", while 99.999
  // keeps two decimals as "100.00".
  const text = size >= 1000 ? `${(size / 1000).toFixed(1)}k` : size.toFixed(size >= 100 ? 0 : 2);
  return `${value < 0 ? '-' : ''}$${text}`;
}

export function guildStatTriple(stats?: GuildPeriodStats | null): GuildStatItem[] {
  const winRate = guildMetricValue(stats, 'Winrate');
  return [
    { label: 'Winrate', value: winRate === null ? MISSING : `${winRate.toFixed(1)}%` },
    { label: 'Volume', value: dollars(stats?.volumeUsd) },
    { label: 'PnL', value: dollars(stats?.pnlUsd) },
  ];
}

/** What guilds are ranked by. */
export function guildMetricValue(
  stats: GuildPeriodStats | null | undefined,
  metric: string,
): number | null {
  // A metric other than Volume and Winrate is read as PnL.
  const value =
    metric === 'Volume'
      ? stats?.volumeUsd
      : metric === 'Winrate'
        ? stats?.winRatePct
        : stats?.pnlUsd;
  return figureOrNull(value);
}
