import { router } from 'expo-router';
import { StyleSheet } from 'react-native';
import { relAge } from '../markets/relAge';
import { profileOpener } from '../people/feed/profileOpener';
import { rewardTierBadge } from '../people/rewardTier';
import { showDialog } from '../platform/dialogs';
import type { PostComment } from '../server/records/people';
import { Notice } from '../ui/Notice';
import { CommentCard } from './CommentCard';
import type { PostCardProps } from './PostCard';
import type { PostPage } from './postPage';
import { authorName, commentReplyProps } from './postText';

export function CommentThread({ page, state, detail, events, cue, reply }: PostCardProps) {
  const { post, author: postAuthor, comments } = detail;
  const { viewerId, deleting } = state;
  if (comments.length === 0) {
    return <Notice title="No replies yet" text="Be the first to weigh in." />;
  }
  return comments.map((comment) => {
    const { id, userId, author, body, parentCommentId } = comment;
    const name = authorName(author);
    return (
      <CommentCard
        key={id}
        {...commentReplyProps(comment, comments, { userId: post.userId, author: postAuthor })}
        handle={name}
        avatarUri={author?.avatarUrl || undefined}
        badge={rewardTierBadge(author)}
        body={body}
        age={relAge(comment.createdAt)}
        likes={comment.likeCount}
        liked={comment.likedByViewer}
        likeFeedback={events[`comment:${id}`]}
        replies={comments.filter((each) => each.parentCommentId === id).length}
        onLike={() => page.toggleCommentLike(comment, cue)}
        onReply={() => reply(comment)}
        onShare={() => page.share(body)}
        onOpenAuthor={profileOpener(router, { userId, handle: author?.handle }, viewerId)}
        onDelete={userId === viewerId ? () => confirmDelete(page, comment) : undefined}
        deleting={deleting.has(id)}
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
  });
}

function confirmDelete(page: PostPage, comment: PostComment): void {
  if (!page.canDelete(comment)) return;
  showDialog({
    title: `Delete ${comment.parentCommentId ? 'reply' : 'comment'}?`,
    message: 'Your message will be removed. Replies to it will remain.',
    buttons: [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete', style: 'destructive', onPress: () => void page.removeComment(comment) },
    ],
  });
}

const styles = StyleSheet.create({ reply: { marginLeft: 16 } });
