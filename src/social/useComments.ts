/*
 * Keeps the comment being written under a post, sends it, and deletes comments on request. The
 * words, their target, the draft and the state of sending live in a writing looked up by post,
 * which React reads through a subscription; deletions under way are the component's own state.
 * Sending and deleting both run inside the page's `attempt`, and what succeeds passes through
 * `change`, which brings the reply count and the held post up to date together.
 */
import { useCallback, useRef, useState, useSyncExternalStore } from 'react';
import type { TextInput } from 'react-native';
import { createState } from '../lib/state';
import { likes } from '../people/useLikes';
import { showDialog } from '../platform/dialogs';
import { isGone } from '../server/apiError';
import { type Draft, newDraft } from '../server/draft';
import { addPostComment } from '../server/endpoints/accounts';
import type { PostComment, PostDetail } from '../server/records/people';
import { useLatest } from '../ui/useLatest';
import { createWriting, useWriting } from '../ui/writing';
import { deleteComment, postReading, sendFailure, withComment, withoutComment } from './postPage';
import type { PostPage } from './usePostPage';

type Written = {
  text: string;
  /** What the comment answers; null when that is the post. */
  replyTo: PostComment | null;
};
type Writing = Written & { draft: Draft; sending: boolean; sendError: string | null };

/**
 * The second function picks out writings whose text is on its way or has failed to go. Words
 * merely typed don't count, nor does an empty text.
 */
const comments = createWriting(
  () =>
    createState<Writing>({
      text: '',
      replyTo: null,
      draft: newDraft(),
      sending: false,
      sendError: null,
    }),
  ({ get }) => get().text !== '' && (get().sending || get().sendError !== null),
);

/** What the viewer writes under a post, and deletes there. */
export function useComments(postId: string, { viewerId, detail, attempt }: PostPage) {
  const field = useRef<TextInput>(null);
  const writing = useWriting(comments, postId);
  const { text, replyTo, sending, sendError } = useSyncExternalStore(
    writing.subscribe,
    writing.get,
    writing.get,
  );
  const [deleting, setDeleting] = useState<ReadonlySet<string>>(new Set());
  const latest = useLatest({ viewerId, detail, deleting });

  /** Other words, or the same in answer to something else, are another draft. */
  const write = useCallback(
    (change: Partial<Written>) => {
      // Compared after trimming, since the trimmed text is what gets sent: "hi" and "hi " keep one
      // draft, while "hi!" or another target starts a new one. A plain retry therefore carries the
      // draft of the failed try.
      const before = writing.get();
      const after = { ...before, ...change };
      const isSame =
        after.text.trim() === before.text.trim() && after.replyTo?.id === before.replyTo?.id;
      writing.set({ ...change, draft: isSame ? before.draft : newDraft() });
    },
    [writing],
  );

  const beginReply = useCallback(
    (comment: PostComment | null) => {
      // The target is fixed while a send is running, and a comment on its way out can't be
      // answered. Null passes the second test and turns the writing back to the post.
      const isDeleting = comment && latest.current.deleting.has(comment.id);
      if (writing.get().sending || isDeleting) return;
      write({ replyTo: comment });
      writing.set({ sendError: null });
      field.current?.focus();
    },
    [latest, writing, write],
  );

  /** Shows the change here, and the new count wherever the post is listed. */
  const change = useCallback(
    (update: (detail: PostDetail) => PostDetail) => {
      const { detail } = latest.current;
      if (!detail) return;
      // `update` runs here for the count and is then handed on to the reading, so it must be free
      // of side effects.
      const { id, commentCount } = update(detail).post;
      likes.countReplies(id, commentCount);
      postReading.change(update, id);
    },
    [latest],
  );

  /** Gives whether the comment was posted. */
  async function send(): Promise<boolean> {
    // Read from the store and not from the render: `attempt` starts its work at once, so a second
    // press finds `sending` set even before the screen is drawn again.
    const { text, replyTo, draft, sending } = writing.get();
    const body = text.trim();
    if (!viewerId || !detail || !body || sending) return false;
    let isSent = false;
    await attempt(async () => {
      writing.set({ sending: true, sendError: null });
      try {
        const { comment } = await addPostComment(
          viewerId,
          detail.post.id,
          body,
          replyTo?.id,
          draft,
        );
        isSent = true;
        // The comment is put on the page before the field is emptied. Emptying it also brings a
        // new draft, so the next comment can't go out under this one's.
        change((held) => withComment(held, comment));
        write({ text: '', replyTo: null });
      } catch (error) {
        if (isGone(error)) {
          // What it answers has been deleted: the next try is a comment of its own.
          write({ replyTo: null });
          void postReading.expire(postId);
        }
        // The text stays in the field for another try.
        writing.set({ sendError: sendFailure(error) });
      }
      writing.set({ sending: false });
      // The page's own error stays empty: a failed send is told through `sendError`.
      return null;
    });
    return isSent;
  }

  const confirmDelete = useCallback(
    (comment: PostComment) => {
      const { id } = comment;
      // Asked before the dialog opens and again once Delete is pressed, because a send, a like or
      // another deletion may have begun in between.
      const canDelete = () => {
        const isBusy = latest.current.deleting.has(id) || likes.of({ comment }, 0).busy;
        return !writing.get().sending && !isBusy;
      };

      const removeComment = () =>
        attempt(async () => {
          const { viewerId } = latest.current;
          if (!viewerId || !canDelete()) return null;
          // A new set each time, as React skips an update that gives it the same object.
          setDeleting((before) => new Set(before).add(id));
          try {
            await deleteComment(viewerId, id);
            change((held) => withoutComment(held, id));
            // Words that answered the deleted comment are kept, and now answer the post.
            if (writing.get().replyTo?.id === id) write({ replyTo: null });
            writing.set({ sendError: null });
            return null;
          } catch {
            // `attempt` shows this as the page's error.
            return 'Could not delete your comment. Try again.';
          } finally {
            setDeleting((before) => new Set([...before].filter((each) => each !== id)));
          }
        });

      if (!canDelete()) return;
      showDialog({
        title: `Delete ${comment.parentCommentId ? 'reply' : 'comment'}?`,
        message: 'Your message will be removed. Replies to it will remain.',
        buttons: [
          { text: 'Cancel', style: 'cancel' },
          { text: 'Delete', style: 'destructive', onPress: () => void removeComment() },
        ],
      });
    },
    [attempt, change, latest, writing, write],
  );

  return {
    field,
    text,
    write: (text: string) => write({ text }),
    replyTo,
    sending,
    sendError,
    deleting,
    beginReply,
    send,
    confirmDelete,
  };
}

export type Comments = ReturnType<typeof useComments>;
