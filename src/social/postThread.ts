/*
 * Carries out what the viewer does with comments: liking, answering, sending and deleting. Each
 * action runs under a key in the page's `exclusively`, so a second tap does nothing while the
 * first still waits. The state is read again after a wait, because a refresh or another action may
 * have changed it. Once a comment is sent or deleted, the counts are patched first and then told
 * to the feeds.
 */
import { ApiError } from '../server/apiError';
import type * as accounts from '../server/endpoints/accounts';
import { socialRefusal } from '../server/failures';
import type { PostComment } from '../server/records/people';
import type { LikeCue, PostState } from './postState';

export type ThreadCalls = Pick<
  typeof accounts,
  'likeComment' | 'unlikeComment' | 'addPostComment' | 'deletePostComment'
>;

export const CONSENT_HINT = 'Turn on Public profile in Account settings to comment.';

function sendFailure(error: unknown): string {
  if (error instanceof ApiError && error.code === 'CONSENT_REQUIRED') return CONSENT_HINT;
  return socialRefusal(error) ?? 'Could not post your comment. Try again.';
}

/**
 * Both status and code must fit, so a 404 with another code isn't taken for a deleted comment.
 */
const isGone = (error: unknown) =>
  error instanceof ApiError && error.status === 404 && error.code === 'NOT_FOUND';

/**
 * The keys carry the comment's id, so actions on different comments can run side by side.
 */
const likeOf = ({ id }: PostComment) => `comment:${id}`;
const deletionOf = ({ id }: PostComment) => `delete:${id}`;
const SEND = 'send';

/** What the viewer does with the comments under a post. */
export function createPostThread(calls: ThreadCalls, postId: string, page: PostState) {
  const { get, publish, exclusively, isRunning } = page;

  const countComments = (by: number) =>
    page.patchPost(({ commentCount }) => ({ commentCount: Math.max(0, commentCount + by) }));

  // Also waits for a like of this comment and for any sending, since the comment being sent may
  // answer this one.
  const canDelete = (comment: PostComment) =>
    comment.userId === get().viewerId &&
    comment.postId === postId &&
    ![deletionOf(comment), likeOf(comment), SEND].some(isRunning);

  return {
    canDelete,

    async toggleCommentLike(comment: PostComment, cue: LikeCue): Promise<void> {
      const { viewerId } = get();
      const { id } = comment;
      if (viewerId === null) return;
      // The first key is held during the like; the second is just checked, so no like starts on a
      // comment that is being deleted.
      await exclusively([likeOf(comment), deletionOf(comment)], () =>
        page.like({
          key: likeOf(comment),
          before: comment,
          // Patches the list as it is at that moment, so comments that came in while the like was
          // on its way are kept.
          apply: (like) =>
            page.patchComments((comments) =>
              comments.map((each) => (each.id === id ? { ...each, ...like } : each)),
            ),
          send: (wasLiked) => (wasLiked ? calls.unlikeComment : calls.likeComment)(viewerId, id),
          failure: 'Could not update your comment like. Try again.',
          cue,
        }),
      );
    },

    /** The next comment answers this one, or the post. Gives whether it may be written now. */
    beginReply(comment: PostComment | null): boolean {
      // An answer being sent keeps its target, and a comment that is being deleted can't become
      // one.
      if (get().sending || (comment && isRunning(deletionOf(comment)))) return false;
      publish({ replyTo: comment, sendError: null });
      return true;
    },

    /** Gives whether the comment was posted. */
    async send(typed: string): Promise<boolean> {
      const { viewerId, replyTo } = get();
      const body = typed.trim();
      if (viewerId === null || !body || (replyTo && isRunning(deletionOf(replyTo)))) return false;
      // Stays false when another sending holds the key, as the function below then never runs.
      let isSent = false;
      await exclusively([SEND], async () => {
        publish({ sending: true, sendError: null });
        try {
          const { comment } = await calls.addPostComment(viewerId, postId, body, replyTo?.id);
          // The server has the comment from here on, whether or not it has to be added to the
          // list.
          isSent = true;
          // Tried again, it may be the one that a refresh has brought already.
          if (!get().detail?.comments.some(({ id }) => id === comment.id)) {
            page.patchComments((comments) => [...comments, comment]);
            countComments(1);
          }
          // Not reached after a failure, so trying again still answers the same comment.
          publish({ replyTo: null });
          page.tellCounts();
        } catch (error) {
          publish({ sendError: sendFailure(error) });
        }
        publish({ sending: false });
      });
      return isSent;
    },

    async removeComment(comment: PostComment): Promise<void> {
      const { viewerId } = get();
      const { id } = comment;
      if (viewerId === null || !canDelete(comment)) return;
      // One key is enough here, because `canDelete` has just checked the others and nothing was
      // awaited since.
      await exclusively([deletionOf(comment)], async () => {
        publish({ error: null, deleting: new Set(get().deleting).add(id) });
        try {
          const { deleted } = await calls.deletePostComment(viewerId, id).catch((error) => {
            // A comment that is gone already is what the viewer wanted, so it goes on as a
            // deletion.
            if (isGone(error)) return { deleted: true };
            throw error;
          });
          if (!deleted) throw new Error('The server kept it.');
          page.patchComments((comments) => comments.filter((each) => each.id !== id));
          countComments(-1);
          const { replyTo } = get();
          // The viewer may have picked another comment to answer while this waited; that choice is
          // kept.
          publish({ replyTo: replyTo?.id === id ? null : replyTo, sendError: null });
          page.tellCounts();
        } catch {
          publish({ error: 'Could not delete your comment. Try again.' });
        }
        // Taken anew: if a second deletion began meanwhile, a set copied before the wait would
        // lose its id.
        const deleting = new Set(get().deleting);
        deleting.delete(id);
        publish({ deleting });
      });
    },
  };
}
