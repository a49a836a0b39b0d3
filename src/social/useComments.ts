import { useCallback, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { likes } from '../people/useLikes';
import { showDialog } from '../platform/dialogs';
import type { Draft } from '../server/draft';
import { addPostComment } from '../server/endpoints/accounts';
import type { PostComment, PostDetail } from '../server/records/people';
import { useLatest } from '../ui/useLatest';
import { deleteComment, postReading, sendFailure, withComment, withoutComment } from './postPage';
import type { PostPage } from './usePostPage';

/** What the viewer writes under a post, and deletes there. */
export function useComments({ viewerId, detail, attempt }: PostPage) {
  const field = useRef<TextInput>(null);
  /** What the next comment answers; null when that is the post. */
  const [replyTo, setReplyTo] = useState<PostComment | null>(null);
  const [sending, setSending] = useState(false);
  const [sendError, setSendError] = useState<string | null>(null);
  const [deleting, setDeleting] = useState<ReadonlySet<string>>(new Set());
  const latest = useLatest({ viewerId, detail, sending, deleting });

  const beginReply = useCallback(
    (comment: PostComment | null) => {
      const { sending, deleting } = latest.current;
      if (sending || (comment && deleting.has(comment.id))) return;
      setReplyTo(comment);
      setSendError(null);
      field.current?.focus();
    },
    [latest],
  );

  /** Shows the change here, and the new count wherever the post is listed. */
  const change = useCallback(
    (update: (detail: PostDetail) => PostDetail) => {
      const { detail } = latest.current;
      if (!detail) return;
      const { id, commentCount } = update(detail).post;
      likes.countReplies(id, commentCount);
      postReading.change(update, id);
    },
    [latest],
  );

  /** Gives whether the comment was posted. */
  async function send(typed: string, draft: Draft): Promise<boolean> {
    const body = typed.trim();
    if (!viewerId || !detail || !body || latest.current.sending) return false;
    let isSent = false;
    await attempt(async () => {
      setSending(true);
      setSendError(null);
      try {
        const { comment } = await addPostComment(
          viewerId,
          detail.post.id,
          body,
          replyTo?.id,
          draft,
        );
        isSent = true;
        change((held) => withComment(held, comment));
        setReplyTo(null);
      } catch (error) {
        setSendError(sendFailure(error));
      }
      setSending(false);
      return null;
    });
    return isSent;
  }

  const confirmDelete = useCallback(
    (comment: PostComment) => {
      const { id } = comment;
      const canDelete = () => {
        const { sending, deleting } = latest.current;
        return !sending && !deleting.has(id) && !likes.of({ comment }, 0).busy;
      };

      const removeComment = () =>
        attempt(async () => {
          const { viewerId } = latest.current;
          if (!viewerId || !canDelete()) return null;
          setDeleting((before) => new Set(before).add(id));
          try {
            await deleteComment(viewerId, id);
            change((held) => withoutComment(held, id));
            setReplyTo((target) => (target?.id === id ? null : target));
            setSendError(null);
            return null;
          } catch {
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
    [attempt, change, latest],
  );

  return { field, replyTo, sending, sendError, deleting, beginReply, send, confirmDelete };
}

export type Comments = ReturnType<typeof useComments>;
