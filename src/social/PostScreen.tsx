import { useLocalSearchParams } from 'expo-router';
import { useRef } from 'react';
import { type ScrollView, StyleSheet, Text, View } from 'react-native';
import { TradePostSkeleton } from '../people/feed/TradePost';
import { ModeratedContent } from '../people/ModeratedContent';
import { EdgeScrollView } from '../ui/EdgeScrollView';
import { goBackOr } from '../ui/goBack';
import { Notice } from '../ui/Notice';
import { PageHeader } from '../ui/PageHeader';
import { colors, textStyles } from '../ui/theme';
import { BlockedNotice } from './BlockedNotice';
import { CommentComposer } from './CommentComposer';
import { CommentThread } from './CommentThread';
import { FollowPill } from './FollowPill';
import { PostCard } from './PostCard';
import { authorName } from './postText';
import { useComments } from './useComments';
import { usePostPage } from './usePostPage';
import { useViewerKey } from './useViewerKey';

const back = () => goBackOr('/community');

export function PostScreen() {
  const { id = '' } = useLocalSearchParams<{ id: string }>();
  const key = useViewerKey(id);
  return <View style={styles.page}>{key && id ? <PostView key={key} id={id} /> : null}</View>;
}

function PostView({ id }: { id: string }) {
  const page = usePostPage(id);
  const comments = useComments(page);
  const { viewerId, detail, unavailable, following, error } = page;
  const { toEnd, ...scroll } = useScrollToEnd();

  const authorId = detail?.post.userId;
  const name = authorName(detail?.author);
  const title = authorId === viewerId ? 'Your post' : `${name}'s post`;
  return (
    <>
      <PageHeader
        title={detail ? title : 'Post'}
        titleStyle={styles.title}
        onBack={back}
        right={
          following === null ? null : (
            <ModeratedContent authorId={authorId}>
              <FollowPill name={name} following={following} onPress={page.toggleFollow} />
            </ModeratedContent>
          )
        }
      />
      <EdgeScrollView
        refreshing={page.refreshing}
        onRefresh={page.refresh}
        keyboardShouldPersistTaps="handled"
        {...scroll}
        contentContainerStyle={styles.content}
      >
        {detail ? (
          <>
            <ModeratedContent authorId={authorId} fallback={<BlockedNotice />}>
              <PostCard page={page} detail={detail} onReply={comments.beginReply} />
            </ModeratedContent>
            {error ? (
              <Text accessibilityRole="alert" style={styles.error}>
                {error}
              </Text>
            ) : null}
            <CommentThread page={page} comments={comments} detail={detail} />
          </>
        ) : unavailable ? (
          <Notice title="Post unavailable" text="It may have been deleted or made private." />
        ) : (
          <TradePostSkeleton />
        )}
      </EdgeScrollView>
      {detail && viewerId !== null ? (
        <ModeratedContent authorId={authorId}>
          <CommentComposer comments={comments} onSent={toEnd} />
        </ModeratedContent>
      ) : null}
    </>
  );
}

/** Shows the end of the page as soon as what was added there is laid out. */
function useScrollToEnd() {
  const scrollRef = useRef<ScrollView>(null);
  const isWanted = useRef(false);
  return {
    scrollRef,
    onContentSizeChange: () => {
      if (isWanted.current) scrollRef.current?.scrollToEnd();
      isWanted.current = false;
    },
    toEnd: () => {
      isWanted.current = true;
    },
  };
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  title: { fontSize: 20, lineHeight: 26 },
  content: { padding: 12, paddingBottom: 24, gap: 12 },
  error: { paddingHorizontal: 4, ...textStyles.bodySmall, color: colors.redText },
});
