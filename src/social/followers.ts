import { isGone } from '../server/apiError';
import { getProfileFollowers } from '../server/endpoints/accounts';
import type { Person } from '../server/records/people';
import { createReading } from '../ui/reading';
import {
  dropFollowers,
  type FollowersSnapshot,
  readFollowers,
  saveFollowers,
} from './followersCache';

/** How a row names somebody: by their chosen name, with the handle under it when it says more. */
export function followerNames({ handle, displayName }: Person) {
  const chosen = displayName?.trim();
  const isOther = Boolean(chosen) && chosen?.toLowerCase() !== handle?.toLowerCase();
  return {
    name: (isOther && chosen) || handle || 'Trader',
    second: isOther && handle ? `@${handle}` : null,
  };
}

/** The people who follow one trader; `key` names the list that is remembered from last time. */
export const followersReading = createReading(
  'followers',
  async ({ handle, key }: { handle: string; key: string }): Promise<FollowersSnapshot> => {
    try {
      const snapshot = await getProfileFollowers(handle);
      saveFollowers(key, snapshot);
      return snapshot;
    } catch (error) {
      if (isGone(error)) dropFollowers(key);
      throw error;
    }
  },
  {
    known({ key }) {
      const value = readFollowers(key);
      return value && { value, readAt: 0 };
    },
  },
);
