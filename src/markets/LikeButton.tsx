/*
 * Draws a heart with its count as one button and reports presses. The count and the liked state
 * are props, so a press changes neither until the parent passes new values. The touch margins and
 * styles are exported so that neighbouring actions can match this button.
 */
import { StyleSheet } from 'react-native';
import { haptics } from '../platform/haptics';
import { InteractionPressable } from '../ui/InteractionPressable';
import { LikeFeedback } from '../ui/LikeFeedback';
import { colors, fonts } from '../ui/theme';
import type { LikeFeedbackEvent } from '../ui/useLikeFeedback';
import { HeartIcon } from './HeartIcon';

type Props = {
  likes: number;
  liked?: boolean;
  likeFeedback?: LikeFeedbackEvent;
  /**
   * Without a handler the button is disabled and announced as such, yet the count still shows.
   */
  onLike?: () => void;
};

export function LikeButton({ likes, liked = false, likeFeedback, onLike }: Props) {
  const like = () => {
    haptics.selection();
    onLike?.();
  };
  return (
    <InteractionPressable
      feedback="opacity"
      hitSlop={ACTION_SLOP}
      disabled={!onLike}
      onPress={like}
      accessibilityRole="button"
      accessibilityLabel={liked ? 'Unlike' : 'Like'}
      accessibilityState={{ selected: liked, disabled: !onLike }}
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
 * The minimum width of 36 plus 4 points of slop on either side makes 44 across, to match the
 * height. Tabular digits keep the count equally wide when it goes from 18 to 19.
 */
export const actionStyles = StyleSheet.create({
  button: {
    height: 32,
    minWidth: 36,
    paddingHorizontal: 4,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
  },
  count: {
    fontFamily: fonts.medium,
    fontSize: 13,
    lineHeight: 18,
    fontVariant: ['tabular-nums'],
    color: colors.textMid,
  },
  age: {
    flex: 1,
    fontFamily: fonts.regular,
    fontSize: 12,
    lineHeight: 16,
    textAlign: 'right',
    color: colors.textLow,
  },
});
