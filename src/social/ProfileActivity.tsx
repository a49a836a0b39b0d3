/*
 * Lists the posts and trades of one profile, with live prices laid over them while the list has
 * the live focus. The feed supplies the items, the markets to follow and the paging; the live
 * cards go back into the feed to make the rows that are drawn. A parent can refresh the list
 * through a ref that is filled while it is mounted.
 */
import { memo, type RefObject, useCallback, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { sameValue } from '../lib/sameValue';
import { useLiveCards, useLivePriceFocus } from '../live/prices';
import { ActivityCard, ActivityCardSkeleton } from '../people/feed/ActivityCard';
import { feedModerationTarget } from '../people/feed/feedItems';
import { type ActivityRow, useActivityFeed } from '../people/feed/useActivityFeed';
import type { FeedItem } from '../server/records/people';
import { LoadMore } from '../ui/LoadMore';
import { Notice } from '../ui/Notice';
import { colors, textStyles } from '../ui/theme';
import { profileCard } from './profileCard';

const COPIED_MS = 2500;

type Props = {
  handle: string;
  /** Holds the way to read the list again, for as long as it is shown. */
  refreshRef?: RefObject<(() => Promise<void>) | null>;
};

/** Somebody's public posts and trades. */
export function ProfileActivity({ handle, refreshRef }: Props) {
  const active = useLivePriceFocus();
  const feed = useActivityFeed(active, { profileHandle: handle });
  const { items, failed, refresh, copyLink } = feed;
  // The feed names its markets, the live hook turns them into cards, and the feed then joins those
  // cards with its items, so this call has to follow useActivityFeed.
  const rows = feed.rows(useLiveCards(feed.markets, active));
  useEffect(() => {
    if (!refreshRef) return;
    refreshRef.current = refresh;
    return () => {
      // Clears the ref only if it still holds this function, so a late cleanup cannot wipe out a
      // refresh that another list has put there since.
      if (refreshRef.current === refresh) refreshRef.current = null;
    };
  }, [refresh, refreshRef]);

  const [isCopied, setCopied] = useState(false);
  useEffect(() => {
    // The timer starts when the notice turns on, and a second copy meanwhile does not restart it:
    // with copies at 0 and 2000 ms the notice still leaves at about 2500 ms. The cleanup stops the
    // timer if the list goes away first.
    if (!isCopied) return;
    const timer = setTimeout(() => setCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [isCopied]);
  // Kept by useCallback so that the rows get the same function until copyLink changes; a new one
  // on each render would work against their memo.
  const copy = useCallback(
    async (item: FeedItem) => {
      // The notice appears only when copyLink resolves to something truthy.
      if (await copyLink(item)) setCopied(true);
    },
    [copyLink],
  );

  return (
    <View style={styles.list}>
      {failed ? (
        <Notice
          title="Activity could not be loaded."
          action={{ label: 'Retry activity', onPress: () => void refresh() }}
          urgent
        />
      ) : null}
      {isCopied ? (
        <Text accessibilityLiveRegion="polite" style={styles.copied}>
          Post link copied
        </Text>
      ) : null}
      {items === null && !failed ? (
        <View accessible accessibilityRole="progressbar" accessibilityLabel="Loading activity…">
          <ActivityCardSkeleton />
        </View>
      ) : null}
      {items?.length === 0 && !failed ? (
        <Notice title="No activity yet" text="Public posts and trades will appear here." />
      ) : null}
      {rows.map((row) => (
        <Entry key={row.key} row={row} onCopy={copy} />
      ))}
      {feed.hasMore ? (
        <LoadMore
          what="activity"
          paging={feed.paging}
          failed={feed.pageError}
          onMore={feed.tryMore}
        />
      ) : null}
    </View>
  );
}

type EntryProps = { row: ActivityRow; onCopy: (item: FeedItem) => void };

/** Drawn again only for what it shows. */
const Entry = memo(function Entry({ row, onCopy }: EntryProps) {
  // The card's own press reuses the post's reply action, so tapping the card does the same as
  // tapping reply.
  const { item, post } = row;
  return (
    <ActivityCard
      post={{ ...profileCard(row), onCopy: () => onCopy(item) }}
      moderation={feedModerationTarget(item)}
      onPress={post.onReply}
    />
  );
}, sameValue);

const styles = StyleSheet.create({
  list: { gap: 10 },
  copied: { ...textStyles.bodySmallStrong, textAlign: 'center', color: colors.onSuccess },
});
