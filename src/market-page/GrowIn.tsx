/*
 * Opens a late block from no height to its full one, fading it in on the way. The content is first
 * laid out detached from the flow, which gives its natural height while the room around it is
 * still closed. That height starts the animation, and when it finishes the content returns to
 * normal flow and can resize freely.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Easing, type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { useReduceMotion } from '../ui/useReduceMotion';

type Margins = { marginTop?: number; marginBottom?: number };

type Props = {
  /** Read once, at the first showing. */
  animate: boolean;
  /**
   * Margins at the start and at the end of the growth; a missing one counts as 0.
   */
  from: Margins;
  to: Margins;
  children?: ReactNode;
};

const GROW_MS = 260;
/** Room around the content, so that clipping while it grows cuts no card shadow. */
const SIDE = 16;
/**
 * Added as padding above and below and taken off both margins again, so the block's outer spacing
 * stays as asked.
 */
const END = 12;

/** Lets a block that arrives late grow open instead of pushing the page down at once. */
export function GrowIn({ animate, from, to, children }: Props) {
  const reduceMotion = useReduceMotion();
  // Only a reduced-motion setting already known to be true skips the growth.
  const [done, setDone] = useState(() => !animate || reduceMotion === true);
  const [progress] = useState(() => new Animated.Value(0));
  const [height, setHeight] = useState<number | null>(null);

  // Waits for the first measurement. If the height changes midway, the old run is stopped and a
  // new one goes on from the progress reached.
  useEffect(() => {
    if (done || height === null) return;
    // Height and margins can't be animated by the native driver, so this runs in JavaScript.
    const growth = Animated.timing(progress, {
      toValue: 1,
      duration: GROW_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: false,
      isInteraction: false,
    });
    // A run that was stopped reports finished as false and must not end the growth early.
    growth.start(({ finished }) => {
      if (finished) setDone(true);
    });
    return () => growth.stop();
  }, [done, height, progress]);

  // A margin going from 0 to 16 runs from -12 to 4, since 12 of padding is already there.
  const between = (start = 0, end = 0) =>
    progress.interpolate({ inputRange: [0, 1], outputRange: [start - END, end - END] });
  const room = done
    ? { marginTop: (to.marginTop ?? 0) - END, marginBottom: (to.marginBottom ?? 0) - END }
    : {
        overflow: 'hidden' as const,
        opacity: progress,
        height: Animated.multiply(progress, (height ?? 0) + 2 * END),
        marginTop: between(from.marginTop, to.marginTop),
        marginBottom: between(from.marginBottom, to.marginBottom),
      };

  return (
    <Animated.View style={[styles.room, room]}>
      <View
        style={done ? undefined : styles.detached}
        onLayout={
          done
            ? undefined
            : ({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height)
        }
      >
        {children}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  room: { paddingHorizontal: SIDE, marginHorizontal: -SIDE, paddingVertical: END },
  detached: { position: 'absolute', top: END, left: SIDE, right: SIDE },
});
