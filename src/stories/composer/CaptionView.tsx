/*
 * Draws the caption over a story and lets it be dragged, or moved by accessibility actions.
 * Everything is laid out on a story 390 wide and scaled as a whole to the stage, so a spot means
 * the same place at any size. The spot is a shared value owned by the caller: both ways of moving
 * write to it through `moveBy`, and the animated style follows it without a React render.
 */
import { useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { ignoreClick } from '../../ui/browserPress';
import { STORY_PICTURE } from '../useStageSize';
import { type Caption, captionLooks } from './captionLooks';
import type { Size } from './framing';

/** Captions are laid out on a story of this size, and grow and shrink with the one that is shown. */
const DRAWN = { width: 390, height: (390 * STORY_PICTURE.height) / STORY_PICTURE.width };

/** From the middle of the drawn story. */
export type Spot = { x: number; y: number };
/**
 * Centred across, halfway between the middle and the lower edge.
 */
export const FIRST_SPOT: Spot = { x: 0, y: DRAWN.height / 4 };

const MARGIN = 48;
const STEP = 40;
const MOVES = [
  { name: 'up', label: 'Move up' },
  { name: 'down', label: 'Move down' },
];

/**
 * Limits the caption's middle, not its edges: across, 390 / 2 - 48 lets it go 147 either way.
 */
const REACH = { x: DRAWN.width / 2 - MARGIN, y: DRAWN.height / 2 - MARGIN };

type Props = { caption: Caption; spot: SharedValue<Spot>; stage: Size; onEdit: () => void };

/** Tapped to write, dragged into place. */
export function CaptionView({ caption, spot, stage, onEdit }: Props) {
  const scale = stage.width / DRAWN.width;
  const { gesture, moveBy } = useMemo(() => {
    // A worklet, because the drag calls it on the UI thread; the accessibility actions call it
    // from React's side.
    const moveBy = (x: number, y: number) => {
      'worklet';
      const last = spot.get();
      spot.set({
        x: Math.min(REACH.x, Math.max(-REACH.x, last.x + x)),
        y: Math.min(REACH.y, Math.max(-REACH.y, last.y + y)),
      });
    };
    // Finger movement is turned into drawn units. On a stage 195 wide the scale is 0.5, so 10 on
    // the screen moves the spot by 20, which shows as 10 again.
    const drag = Gesture.Pan()
      .onChange(({ changeX, changeY }) => moveBy(changeX / scale, changeY / scale))
      .onEnd(() => scheduleOnRN(ignoreClick));
    return { gesture: drag, moveBy };
  }, [spot, scale]);
  const placed = useAnimatedStyle(() => {
    const { x, y } = spot.get();
    return { transform: [{ translateX: x }, { translateY: y }] };
  });
  return (
    <View style={[styles.story, { transform: [{ scale }] }]}>
      <GestureDetector gesture={gesture}>
        <Animated.View style={[styles.place, placed]}>
          <Text
            accessibilityRole="button"
            accessibilityHint="Edits the caption"
            accessibilityActions={MOVES}
            onAccessibilityAction={({ nativeEvent }) =>
              moveBy(0, nativeEvent.actionName === 'up' ? -STEP : STEP)
            }
            onPress={onEdit}
            allowFontScaling={false}
            style={captionLooks[caption.look]}
          >
            {caption.text}
          </Text>
        </Animated.View>
      </GestureDetector>
    </View>
  );
}

/**
 * `box-none` lets touches beside the caption reach what lies under the story.
 */
const styles = StyleSheet.create({
  story: {
    ...DRAWN,
    position: 'absolute',
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  place: { maxWidth: '86%' },
});
