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
  const date = new Date(joinedAt);
  if (Number.isNaN(date.getTime())) return null;
  const isThisYear = date.getFullYear() === now.getFullYear();
  const year = isThisYear ? undefined : 'numeric';
  return `joined ${date.toLocaleDateString([], { month: 'short', day: 'numeric', year })}`;
}
