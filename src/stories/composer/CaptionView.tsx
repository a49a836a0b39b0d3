import { useMemo } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { ignoreClick } from '../../ui/browserPress';
import { type Caption, captionLooks } from './captionLooks';
import type { Size } from './framing';

/** From the middle of the story. */
export type Spot = { x: number; y: number };

const MARGIN = 48;
const STEP = 40;
const MOVES = [
  { name: 'up', label: 'Move up' },
  { name: 'down', label: 'Move down' },
];

type Props = { caption: Caption; spot: SharedValue<Spot>; stage: Size; onEdit: () => void };

/** Tapped to write, dragged into place. */
export function CaptionView({ caption, spot, stage, onEdit }: Props) {
  const { gesture, moveBy } = useMemo(() => {
    const reachX = stage.width / 2 - MARGIN;
    const reachY = stage.height / 2 - MARGIN;
    const moveBy = (x: number, y: number) => {
      'worklet';
      const last = spot.get();
      spot.set({
        x: Math.min(reachX, Math.max(-reachX, last.x + x)),
        y: Math.min(reachY, Math.max(-reachY, last.y + y)),
      });
    };
    const drag = Gesture.Pan()
      .onChange(({ changeX, changeY }) => moveBy(changeX, changeY))
      .onEnd(() => scheduleOnRN(ignoreClick));
    return { gesture: drag, moveBy };
  }, [spot, stage]);
  const placed = useAnimatedStyle(() => {
    const { x, y } = spot.get();
    return { transform: [{ translateX: x }, { translateY: y }] };
  });
  return (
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
  );
}

const styles = StyleSheet.create({ place: { maxWidth: '86%' } });
