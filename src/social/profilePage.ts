import { createListeners } from '../lib/listeners';
import { singleFlight } from '../lib/singleFlight';
import { type FollowChange, publishFollow, subscribeFollow } from '../people/feed/followChannel';
import { ApiError } from '../server/apiError';
import type * as accounts from '../server/endpoints/accounts';
import type { PublicProfile } from '../server/records/people';

type Calls = Pick<
  typeof accounts,
  'getMe' | 'getPublicProfile' | 'getFollowing' | 'followUser' | 'unfollowUser'
>;

export type LoadedProfile = {
  profile: PublicProfile;
  viewerId: string;
  /** Null while unknown, and for the viewer's own profile. */
  follows: boolean | null;
};

export type ProfilePageState = {
  loaded: LoadedProfile | null;
  isPrivate: boolean;
  /** What went wrong, with a way to try again. */
  message: string | null;
  changingFollow: boolean;
  refreshing: boolean;
};

const isNotFound = (error: unknown) => error instanceof ApiError && error.status === 404;

/** One trader's public profile as one viewer sees it. */
export function createProfilePage(calls: Calls, handle: string) {
  const changed = createListeners();
  let state: ProfilePageState = {
    loaded: null,
    isPrivate: false,
    message: null,
    changingFollow: false,
    refreshing: false,
  };

  function publish(change: Partial<ProfilePageState>): void {
    state = { ...state, ...change };
    changed.emit();
  }

  async function readFollows(viewerId: string, userId: string): Promise<boolean | null> {
    if (viewerId === userId) return null;
    try {
      const { following } = await calls.getFollowing(viewerId);
      return following.some((person) => person.userId === userId);
    } catch {
      publish({ message: 'Following status could not be loaded. Retry to update it.' });
      return null;
    }
  }

  const read = singleFlight(async () => {
    publish({ message: null, isPrivate: false });
    try {
      const [{ userId: viewerId }, profile] = await Promise.all([
        calls.getMe(),
        calls.getPublicProfile(handle),
      ]);
      const follows = await readFollows(viewerId, profile.userId);
      publish({ loaded: { profile, viewerId, follows } });
    } catch (error) {
      const isPrivate = isNotFound(error);
      const message = isPrivate ? null : 'This profile could not be loaded. Please try again.';
      publish({ loaded: null, isPrivate, message });
    }
  });

  /** Does nothing to a profile that knows of it already. */
  function applyFollow({ viewerId, targetId, following }: FollowChange): void {
    const { loaded } = state;
    if (loaded?.viewerId !== viewerId || loaded.profile.userId !== targetId) return;
    if (loaded.follows === null || loaded.follows === following) return;
    const { profile } = loaded;
    const followers = Math.max(0, (profile.followers ?? 0) + (following ? 1 : -1));
    publish({ loaded: { ...loaded, follows: following, profile: { ...profile, followers } } });
  }

  return {
    subscribe: changed.add,
    state: () => state,

    open(): () => void {
      void read();
      return subscribeFollow(applyFollow);
    },

    /** `others` are read along with it. */
    async refresh(others?: () => Promise<unknown>): Promise<void> {
      if (state.refreshing || state.changingFollow) return;
      publish({ refreshing: true });
      await Promise.allSettled([read(), others?.()]);
      publish({ refreshing: false });
    },

    /** The button changes once the server has confirmed it. */
    async toggleFollow(): Promise<void> {
      const { loaded, changingFollow, refreshing } = state;
      if (!loaded || loaded.follows === null || changingFollow || refreshing) return;
      const { follows, viewerId, profile } = loaded;
      publish({ changingFollow: true, message: null });
      try {
        if ((await calls.getMe()).userId !== viewerId) throw new Error('Another account.');
        await (follows ? calls.unfollowUser : calls.followUser)(viewerId, profile.userId);
        // Heard here as well.
        publishFollow({ viewerId, targetId: profile.userId, following: !follows });
      } catch {
        publish({
          loaded: state.loaded && { ...state.loaded, follows: null },
          message:
            'We could not confirm your following preference. Retry loading this profile before trying again.',
        });
      }
      publish({ changingFollow: false });
    },
  };
}
