import { BlurView } from 'expo-blur';
import { Animated, StyleSheet } from 'react-native';
import { Pressable } from './Pressable';
import { colors } from './theme';
import { unspoken } from './unspoken';

const AnimatedBlur = Animated.createAnimatedComponent(BlurView);

type Props = { progress: Animated.Value; onPress: () => void; blur?: number };

/** What a sheet lies on: the screen below, dimmed and out of focus. A tap beside the sheet lands here. */
export function SheetBackdrop({ progress, onPress, blur = 10 }: Props) {
  return (
    <>
      <AnimatedBlur intensity={blur} tint="dark" style={[styles.fill, { opacity: progress }]} />
      <Animated.View style={[styles.fill, { opacity: progress }]}>
        <Pressable {...unspoken} tabIndex={-1} onPress={onPress} style={styles.scrim} />
      </Animated.View>
    </>
  );
}

const styles = StyleSheet.create({
  fill: StyleSheet.absoluteFill,
  scrim: { flex: 1, backgroundColor: colors.scrimLow },
});
