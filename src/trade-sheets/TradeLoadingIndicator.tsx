/*
 * Spins a picture without end and, when `floating`, also lets it rise and sink above a shadow. Two
 * animated values, `spin` and `rise`, each run from 0 to 1; one effect starts and stops their
 * loops, and the render reads angle, height and shadow from them. Without motion both rest at 0,
 * which leaves a still picture.
 */
import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, View } from 'react-native';
import { Image } from '../ui/Image';
import { nativeDriver } from '../ui/nativeDriver';
import { colors } from '../ui/theme';
import { unspoken } from '../ui/unspoken';
import { useReduceMotion } from '../ui/useReduceMotion';

const artwork = require('../../assets/murn/tr-confirmation-loading.png');

const SPIN_MS = 2400;
/**
 * One way only: up and down together take 2900 ms, so the bobbing drifts against the turn of 2400
 * ms.
 */
const RISE_MS = 1450;

export function TradeLoadingIndicator({ size = 112, floating = false }) {
  // Compares with `false` itself, so any other answer from the hook, such as one not known yet,
  // keeps the picture still.
  const moves = useReduceMotion() === false;
  // The initialiser function runs once, so every render and the effect share the same value.
  const [spin] = useState(() => new Animated.Value(0));
  const [rise] = useState(() => new Animated.Value(0));

  useEffect(() => {
    if (!moves) return;
    // `isInteraction: false` matters because these loops never end: counted as interactions, they
    // would hold up work that waits for interactions to finish.
    const run = (value: Animated.Value, toValue: number, duration: number, easing = sine) =>
      Animated.timing(value, {
        toValue,
        duration,
        easing,
        useNativeDriver: nativeDriver,
        isInteraction: false,
      });
    const loops = [Animated.loop(run(spin, 1, SPIN_MS, Easing.linear))];
    if (floating) {
      loops.push(Animated.loop(Animated.sequence([run(rise, 1, RISE_MS), run(rise, 0, RISE_MS)])));
    }
    for (const loop of loops) loop.start();
    // Runs on unmount and also when `floating` or `moves` changes. Setting both values back to 0
    // keeps the picture from freezing at a random angle or height.
    return () => {
      for (const loop of loops) loop.stop();
      spin.setValue(0);
      rise.setValue(0);
    };
  }, [floating, moves, rise, spin]);

  // The cast is needed because `interpolate` takes a list of numbers or one of strings, while
  // `from` and `to` could be mixed as far as the types tell.
  const over = (value: Animated.Value, from: number | string, to: number | string) =>
    value.interpolate({ inputRange: [0, 1], outputRange: [from, to] as number[] | string[] });
  // From -24 to 336 degrees is a full turn of 360, so the loop starts over without a jump. As the
  // picture rises from 1 to -5, the shadow fades and narrows to 82%, as if it were further away.
  return (
    <View {...unspoken} style={{ width: size, height: size }}>
      {floating ? (
        <Animated.View
          style={[
            styles.shadow,
            { opacity: over(rise, 0.06, 0.025), transform: [{ scaleX: over(rise, 1, 0.82) }] },
          ]}
        />
      ) : null}
      <Animated.View
        style={{
          transform: [
            { translateY: floating ? over(rise, 1, -5) : 0 },
            { rotate: over(spin, '-24deg', '336deg') },
          ],
        }}
      >
        <Image source={artwork} contentFit="contain" style={{ width: size, height: size }} />
      </Animated.View>
    </View>
  );
}

const sine = Easing.inOut(Easing.sin);

const styles = StyleSheet.create({
  shadow: {
    position: 'absolute',
    bottom: -2,
    alignSelf: 'center',
    width: 44,
    height: 3,
    borderRadius: 30,
    backgroundColor: colors.green700,
    shadowColor: colors.green700,
    shadowOpacity: 0.3,
    shadowRadius: 8,
    shadowOffset: { width: 0, height: 2 },
  },
});
