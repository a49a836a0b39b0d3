/*
 * Hands its text, null included, to `AlertText` in small strong red type; the caller's style comes
 * last and can override it.
 */
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { AlertText } from './AlertText';
import { colors, textStyles } from './theme';

type Props = { text?: string | null; style?: StyleProp<TextStyle> };

/** What the last press failed with. */
export const ErrorText = ({ text, style }: Props) => (
  <AlertText text={text} style={[styles.text, style]} />
);

const styles = StyleSheet.create({
  text: { ...textStyles.bodySmallStrong, color: colors.redText },
});
