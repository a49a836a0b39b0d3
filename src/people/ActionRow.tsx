/*
 * Lays out the actions under a card: like, comments and share, then the age or a menu button at
 * the far end. It holds no state of its own: presses go to the handlers passed in, and a handler
 * left out disables its button.
 */
import { StyleSheet, Text, View } from 'react-native';
import { murnAssets } from '../ui/murnAssets';
import { colors } from '../ui/theme';
import type { LikeFeedbackEvent } from '../ui/useLikeFeedback';
import { ActionButton } from './ActionButton';
import { actionStyles, LikeButton } from './LikeButton';

type Props = {
  /** Left out: there is nothing to like. */
  likes?: number | null;
  replies: number;
  age?: string;
  bordered?: boolean;
  liked?: boolean;
  likeFeedback?: LikeFeedbackEvent;
  onLike?: () => void;
  onReply?: () => void;
  onShare?: () => void;
  /** Offered in the place of the age; null where the card has its menu elsewhere. */
  onMenu?: (() => void) | null;
};

/**
 * The last place is decided in order: a non-empty age wins even if onMenu is given, then null
 * leaves the place empty, and undefined still draws the menu button, but disabled. A likes of 0
 * shows the heart with a 0.
 */
export function ActionRow({
  likes,
  replies,
  age,
  bordered = false,
  liked,
  likeFeedback,
  onLike,
  onReply,
  onShare,
  onMenu,
}: Props) {
  return (
    <View style={[styles.row, bordered && styles.bordered]}>
      {likes == null ? null : (
        <LikeButton likes={likes} liked={liked} likeFeedback={likeFeedback} onLike={onLike} />
      )}
      <ActionButton
        icon={murnAssets.mIconBubble}
        label={`${replies} comments`}
        count={replies}
        onPress={onReply}
      />
      <ActionButton icon={murnAssets.mIconShare} label="Share" onPress={onShare} />
      {age ? (
        <Text numberOfLines={1} style={actionStyles.age}>
          {age}
        </Text>
      ) : onMenu === null ? null : (
        <View style={styles.menu}>
          <ActionButton icon={murnAssets.mIconDots} label="More options" onPress={onMenu} />
        </View>
      )}
    </View>
  );
}

/**
 * The age reaches the right edge by filling the row, the menu by its automatic margin.
 */
const styles = StyleSheet.create({
  row: {
    alignSelf: 'stretch',
    paddingHorizontal: 12,
    paddingVertical: 6,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
  },
  bordered: { backgroundColor: colors.bg, borderTopWidth: 1, borderTopColor: colors.borderLow },
  menu: { marginLeft: 'auto' },
});
