/*
 * Draws a text button that opens and closes a section of details whose state the caller holds.
 */
import { StyleSheet, Text } from 'react-native';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';

type Props = { label: string; open: boolean; onToggle: () => void };

/**
 * An open "Fee details" reads "Hide fee details". Screen readers keep the plain label and learn
 * the state from expanded instead.
 */
export const DetailsToggle = ({ label, open, onToggle }: Props) => (
  <InteractionPressable
    accessibilityRole="button"
    accessibilityLabel={label}
    accessibilityState={{ expanded: open }}
    onPress={withHaptic(onToggle)}
    style={styles.toggle}
  >
    <Text style={styles.text}>{open ? `Hide ${label.toLowerCase()}` : label}</Text>
  </InteractionPressable>
);

const styles = StyleSheet.create({
  toggle: { minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  text: { ...textStyles.bodySmallStrong, color: colors.slate600 },
});
