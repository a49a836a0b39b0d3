import { joinChannel } from '../lib/joinChannel';
import {
  ensureFeedTradePost,
  ensureTradePost,
  likeComment,
  likePost,
  unlikeComment,
  unlikePost,
} from '../server/endpoints/accounts';
import { getSignedIn } from '../session/signedIn';
import { useShown } from '../ui/useShown';
import { type PostCounts, publishPostCounts, subscribePostCounts } from './feed/postCounts';
import { createLikes, type Likeable, type Likes, type ShownLikes } from './likes';

const tellPostCounts = joinChannel<PostCounts>(
  { publish: publishPostCounts, subscribe: subscribePostCounts },
  (counts) => likes.hear(counts),
);

export const likes: Likes = createLikes({
  now: Date.now,
  identity: () => getSignedIn().identity,
  likePost,
  unlikePost,
  likeComment,
  unlikeComment,
  ensureTradePost,
  ensureFeedTradePost,
  onPostLiked: tellPostCounts,
});

/** `readAt`: when the reading began that brought the item. */
export const useLikes = (item: Likeable, readAt: number): ShownLikes =>
  useShown(likes.subscribe, () => likes.of(item, readAt));
