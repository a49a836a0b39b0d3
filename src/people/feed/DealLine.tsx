/*
 * Lays out an action, what it was done to and its size as separate texts in one row that wraps
 * when it runs out of width. The action is drawn in any case; an empty or missing side or size
 * leaves no gap.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { colors, textStyles } from '../../ui/theme';

type Props = {
  action: string;
  /** What was traded, or what was written. */
  side?: string;
  /** `side` is drawn as a pill. */
  sideChip?: boolean;
  /**
   * Given without the word "for", which is added here: "$4.20" reads "for $4.20".
   */
  size?: string;
  style?: StyleProp<ViewStyle>;
};

/** Says in one line what somebody did: "Bought Yes for $4.20". */
export function DealLine({ action, side, sideChip = false, size, style }: Props) {
  return (
    <View style={[styles.line, style]}>
      <Text style={styles.action}>{action}</Text>
      {side ? <Text style={[styles.side, sideChip && styles.pill]}>{side}</Text> : null}
      {size ? <Text style={styles.size}>for {size}</Text> : null}
    </View>
  );
}

/**
 * The side may shrink, so a long name breaks inside its own box instead of running out of the row.
 */
const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 6,
    rowGap: 4,
  },
  action: { ...textStyles.bodySmall, color: colors.textMid },
  side: { flexShrink: 1, ...textStyles.bodySmallStrong, color: colors.onSuccess },
  pill: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 12,
    overflow: 'hidden',
    backgroundColor: colors.green100,
  },
  size: { ...textStyles.bodySmallStrong, color: colors.textHigh },
});
