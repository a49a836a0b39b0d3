/*
 * Draws one post or trade as a feed card from a flat model. The model is split in two: the market
 * goes to its own link, and the rest goes to a head and a foot that are memoized apart, so a price
 * change redraws neither. The card and both parts are compared with sameValue instead of React's
 * shallow check. Callbacks also shape the card: without the one for following there is no plus,
 * and without the one for the author the avatar and name take no press.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { sameValue } from '../../lib/sameValue';
import type { ActivityEmbed } from '../../markets/types';
import { BalloonAvatar } from '../../ui/BalloonAvatar';
import type { Picture } from '../../ui/Icon';
import { murnAssets } from '../../ui/murnAssets';
import { Bone, SkeletonGroup } from '../../ui/Skeleton';
import { colors, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import type { LikeFeedbackEvent } from '../../ui/useLikeFeedback';
import { ActionButton } from '../ActionButton';
import { actionStyles, LikeButton } from '../LikeButton';
import { ModeratedContent } from '../ModeratedContent';
import type { ModerationTarget } from '../moderationSlot';
import { CardError } from './CardError';
import { HeadBones, MarketBones } from './cardBones';
import { DealLine } from './DealLine';
import { FeedCard, feedCard } from './FeedCard';
import { MarketLink } from './MarketLink';
import { PostHead } from './PostHead';

/** What the feed card of a post or a trade shows. */
export type ActivityCardModel = {
  author: string;
  avatarUri?: string;
  avatarArt?: Picture;
  badge?: string;
  /** The line under the name. */
  sub?: string;
  /**
   * Without it the whole deal line is left out, and pill and size with it.
   */
  verb?: string;
  /** What was traded. */
  pill?: string;
  size?: string;
  body?: string;
  market?: ActivityEmbed;
  /**
   * When left out, the market's own venues are shown; an empty list is kept and shows none.
   */
  venues?: string[];
  likes: number;
  replies: number;
  liked?: boolean;
  likeBusy?: boolean;
  likeFeedback?: LikeFeedbackEvent;
  age: string;
  date: string;
  /** Why the last press on the card failed. */
  error?: string;
  /**
   * Without it the market is still drawn but takes no press of its own.
   */
  onOpenMarket?: () => void;
  onLike?: () => void;
  onReply?: () => void;
  onCopy?: () => void;
  onShare?: () => void;
  onFollow?: () => void;
  onOpenAuthor?: () => void;
};

type Props = {
  post: ActivityCardModel;
  onPress?: () => void;
  /**
   * Gives ModeratedContent the author's id and puts a menu in the head; without it there is no
   * menu.
   */
  moderation?: ModerationTarget;
};

/** Drawn again only for what it shows. */
export const ActivityCard = memo(function ActivityCard({ post, onPress, moderation }: Props) {
  // told is a new object on each draw, which a shallow check would take for a change, so Head and
  // Foot rely on sameValue to be skipped.
  const { market, onOpenMarket, ...told } = post;
  // The market gets its traded side only when there is no pill, so that the card doesn't say twice
  // what was traded.
  return (
    <ModeratedContent authorId={moderation?.authorId}>
      <FeedCard onPress={onPress}>
        <View style={styles.content}>
          <Head post={told} moderation={moderation} />
          {market ? (
            <MarketLink
              market={market}
              side={post.pill ? undefined : market.tradedMarket}
              venues={post.venues}
              onOpen={onOpenMarket}
            />
          ) : null}
        </View>
        <Foot post={told} />
        <CardError text={post.error} />
      </FeedCard>
    </ModeratedContent>
  );
}, sameValue);

// Apart from the market, so that its prices draw nothing else again.
type Told = { post: Omit<ActivityCardModel, 'market' | 'onOpenMarket'> };

/**
 * sub becomes the stats line of PostHead, and pill becomes the side of the deal line, drawn as a
 * chip.
 */
const Head = memo(function Head({ post, moderation }: Told & Pick<Props, 'moderation'>) {
  const { author, avatarUri, avatarArt, badge, sub, date, verb, body } = post;
  return (
    <>
      <PostHead
        author={author}
        avatar={<BalloonAvatar art={avatarArt} photoUri={avatarUri} />}
        badge={badge}
        stats={sub}
        date={date}
        moderation={moderation}
        onOpenAuthor={post.onOpenAuthor}
        onFollow={post.onFollow}
      />
      {verb ? <DealLine action={verb} side={post.pill} sideChip size={post.size} /> : null}
      {body ? <Text style={styles.body}>{body}</Text> : null}
    </>
  );
}, sameValue);

const Foot = memo(
  ({ post }: Told) => (
    <View style={styles.foot}>
      <LikeButton
        what="post"
        likes={post.likes}
        liked={post.liked}
        likeFeedback={post.likeFeedback}
        busy={post.likeBusy}
        onLike={post.onLike}
      />
      <ActionButton
        icon={murnAssets.co2Bubble}
        label="Comment on post"
        count={post.replies}
        onPress={post.onReply}
      />
      <ActionButton icon={murnAssets.co2Copy} label="Copy post link" onPress={post.onCopy} />
      <ActionButton icon={murnAssets.co2Share} label="Share post" onPress={post.onShare} />
      <Text style={actionStyles.age}>{post.age}</Text>
    </View>
  ),
  sameValue,
);

/**
 * Shares the frame, content and foot styles with the real card, so a change to that spacing
 * reaches both.
 */
export function ActivityCardSkeleton() {
  return (
    <View {...unspoken} style={feedCard}>
      <SkeletonGroup fill={false}>
        <View style={styles.content}>
          <HeadBones avatar={48} line={130} />
          <Bone width={190} height={14} />
          <MarketBones />
        </View>
        <View style={[styles.foot, styles.boneFoot]}>
          <Bone width={34} height={12} />
          <Bone width={34} height={12} />
          <Bone width={16} height={12} />
          <Bone width={16} height={12} />
          <Bone width={28} height={10} style={styles.boneAge} />
        </View>
      </SkeletonGroup>
    </View>
  );
}

/**
 * boneFoot follows foot in the style list, so its gap of 16 wins over 8. Its minHeight holds the
 * row at 44, where bones 12 high between two paddings of 6 would leave it near 24.
 */
const styles = StyleSheet.create({
  content: { padding: 12, paddingTop: 14, gap: 12 },
  body: { ...textStyles.body, color: colors.textHigh },
  foot: {
    paddingHorizontal: 12,
    paddingVertical: 6,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderTopWidth: 1,
    borderTopColor: colors.borderLow,
  },
  boneFoot: { minHeight: 44, gap: 16 },
  boneAge: { marginLeft: 'auto' },
});
