/*
 * Draws a chevron button at one end of a tab strip, over its full height. The caller drives its
 * visibility through `opacity` and does the paging in `onPress`, which is wrapped with a haptic
 * here.
 */
import { Animated, StyleSheet } from 'react-native';
import { Icon } from './Icon';
import { InteractionPressable } from './InteractionPressable';
import { murnAssets } from './murnAssets';
import { colors } from './theme';
import { withHaptic } from './withHaptic';

type Props = {
  /**
   * Also used as the style key that pins the arrow, as in `{ left: 0 }`. The one chevron image
   * points right and is mirrored for the left.
   */
  side: 'left' | 'right';
  opacity: Animated.AnimatedInterpolation<number>;
  onPress: () => void;
};

/** Lies over the hidden part of the strip's end and pages the strip that way. */
export function StripArrow({ side, opacity, onPress }: Props) {
  return (
    <Animated.View style={[styles.place, { [side]: 0, opacity }]}>
      <InteractionPressable
        accessibilityRole="button"
        accessibilityLabel={side === 'left' ? 'Show earlier tabs' : 'Show more tabs'}
        hitSlop={10}
        onPress={withHaptic(onPress)}
        style={styles.arrow}
      >
        <Icon
          source={murnAssets.mIconChevronRight}
          size={14}
          color={colors.textHigh}
          mirrored={side === 'left'}
        />
      </InteractionPressable>
    </Animated.View>
  );
}

/**
 * The arrow is 24 square; its `hitSlop` of 10 on every side asks for 44 by 44.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', top: 0, bottom: 0, width: 24, justifyContent: 'center' },
  arrow: { width: 24, height: 24, alignItems: 'center', justifyContent: 'center' },
});
