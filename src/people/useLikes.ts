/*
 * Joins the like store to the server calls and the signed-in identity, and lets components read it
 * through useLikes.
 */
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
import { createLikes, type Likeable, type Likes, type ShownLikes } from './likes';

export const likes: Likes = createLikes({
  now: () => Date.now(),
  // A function, so the identity is asked for when needed and not fixed when the module loads.
  identity: () => getSignedIn().identity,
  likePost,
  unlikePost,
  likeComment,
  unlikeComment,
  ensureTradePost,
  ensureFeedTradePost,
});

/** `readAt`: when the reading began that brought the item. */
export const useLikes = (item: Likeable, readAt: number): ShownLikes =>
  useShown(likes.subscribe, () => likes.of(item, readAt));
