import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { type ScrollView, StyleSheet, Text, type TextInput, View } from 'react-native';
import { TradePostSkeleton } from '../people/feed/TradePost';
import { ModeratedContent } from '../people/ModeratedContent';
import { shareText } from '../platform/share';
import * as accounts from '../server/endpoints/accounts';
import type { PostComment } from '../server/records/people';
import { EdgeScrollView } from '../ui/EdgeScrollView';
import { goBackOr } from '../ui/goBack';
import { Notice } from '../ui/Notice';
import { PageHeader } from '../ui/PageHeader';
import { colors, textStyles } from '../ui/theme';
import { useLikeFeedback } from '../ui/useLikeFeedback';
import { BlockedNotice } from './BlockedNotice';
import { CommentComposer } from './CommentComposer';
import { CommentThread } from './CommentThread';
import { FollowPill } from './FollowPill';
import { PostCard } from './PostCard';
import { createPostPage } from './postPage';
import { authorName } from './postText';
import { useViewerKey } from './useViewerKey';

const back = () => goBackOr('/community');

export function PostScreen() {
  const { id = '' } = useLocalSearchParams<{ id: string }>();
  const key = useViewerKey(id);
  return <View style={styles.page}>{key && id ? <PostView key={key} id={id} /> : null}</View>;
}

function PostView({ id }: { id: string }) {
  const [page] = useState(() => createPostPage({ ...accounts, shareText }, id));
  useEffect(() => page.open(), [page]);
  const state = useSyncExternalStore(page.subscribe, page.state, page.state);
  const { viewerId, detail, unavailable, following, error } = state;
  const { events, emit } = useLikeFeedback(viewerId);
  const field = useRef<TextInput>(null);
  const { toEnd, ...scroll } = useScrollToEnd();
  const reply = (comment: PostComment | null) => {
    if (page.beginReply(comment)) field.current?.focus();
  };

  const authorId = detail?.post.userId;
  const name = authorName(detail?.author);
  const title = authorId === viewerId ? 'Your post' : `${name}'s post`;
  const shared = { page, state, events, cue: emit, reply };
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
        refreshing={state.refreshing}
        onRefresh={page.refresh}
        keyboardShouldPersistTaps="handled"
        {...scroll}
        contentContainerStyle={styles.content}
      >
        {detail ? (
          <>
            <ModeratedContent authorId={authorId} fallback={<BlockedNotice />}>
              <PostCard {...shared} detail={detail} />
            </ModeratedContent>
            {error ? (
              <Text accessibilityRole="alert" style={styles.error}>
                {error}
              </Text>
            ) : null}
            <CommentThread {...shared} detail={detail} />
          </>
        ) : unavailable ? (
          <Notice title="Post unavailable" text="It may have been deleted or made private." />
        ) : (
          <TradePostSkeleton />
        )}
      </EdgeScrollView>
      {detail && viewerId !== null ? (
        <ModeratedContent authorId={authorId}>
          <CommentComposer
            page={page}
            state={state}
            field={field}
            onCancelReply={() => reply(null)}
            onSent={toEnd}
          />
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
