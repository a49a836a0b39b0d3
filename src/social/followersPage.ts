/*
 * Holds the state of one trader's followers page: a cached list shows at once, a read replaces it,
 * and follows made here or elsewhere are worked into it. A new list goes through `show`, which
 * saves it and then tells the listeners. Reads and follows may overlap, so `follows` and `busy`
 * decide whether a read's answer about whom the viewer follows can be used. Changes from elsewhere
 * arrive once `open` has subscribed.
 */
import { createListeners } from '../lib/listeners';
import { singleFlight } from '../lib/singleFlight';
import { type FollowChange, publishFollow, subscribeFollow } from '../people/feed/followChannel';
import { ApiError } from '../server/apiError';
import type * as accounts from '../server/endpoints/accounts';
import type { Person } from '../server/records/people';
import {
  dropFollowers,
  type FollowersSnapshot,
  readFollowers,
  saveFollowers,
} from './followersCache';

type Calls = Pick<
  typeof accounts,
  'getMe' | 'getProfileFollowers' | 'getFollowing' | 'followUser' | 'unfollowUser'
>;

export type FollowersState = {
  snapshot: FollowersSnapshot | null;
  /**
   * 'unavailable' comes with an empty snapshot; 'failed' can stand beside a list that is still
   * shown.
   */
  error: 'unavailable' | 'failed' | null;
  /** People whose follow is on its way. */
  busy: ReadonlySet<string>;
  /**
   * Stays through the read that follows a failure, and goes with the next toggle.
   */
  message: string | null;
};

/** How a row names somebody: by their chosen name, with the handle under it when it says more. */
export function followerNames({ handle, displayName }: Person) {
  const chosen = displayName?.trim();
  // Compared without case: ' ANN ' beside the handle 'ann' says nothing more, so the row shows
  // 'ann' alone.
  const isOther = Boolean(chosen) && chosen?.toLowerCase() !== handle?.toLowerCase();
  return {
    name: (isOther && chosen) || handle || 'Trader',
    second: isOther && handle ? `@${handle}` : null,
  };
}

/**
 * The status isn't enough: a 404 with another code, such as HTTP_404, is a failure that leaves the
 * list in place.
 */
const isClosed = (error: unknown) =>
  error instanceof ApiError && error.status === 404 && error.code === 'NOT_FOUND';

/** The people who follow one trader. `key` names the cached list that is shown at once. */
export function createFollowersPage(calls: Calls, handle: string, key: string) {
  const changed = createListeners();
  let state: FollowersState = {
    snapshot: readFollowers(key),
    error: null,
    busy: new Set(),
    message: null,
  };
  /** Grows as a follow starts and ends: a list read meanwhile may not know of it. */
  let follows = 0;

  function publish(change: Partial<FollowersState>): void {
    state = { ...state, ...change };
    changed.emit();
  }

  function show(snapshot: FollowersSnapshot): void {
    saveFollowers(key, snapshot);
    publish({ snapshot });
  }

  // A failure here gives null, so the followers still show, but nobody can be followed or
  // unfollowed from them. When `getMe` itself fails, `read` fails too, as it waits for the same
  // promise.
  async function readFollowing(me: ReturnType<Calls['getMe']>): Promise<Set<string> | null> {
    try {
      const { following } = await calls.getFollowing((await me).userId);
      return new Set(following.map(({ userId }) => userId));
    } catch {
      return null;
    }
  }

  const read = singleFlight(async () => {
    const before = follows;
    try {
      const me = calls.getMe();
      const [{ userId: viewerId }, { followers, hasMore }, fetched] = await Promise.all([
        me,
        calls.getProfileFollowers(handle),
        readFollowing(me),
      ]);
      const shown = state.snapshot?.viewerId === viewerId ? state.snapshot : null;
      // `busy` tells of a follow that began before this read and still runs; the counter tells of
      // one that began or ended during it. In both cases the fetched set may be older than the one
      // shown.
      const isNewer = shown !== null && (follows !== before || state.busy.size > 0);
      const following = isNewer ? shown.following : fetched;
      show({ viewerId, followers, hasMore, following });
      publish({ error: null });
    } catch (error) {
      if (isClosed(error)) {
        // Dropped from the cache as well, or the next visit would show the list again.
        dropFollowers(key);
        publish({ snapshot: null, error: 'unavailable' });
      } else {
        publish({ error: 'failed' });
      }
    }
  });

  function applyFollow({ viewerId, targetId, following }: FollowChange): void {
    const { snapshot } = state;
    if (!snapshot?.following || snapshot.viewerId !== viewerId) return;
    // A toggle applies its change and then publishes it, so an open page hears of it twice; the
    // second time ends here.
    if (snapshot.following.has(targetId) === following) return;
    follows += 1;
    // A copy, since the set is shared with the cache and with whoever holds the earlier state.
    const next = new Set(snapshot.following);
    if (following) next.add(targetId);
    else next.delete(targetId);
    show({ ...snapshot, following: next });
  }

  function setBusy(userId: string, isBusy: boolean): void {
    follows += 1;
    const busy = new Set(state.busy);
    if (isBusy) busy.add(userId);
    else busy.delete(userId);
    publish({ busy });
  }

  return {
    subscribe: changed.add,
    state: () => state,
    open: () => subscribeFollow(applyFollow),
    read,

    retry(): void {
      publish({ error: null });
      void read();
    },

    async toggle(person: Person): Promise<void> {
      const { snapshot, busy } = state;
      const { userId } = person;
      // Without a known following set there is no telling which way to toggle. The viewer's own
      // row and one that is busy are left alone.
      if (!snapshot?.following || snapshot.viewerId === userId || busy.has(userId)) return;
      const { viewerId } = snapshot;
      const isFollowed = snapshot.following.has(userId);
      setBusy(userId, true);
      publish({ message: null });
      let hasFailed = false;
      try {
        // The account may have changed since the list was read, and `isFollowed` holds for that
        // viewer alone.
        if ((await calls.getMe()).userId !== viewerId) throw new Error('Another account.');
        await (isFollowed ? calls.unfollowUser : calls.followUser)(viewerId, userId);
        const change = { viewerId, targetId: userId, following: !isFollowed };
        // Applied directly too, since a page that isn't open doesn't hear the channel.
        applyFollow(change);
        publishFollow(change);
      } catch {
        hasFailed = true;
        const verb = isFollowed ? 'unfollow' : 'follow';
        publish({ message: `Could not ${verb} ${followerNames(person).name}. Please try again.` });
      }
      // Comes before the read below, which would otherwise find this person busy and keep the
      // shown set instead of the server's.
      setBusy(userId, false);
      if (hasFailed) await read();
    },
  };
}

export type FollowersPage = ReturnType<typeof createFollowersPage>;
