/*
 * Draws a strip of networks in three copies and reports the one nearest the middle to the parent,
 * which owns the selection. Positions are counted as places over all the copies: `place % count`
 * gives the item, `Math.floor(place / count)` the copy. Scrolling reports through `pick` and
 * `rest`, while keys and presses report at once and set `aim`, whose effect glides there. Either
 * way the strip ends at the same item in the middle copy, with a whole copy free on both sides.
 */
import { useEffect, useMemo, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { haptics } from '../platform/haptics';
import { steppedByKey, tabStop } from './browserPress';
import { FitText } from './FitText';
import { Icon, type Picture } from './Icon';
import { InteractionPressable } from './InteractionPressable';
import { colors, textStyles } from './theme';
import { unspoken } from './unspoken';
import { snapItem, useSnapScroll } from './useSnapScroll';

export type NetworkItem = { key: string; ticker: string; logo: Picture | null };

type Props = {
  items: readonly NetworkItem[];
  selected: string;
  onPick: (key: string) => void;
  disabled: boolean;
};

const WIDTH = 128;
const GAP = 8;
const STEP = WIDTH + GAP;
const COPIES = [0, 1, 2];
const GLIDE_MS = 400;

/** Goes round without an end: three copies, of which the middle one is where it rests. */
export function NetworkCarousel({ items, selected, onPick, disabled }: Props) {
  const [width, setWidth] = useState(0);
  const [isPlaced, setPlaced] = useState(false);
  const count = items.length;
  // A `selected` that isn't in the list gives -1, which becomes 0: the first item is centred and
  // gets the tab stop, though no chip has the selected look.
  const chosen = Math.max(
    0,
    items.findIndex(({ key }) => key === selected),
  );
  // One stop for each chip of the three copies: with 3 items, 0, 136, 272 and so on up to 1088.
  const offsets = useMemo(
    () => Array.from({ length: 3 * count }, (_, place) => place * STEP),
    [count],
  );
  // An object and not a bare number, so that aiming at the same place again still runs the effect.
  const [aim, setAim] = useState<{ place: number } | null>(null);

  const pick = (place: number) => {
    const item = items[place % count];
    // In an empty list `place % 0` is NaN and finds no item. The check of the key keeps repeated
    // reports of the selected network from reaching the parent.
    if (!item || item.key === selected) return;
    haptics.selection();
    onPick(item.key);
  };
  const step = (by: number) => {
    // Counted from the middle copy: with 3 items, the first one chosen and `by` at -1, place 2 is
    // the last item of the copy before, so stepping wraps round.
    const place = count + chosen + by;
    pick(place);
    setAim({ place });
  };
  const rest = (place: number) => {
    pick(place);
    // With 3 items, a rest at place 7 is item 1 of the last copy, and goes to place 4, the same
    // item in the middle one.
    if (Math.floor(place / count) !== 1) glideTo(count + (place % count), false);
  };
  // Whoever goes on before the strip rests sends by the network that they see in the middle.
  const { glideTo, stripProps } = useSnapScroll({ offsets, onNearest: pick, onRest: rest });

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new width or list sets it back.
  useEffect(() => {
    // The width is 0 until the first layout, and the padding that centres a chip depends on it.
    // The strip stays transparent until it has been placed.
    if (width === 0) return;
    glideTo(count + chosen, false);
    setPlaced(true);
  }, [count, width]);
  useEffect(() => {
    if (!aim) return;
    glideTo(aim.place);
    // Gives the glide its time before the strip goes home. A new aim clears the timer, so a quick
    // second step isn't cut short by the return of the first.
    const home = setTimeout(() => glideTo(count + (aim.place % count), false), GLIDE_MS);
    return () => clearTimeout(home);
  }, [aim, count, glideTo]);

  return (
    <View
      {...(disabled ? null : steppedByKey(step))}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[styles.frame, !isPlaced && styles.unplaced]}
    >
      <Animated.ScrollView
        {...stripProps}
        scrollEnabled={!disabled}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[
          styles.strip,
          { paddingHorizontal: Math.max(0, (width - WIDTH) / 2) },
        ]}
      >
        {COPIES.flatMap((copy) =>
          items.map(({ key, ticker, logo }, index) => (
            <InteractionPressable
              key={`${copy}:${key}`}
              // Each network is read out once.
              {...(copy === 1 ? null : unspoken)}
              {...tabStop(copy === 1 && index === chosen)}
              accessibilityRole="button"
              accessibilityLabel={ticker}
              accessibilityState={{ selected: key === selected, disabled }}
              disabled={disabled}
              onPress={() => {
                // Unlike `pick`, a press also reports the network that is already selected; just
                // the haptic is left out.
                if (key !== selected) haptics.selection();
                onPick(key);
                setAim({ place: copy * count + index });
              }}
              style={[styles.chip, snapItem, key !== selected && styles.other]}
            >
              {logo ? (
                <Icon source={logo} size={36} />
              ) : (
                <View {...unspoken} style={styles.letterDisc}>
                  <Text allowFontScaling={false} style={styles.letter}>
                    {ticker.slice(0, 1)}
                  </Text>
                </View>
              )}
              <FitText style={styles.ticker}>{ticker}</FitText>
            </InteractionPressable>
          )),
        )}
      </Animated.ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { marginHorizontal: -16 },
  unplaced: { opacity: 0 },
  strip: { gap: GAP },
  chip: {
    width: WIDTH,
    minHeight: 56,
    paddingHorizontal: 10,
    borderRadius: 28,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    backgroundColor: colors.neutral,
  },
  other: { opacity: 0.35 },
  letterDisc: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.slate200,
  },
  letter: { ...textStyles.subheading, color: colors.textMid },
  ticker: { ...textStyles.subheading, flexShrink: 1, color: colors.textHigh },
});
