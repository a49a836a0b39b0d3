import { StyleSheet, Text } from 'react-native';
import { colors, textStyles } from '../ui/theme';

export const Problem = ({ text }: { text: string | null }) =>
  text ? (
    <Text accessibilityRole="alert" style={styles.text}>
      {text}
    </Text>
  ) : null;

const styles = StyleSheet.create({
  text: { ...textStyles.bodySmall, color: colors.redText },
});
