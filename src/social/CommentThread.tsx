import { router } from 'expo-router';
import { type ComponentProps, memo } from 'react';
import { StyleSheet } from 'react-native';
import { sameValue } from '../lib/sameValue';
import { relAge } from '../markets/relAge';
import { profileOpener } from '../people/feed/profileOpener';
import { useModerationSlot } from '../people/moderationSlot';
import { rewardTierBadge } from '../people/rewardTier';
import { useLikes } from '../people/useLikes';
import type { PostComment, PostDetail } from '../server/records/people';
import { NearRows } from '../ui/NearRows';
import { Notice } from '../ui/Notice';
import { CommentCard } from './CommentCard';
import { authorName, commentReplyProps } from './postText';
import type { Comments } from './useComments';
import type { PostPage } from './usePostPage';

type Props = {
  page: PostPage;
  comments: Comments;
  detail: PostDetail;
  rows: Pick<ComponentProps<typeof NearRows>, 'gap' | 'scrollY' | 'ref'>;
};

export function CommentThread({ page, comments: thread, detail, rows }: Props) {
  const { isBlocked } = useModerationSlot();
  const { post, author, comments } = detail;
  const { viewerId, readAt, toggleLike, sharePost } = page;
  const { deleting, beginReply, confirmDelete } = thread;
  if (comments.length === 0) {
    return <Notice title="No replies yet" text="Be the first to weigh in." />;
  }
  return (
    <NearRows
      {...rows}
      items={comments.filter(({ userId }) => !isBlocked(userId))}
      keyOf={({ id }) => id}
      renderRow={(comment) => (
        <Comment
          comment={comment}
          answers={commentReplyProps(comment, comments, { userId: post.userId, author })}
          replies={comments.filter(({ parentCommentId }) => parentCommentId === comment.id).length}
          deleting={deleting.has(comment.id)}
          {...{ viewerId, readAt, toggleLike, sharePost, beginReply, confirmDelete }}
        />
      )}
    />
  );
}

type CommentProps = Pick<PostPage, 'viewerId' | 'readAt' | 'toggleLike' | 'sharePost'> &
  Pick<Comments, 'beginReply' | 'confirmDelete'> & {
    comment: PostComment;
    answers: ReturnType<typeof commentReplyProps>;
    replies: number;
    deleting: boolean;
  };

/** Drawn again only for what it shows. */
const Comment = memo(function Comment(props: CommentProps) {
  const { comment, answers, replies, deleting, viewerId, readAt } = props;
  const { id, userId, author, body, parentCommentId } = comment;
  const { liked, likes, feedback } = useLikes({ comment }, readAt);
  const name = authorName(author);
  return (
    <CommentCard
      {...answers}
      handle={name}
      avatarUri={author?.avatarUrl || undefined}
      badge={rewardTierBadge(author)}
      body={body}
      age={relAge(comment.createdAt)}
      likes={likes}
      liked={liked}
      likeFeedback={feedback}
      replies={replies}
      onLike={() => props.toggleLike({ comment })}
      onReply={() => props.beginReply(comment)}
      onShare={() => props.sharePost(body)}
      onOpenAuthor={profileOpener(router, { userId, handle: author?.handle }, viewerId)}
      onDelete={userId === viewerId ? () => props.confirmDelete(comment) : undefined}
      deleting={deleting}
      moderation={{
        subjectType: 'comment',
        subjectId: id,
        authorId: userId,
        authorName: name,
        label: 'comment',
      }}
      style={parentCommentId ? styles.reply : undefined}
    />
  );
}, sameValue);

const styles = StyleSheet.create({ reply: { marginLeft: 16 } });
