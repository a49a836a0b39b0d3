/*
 * Draws a post or trade from a TradePostModel, with the author's note, the deal and the market one
 * below the other. A card by a blocked author draws nothing. Otherwise the market is taken out of
 * the model and given to its link, while head and foot get the rest and are memoized on it, so new
 * prices leave them alone. The skeleton follows the same layout with the same styles.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { sameValue } from '../../lib/sameValue';
import { Bone, SkeletonGroup } from '../../ui/Skeleton';
import { colors, textStyles } from '../../ui/theme';
import { UserAvatar } from '../../ui/UserAvatar';
import { unspoken } from '../../ui/unspoken';
import { ActionRow } from '../ActionRow';
import { type ModerationTarget, useModerationSlot } from '../moderationSlot';
import { CardError } from './CardError';
import { HeadBones, MarketBones } from './cardBones';
import { DealLine } from './DealLine';
import { FeedCard, feedCard } from './FeedCard';
import { MarketLink } from './MarketLink';
import { PostHead } from './PostHead';
import type { TradePostModel } from './tradePostModel';

type Props = {
  post: TradePostModel;
  /**
   * Without it the block check is skipped and the head has no menu.
   */
  moderation?: ModerationTarget;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
};

/** A post or a trade. It is drawn again only for what it shows. */
export const TradePost = memo(function TradePost({ post, moderation, onPress, style }: Props) {
  // Called before the early return below, because React needs the same hooks on each draw.
  const { isBlocked } = useModerationSlot();
  if (moderation && isBlocked(moderation.authorId)) return null;
  const { market, ...told } = post;
  // The model has a market object in any case, so its content is tested: with neither a title nor
  // an outcome the block is left out. A side drawn as a chip already names what was traded, and
  // the market then gets none.
  return (
    <FeedCard onPress={onPress} style={style}>
      <View style={styles.content}>
        <Head post={told} moderation={moderation} />
        {market.title || market.outcomes.length > 0 ? (
          <View style={styles.market}>
            <MarketLink
              market={market}
              side={post.sideChip ? undefined : market.tradedMarket}
              venues={post.venues}
              onOpen={post.onOpenMarket}
            />
          </View>
        ) : null}
      </View>
      <Foot post={told} />
      <CardError text={post.error} />
    </FeedCard>
  );
}, sameValue);

// Apart from the market, so that its prices draw nothing else again.
type Told = { post: Omit<TradePostModel, 'market'> };

/**
 * The model's fields are spread into PostHead by name; avatar and moderation come after the
 * spread, so they win over fields of the same name.
 */
const Head = memo(function Head({ post, moderation }: Told & Pick<Props, 'moderation'>) {
  // A note of nothing but spaces becomes empty and is not drawn.
  const note = post.note?.trim();
  return (
    <>
      <PostHead {...post} moderation={moderation} avatar={<UserAvatar uri={post.avatarUri} />} />
      {note ? <Text style={styles.note}>{note}</Text> : null}
      <DealLine
        action={post.action}
        side={post.side}
        sideChip={post.sideChip}
        size={post.size}
        style={[styles.deal, note && styles.underNote]}
      />
    </>
  );
}, sameValue);

/**
 * onMenu follows the spread so that null wins over a value in the model; the menu for this card
 * sits in the head.
 */
const Foot = memo(({ post }: Told) => <ActionRow {...post} onMenu={null} />, sameValue);

export function TradePostSkeleton({ style }: { style?: StyleProp<ViewStyle> }) {
  return (
    <View {...unspoken} style={[feedCard, style]}>
      <SkeletonGroup fill={false} contentStyle={styles.content}>
        <HeadBones avatar={40} line={140} />
        <Bone width={180} height={14} style={styles.deal} />
        <View style={styles.market}>
          <MarketBones />
        </View>
        <View style={styles.boneActions}>
          <Bone width={34} height={12} />
          <Bone width={34} height={12} />
          <Bone width={28} height={12} style={styles.boneAge} />
        </View>
      </SkeletonGroup>
    </View>
  );
}

/**
 * underNote is listed after deal and brings its top margin from 12 down to 8, which ties the deal
 * closer to the note above it.
 */
const styles = StyleSheet.create({
  content: { paddingTop: 14, paddingHorizontal: 12 },
  note: { marginTop: 12, ...textStyles.body, color: colors.textHigh },
  deal: { marginTop: 12 },
  underNote: { marginTop: 8 },
  market: { marginTop: 12 },
  boneActions: { height: 44, flexDirection: 'row', alignItems: 'center', gap: 16 },
  boneAge: { marginLeft: 'auto' },
});
