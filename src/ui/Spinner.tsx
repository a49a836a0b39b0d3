import { useEffect, useState } from 'react';
import { Animated, type ColorValue, Easing, type StyleProp, type ViewStyle } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { nativeDriver } from './nativeDriver';
import { unspoken } from './unspoken';
import { useReduceMotion } from './useReduceMotion';

type Props = { size?: number; color: ColorValue; style?: StyleProp<ViewStyle> };

const TURN_MS = 900;

/** A small ring that turns only while motion is known to be wanted, and otherwise stands still. */
export function Spinner({ size = 20, color, style }: Props) {
  const reduceMotion = useReduceMotion();
  const [turn] = useState(() => new Animated.Value(0));

  useEffect(() => {
    if (reduceMotion !== false) return;
    const loop = Animated.loop(
      Animated.timing(turn, {
        toValue: 1,
        duration: TURN_MS,
        easing: Easing.linear,
        useNativeDriver: nativeDriver,
        isInteraction: false,
      }),
    );
    loop.start();
    return () => {
      loop.stop();
      turn.setValue(0);
    };
  }, [reduceMotion, turn]);

  const rotate = turn.interpolate({ inputRange: [0, 1], outputRange: ['0deg', '360deg'] });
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
