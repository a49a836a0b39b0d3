/*
 * Draws a list of feed items for whichever page hands it a reading. ReadingView chooses between
 * skeleton, failure and rows; Rows then joins the items with their markets, the viewer's follows
 * and the last failure, and Entry adds likes and follows made since the read. Presses go back
 * through one shared actions ref. The time of the read travels along to the like and follow hooks,
 * so that they can set later changes against it.
 */
import { router } from 'expo-router';
import { type ComponentProps, memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { sameValue } from '../lib/sameValue';
import { relAge } from '../markets/relAge';
import { ActivityCardSkeleton } from '../people/feed/ActivityCard';
import { feedAuthorId, feedMarketId, withoutHidden } from '../people/feed/feedItems';
import type { ServedFollow } from '../people/follows';
import { useFollow } from '../people/useFollows';
import { useLikes } from '../people/useLikes';
import type { FeedItem } from '../server/records/people';
import { Notice } from '../ui/Notice';
import { ReadingView } from '../ui/ReadingView';
import type { ShownReading } from '../ui/useReading';
import type { Community } from './communityState';
import { FeedRow } from './FeedRow';
import { type FeedFilter, feedKey, filterFeed } from './feedModel';
import { Loading } from './Loading';
import { useCommunityState } from './useCommunityState';
import { useFeedActions } from './useFeedActions';
import { useFeedMarkets } from './useFeedMarkets';
import { useFollowing } from './useFollowing';

type Props = {
  community: Community;
  /**
   * The whole list as read; filtering happens in Rows.
   */
  feed: ShownReading<readonly FeedItem[]>;
  /** What a screen reader says while it is read. */
  loading: string;
  failure: string;
  /**
   * Left out, the items are shown without filtering.
   */
  filter?: FeedFilter;
  empty: { title: string; text: string };
  /** Its page is the one in view. */
  isCurrent: boolean;
};

/**
 * What is not needed for the reading itself is passed on to Rows untouched.
 */
export const Feed = ({ feed, loading, failure, ...rows }: Props) => (
  <ReadingView
    reading={feed}
    skeleton={<FeedBones label={loading} />}
    failure={failure}
    retry="Retry"
  >
    {(items) => <Rows {...rows} items={items} readAt={feed.readAt} />}
  </ReadingView>
);

type RowsProps = Pick<Props, 'community' | 'filter' | 'empty' | 'isCurrent'> & {
  items: readonly FeedItem[];
  readAt: number;
};

/**
 * Runs only once there are items, so its hooks may rely on a list being there.
 */
function Rows({ community, items, readAt, filter, empty, isCurrent }: RowsProps) {
  const markets = useFeedMarkets(items, isCurrent);
  const following = useFollowing(community);
  const actions = useFeedActions(community, following, markets, readAt);
  const { viewerId, isKnown, servedOf } = following;
  const { embeds } = markets;
  const failure = useCommunityState(community, 'failure');
  // The filter gets the embeds as well as the items, so a result can change when markets arrive.
  // Hidden items are taken out last, and the notice below counts what is left: a feed of 20 items
  // with none left shows it too.
  const shown = withoutHidden(filter ? filterFeed(items, embeds, filter) : items);
  return (
    <View style={styles.rows}>
      {shown.length === 0 ? <Notice {...empty} /> : null}
      {shown.map((item) => {
        // Needed to tell the viewer's own items apart: for those, and while follows are not yet
        // known, served stays undefined and no follow button is offered.
        const authorId = feedAuthorId(item);
        // Also names the card in a stored failure, so the error appears on the row where the press
        // was made.
        const key = feedKey(item);
        return (
          <Entry
            key={key}
            item={item}
            readAt={readAt}
            market={embeds.get(feedMarketId(item) ?? '')}
            age={relAge(item.at)}
            viewerId={viewerId}
            served={isKnown && authorId !== viewerId ? servedOf(authorId) : undefined}
            error={failure?.card === key ? failure.text : undefined}
            actions={actions}
          />
        );
      })}
    </View>
  );
}

type EntryProps = Pick<
  ComponentProps<typeof FeedRow>,
  'item' | 'market' | 'age' | 'viewerId' | 'error' | 'actions'
> & {
  readAt: number;
  /** Whether the viewer follows the author; left out where there is nothing to follow. */
  served?: ServedFollow;
};

/**
 * Fills in for a missing served value, because useFollow has to be called on every render. One
 * constant keeps the same object from render to render.
 */
const FOLLOWED: ServedFollow = { follows: true, readAt: 0 };

/** A row with what the viewer has liked and followed since it was read. */
const Entry = memo(function Entry({ readAt, served, ...row }: EntryProps) {
  // busy and feedback are taken out here because FeedRow takes them under other names; the rest
  // goes to the card as social.
  const { busy, feedback, ...social } = useLikes(row.item, readAt);
  const { follows } = useFollow(feedAuthorId(row.item), served ?? FOLLOWED);
  return (
    <FeedRow
      {...row}
      router={router}
      social={social}
      likeBusy={busy}
      likeEvent={feedback}
      followable={served !== undefined && !follows}
    />
  );
}, sameValue);

/**
 * Uses the same gap as the rows, so the spacing holds when they replace it.
 */
const FeedBones = ({ label }: { label: string }) => (
  <Loading label={label}>
    <View style={styles.rows}>
      <ActivityCardSkeleton />
      <ActivityCardSkeleton />
    </View>
  </Loading>
);

const styles = StyleSheet.create({ rows: { gap: 12 } });
