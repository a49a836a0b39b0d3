/*
 * Reads the viewer's profile and weekly leaderboard and keeps what they tell per identity. `read`
 * starts both requests at once and returns a function that takes the replies in; each is merged as
 * it arrives, so neither waits for the other. `weeklyRank` turns the board into a rank and a share
 * of the field, or rejects it.
 */
import { lengthSent } from '../lib/reader';
import type { getLeaderboard, getProfile } from '../server/endpoints/accounts';
import type { InsightsProfile, WeeklyRank } from './insightsData';
import { orNothing } from './insightsReads';

type Board = Awaited<ReturnType<typeof getLeaderboard>>;
type Profile = Awaited<ReturnType<typeof getProfile>>;

/** Who the viewer is to others; what isn't known yet is missing. */
type Standing = { profile?: InsightsProfile; rank?: WeeklyRank | null };

type Calls = {
  getProfile: typeof getProfile;
  getLeaderboard: (window: '7d') => ReturnType<typeof getLeaderboard>;
};

/**
 * A blank handle trims to an empty string and falls through to the next name. Without an avatar
 * the key is left out.
 */
function standingProfile({ handle, displayName, avatarUrl }: Profile): InsightsProfile {
  const avatarUri = avatarUrl?.trim();
  return {
    handle: handle?.trim() || displayName?.trim() || 'trader',
    ...(avatarUri && { avatarUri }),
  };
}

const isPlace = (value: unknown): value is number =>
  typeof value === 'number' && Number.isSafeInteger(value) && value > 0;

/** Null for somebody without a rank; undefined when the board can't be relied on. */
export function weeklyRank(
  { timeframe, entries, viewer, total }: Board,
  userId: string,
): WeeklyRank | null | undefined {
  if (timeframe !== undefined && timeframe !== '7d') return undefined;
  // A place is counted by position further down, so a list with gaps or with an invalid rank would
  // give wrong places.
  if (entries.length < lengthSent(entries) || !entries.every(({ rank }) => isPlace(rank)))
    return undefined;
  const places = entries.flatMap((entry, at) => (entry.userId === userId ? [at] : []));
  const [place] = places;
  if (places.length > 1) return undefined;

  const knownTotal = isPlace(total) ? total : 0;
  // The viewer's own rank counts just beyond the listed entries and within the total, such as 120
  // with 50 entries of 400.
  const ofViewer =
    viewer?.userId === userId &&
    viewer.ranked !== false &&
    isPlace(viewer.rank) &&
    viewer.rank > entries.length &&
    knownTotal >= viewer.rank
      ? viewer.rank
      : null;
  // `n` is the rank the board states, while `standing` is the position in the list; the two may
  // differ.
  const standing = place === undefined ? ofViewer : place + 1;
  const n = place === undefined ? ofViewer : entries[place]?.rank;
  if (standing === null || !n) return null;
  // Rank 120 of 400 gives 30. Third of 1000 would round to 0 and is raised to 1.
  const among = knownTotal >= Math.max(standing, entries.length) ? knownTotal : entries.length;
  return { n, topPct: Math.max(1, Math.round((standing / among) * 100)) };
}

/** Name and rank as last read, for whoever is signed in. Nobody waits for them. */
export function createStandings({ getProfile, getLeaderboard }: Calls) {
  const held = new Map<string, Standing & { userId: string }>();

  function of(identity: string, userId: string): Standing {
    const standing = held.get(identity);
    return standing?.userId === userId ? standing : {};
  }

  return {
    of,
    forget: (identity: string) => void held.delete(identity),

    /** Starts the reads; what they tell counts for as long as the one who asked is there. */
    read(identity: string, userId: string) {
      const profile = orNothing(getProfile(userId));
      const board = orNothing(getLeaderboard('7d'));
      return (isLive: () => boolean, changed: () => void): void => {
        const learn = (news: Standing) => {
          if (!isLive()) return;
          // Looks up what is held at this moment, so the later reply keeps what the earlier one
          // brought.
          held.set(identity, { ...of(identity, userId), ...news, userId });
          changed();
        };
        void profile.then((reply) => reply && learn({ profile: standingProfile(reply) }));
        void board.then((reply) => {
          const rank = reply ? weeklyRank(reply, userId) : undefined;
          // Null is stored as having no rank; undefined leaves the last known rank in place.
          if (rank !== undefined) learn({ rank });
        });
      };
    },
  };
}

export type Standings = ReturnType<typeof createStandings>;
