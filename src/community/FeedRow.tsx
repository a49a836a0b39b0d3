import { router } from 'expo-router';
import { memo, type RefObject } from 'react';
import { sameValue } from '../lib/sameValue';
import type { ActivityEmbed } from '../markets/types';
import { ActivityCard } from '../people/feed/ActivityCard';
import { feedAuthorId, feedModerationTarget } from '../people/feed/feedItems';
import { profileOpener } from '../people/feed/profileOpener';
import type { FeedItem } from '../server/records/people';
import type { LikeFeedbackEvent } from '../ui/useLikeFeedback';
import { type FeedSocial, serverSocial, toActivity } from './feedModel';

export type FeedDeed = 'comments' | 'copy' | 'share';

export type FeedActions = {
  toggleLike: (item: FeedItem) => void;
  open: (item: FeedItem, deed: FeedDeed) => void;
  openMarket: (conditionId: string) => void;
  follow: (userId: string) => void;
};

type Props = {
  item: FeedItem;
  market?: ActivityEmbed;
  /** The viewer's own like, where it is newer than the item. */
  social?: FeedSocial;
  likeBusy: boolean;
  likeEvent?: LikeFeedbackEvent;
  /** Given from outside, so that a row grows older with its list. */
  age: string;
  viewerId: string | null;
  followable: boolean;
  /** Looked up when something is pressed. */
  actions: RefObject<FeedActions>;
};

/** An entry of a feed. It is drawn again only for what it shows. */
export const FeedRow = memo(function FeedRow(props: Props) {
  const { item, market, social, likeBusy, likeEvent, age, viewerId, followable, actions } = props;
  const userId = feedAuthorId(item);
  const comment = () => actions.current.open(item, 'comments');
  return (
    <ActivityCard
      post={{
        ...toActivity(item, market, (id) => actions.current.openMarket(id)),
        ...(social ?? serverSocial(item)),
        age,
        likeBusy,
        likeFeedback: likeEvent,
        onLike: () => actions.current.toggleLike(item),
        onReply: comment,
        onCopy: () => actions.current.open(item, 'copy'),
        onShare: () => actions.current.open(item, 'share'),
        onOpenAuthor: profileOpener(router, { userId, handle: item.author?.handle }, viewerId),
        onFollow: followable ? () => actions.current.follow(userId) : undefined,
      }}
      moderation={feedModerationTarget(item)}
      onPress={comment}
    />
  );
}, sameValue);
