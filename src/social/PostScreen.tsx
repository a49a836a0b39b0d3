/*
 * Shows one post with its comments and a composer under them. The page object from usePostPage
 * feeds the header, the card and the thread, while the comments object joins the card's reply
 * press, the thread and the composer. Until the post has been read, a skeleton or a failure notice
 * stands in its place. Sending a comment asks for a scroll to the end, which waits until the new
 * content has been laid out.
 */
import { useLocalSearchParams } from 'expo-router';
import { useRef, useState } from 'react';
import { Animated, type ScrollView, StyleSheet, View } from 'react-native';
import { TradePostSkeleton } from '../people/feed/TradePost';
import { ModeratedContent } from '../people/ModeratedContent';
import { isGone } from '../server/apiError';
import { AlertText } from '../ui/AlertText';
import { EdgeScrollView } from '../ui/EdgeScrollView';
import { goBackOr } from '../ui/goBack';
import type { NearRowsHandle } from '../ui/NearRows';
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
import { type PostPage, usePostPage } from './usePostPage';
import { useViewerKey } from './useViewerKey';

const back = () => goBackOr('/community');

/**
 * Shared by the scroll content and the comment rows, so that comments stand as far apart as the
 * blocks above them.
 */
const GAP = 12;
/** After a leap to the last comment, those before it show their true height as they are drawn. */
const KEEPS_PLACE = { minIndexForVisible: 0 };

export function PostScreen() {
  // The viewer key is the React key of PostView: when it changes, a new view is mounted, and the
  // scroll value, the refs and the other state inside start afresh.
  const { id = '' } = useLocalSearchParams<{ id: string }>();
  return (
    <View style={styles.page}>
      <PostView key={useViewerKey(id)} id={id} />
    </View>
  );
}

function PostView({ id }: { id: string }) {
  const page = usePostPage(id);
  const comments = useComments(id, page);
  const { viewerId, detail, following, error } = page;
  // Made once in a lazy initialiser, as the scroll view and the comment rows must keep hold of the
  // same value across renders.
  const [scrollY] = useState(() => new Animated.Value(0));
  // What is left in scroll is scrollRef and onContentSizeChange, both spread onto the scroll view
  // below; toEnd and rowsRef go to the composer and the thread.
  const { toEnd, rowsRef, ...scroll } = useScrollToEnd();

  const authorId = detail?.post.userId;
  const name = authorName(detail?.author);
  // Without a post this would be built from an undefined author, so the header shows it only once
  // detail is there and says "Post" before that.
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
        scrollY={scrollY}
        maintainVisibleContentPosition={KEEPS_PLACE}
        paddingBottom={24}
        contentContainerStyle={styles.content}
      >
        {detail ? (
          <>
            <ModeratedContent authorId={authorId} fallback={<BlockedNotice />}>
              <PostCard page={page} detail={detail} onReply={comments.beginReply} />
            </ModeratedContent>
            <AlertText text={error} style={styles.error} />
            <CommentThread
              page={page}
              comments={comments}
              detail={detail}
              rows={{ gap: GAP, scrollY, ref: rowsRef }}
            />
          </>
        ) : (
          <UnknownPost {...page.reading} />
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

function UnknownPost({ error, busy, again }: PostPage['reading']) {
  // No error yet means the first read is still under way. Busy is tested too, so that pressing
  // "Try again" swaps the old failure for the skeleton while the read runs.
  if (error === undefined || busy) return <TradePostSkeleton />;
  // A post that is gone gets no retry button, since reading it again would not bring it back.
  if (isGone(error)) {
    return <Notice title="Post unavailable" text="It may have been deleted or made private." />;
  }
  const action = { label: 'Try again', onPress: again };
  return <Notice title="This post could not be loaded." action={action} urgent />;
}

/** Shows the end of the page as soon as what was added there is laid out. */
function useScrollToEnd() {
  const scrollRef = useRef<ScrollView>(null);
  const rowsRef = useRef<NearRowsHandle>(null);
  // Holds a scroll that was asked for but not yet done, or null. It is a ref because setting it
  // must not cause a render.
  const wanted = useRef<{ animated: boolean } | null>(null);
  return {
    scrollRef,
    rowsRef,
    // Runs after layout, when the end of the page includes what was added. The request is cleared
    // each time, so later growth, such as a picture coming in, does not pull the reader down
    // again.
    onContentSizeChange: () => {
      if (wanted.current) scrollRef.current?.scrollToEnd(wanted.current);
      wanted.current = null;
    },
    toEnd: () => {
      // Only notes the wish; the scroll itself comes with the next size change. When leapToEnd
      // returns true the scroll is { animated: false }, and when it returns false or no rows are
      // mounted it is { animated: true }.
      wanted.current = { animated: !rowsRef.current?.leapToEnd() };
    },
  };
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  title: { fontSize: 20, lineHeight: 26 },
  content: { padding: 12, gap: GAP },
  error: { paddingHorizontal: 4, ...textStyles.bodySmall, color: colors.redText },
});
