import { dateText, isSameYear } from '../../lib/dateText';
import { nameOf } from '../../people/personName';
import type { GuildMember } from '../../server/records/guilds';

export const SEARCH_MIN_CANDIDATES = 7;

export type TransferCandidate = {
  userId: string;
  name: string;
  role: 'admin' | 'member';
  joinedAt: string;
  avatarUrl: string | null;
};

/** Who may take a guild over from its owner. */
export const transferCandidates = (
  members: readonly GuildMember[],
  viewerId: string | null,
): TransferCandidate[] =>
  members
    .filter(({ userId, role }) => userId !== viewerId && role !== 'owner')
    .map(({ userId, role, profile, joinedAt }) => ({
      userId,
      name: nameOf(profile, 'member'),
      role: role === 'admin' ? 'admin' : 'member',
      joinedAt,
      avatarUrl: profile?.avatarUrl ?? null,
    }));

/** "joined Mar 4", with the year of an earlier one; null for a date that can't be read. */
export function joinedLabel(joinedAt: string, now: Date = new Date()): string | null {
  const day = dateText(joinedAt, isSameYear(joinedAt, now) ? 'Mar 4' : 'Mar 4, 2026');
  return day ? `joined ${day}` : null;
}
