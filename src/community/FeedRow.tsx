import { router } from 'expo-router';
import { memo, type RefObject, useMemo } from 'react';
import { sameValue } from '../lib/sameValue';
import type { ActivityEmbed } from '../markets/types';
import { ActivityCard } from '../people/feed/ActivityCard';
import { feedAuthorId, feedModerationTarget } from '../people/feed/feedItems';
import { profileOpener } from '../people/feed/profileOpener';
import type { ServedFollow } from '../people/follows';
import { useFollow } from '../people/useFollows';
import { useLikes } from '../people/useLikes';
import type { FeedItem } from '../server/records/people';
import { useLatest } from '../ui/useLatest';
import { toActivity } from './feedModel';

export type FeedDeed = 'comments' | 'copy' | 'share';

export type FeedActions = {
  toggleLike: (item: FeedItem, readAt: number) => void;
  open: (item: FeedItem, deed: FeedDeed) => void;
  openMarket: (conditionId: string) => void;
  follow: (item: FeedItem) => void;
};

type Props = {
  item: FeedItem;
  /** When the reading of the feed began. */
  readAt: number;
  market?: ActivityEmbed;
  /** Given from outside, so that a row grows older with its list. */
  age: string;
  viewerId: string | null;
  /** Whether the viewer follows the author; left out where there is nothing to follow. */
  served?: ServedFollow;
  /** Why the last press on it failed. */
  error?: string;
  /** Looked up when something is pressed. */
  actions: RefObject<FeedActions>;
};

const FOLLOWED: ServedFollow = { follows: true, readAt: 0 };

/** An entry of a feed. Its card is drawn again only for what it shows. */
export const FeedRow = memo(function FeedRow(props: Props) {
  const { item, readAt, market, age, viewerId, served, error, actions } = props;
  const userId = feedAuthorId(item);
  const { liked, likes, replies, busy, feedback } = useLikes(item, readAt);
  const { follows } = useFollow(userId, served ?? FOLLOWED);
  const latestReadAt = useLatest(readAt);
  const presses = useMemo(() => {
    const open = (deed: FeedDeed) => () => actions.current.open(item, deed);
    return {
      onLike: () => actions.current.toggleLike(item, latestReadAt.current),
      onReply: open('comments'),
      onCopy: open('copy'),
      onShare: open('share'),
      onFollow: () => actions.current.follow(item),
      onOpenAuthor: profileOpener(router, { userId, handle: item.author?.handle }, viewerId),
    };
  }, [item, userId, viewerId, actions, latestReadAt]);
  const activity = useMemo(
    () => toActivity(item, market, (id) => actions.current.openMarket(id)),
    [item, market, actions],
  );
  return (
    <ActivityCard
      post={{
        ...activity,
        ...presses,
        age,
        error,
        liked,
        likes,
        replies,
        likeBusy: busy,
        likeFeedback: feedback,
        onFollow: served && !follows ? presses.onFollow : undefined,
      }}
      moderation={feedModerationTarget(item)}
      onPress={presses.onReply}
    />
  );
}, sameValue);
