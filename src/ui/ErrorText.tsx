import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { colors, textStyles } from './theme';

type Props = { text?: string | null; style?: StyleProp<TextStyle> };

/** What the last press failed with, read out as it comes. */
export const ErrorText = ({ text, style }: Props) =>
  text ? (
    <Text accessibilityRole="alert" style={[styles.text, style]}>
      {text}
    </Text>
  ) : null;

const styles = StyleSheet.create({
  text: { ...textStyles.bodySmallStrong, color: colors.redText },
});
