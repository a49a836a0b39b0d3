/*
 * Draws a two-coloured bar of the chances with both texts below it. The two strings become one
 * share, held in a single animated value from which both widths are derived. An effect brings that
 * value to each new share, by a slide or by a jump, while the texts change at once. Without a
 * share the track stays empty.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, Easing, StyleSheet, Text, View } from 'react-native';
import { colors, fonts, textStyles } from '../../ui/theme';
import { unspoken } from '../../ui/unspoken';
import { useReduceMotion } from '../../ui/useReduceMotion';
import { upShare } from './winChance';

const MOVE_MS = 260;

type Props = {
  upChance: string;
  downChance: string;
  /** The market: the bar moves only between chances of the same one. */
  scopeKey: string;
};

/** Up against Down. */
export function BtcWinChanceBar({ upChance, downChance, scopeKey }: Props) {
  const share = upShare(upChance, downChance);
  const isKnown = share !== null;
  const fill = useFill(share, scopeKey);
  // Both widths read the same value, so they fill the track together even in the middle of a
  // slide: at 62 they are 62% and 38%.
  const part = (from: string, to: string) =>
    fill.interpolate({ inputRange: [0, 100], outputRange: [from, to] });
  // Without a share both texts turn to dashes, even if one chance is there.
  const [up, down] = isKnown ? [upChance, downChance] : ['—', '—'];
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel="Up and Down win chances"
      accessibilityValue={{ text: isKnown ? `Up ${up}, Down ${down}` : 'Unavailable' }}
    >
      <View style={styles.track}>
        {isKnown ? (
          <>
            <Animated.View style={[styles.up, { width: part('0%', '100%') }]} />
            <Animated.View style={[styles.down, { width: part('100%', '0%') }]} />
          </>
        ) : null}
      </View>
      <View {...unspoken} style={styles.texts}>
        <Text style={[styles.text, isKnown && styles.upText]}>Up {up}</Text>
        <Text style={[styles.text, isKnown && styles.downText]}>Down {down}</Text>
      </View>
    </View>
  );
}

function useFill(share: number | null, scopeKey: string): Animated.Value {
  const reduceMotion = useReduceMotion();
  // Starts at the first share, so that the bar doesn't grow from zero when it appears.
  const [fill] = useState(() => new Animated.Value(share ?? 0));
  const last = useRef({ scopeKey, isKnown: share !== null });
  useEffect(() => {
    const isKnown = share !== null;
    // From 40 to 55 the bar slides. From unknown to 55, or to another market's 55, it jumps, as
    // the old width says nothing about the new one.
    const continues = isKnown && last.current.isKnown && last.current.scopeKey === scopeKey;
    // Stored before the early return below, so that a jump too is what the next share is compared
    // with.
    last.current = { scopeKey, isKnown };
    // Only a plain false allows motion; any other answer makes the bar jump.
    if (!continues || reduceMotion !== false) {
      fill.setValue(share ?? 0);
      return;
    }
    const move = Animated.timing(fill, {
      toValue: share,
      duration: MOVE_MS,
      easing: Easing.out(Easing.cubic),
      // Widths are laid out, which the native side can't do by itself.
      useNativeDriver: false,
    });
    move.start();
    // Ends a slide under way when a new share arrives or the bar goes away, so that two slides
    // don't pull at one value.
    return () => move.stop();
  }, [fill, share, scopeKey, reduceMotion]);
  return fill;
}

const styles = StyleSheet.create({
  track: {
    marginTop: 10,
    height: 6,
    borderRadius: 3,
    overflow: 'hidden',
    flexDirection: 'row',
    backgroundColor: '#e9edf0',
  },
  up: { backgroundColor: colors.roundUp },
  down: { backgroundColor: colors.roundDown },
  texts: { marginTop: 6, flexDirection: 'row', justifyContent: 'space-between' },
  text: {
    ...textStyles.tiny,
    fontFamily: fonts.semibold,
    fontVariant: ['tabular-nums'],
    color: colors.textMid,
  },
  upText: { color: colors.roundUp },
  downText: { color: colors.red600 },
});
