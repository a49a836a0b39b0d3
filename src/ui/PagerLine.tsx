import { Animated, StyleSheet, Text } from 'react-native';
import type { AnimatedNumber, Span } from './tabStrip';
import { colors, textStyles } from './theme';
import { unspoken } from './unspoken';

const LINE = 100;

/** The underline of a row that follows a pager: one line, moved and stretched from tab to tab. */
export function PagerLine({ tabs, progress }: { tabs: Span[]; progress: AnimatedNumber }) {
  const along = (place: (tab: Span) => number) => {
    const stops = tabs.map(place);
    // An interpolation needs two stops, also in a row of one tab.
    const outputRange = stops.length > 1 ? stops : [...stops, ...stops];
    const inputRange = outputRange.map((_, index) => index);
    return progress.interpolate({ inputRange, outputRange, extrapolate: 'clamp' });
  };
  if (tabs.length === 0) return null;
  return (
    <Animated.View
      style={[
        styles.line,
        {
          transform: [
            { translateX: along(({ x, width }) => x + width / 2 - LINE / 2) },
            { scaleX: along(({ width }) => width / LINE) },
          ],
        },
      ]}
    />
  );
}

type LabelProps = { label: string; index: number; progress: AnimatedNumber };

/** The selected look of a label, laid over it as strongly as the pager is near. */
export function PagerLabel({ label, index, progress }: LabelProps) {
  const opacity = progress.interpolate({
    inputRange: [index - 1, index, index + 1],
    outputRange: [0, 1, 0],
    extrapolate: 'clamp',
  });
  return (
    <Animated.View {...unspoken} style={[styles.over, { opacity }]}>
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  line: {
    position: 'absolute',
    left: 0,
    bottom: 0,
    width: LINE,
    height: 1,
    backgroundColor: colors.primary,
    pointerEvents: 'none',
  },
  over: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  label: {
    ...textStyles.label,
    color: colors.textHigh,
  },
});
