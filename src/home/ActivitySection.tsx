/*
 * Draws the home screen's activity section: a header that leads to the full feed, and below it the
 * posts. The feed's state picks one of four bodies, an error with a retry, a skeleton, a hint to
 * follow traders, or the posts themselves. The order of those checks matters, since null items can
 * mean both loading and failed.
 */
import { router } from 'expo-router';
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { LiveMarket } from '../markets/types';
import { feedModerationTarget } from '../people/feed/feedItems';
import { TradePost, TradePostSkeleton } from '../people/feed/TradePost';
import type { ActivityFeed } from '../people/feed/useActivityFeed';
import { FadeInOver } from '../ui/FadeInOver';
import { Notice } from '../ui/Notice';
import { SectionHeader } from '../ui/SectionHeader';
import { useFirstTime } from '../ui/useFirstTime';

type Props = { feed: ActivityFeed; live: readonly LiveMarket[] };

/** What the traders that the viewer follows do and say. */
export const ActivitySection = memo(function ActivitySection({ feed, live }: Props) {
  return (
    <View style={styles.section}>
      <SectionHeader title="Activity" onPress={() => router.push('/activity')} />
      <Posts feed={feed} live={live} />
    </View>
  );
});

function Posts({ feed, live }: Props) {
  const { items, failed, refresh } = feed;
  const isEmpty = !items?.length;
  // True only while the first load runs: null items mean not yet read, an empty list means read
  // and found empty.
  const loadingSince = useFirstTime(isEmpty && !failed && items === null);
  // A failure takes over only when there is nothing to show; if a refresh fails with posts at
  // hand, they stay. It has to come before the null check, or a failed first load would show the
  // skeleton for good.
  if (isEmpty && failed) {
    return (
      <Notice
        title="Activity could not be loaded."
        action={{ label: 'Try again', onPress: () => void refresh() }}
        urgent
      />
    );
  }
  if (items === null) {
    return (
      <View
        accessible
        accessibilityRole="progressbar"
        accessibilityLabel="Loading activity"
        aria-busy
      >
        <PostBones />
      </View>
    );
  }
  // Past the checks above, this is a feed that was read and holds no posts.
  if (isEmpty) {
    return (
      <Notice
        title="Nothing here yet"
        text="Follow traders and their posts and trades show up here."
      />
    );
  }
  return (
    <FadeInOver fill={false} loadingSince={loadingSince} renderUnder={() => <PostBones />}>
      <View style={styles.posts}>
        {feed.rows(live).map(({ key, item, post }) => (
          <TradePost
            key={key}
            post={post}
            moderation={feedModerationTarget(item)}
            onPress={post.onReply}
          />
        ))}
      </View>
    </FadeInOver>
  );
}

/**
 * Serves both as the loading state and as the layer under the fade, so the posts appear over the
 * same shapes. It shares their gap.
 */
const PostBones = () => (
  <View style={styles.posts}>
    <TradePostSkeleton />
    <TradePostSkeleton />
  </View>
);

const styles = StyleSheet.create({
  section: { paddingHorizontal: 12, gap: 12 },
  posts: { gap: 12 },
});
