/*
 * Draws a faint full ring with a short arc over it and rotates both together by the angle from
 * `useTurn`. The ring is about 47 units round, so a dash of 13 covers a bit more than a quarter,
 * and the gap of 100 keeps a second dash from showing.
 */
import { Animated, type ColorValue, type StyleProp, type ViewStyle } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { unspoken } from './unspoken';
import { useTurn } from './useTurn';

/**
 * `style` is applied first, so its width, height or transform would lose to the spinner's own.
 */
type Props = { size?: number; color: ColorValue; style?: StyleProp<ViewStyle> };

/** A small ring that turns only while motion is known to be wanted, and otherwise stands still. */
export function Spinner({ size = 20, color, style }: Props) {
  const rotate = useTurn();
  return (
    <Animated.View
      {...unspoken}
      style={[style, { width: size, height: size, pointerEvents: 'none', transform: [{ rotate }] }]}
    >
      <Svg width={size} height={size} viewBox="0 0 20 20" fill="none">
        <Circle cx={10} cy={10} r={7.5} stroke={color} strokeWidth={2.5} strokeOpacity={0.28} />
        <Circle
          cx={10}
          cy={10}
          r={7.5}
          stroke={color}
          strokeWidth={2.5}
          strokeLinecap="round"
          strokeDasharray="13 100"
        />
      </Svg>
    </Animated.View>
  );
}
