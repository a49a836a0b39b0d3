import { createListeners } from '../../lib/listeners';

/** What a viewer's like or comment has made of a post's counts. */
export type PostCounts = {
  viewerId: string;
  postId: string;
  likes: number;
  replies: number;
  liked: boolean;
};

const changed = createListeners<PostCounts>();

/** Tells every list that shows the post, so that a like made on one screen stands on all. */
export const publishPostCounts = changed.emit;
export const subscribePostCounts = changed.add;
