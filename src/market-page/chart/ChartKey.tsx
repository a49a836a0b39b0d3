/*
 * Draws the legend of a chart: an optional subject over a wrapping row of marks with labels and
 * values. For a screen reader the whole legend is one element, whose label is put together from
 * the readings of its entries.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { readableChartColor, readableTextColor } from '../../charts/readableColor';
import type { ChartKeyEntry } from '../../markets/types';
import { colors, textStyles } from '../../ui/theme';

type Props = {
  entries: readonly ChartKeyEntry[];
  subject?: string;
  style?: StyleProp<ViewStyle>;
};

/**
 * Gives "Yes, 63%", or just "Yes" when there is no value.
 */
export const chartKeyReading = ({ label, value }: ChartKeyEntry) =>
  value ? `${label}, ${value}` : label;

/** The legend of a market's chart, read out as one sentence. */
export function ChartKey({ entries, subject, style }: Props) {
  // Without entries the subject isn't drawn either, and the legend's margin takes no room.
  if (entries.length === 0) return null;
  // Semicolons part the entries because a reading may have a comma of its own: "Chart shows Rain:
  // Yes, 63%; No, 37%".
  const readings = entries.map(chartKeyReading).join('; ');
  return (
    <View
      accessible
      accessibilityRole="text"
      accessibilityLabel={`Chart shows ${subject ? `${subject}: ` : ''}${readings}`}
      style={[styles.legend, style]}
    >
      {subject ? (
        <Text numberOfLines={1} style={styles.subject}>
          {subject}
        </Text>
      ) : null}
      <View style={styles.entries}>
        {entries.map((entry) => (
          <ChartKeyItem key={entry.id} {...entry} />
        ))}
      </View>
    </View>
  );
}

/**
 * A neutral entry gets a hollow ring in place of a filled dot. Mark and value start from the same
 * colour but may differ in shade, since one is made readable as a chart colour and the other as
 * text.
 */
export function ChartKeyItem({ label, color, value, neutral }: ChartKeyEntry) {
  const ink = readableChartColor(color);
  return (
    <View style={styles.entry}>
      <View
        style={[
          styles.dot,
          neutral ? [styles.ring, { borderColor: ink }] : { backgroundColor: ink },
        ]}
      />
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
      {value ? (
        <Text style={[styles.value, { color: readableTextColor(color) }]}>{value}</Text>
      ) : null}
    </View>
  );
}

/**
 * React Native counts a border within the width and height, so the ring is as large as the dot.
 */
const styles = StyleSheet.create({
  legend: { alignSelf: 'stretch', gap: 2, marginBottom: 6 },
  subject: { ...textStyles.caption, color: colors.textMid },
  entries: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16, rowGap: 2 },
  entry: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  ring: { borderWidth: 1.5 },
  label: {
    flexShrink: 1,
    ...textStyles.bodySmall,
    color: colors.textHigh,
  },
  value: textStyles.bodySmallStrong,
});
