import { followUser, unfollowUser } from '../server/endpoints/accounts';
import { getSignedIn } from '../session/signedIn';
import { useShown } from '../ui/useShown';
import { publishFollow, subscribeFollow } from './feed/followChannel';
import { createFollows, type Follows, type ServedFollow, type ShownFollow } from './follows';

export const follows: Follows = createFollows({
  now: () => Date.now(),
  identity: () => getSignedIn().identity,
  followUser,
  unfollowUser,
  onFollow: publishFollow,
});

subscribeFollow(follows.hear);

export const useFollow = (userId: string, served: ServedFollow): ShownFollow =>
  useShown(follows.subscribe, () => follows.of(userId, served));

export const useFollowingCount = (served: number, readAt: number): number =>
  useShown(follows.subscribe, () => follows.countOf(served, readAt));
