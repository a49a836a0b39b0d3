import { StyleSheet, Text } from 'react-native';
import { colors, textStyles } from '../../ui/theme';

/** Why the last press on a card failed, under the buttons that were pressed. */
export const CardError = ({ text }: { text?: string }) =>
  text ? (
    <Text accessibilityRole="alert" style={styles.text}>
      {text}
    </Text>
  ) : null;

const styles = StyleSheet.create({
  text: {
    paddingHorizontal: 16,
    paddingBottom: 12,
    ...textStyles.bodySmallStrong,
    color: colors.redText,
  },
});
