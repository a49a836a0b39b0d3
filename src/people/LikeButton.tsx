/*
 * Draws the heart with its count as a button, and holds the touch margin and styles that the other
 * small actions share. A press gives a haptic tick and calls onLike; the new state comes back
 * through the props, and LikeFeedback animates the change.
 */
import { StyleSheet } from 'react-native';
import { haptics } from '../platform/haptics';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, textStyles } from '../ui/theme';
import type { LikeFeedbackEvent } from '../ui/useLikeFeedback';
import { HeartIcon } from './HeartIcon';
import { LikeFeedback } from './LikeFeedback';

type Props = {
  likes: number;
  liked?: boolean;
  likeFeedback?: LikeFeedbackEvent;
  onLike?: () => void;
  /** What is liked, for those who don't see it. */
  what?: string;
  /**
   * Blocks presses while true, but is reported apart from disabled, which stands for a missing
   * onLike.
   */
  busy?: boolean;
};

export function LikeButton({ likes, liked = false, likeFeedback, onLike, what, busy }: Props) {
  const like = () => {
    haptics.selection();
    onLike?.();
  };
  // The count is spoken as the value, not in the label: a liked 'note' gives 'Unlike note' and '6
  // likes'. Without what, the label is the verb alone.
  return (
    <InteractionPressable
      feedback="opacity"
      hitSlop={ACTION_SLOP}
      disabled={!onLike || busy}
      onPress={like}
      accessibilityRole="button"
      accessibilityLabel={[liked ? 'Unlike' : 'Like', what].filter(Boolean).join(' ')}
      accessibilityState={{ selected: liked, disabled: !onLike, busy }}
      accessibilityValue={{ text: `${likes} likes` }}
      style={actionStyles.button}
    >
      <LikeFeedback
        liked={liked}
        count={likes}
        feedback={likeFeedback}
        countStyle={actionStyles.count}
      >
        <HeartIcon liked={liked} />
      </LikeFeedback>
    </InteractionPressable>
  );
}

/** Makes the small buttons under a text 44 points high to the touch. */
export const ACTION_SLOP = { top: 6, bottom: 6, left: 4, right: 4 };

/**
 * Tied to ACTION_SLOP: 32 + 6 + 6 makes 44 points in height, 36 + 4 + 4 the same in width.
 */
export const actionStyles = StyleSheet.create({
  button: {
    minHeight: 32,
    minWidth: 36,
    paddingHorizontal: 4,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
  },
  count: {
    ...textStyles.captionStrong,
    fontVariant: ['tabular-nums'],
    color: colors.textMid,
  },
  age: {
    flex: 1,
    ...textStyles.footnote,
    textAlign: 'right',
    color: colors.textMid,
  },
});
