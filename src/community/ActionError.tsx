/*
 * Draws the failure text as an alert that screen readers announce, and nothing when it is null or
 * empty.
 */
import { StyleSheet, Text } from 'react-native';
import { colors, textStyles } from '../ui/theme';

/** What the viewer's last press failed with. */
export const ActionError = ({ text }: { text: string | null }) =>
  text ? (
    <Text accessibilityRole="alert" style={styles.text}>
      {text}
    </Text>
  ) : null;

const styles = StyleSheet.create({
  text: { ...textStyles.bodySmallStrong, color: colors.redText },
});
