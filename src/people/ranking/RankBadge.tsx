/*
 * Draws a number in a small bordered disc that is laid over its parent. The disc sets no offsets
 * itself, so the caller gives its corner through `style`, which comes last and can override the
 * rest.
 */
import {
  type ColorValue,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { colors, fonts, textStyles } from '../../ui/theme';

type Props = {
  n: number;
  tone?: 'brand' | 'slate';
  /** Colour of its border. */
  ring?: ColorValue;
  style?: StyleProp<ViewStyle>;
};

/** The place that somebody holds, at the corner of their picture. */
export function RankBadge({ n, tone = 'brand', ring = colors.neutral, style }: Props) {
  return (
    <View
      style={[
        styles.disc,
        { borderColor: ring },
        tone === 'brand' ? styles.brand : styles.slate,
        style,
      ]}
    >
      <Text allowFontScaling={false} style={styles.number}>
        {n}
      </Text>
    </View>
  );
}

/**
 * The least width equals the height and the radius is half of it: a short number sits in a circle,
 * a longer one stretches it into a pill.
 */
const styles = StyleSheet.create({
  disc: {
    position: 'absolute',
    minWidth: 24,
    height: 24,
    paddingHorizontal: 2,
    borderRadius: 12,
    borderWidth: 2.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  brand: { backgroundColor: colors.brand },
  slate: { backgroundColor: colors.neutralTapped },
  number: {
    ...textStyles.captionStrong,
    fontFamily: fonts.heading,
    color: colors.textHigh,
    fontVariant: ['tabular-nums'],
  },
});
