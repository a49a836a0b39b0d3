/*
 * Animates content between nothing and its measured height. A change of `open` marks the state as
 * moving, the layout callback supplies the height, and the effect then runs `progress` towards 0
 * or 1, which drives height and opacity together. Once that finishes, the box is either unmounted
 * or left to its natural height.
 */
import { type ReactElement, useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { useReduceMotion } from './useReduceMotion';

type Props = {
  open: boolean;
  /** A function is called only while there is something to show. */
  children: ReactElement | (() => ReactElement);
};

const MOVE_MS = 240;

/** Unfolds what it holds and folds it away; folded away, it holds nothing. */
export function MotionCollapse({ open, children }: Props) {
  const reduceMotion = useReduceMotion();
  const [progress] = useState(() => new Animated.Value(open ? 1 : 0));
  const [height, setHeight] = useState<number | null>(null);
  const [state, setState] = useState({ open, moving: false });
  // Set while rendering, so that the early return below doesn't unmount closing content before its
  // motion has begun.
  if (state.open !== open) setState({ open, moving: reduceMotion === false });
  const { moving } = state;

  useEffect(() => {
    const target = open ? 1 : 0;
    if (!moving) {
      progress.setValue(target);
      return;
    }
    // On a first opening the height is known only after layout; its arrival runs this effect
    // again.
    if (height === null) return;
    const motion = Animated.timing(progress, {
      toValue: target,
      duration: MOVE_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
      isInteraction: false,
    });
    motion.start(({ finished }) => {
      // A stopped motion reports `finished` as false, so a reversal midway doesn't end the moving
      // state of the motion that follows.
      if (finished) setState({ open, moving: false });
    });
    return () => motion.stop();
  }, [height, moving, open, progress]);

  if (!open && !moving) return null;
  return (
    <Animated.View
      style={
        moving && [
          styles.moving,
          { opacity: progress, height: Animated.multiply(progress, height ?? 0) },
        ]
      }
    >
      <View
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        // In the flow of a box without height, a phone measures it as 0.
        style={moving && styles.detached}
      >
        {typeof children === 'function' ? children() : children}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  moving: { overflow: 'hidden' },
  detached: { position: 'absolute', top: 0, left: 0, right: 0 },
});
