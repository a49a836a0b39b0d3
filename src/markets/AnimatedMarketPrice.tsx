import { Animated, type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { unspoken } from '../ui/unspoken';
import { useSlidingPrice } from './useSlidingPrice';

type Props = {
  value: string;
  /** What the price belongs to: another scope shows its price at once. */
  scopeKey: string;
  style?: StyleProp<TextStyle>;
  accessibilityLabel?: string;
  testID?: string;
  maxFontSizeMultiplier?: number;
};

const SLIDE_DISTANCE = 8;
/** The font's digits differ in width; its eight is this much of an em narrower than its four. */
const WIDEST_DIGIT = 0.08;

/** A price that slides up when it rises and down when it falls, in a slot that keeps its width. */
export function AnimatedMarketPrice({
  value,
  scopeKey,
  style,
  accessibilityLabel = value,
  testID = 'animated-market-price',
  maxFontSizeMultiplier,
}: Props) {
  const { progress, text, reserve, from, direction } = useSlidingPrice(value, scopeKey);
  const { fontSize = 14 } = StyleSheet.flatten(style) ?? {};
  const letterSpacing = fontSize * WIDEST_DIGIT;
  const shift = direction * SLIDE_DISTANCE;
  const across = (start: number, end: number) =>
    progress.interpolate({ inputRange: [0, 1], outputRange: [start, end] });
  return (
    <View
      accessible
      role="group"
      accessibilityLabel={accessibilityLabel}
      testID={testID}
      style={styles.slot}
    >
      <Text
        {...LAYER}
        maxFontSizeMultiplier={maxFontSizeMultiplier}
        style={[style, styles.text, styles.mask, { letterSpacing }]}
      >
        {reserve}
      </Text>
      {from === null ? null : (
        <Animated.Text
          {...LAYER}
          maxFontSizeMultiplier={maxFontSizeMultiplier}
          testID={`${testID}-outgoing`}
          style={[
            style,
            styles.text,
            styles.over,
            { opacity: across(1, 0), transform: [{ translateY: across(0, -shift) }] },
          ]}
        >
          {from}
        </Animated.Text>
      )}
      <Animated.Text
        {...LAYER}
        maxFontSizeMultiplier={maxFontSizeMultiplier}
        testID={`${testID}-current`}
        style={[
          style,
          styles.text,
          styles.over,
          from !== null && {
            opacity: across(0, 1),
            transform: [{ translateY: across(shift, 0) }],
          },
        ]}
      >
        {text}
      </Animated.Text>
    </View>
  );
}

const LAYER = {
  numberOfLines: 1,
  ...unspoken,
} as const;

const styles = StyleSheet.create({
  slot: { overflow: 'hidden', pointerEvents: 'none' },
  text: { fontVariant: ['tabular-nums'] },
  mask: { opacity: 0 },
  over: { ...StyleSheet.absoluteFill },
});
