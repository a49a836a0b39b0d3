import Animated from 'react-native-reanimated';
import { Circle, Path } from 'react-native-svg';

export const AnimatedCircle = Animated.createAnimatedComponent(Circle);
export const AnimatedPath = Animated.createAnimatedComponent(Path);

/** The dash pattern of dashed lines. */
export const NO_ONE_DASH = [4, 5];
