/*
 * Shows a horizontal strip of numbers that can be changed by scrolling, by tapping a cell or by
 * the two arrows. The choice itself belongs to the parent: a tap or an arrow only calls
 * `onSelect`, and the strip moves once the new `selected` comes back and the effect glides to it.
 * A scroll goes the other way: `onNearest` moves the highlight while the strip runs, and `onRest`
 * reports the number it stopped at. `committed` joins the two paths by remembering the place the
 * strip was last put at or came to rest on.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useRef, useState } from 'react';
import { Animated, type LayoutChangeEvent, StyleSheet, Text, View } from 'react-native';
import { haptics } from '../../platform/haptics';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { colors, fonts, textStyles } from '../../ui/theme';
import { snapItem, useSnapScroll } from '../../ui/useSnapScroll';

/**
 * Snap offsets, cell width and side padding all derive from this, so they have to change together.
 * In a strip 336 wide the padding is (336 - 56) / 2 = 140; scrolled to place 2, offset 112, that
 * cell spans 140 to 196 and its middle is at 168, under the mark.
 */
const CELL = 56;
const ARROW = 32;
/**
 * Added to the arrow's width: the gradient is 52 wide and stays solid for the first 32 / 52, about
 * 62%, so numbers are fully hidden behind the arrow and fade in beside it.
 */
const FADE = 20;
const CLEAR = 'rgba(244,245,245,0)';

type Props = {
  values: readonly number[];
  selected: number | null;
  /** Marked, as the viewer holds them. */
  heldValues: readonly number[];
  onSelect: (value: number) => void;
};

/** The numbers of a group's lines on a strip; the one under the mark is chosen. */
export function LinePicker({ values, selected, heldValues, onSelect }: Props) {
  // NaN is never found by `indexOf`, so a null selection, like a number that isn't listed, falls
  // back to place 0.
  const current = Math.max(0, values.indexOf(selected ?? Number.NaN));
  const [width, setWidth] = useState(0);
  const [focus, setFocus] = useState(current);
  // Null until the strip has first been placed, which is how the effect tells a jump on opening
  // from a later glide.
  const committed = useRef<number | null>(null);
  const { glideTo, stripProps } = useSnapScroll({
    offsets: values.map((_, place) => place * CELL),
    onNearest(place) {
      // Without this the haptic would fire for each report of the same place, not once per number
      // passed.
      if (place === focus) return;
      setFocus(place);
      haptics.selection();
    },
    onRest(place) {
      // Set before `onSelect`, so when the parent answers with this same number the effect finds
      // the strip already there and doesn't glide again.
      committed.current = place;
      const value = values[place];
      if (value !== undefined && value !== selected) onSelect(value);
    },
  });
  useEffect(() => {
    setFocus(current);
    // Until layout gives a width the side padding is 0, and the strip can't be centred on a place
    // yet.
    if (width === 0 || committed.current === current) return;
    // It opens at its place, and moves there later.
    glideTo(current, committed.current !== null);
    committed.current = current;
  }, [current, width, glideTo]);

  const choose = (place: number) => {
    // Clamping lets the arrows run past either end: at place 0, "previous" asks for -1 and gets
    // place 0 again. With no values the index is still 0, the value is undefined and nothing is
    // chosen.
    const value = values[Math.max(0, Math.min(place, values.length - 1))];
    if (value === undefined) return;
    if (value !== selected) haptics.selection();
    onSelect(value);
  };
  return (
    <View
      onLayout={({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width)}
      style={styles.picker}
    >
      <View style={styles.mark} />
      <Animated.ScrollView
        {...stripProps}
        contentContainerStyle={{ paddingHorizontal: Math.max(0, (width - CELL) / 2) }}
      >
        {values.map((value, place) => (
          <InteractionPressable
            key={value}
            accessibilityRole="button"
            accessibilityLabel={`Line ${value}`}
            accessibilityState={{ selected: place === current }}
            feedback="opacity"
            onPress={() => choose(place)}
            style={[styles.cell, snapItem]}
          >
            <Text style={[styles.value, place === focus && styles.focused]}>{value}</Text>
            {heldValues.includes(value) ? <View testID="held-line-dot" style={styles.dot} /> : null}
          </InteractionPressable>
        ))}
      </Animated.ScrollView>
      <Fade />
      <Fade isRight />
      <Arrow text="‹" label="Previous line" onPress={() => choose(current - 1)} />
      <Arrow text="›" label="Next line" onPress={() => choose(current + 1)} isRight />
    </View>
  );
}

/** A number that is cut off sharply reads as another one. */
const Fade = ({ isRight = false }: { isRight?: boolean }) => (
  <LinearGradient
    colors={[colors.neutralLow, colors.neutralLow, CLEAR]}
    locations={[0, ARROW / (ARROW + FADE), 1]}
    start={{ x: isRight ? 1 : 0, y: 0 }}
    end={{ x: isRight ? 0 : 1, y: 0 }}
    style={[styles.fade, isRight ? styles.right : styles.left]}
  />
);

type ArrowProps = { text: string; label: string; isRight?: boolean; onPress: () => void };

const Arrow = ({ text, label, isRight = false, onPress }: ArrowProps) => (
  <InteractionPressable
    accessibilityRole="button"
    accessibilityLabel={label}
    hitSlop={8}
    onPress={onPress}
    style={[styles.arrow, isRight ? styles.right : styles.left]}
  >
    <Text style={styles.arrowText}>{text}</Text>
  </InteractionPressable>
);

const styles = StyleSheet.create({
  picker: { height: 48, borderRadius: 16, backgroundColor: colors.neutralLow, overflow: 'hidden' },
  mark: {
    position: 'absolute',
    top: 0,
    left: '50%',
    marginLeft: -5,
    borderLeftWidth: 5,
    borderRightWidth: 5,
    borderTopWidth: 6,
    borderLeftColor: 'transparent',
    borderRightColor: 'transparent',
    borderTopColor: colors.textHigh,
  },
  cell: { width: CELL, height: 48, alignItems: 'center', justifyContent: 'center' },
  value: { ...textStyles.bodySmall, fontVariant: ['tabular-nums'], color: colors.textMid },
  focused: { ...textStyles.subheading, fontFamily: fonts.semibold, color: colors.textHigh },
  dot: {
    position: 'absolute',
    bottom: 5,
    width: 5,
    height: 5,
    borderRadius: 3,
    backgroundColor: colors.success,
  },
  arrow: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    width: ARROW,
    alignItems: 'center',
    justifyContent: 'center',
  },
  fade: { position: 'absolute', top: 0, bottom: 0, width: ARROW + FADE, pointerEvents: 'none' },
  left: { left: 0 },
  right: { right: 0 },
  arrowText: { ...textStyles.title, color: colors.textMid },
});
