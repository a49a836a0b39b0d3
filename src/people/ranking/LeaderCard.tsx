/*
 * Draws one person as a row: picture with an optional place, name with rank and amount, a line of
 * detail, and optionally a button and a safety menu. `ModeratedContent` wraps it all and is given
 * the author's id from `moderation`, while the menu itself comes from the moderation slot. The
 * skeleton shares the row's styles, so both must be kept in step when the layout changes.
 */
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
  /**
   * Tested by type, so a rank of 0 would still be drawn; leaving it out removes the badge.
   */
  rank?: number;
  name: string;
  /** The person's reward rank. */
  badge?: string;
  sub: string;
  /** Drawn as a loss where it begins with "-". */
  amount?: string;
  /**
   * This and the photo's address both go to `BalloonAvatar`, which is left to choose between them.
   */
  avatarArt?: Picture;
  avatarUri?: string | null;
  onPress?: () => void;
  moderation?: ModerationTarget;
  /**
   * Sits under the texts. Like `moderation`, it makes the line of the name keep room at its end.
   */
  action?: { label: string; accessibilityLabel?: string; onPress: () => void };
};

/** A row of a ranking, or of a list of people. */
export const LeaderCard = memo(function LeaderCard(props: Props) {
  const { rank, name, badge, sub, amount, avatarArt, avatarUri, onPress, moderation, action } =
    props;
  // Comes from context, so a new slot value renders the card again even where `sameValue` finds
  // the props unchanged.
  const { Menu } = useModerationSlot();
  // Amounts stay in one column where somebody who is managed has no menu, being blocked.
  const isBesideMenu = moderation || action;
  // The button and the menu are siblings of the pressable row and not its children, so that they
  // stay separate targets from `onPress`. The menu is laid over the card and takes no room of its
  // own, which is why the line of the name has to leave some.
  return (
    <ModeratedContent authorId={moderation?.authorId}>
      <View style={styles.card}>
        <InteractionPressable feedback="opacity" onPress={withHaptic(onPress)} style={styles.main}>
          <View>
            <BalloonAvatar size={44} art={avatarArt} photoUri={avatarUri} />
            {typeof rank === 'number' ? <RankBadge n={rank} style={styles.rank} /> : null}
          </View>
          <View style={styles.texts}>
            <View style={[styles.line, isBesideMenu && styles.besideMenu]}>
              <Text numberOfLines={1} maxFontSizeMultiplier={ONE_LINE_GROWTH} style={styles.name}>
                {name}
              </Text>
              {badge ? <RankChip label={badge} /> : null}
              {amount ? (
                <Text
                  maxFontSizeMultiplier={ONE_LINE_GROWTH}
                  style={[styles.amount, amount.startsWith('-') && styles.loss]}
                >
                  {amount}
                </Text>
              ) : null}
            </View>
            <Text numberOfLines={3} style={styles.sub}>
              {sub}
            </Text>
          </View>
        </InteractionPressable>
        {action ? (
          <PillButton
            label={action.label}
            spoken={action.accessibilityLabel}
            onPress={action.onPress}
            style={styles.action}
          />
        ) : null}
        {moderation ? <Menu target={moderation} style={styles.menu} /> : null}
      </View>
    </ModeratedContent>
  );
}, sameValue);

/**
 * Pass `amount={false}` for lists whose rows show no amount, so that no bone stands where nothing
 * will follow. The round bone has the avatar's size of 44.
 */
export function LeaderCardSkeleton({ amount = true }: { amount?: boolean }) {
  return (
    <View {...unspoken} style={styles.card}>
      <SkeletonGroup fill={false} contentStyle={styles.main}>
        <Bone width={44} height={44} radius={22} />
        <View style={[styles.texts, styles.boneTexts]}>
          <View style={styles.line}>
            <Bone width={110} height={14} />
            {amount ? <Bone width={52} height={14} style={styles.atEnd} /> : null}
          </View>
          <Bone width={70} height={10} />
        </View>
      </SkeletonGroup>
    </View>
  );
}

/**
 * Some of these numbers depend on each other. The button's left margin of 70 is the row's padding
 * of 14, the avatar's 44 and the gap of 12, which puts it flush with the texts. The name may
 * shrink, so a long one is cut before it pushes the amount out.
 */
const styles = StyleSheet.create({
  card: { ...CARD_SURFACE, alignSelf: 'stretch', borderRadius: 16, backgroundColor: colors.white },
  main: {
    paddingVertical: 12,
    paddingHorizontal: 14,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  rank: { top: -4, left: -4 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  besideMenu: { paddingRight: 28 },
  // On the line of the name, so that the line under it has the whole width.
  menu: { position: 'absolute', top: 8, right: 6 },
  name: { flexShrink: 1, ...textStyles.bodyStrong, color: colors.textHigh },
  sub: { ...textStyles.caption, color: colors.textMid },
  atEnd: { marginLeft: 'auto' },
  amount: {
    marginLeft: 'auto',
    paddingLeft: 6,
    ...textStyles.bodyStrong,
    fontVariant: ['tabular-nums'],
    color: colors.success,
  },
  loss: { color: colors.redText },
  // Under the texts.
  action: { alignSelf: 'flex-start', marginTop: -4, marginLeft: 70, marginBottom: 12 },
  boneTexts: { gap: 8 },
});
