/*
 * A button drawn as plain red text, for actions that shouldn't look like the main one.
 */
import { StyleSheet, Text } from 'react-native';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, textStyles } from '../ui/theme';

type Props = { label: string; disabled: boolean; onPress: () => void };

export const DangerLink = ({ label, disabled, onPress }: Props) => (
  <InteractionPressable
    accessibilityRole="button"
    feedback="opacity"
    disabled={disabled}
    onPress={onPress}
    style={styles.link}
  >
    <Text style={styles.text}>{label}</Text>
  </InteractionPressable>
);

/**
 * The text is small, so the minimum height of 44 keeps enough room for a finger; `alignSelf` keeps
 * the pressable only as wide as its label and padding.
 */
const styles = StyleSheet.create({
  link: { minHeight: 44, alignSelf: 'center', justifyContent: 'center', paddingHorizontal: 8 },
  text: { ...textStyles.bodySmallStrong, color: colors.redText },
});
