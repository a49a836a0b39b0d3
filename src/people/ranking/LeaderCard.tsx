import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { sameValue } from '../../lib/sameValue';
import { BalloonAvatar } from '../../ui/BalloonAvatar';
import type { Picture } from '../../ui/Icon';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { PillButton } from '../../ui/PillButton';
import { Bone, SkeletonGroup } from '../../ui/Skeleton';
import { CARD_SURFACE, colors, ONE_LINE_GROWTH, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { withHaptic } from '../../ui/withHaptic';
import { ModeratedContent } from '../ModeratedContent';
import { type ModerationTarget, useModerationSlot } from '../moderationSlot';
import { RankChip } from '../RankChip';
import { RankBadge } from './RankBadge';

type Props = {
  rank?: number;
  name: string;
  /** The person's reward rank. */
  badge?: string;
  sub: string;
  /** Drawn as a loss where it begins with "-". */
  amount?: string;
  avatarArt?: Picture;
  avatarUri?: string | null;
  onPress?: () => void;
  moderation?: ModerationTarget;
  action?: { label: string; accessibilityLabel?: string; onPress: () => void };
};

/** A row of a ranking, or of a list of people. */
export const LeaderCard = memo(function LeaderCard(props: Props) {
  const { rank, name, badge, sub, amount, avatarArt, avatarUri, onPress, moderation, action } =
    props;
  const { Menu } = useModerationSlot();
  return (
    <ModeratedContent authorId={moderation?.authorId}>
      <View style={styles.card}>
        <InteractionPressable feedback="opacity" onPress={withHaptic(onPress)} style={styles.main}>
          <View>
            <BalloonAvatar size={44} art={avatarArt} photoUri={avatarUri} />
            {rank === undefined ? null : <RankBadge n={rank} style={styles.rank} />}
          </View>
          <View style={styles.texts}>
            <View style={styles.line}>
              <Text numberOfLines={1} maxFontSizeMultiplier={ONE_LINE_GROWTH} style={styles.name}>
                {name}
              </Text>
              {badge ? <RankChip label={badge} /> : null}
            </View>
            <Text numberOfLines={3} style={styles.sub}>
              {sub}
            </Text>
          </View>
          {action ? null : <Amount text={amount} />}
        </InteractionPressable>
        {action ? (
          <View style={styles.actions}>
            <Amount text={amount} />
            <PillButton
              label={action.label}
              spoken={action.accessibilityLabel}
              onPress={action.onPress}
            />
          </View>
        ) : null}
        {moderation ? <Menu target={moderation} /> : null}
      </View>
    </ModeratedContent>
  );
}, sameValue);

const Amount = ({ text }: { text?: string }) =>
  text ? (
    <Text
      maxFontSizeMultiplier={ONE_LINE_GROWTH}
      style={[styles.amount, text.startsWith('-') && styles.loss]}
    >
      {text}
    </Text>
  ) : null;

export function LeaderCardSkeleton({ amount = true }: { amount?: boolean }) {
  return (
    <View {...unspoken} style={styles.card}>
      <SkeletonGroup style={styles.bones} contentStyle={styles.main}>
        <Bone width={44} height={44} radius={22} />
        <View style={[styles.texts, styles.boneTexts]}>
          <Bone width={110} height={14} />
          <Bone width={70} height={10} />
        </View>
        {amount ? <Bone width={52} height={14} /> : null}
      </SkeletonGroup>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    alignSelf: 'stretch',
    paddingRight: 12,
    borderRadius: 16,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    backgroundColor: colors.white,
  },
  main: {
    flex: 1,
    paddingVertical: 12,
    paddingLeft: 14,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  rank: { top: -4, left: -4 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { flexShrink: 1, ...textStyles.bodyStrong, color: colors.textHigh },
  sub: { ...textStyles.caption, color: colors.textMid },
  amount: {
    ...textStyles.bodyStrong,
    fontVariant: ['tabular-nums'],
    color: colors.success,
  },
  actions: { alignItems: 'flex-end', gap: 4 },
  loss: { color: colors.redText },
  bones: { flex: 1 },
  boneTexts: { gap: 8 },
});
