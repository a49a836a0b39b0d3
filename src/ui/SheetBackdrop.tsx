import { BlurView } from 'expo-blur';
import { Animated, Pressable, StyleSheet } from 'react-native';
import { colors } from './theme';

const AnimatedBlur = Animated.createAnimatedComponent(BlurView);

type Props = { progress: Animated.Value; onPress: () => void };

/** What a sheet lies on: the screen below, dimmed and out of focus. */
export function SheetBackdrop({ progress, onPress }: Props) {
  return (
    <>
      <AnimatedBlur intensity={10} tint="dark" style={[styles.fill, { opacity: progress }]} />
      <Animated.View style={[styles.fill, { opacity: progress }]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Close"
          tabIndex={-1}
          onPress={onPress}
          style={styles.scrim}
        />
      </Animated.View>
    </>
  );
}

const styles = StyleSheet.create({
  fill: StyleSheet.absoluteFill,
  scrim: { flex: 1, backgroundColor: colors.scrimLow },
});
