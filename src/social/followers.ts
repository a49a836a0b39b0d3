import { getProfileFollowers } from '../server/endpoints/accounts';
import type { Person } from '../server/records/people';
import { createReading } from '../ui/reading';

/** How a row names somebody: by their chosen name, with the handle under it when it says more. */
export function followerNames({ handle, displayName }: Person) {
  const chosen = displayName?.trim();
  const isOther = Boolean(chosen) && chosen?.toLowerCase() !== handle?.toLowerCase();
  return {
    name: (isOther && chosen) || handle || 'Trader',
    second: isOther && handle ? `@${handle}` : null,
  };
}

/** The people who follow one trader. */
export const followersReading = createReading('followers', (handle: string) =>
  getProfileFollowers(handle),
);
