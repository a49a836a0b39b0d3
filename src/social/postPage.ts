/*
 * Reads one post with its comments, and gives the steps that change them: adding, removing and
 * deleting a comment, and wording a failure. The functions that change a detail return a new one,
 * or the same object when there is nothing to change.
 */
import { ApiError, isGone } from '../server/apiError';
import { deletePostComment, getPostDetail } from '../server/endpoints/accounts';
import { socialRefusal } from '../server/failures';
import type { PostComment, PostDetail } from '../server/records/people';
import { createReading } from '../ui/reading';

/** One post with its author and comments. */
export const postReading = createReading('post', async (id: string): Promise<PostDetail> => {
  const detail = await getPostDetail(id);
  if (detail.post.id !== id) throw new Error('Another post came.');
  return detail;
});

/**
 * The count moves by `by` and isn't taken from the list's length. It stops at 0.
 */
const withComments = ({ post, ...rest }: PostDetail, comments: PostComment[], by: number) => ({
  ...rest,
  post: { ...post, commentCount: Math.max(0, post.commentCount + by) },
  comments,
});

/** Tried again, the comment may be one that is there already. */
export const withComment = (detail: PostDetail, comment: PostComment): PostDetail =>
  detail.comments.some(({ id }) => id === comment.id)
    ? detail
    : withComments(detail, [...detail.comments, comment], 1);

export function withoutComment(detail: PostDetail, commentId: string): PostDetail {
  // Answers to the removed comment stay, with a parent that can't be found any more.
  const left = detail.comments.filter(({ id }) => id !== commentId);
  return left.length === detail.comments.length ? detail : withComments(detail, left, -1);
}

/** Done as well when the comment was gone already. */
export async function deleteComment(viewerId: string, commentId: string): Promise<void> {
  try {
    const { deleted } = await deletePostComment(viewerId, commentId);
    // Thrown inside the `try`, it passes the check below and reaches the caller like any other
    // failure.
    if (!deleted) throw new Error('The server kept it.');
  } catch (error) {
    if (!isGone(error)) throw error;
  }
}

export const CONSENT_HINT = 'Turn on Public profile in Account settings to comment.';

export function sendFailure(error: unknown): string {
  if (error instanceof ApiError && error.code === 'CONSENT_REQUIRED') return CONSENT_HINT;
  // A refusal that has its own words is told in those; the general text is for the rest.
  return socialRefusal(error) ?? 'Could not post your comment. Try again.';
}
