/*
 * Turns a guild's members and its leaderboard into ranked rows, words a row's line of facts, and
 * decides whom a viewer may manage. Either list may still be missing: the rows are built from
 * whichever is there and joined by user id.
 */
import { groupedAmount } from '../../money/format';
import { type GuildMetric, guildMetricValue } from '../../people/guilds/guildFigures';
import type { GuildLeaderboardEntry, GuildMember, GuildRole } from '../../server/records/guilds';
import type { PersonName } from '../../server/records/people';

export const MEMBER_METRICS: readonly GuildMetric[] = ['PnL', 'Volume', 'Winrate'];

export type MemberRow = {
  userId: string;
  /** Null while only the leaderboard is known. */
  role: GuildRole | null;
  profile: PersonName | null | undefined;
  stats: GuildLeaderboardEntry | null;
  rank?: number;
};

/**
 * A figure that is missing counts as 0, so under PnL its member ranks above those with a loss.
 */
const measure = (
  { totalPnlUsd: pnlUsd, volumeUsd, winRatePct }: GuildLeaderboardEntry,
  by: string,
) => guildMetricValue({ pnlUsd, volumeUsd, winRatePct }, by) ?? 0;

/** The ranked members first; equals keep the order in which they came. */
export function memberRows(
  members: readonly GuildMember[] | undefined,
  leaderboard: readonly GuildLeaderboardEntry[] | undefined,
  metric: GuildMetric,
): MemberRow[] {
  // Without a leaderboard the map is empty, so each member gets null stats and no rank.
  const entries = new Map(leaderboard?.map((entry) => [entry.userId, entry]));
  // Once the members are known they alone decide who has a row; a leaderboard entry of somebody
  // else is dropped.
  const rows: MemberRow[] = members
    ? members.map(({ userId, role, profile }) => ({
        userId,
        role,
        profile,
        stats: entries.get(userId) ?? null,
      }))
    : [...entries.values()].map((stats) => ({
        userId: stats.userId,
        role: null,
        profile: stats.profile,
        stats,
      }));
  // The rank is the place after sorting, so equals don't share one: values of 50, 80 and 50 give
  // the 80 rank 1 and the two 50s ranks 2 and 3.
  const ranked = rows
    .flatMap((row) => (row.stats ? [{ row, value: measure(row.stats, metric) }] : []))
    .sort((a, b) => b.value - a.value)
    .map(({ row }, at) => ({ ...row, rank: at + 1 }));
  return [...ranked, ...rows.filter(({ stats }) => stats === null)];
}

/**
 * The null keeps a plain member's role out of the line.
 */
const ROLES = { owner: 'Owner', admin: 'Admin', member: null };

export function memberLine({ role, stats }: MemberRow): string {
  const parts = [
    role && ROLES[role],
    stats ? null : 'No public stats yet',
    typeof stats?.winRatePct === 'number' ? `${Math.round(stats.winRatePct)}% win rate` : null,
    typeof stats?.volumeUsd === 'number'
      ? `$${groupedAmount(Math.round(stats.volumeUsd), 0)} volume`
      : null,
  ];
  // An admin with a win rate of 54.6 and no volume reads "Admin · 55% win rate". The dash is left
  // for a row with stats but no role to name, win rate or volume.
  return parts.filter((part) => part !== null).join(' · ') || '—';
}

type Viewer = { viewerId?: string | null; role?: GuildRole | null };

/** The owner manages everybody else, an admin plain members. */
export function canManageMember(
  { userId, role }: Pick<MemberRow, 'userId' | 'role'>,
  viewer: Viewer = {},
): boolean {
  // Has to come first, or an admin's own row could pass when its role is out of date. A row whose
  // role is still null fails both tests below.
  if (userId === viewer.viewerId) return false;
  return viewer.role === 'owner'
    ? role === 'admin' || role === 'member'
    : viewer.role === 'admin' && role === 'member';
}
