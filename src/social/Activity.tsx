import { useCallback, useState } from 'react';
import { type FlatListProps, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLiveCards, useLivePriceFocus } from '../live/prices';
import { feedModerationTarget } from '../people/feed/feedItems';
import { TradePost, TradePostSkeleton } from '../people/feed/TradePost';
import {
  type ActivityFeed,
  type ActivityRow,
  useActivityFeed,
} from '../people/feed/useActivityFeed';
import { discoveryStyles } from '../ui/discoveryStyles';
import { goBack } from '../ui/goBack';
import { TrendingHeaderDecorations } from '../ui/HeaderArt';
import { LoadMore } from '../ui/LoadMore';
import { Notice } from '../ui/Notice';
import { usePageWidth } from '../ui/pageWidth';
import { SkyListPage } from '../ui/SkyListPage';
import { marketCardTheme } from '../ui/theme';
import { usePull } from '../ui/usePull';

const ROWS_AHEAD = 20;

/** How many rows have been in sight or soon may be. */
function useNearRows() {
  const [near, setNear] = useState(ROWS_AHEAD);
  const noteSeen = useCallback<NonNullable<FlatListProps<ActivityRow>['onViewableItemsChanged']>>(
    ({ viewableItems }) => {
      const last = viewableItems.at(-1)?.index ?? 0;
      // One by one, the list would be drawn anew too often.
      const steps = Math.ceil(last / ROWS_AHEAD) + 1;
      setNear((before) => Math.max(before, steps * ROWS_AHEAD));
    },
    [],
  );
  return { near, noteSeen };
}

/** All posts and trades of the people whom the viewer follows. */
export function Activity() {
  const active = useLivePriceFocus();
  const { near, noteSeen } = useNearRows();
  const feed = useActivityFeed(active, undefined, near);
  const rows = feed.rows(useLiveCards(feed.markets, active));
  const width = usePageWidth();
  const { bottom } = useSafeAreaInsets();
  const { refreshing, onRefresh } = usePull(feed.refresh);
  const refresh = () => {
    if (active) void onRefresh();
  };

  return (
    <SkyListPage
      title="Activity"
      onBack={goBack}
      refreshing={refreshing}
      onRefresh={refresh}
      art={<TrendingHeaderDecorations width={width} />}
      head={
        <Text style={discoveryStyles.skySubtitle}>Posts and trades from people you follow</Text>
      }
      data={rows}
      keyExtractor={({ key }) => key}
      renderItem={({ item: { item, post } }) => (
        <TradePost
          post={post}
          moderation={feedModerationTarget(item)}
          onPress={post.onReply}
          style={styles.card}
        />
      )}
      onViewableItemsChanged={noteSeen}
      onEndReached={feed.loadMore}
      onEndReachedThreshold={0.5}
      empty={refreshing ? null : <Nothing feed={feed} onRetry={refresh} />}
      footer={
        feed.hasMore && rows.length > 0 ? (
          <LoadMore
            what="activity"
            paging={feed.paging}
            failed={feed.pageError}
            onMore={feed.tryMore}
          />
        ) : null
      }
      paddingBottom={bottom + 24}
    />
  );
}

type NothingProps = { feed: ActivityFeed; onRetry: () => void };

function Nothing({ feed: { failed, items }, onRetry }: NothingProps) {
  if (failed) {
    return (
      <Notice
        title="Activity could not be loaded."
        action={{ label: 'Try again', onPress: onRetry }}
        urgent
        style={styles.notice}
      />
    );
  }
  if (items === null) {
    return (
      <View accessible accessibilityRole="progressbar" accessibilityLabel="Loading activity">
        {[0, 1, 2].map((at) => (
          <TradePostSkeleton key={at} style={styles.card} />
        ))}
      </View>
    );
  }
  return (
    <Notice
      title="Nothing here yet"
      text="Follow traders and their posts and trades show up here."
      style={styles.notice}
    />
  );
}

const styles = StyleSheet.create({
  card: { marginHorizontal: 12, marginBottom: 12, borderRadius: marketCardTheme.radius },
  notice: { marginHorizontal: 12 },
});
