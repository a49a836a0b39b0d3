/*
 * Draws a disc with a mark, and behind it two rings that swell and fade for as long as animation
 * is wanted. The tone picks colours and mark from one table, and also decides whether the disc
 * springs in. Each moving part owns an animated value that is made once per mount and driven by an
 * effect, which stops its animation on the way out.
 */
import { useEffect, useState } from 'react';
import { Animated, Easing, StyleSheet, Text, View } from 'react-native';
import { nativeDriver } from '../nativeDriver';
import { colors, fonts } from '../theme';
import { unspoken } from '../unspoken';

export type OrbTone = 'waiting' | 'received' | 'sending' | 'stopped' | 'unsure';

type Look = { fill: string; ring: string; mark: string; ink: string };

/**
 * The record type demands a look for each tone, so a new tone doesn't compile until it has one.
 * `waiting` and `sending` share their colours and differ only in the arrow.
 */
const LOOKS: Record<OrbTone, Look> = {
  waiting: { fill: colors.sky100, ring: '#7cc4f5', mark: '↓', ink: colors.sky700 },
  received: { fill: '#e8f8ed', ring: '#7fdc98', mark: '✓', ink: colors.green700 },
  sending: { fill: colors.sky100, ring: '#7cc4f5', mark: '↑', ink: colors.sky700 },
  stopped: { fill: colors.neutral, ring: colors.slate300, mark: '!', ink: colors.textMid },
  unsure: { fill: '#fff2d8', ring: '#f5a524', mark: '?', ink: '#915700' },
};

/**
 * Also the size of the whole orb, so a ring at scale 1 just fills it. At 1.25 it is 140 across and
 * reaches 14 past each edge, room that the layout doesn't count.
 */
const RING = 112;
/**
 * A ring starts at 0.8 of 112, about 90, and so begins just behind the edge of a disc at full
 * size.
 */
const DISC = 92;
const PULSE_MS = 2400;

/** Says at a glance how money on its way is doing. Key it by its tone, so that each tone starts afresh. */
export function Orb({ tone, animate }: { tone: OrbTone; animate: boolean }) {
  const { fill, ring, mark, ink } = LOOKS[tone];
  // For the other tones, or without animation, this gives a disc at rest in full size.
  const landing = useLanding(animate && tone === 'received');
  return (
    <View {...unspoken} style={styles.orb}>
      {animate ? (
        <>
          <PulsingRing color={ring} delay={0} />
          <PulsingRing color={ring} delay={PULSE_MS / 2} />
        </>
      ) : null}
      <Animated.View style={[styles.disc, { backgroundColor: fill }, landing]}>
        <Text style={[styles.mark, { color: ink }]}>{mark}</Text>
      </Animated.View>
    </View>
  );
}

/**
 * Gives the disc's style while it springs from 0.6 of its size to the whole.
 */
function useLanding(runs: boolean) {
  // The start is chosen at mount only. Were `runs` to turn true later, the value would already be
  // 1 and nothing would be seen to land.
  const [size] = useState(() => new Animated.Value(runs ? 0 : 1));
  useEffect(() => {
    if (!runs) {
      // Ends a landing that was cut short: the cleanup has stopped the spring part of the way, and
      // the disc would stay small and pale.
      size.setValue(1);
      return;
    }
    const spring = Animated.spring(size, {
      toValue: 1,
      friction: 5,
      tension: 120,
      useNativeDriver: nativeDriver,
    });
    spring.start();
    return () => spring.stop();
  }, [runs, size]);
  // The spring may shoot past 1. Scale follows it, so 1.1 gives 1.04 and a small bounce, while
  // opacity is clamped at 1.
  return {
    opacity: size.interpolate({ inputRange: [0, 1], outputRange: [0, 1], extrapolate: 'clamp' }),
    transform: [{ scale: size.interpolate({ inputRange: [0, 1], outputRange: [0.6, 1] }) }],
  };
}

function PulsingRing({ color, delay }: { color: string; delay: number }) {
  const [pulse] = useState(() => new Animated.Value(0));
  useEffect(() => {
    // The delay stands outside the loop and runs once, so the second ring stays half a pulse, 1200
    // ms, behind the first. The jump back to 0 after each round isn't seen, as the ring has faded
    // out by then. An endless animation must not count as an interaction, or work that waits for
    // interactions to end would be held up.
    const loop = Animated.sequence([
      Animated.delay(delay),
      Animated.loop(
        Animated.timing(pulse, {
          toValue: 1,
          duration: PULSE_MS,
          easing: Easing.out(Easing.quad),
          useNativeDriver: nativeDriver,
          isInteraction: false,
        }),
      ),
    ]);
    loop.start();
    return () => loop.stop();
  }, [delay, pulse]);
  return (
    <Animated.View
      style={[
        styles.ring,
        {
          borderColor: color,
          opacity: pulse.interpolate({ inputRange: [0, 1], outputRange: [0.7, 0] }),
          transform: [
            { scale: pulse.interpolate({ inputRange: [0, 1], outputRange: [0.8, 1.25] }) },
          ],
        },
      ]}
    />
  );
}

const styles = StyleSheet.create({
  orb: { width: RING, height: RING, alignItems: 'center', justifyContent: 'center' },
  ring: {
    position: 'absolute',
    width: RING,
    height: RING,
    borderRadius: RING / 2,
    borderWidth: 2,
  },
  disc: {
    width: DISC,
    height: DISC,
    borderRadius: DISC / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  mark: { fontFamily: fonts.semibold, fontSize: 36, lineHeight: 44 },
});
