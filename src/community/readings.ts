/*
 * Defines the readings of the community tab over the server's endpoints, each unwrapping the
 * answer to the list or record that is drawn. Their argument says whose or which data is meant: a
 * user id, a leaderboard window, a query, or the constant 'all' where the answer takes no
 * argument. `useOwnReading` puts the viewer's account in front of those that need a user id.
 */
import { viewer } from '../people/ownAccount';
import {
  getFeed,
  getFollowStats,
  getGlobalFeed,
  getLeaderboard,
  getReferrals,
  getSuggestedFollows,
  searchUsers,
} from '../server/endpoints/accounts';
import { getStoryFeed } from '../server/endpoints/stories';
import { createReading, type Reading } from '../ui/reading';
import { useReading } from '../ui/useReading';

/** Who comes back sooner finds the tab as it was. */
const AWHILE = { freshMs: 30_000 };

export const publicFeed = createReading(
  'public feed',
  async (_: 'all') => (await getGlobalFeed()).items,
  { ...AWHILE, ofMoney: true },
);
export const followingFeed = createReading(
  'following feed',
  async (userId: string) => (await getFeed(userId)).items,
  AWHILE,
);
export const followStats = createReading(
  'follow stats',
  (userId: string) => getFollowStats(userId),
  AWHILE,
);
export const suggestions = createReading(
  'suggested follows',
  async (userId: string) => (await getSuggestedFollows(userId)).suggestions,
  AWHILE,
);
export const storyRow = createReading(
  'story row',
  async (_: 'all') => (await getStoryFeed()).authors,
  AWHILE,
);
export const leaderboard = createReading(
  'leaderboard',
  (window: string) => getLeaderboard(window, { preview: true }),
  AWHILE,
);
export const referrals = createReading(
  'referrals',
  async (userId: string) => (await getReferrals(userId)).referrals,
  AWHILE,
);
/**
 * The one reading here that sets no time of freshness.
 */
export const foundPeople = createReading(
  'found people',
  async (query: string) => (await searchUsers(query)).users,
);

export const couldNotLoad = (what: string) =>
  `Could not load ${what}. Check your connection and try again.`;

/** What belongs to the viewer. As long as they are unknown, it is their account that is read. */
export function useOwnReading<Value>(reading: Reading<string, Value>) {
  // Both hooks run on every draw, as React demands. The second is given `null` until the account
  // has supplied an id.
  const account = useReading(viewer, 'me');
  const viewerId = account.value?.userId ?? null;
  const own = useReading(reading, viewerId);
  // Without an id the account's own state is passed on, so its waiting or failure is what the
  // caller sees. Its value is taken out, because it is an account and not a `Value`.
  return viewerId === null ? { ...account, value: undefined, viewerId } : { ...own, viewerId };
}
