import { isGone } from '../server/apiError';
import { getProfileFollowers } from '../server/endpoints/accounts';
import type { Person } from '../server/records/people';
import { getSignedIn } from '../session/signedIn';
import { createReading } from '../ui/reading';
import { dropFollowers, followersKey, readFollowers, saveFollowers } from './followersCache';

/** How a row names somebody: by their chosen name, with the handle under it when it says more. */
export function followerNames({ handle, displayName }: Person) {
  const chosen = displayName?.trim();
  const isOther = Boolean(chosen) && chosen?.toLowerCase() !== handle?.toLowerCase();
  return {
    name: (isOther && chosen) || handle || 'Trader',
    second: isOther && handle ? `@${handle}` : null,
  };
}

const keyOf = (handle: string) => followersKey(getSignedIn().identity, handle);

/** The people who follow one trader, whose handle a link may write in other letters. */
export const followersReading = createReading(
  'followers',
  async (handle: string) => {
    const key = keyOf(handle);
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
    known(handle) {
      const value = readFollowers(keyOf(handle));
      return value && { value, readAt: 0 };
    },
  },
);
