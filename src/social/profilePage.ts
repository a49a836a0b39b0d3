import { readFollowing } from '../people/following';
import { readViewerId } from '../people/ownAccount';
import { getPublicProfile } from '../server/endpoints/accounts';
import type { PublicProfile } from '../server/records/people';
import { createReading } from '../ui/reading';

type LoadedProfile = {
  profile: PublicProfile;
  viewerId: string;
  /** Null while unknown, and for the viewer's own profile. */
  follows: boolean | null;
};

/** One trader's public profile as the viewer sees it. */
export const profileReading = createReading(
  'public profile',
  async (handle: string, signal): Promise<LoadedProfile> => {
    const [viewerId, profile] = await Promise.all([readViewerId(signal), getPublicProfile(handle)]);
    const isOwn = viewerId === profile.userId;
    const following = isOwn ? null : await readFollowing(viewerId).catch(() => null);
    return { profile, viewerId, follows: following?.has(profile.userId) ?? null };
  },
  { ofMoney: true },
);
