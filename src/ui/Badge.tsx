/*
 * Draws a small pill with a label and an optional icon. The tone picks fill and text colour as a
 * pair, and the caller's `textStyle` is applied last, so it can override the ink as well as the
 * type.
 */
import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { Icon, type Picture } from './Icon';
import { colors, textStyles } from './theme';

export type BadgeTone = 'neutral' | 'sky' | 'success' | 'brand' | 'mint' | 'glass';

/**
 * Keyed by `BadgeTone`, so a new tone doesn't compile until it has both colours.
 */
const TONES: Record<BadgeTone, { fill: string; ink: string }> = {
  neutral: { fill: colors.neutral, ink: colors.textHigh },
  sky: { fill: colors.sky100, ink: colors.sky700 },
  success: { fill: colors.alphaWhite90, ink: colors.onSuccess },
  brand: { fill: colors.brand, ink: colors.onBrand },
  mint: { fill: '#c5edcf', ink: colors.onBrand },
  glass: { fill: colors.alphaWhite55, ink: colors.textHigh },
};

type Props = {
  label: string;
  icon?: Picture;
  tone?: BadgeTone;
  textStyle?: StyleProp<TextStyle>;
  maxFontSizeMultiplier?: number;
};

export function Badge({ label, icon, tone = 'neutral', textStyle, maxFontSizeMultiplier }: Props) {
  const { fill, ink } = TONES[tone];
  return (
    <View style={[styles.badge, { backgroundColor: fill }]}>
      {icon ? <Icon source={icon} size={12} /> : null}
      <Text
        maxFontSizeMultiplier={maxFontSizeMultiplier}
        style={[styles.label, { color: ink }, textStyle]}
      >
        {label}
      </Text>
    </View>
  );
}

/**
 * A radius of 999 is far more than half the height, so the ends stay round at any text size.
 */
const styles = StyleSheet.create({
  badge: {
    alignSelf: 'flex-start',
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 999,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
  },
  label: textStyles.badge,
});
