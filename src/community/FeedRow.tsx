import { memo, type RefObject, useMemo } from 'react';
import { sameValue } from '../lib/sameValue';
import type { ActivityEmbed } from '../markets/types';
import { ActivityCard } from '../people/feed/ActivityCard';
import { feedAuthorId, feedModerationTarget } from '../people/feed/feedItems';
import { profileOpener } from '../people/feed/profileOpener';
import type { FeedItem } from '../server/records/people';
import type { LikeFeedbackEvent } from '../ui/useLikeFeedback';
import { type serverSocial, toActivity } from './feedModel';

export type FeedDeed = 'comments' | 'copy' | 'share';

export type FeedActions = {
  toggleLike: (item: FeedItem) => void;
  open: (item: FeedItem, deed: FeedDeed) => void;
  openMarket: (conditionId: string) => void;
  /** `item` is where it was asked for. */
  follow: (userId: string, item?: FeedItem) => void;
};

type Props = {
  item: FeedItem;
  market?: ActivityEmbed;
  /** With the viewer's own likes; left out: as the server sent it. */
  social?: ReturnType<typeof serverSocial>;
  likeBusy?: boolean;
  likeEvent?: LikeFeedbackEvent;
  /** Given from outside, so that a row grows older with its list. */
  age: string;
  router: Parameters<typeof profileOpener>[0];
  viewerId?: string | null;
  /** The viewer can follow the author from here. */
  followable?: boolean;
  /** Why the last press on it failed. */
  error?: string;
  /** Looked up when something is pressed. */
  actions: RefObject<FeedActions>;
};

/** An entry of a feed. Its card is drawn again only for what it shows. */
export const FeedRow = memo(function FeedRow(props: Props) {
  const { item, market, social, age, router, viewerId, followable, error, actions } = props;
  const presses = useMemo(() => {
    const userId = feedAuthorId(item);
    const open = (deed: FeedDeed) => () => actions.current.open(item, deed);
    return {
      onLike: () => actions.current.toggleLike(item),
      onReply: open('comments'),
      onCopy: open('copy'),
      onShare: open('share'),
      onFollow: () => actions.current.follow(userId, item),
      onOpenAuthor: profileOpener(router, { userId, handle: item.author?.handle }, viewerId),
    };
  }, [item, router, viewerId, actions]);
  const activity = useMemo(
    () => toActivity(item, market, (id) => actions.current.openMarket(id)),
    [item, market, actions],
  );
  return (
    <ActivityCard
      post={{
        ...activity,
        ...social,
        ...presses,
        age,
        error,
        likeBusy: props.likeBusy,
        likeFeedback: props.likeEvent,
        onFollow: followable ? presses.onFollow : undefined,
      }}
      moderation={feedModerationTarget(item)}
      onPress={presses.onReply}
    />
  );
}, sameValue);
