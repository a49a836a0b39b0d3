/*
 * Draws the highlight of a venue card and fades it when that same venue is selected or deselected.
 * The layout effect compares the new props with those of its previous run and either sets the
 * opacity at once or starts a fade.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { Animated, Easing, StyleSheet } from 'react-native';
import { nativeDriver } from '../ui/nativeDriver';
import { colors } from '../ui/theme';
import { unspoken } from '../ui/unspoken';

const FADE_MS = 160;

type Props = { venue: string; selected: boolean; reduced: boolean | null };

/** Lies behind the chosen card and shows around its edge. */
export function VenueSelectionHighlight({ venue, selected, reduced }: Props) {
  const [opacity] = useState(() => new Animated.Value(selected ? 1 : 0));
  const drawn = useRef({ venue, selected });

  useLayoutEffect(() => {
    const before = drawn.current;
    drawn.current = { venue, selected };
    const toValue = selected ? 1 : 0;
    // Anything but a plain false jumps, so null, where the motion setting is not known, shows no
    // animation. A view reused for another venue jumps too, or it would fade for a change nobody
    // made.
    if (reduced !== false || before.venue !== venue || before.selected === selected) {
      opacity.setValue(toValue);
      return;
    }
    const fade = Animated.timing(opacity, {
      toValue,
      duration: FADE_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: nativeDriver,
      isInteraction: false,
    });
    fade.start();
    // Stops a running fade before the next effect run sets or animates the same value.
    return () => fade.stop();
  }, [opacity, reduced, selected, venue]);

  return <Animated.View {...unspoken} style={[styles.highlight, { opacity }]} />;
}

const styles = StyleSheet.create({
  highlight: {
    position: 'absolute',
    top: -2,
    right: -2,
    bottom: -2,
    left: -2,
    borderWidth: 2,
    borderRadius: 26,
    borderColor: colors.brand,
    backgroundColor: 'rgba(202,248,0,0.12)',
    pointerEvents: 'none',
  },
});
