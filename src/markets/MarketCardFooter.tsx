/*
 * Draws the strip at the foot of a card as a single button: faces of commenters or a speech
 * bubble, then a label and a chevron. The loading version uses the same strip style, so the height
 * holds when the real one takes its place.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { Bone, SkeletonGroup } from '../ui/Skeleton';
import { colors, textStyles } from '../ui/theme';
import { UserAvatar } from '../ui/UserAvatar';
import { withHaptic } from '../ui/withHaptic';

/** Who wrote about a market. */
export type CommentActivity = {
  /**
   * Shown in the footer and also spoken, with the action added: "4 notes" is read as "4 notes.
   * Open comments".
   */
  label: string;
  /** The first of them, each once. */
  commenters: { userId: string; name: string; avatarUrl: string | null }[];
  /** How many more there are. */
  more: number;
};

type Props = { label: string; activity?: CommentActivity; onPress: () => void };

/**
 * The memo compares activity by reference, so a new object with equal content still draws the
 * footer again.
 */
export const MarketCardFooter = memo(function MarketCardFooter({
  label,
  activity,
  onPress,
}: Props) {
  // An activity with no commenters gets the bubble, and its count of further people is then not
  // shown.
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel={`${label}. Open comments`}
      feedback="opacity"
      onPress={withHaptic(onPress)}
      style={styles.footer}
    >
      {activity && activity.commenters.length > 0 ? (
        <Commenters {...activity} />
      ) : (
        <Icon source={murnAssets.mIconBubble} size={20} color={colors.textMid} />
      )}
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
      <Icon source={murnAssets.mIconChevronRight} size={16} color={colors.textMid} />
    </InteractionPressable>
  );
});

/**
 * The user id is the React key, which is why each person may appear only once; it also seeds the
 * avatar. Every face but the first is pulled 8 points to the left, so three faces measure 24 + 16
 * + 16 = 56, and the count adds at least 16 more.
 */
function Commenters({ commenters, more }: CommentActivity) {
  return (
    <View style={styles.faces}>
      {commenters.map(({ userId, avatarUrl }, index) => (
        <View key={userId} style={[styles.face, index > 0 && styles.tucked]}>
          <UserAvatar size={24} seed={userId} uri={avatarUrl} />
        </View>
      ))}
      {more > 0 ? (
        <View style={[styles.more, styles.tucked]}>
          <Text allowFontScaling={false} style={styles.moreText}>
            +{more}
          </Text>
        </View>
      ) : null}
    </View>
  );
}

/**
 * The icons are drawn for real and only the label is a bone. The bone's wrapper stretches as the
 * label does, which keeps the chevron at the right edge.
 */
export function MarketCardFooterBones() {
  return (
    <View style={styles.footer}>
      <Icon source={murnAssets.mIconBubble} size={20} color={colors.textMid} />
      <SkeletonGroup style={styles.bones} fill={false}>
        <Bone width="70%" height={10} />
      </SkeletonGroup>
      <Icon source={murnAssets.mIconChevronRight} size={16} color={colors.textMid} />
    </View>
  );
}

/**
 * Has the colour of the footer's background, so overlapping faces look cut apart. The large radius
 * makes a circle at 24 points and a pill when a longer count widens the disc.
 */
const ring = { borderWidth: 1.5, borderColor: colors.bg, borderRadius: 999 } as const;

/**
 * A row of faces needs 24 + 20 of padding + 1 of border = 45 points and the bubble 41. The minimum
 * of 48 covers both, so the footer is equally high with either, unless enlarged text makes the
 * label taller.
 */
const styles = StyleSheet.create({
  footer: {
    minHeight: 48,
    paddingHorizontal: 12,
    paddingVertical: 10,
    borderTopWidth: 1,
    borderTopColor: colors.borderLow,
    backgroundColor: colors.bg,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
  },
  label: {
    flex: 1,
    ...textStyles.footnote,
    letterSpacing: -0.24,
    color: colors.textMid,
  },
  bones: { flex: 1 },
  faces: { flexDirection: 'row' },
  face: {
    ...ring,
    width: 24,
    height: 24,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  tucked: { marginLeft: -8 },
  more: {
    ...ring,
    minWidth: 24,
    height: 24,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.brand,
  },
  moreText: { ...textStyles.micro, color: colors.textHigh },
});
