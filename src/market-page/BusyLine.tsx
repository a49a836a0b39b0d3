/*
 * Shows a spinner beside a line of text and presents both to a screen reader as one busy progress
 * bar. The polite live region lets new text be announced without breaking into speech; the
 * ellipsis is drawn but kept out of the label.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Spinner } from '../ui/Spinner';
import { colors, textStyles } from '../ui/theme';

/** Says what is being read, where the page has no skeleton for it. */
export const BusyLine = ({ text }: { text: string }) => (
  <View
    accessible
    accessibilityRole="progressbar"
    accessibilityLabel={text}
    accessibilityLiveRegion="polite"
    aria-busy
    style={styles.line}
  >
    <Spinner size={16} color={colors.textMid} />
    <Text style={styles.text}>{text}…</Text>
  </View>
);

const styles = StyleSheet.create({
  line: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
  },
  text: { ...textStyles.bodySmall, color: colors.textMid },
});
