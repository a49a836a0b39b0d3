/*
 * Draws one outcome as a small marker, a label and a percent at the right edge. The one `color` is
 * turned into two readable shades, one for the marker and one for the text.
 */
import type { ReactNode } from 'react';
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { readableChartColor, readableTextColor } from '../../charts/readableColor';
import type { HeroStatement } from '../../markets/types';
import { Icon } from '../../ui/Icon';
import { colors, textStyles } from '../../ui/theme';

/**
 * `percent` is a node, not a string, so that a caller can pass a component that updates itself. A
 * new percent then needs no new props for this row.
 */
type Props = Pick<HeroStatement, 'label' | 'color' | 'dot' | 'neutral'> & { percent?: ReactNode };

export const HeroStatementRow = memo(function HeroStatementRow({
  label,
  percent,
  color,
  dot,
  neutral,
}: Props) {
  const ink = readableChartColor(color);
  return (
    <View style={styles.row}>
      {neutral ? (
        <View style={[styles.ring, { borderColor: ink }]} />
      ) : (
        <Icon source={dot} size={8} color={ink} />
      )}
      <Text numberOfLines={2} style={styles.label}>
        {label}
      </Text>
      <Text style={[styles.percent, { color: readableTextColor(color) }]}>{percent}</Text>
    </View>
  );
});

/**
 * Ring and icon are both 8 wide, so labels line up whichever marker a row has.
 */
const styles = StyleSheet.create({
  row: { alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center', gap: 8 },
  ring: { width: 8, height: 8, borderRadius: 4, borderWidth: 1.5 },
  label: {
    flex: 1,
    ...textStyles.bodySmall,
    color: colors.textHigh,
  },
  percent: {
    ...textStyles.bodySmallStrong,
    fontVariant: ['tabular-nums'],
  },
});
