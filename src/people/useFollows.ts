/*
 * Joins the follow store to the server calls, the session and the channel that tells of follows.
 * The store's own changes go out through onFollow, and those made elsewhere come in through
 * hearOfOwn, if they are the viewer's. Both hooks read the store and follow its changes through
 * useShown.
 */
import { followUser, unfollowUser } from '../server/endpoints/accounts';
import { getSignedIn } from '../session/signedIn';
import { useShown } from '../ui/useShown';
import { type FollowChange, publishFollow, subscribeFollow } from './feed/followChannel';
import { createFollows, type Follows, type ServedFollow, type ShownFollow } from './follows';
import { readViewerId } from './ownAccount';

/** The viewer's own follow while the other screens are told of it. */
let telling: FollowChange | null = null;

export const follows: Follows = createFollows({
  now: () => Date.now(),
  identity: () => getSignedIn().identity,
  followUser,
  unfollowUser,
  onFollow(change) {
    telling = change;
    publishFollow(change);
    telling = null;
  },
});

async function hearOfOwn(change: FollowChange): Promise<void> {
  // Has to come before the first await, since the mark is cleared as soon as publishing returns.
  if (change === telling) return;
  const viewerId = await readViewerId().catch(() => null);
  if (change.viewerId === viewerId) follows.hear(change);
}
subscribeFollow((change) => void hearOfOwn(change));

export const useFollow = (userId: string, served: ServedFollow): ShownFollow =>
  useShown(follows.subscribe, () => follows.of(userId, served));

export const useFollowingCount = (served: number, readAt: number): number =>
  useShown(follows.subscribe, () => follows.countOf(served, readAt));
