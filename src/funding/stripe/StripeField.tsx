/*
 * Renders a text input below its label, with a border that follows the focus it tracks itself and
 * a paler text when it is locked.
 */
import { useState } from 'react';
import { StyleSheet, Text, TextInput, type TextInputProps, View } from 'react-native';
import { colors, textStyles } from '../../ui/theme';

type Props = Omit<TextInputProps, 'style' | 'accessibilityLabel'> & { label: string };

/** A line of a form, under its label. */
export function StripeField({ label, editable, ...input }: Props) {
  const [focused, setFocused] = useState(false);
  // The order of the props matters. Defaults such as `autoCapitalize` stand before the spread, so
  // a caller can change them; the label, focus handlers and style stand after it and win. Only an
  // explicit `editable={false}` gives the locked look, since leaving it out means the field can be
  // edited.
  return (
    <View style={styles.field}>
      <Text style={styles.label}>{label}</Text>
      <TextInput
        autoCapitalize="none"
        autoCorrect={false}
        placeholderTextColor={colors.textLow}
        selectionColor={colors.textHigh}
        {...input}
        accessibilityLabel={label}
        editable={editable}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        style={[styles.input, focused && styles.focused, editable === false && styles.locked]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: 6 },
  label: { ...textStyles.bodySmallStrong, color: colors.textHigh },
  input: {
    ...textStyles.body,
    minHeight: 52,
    paddingHorizontal: 16,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: colors.slate300,
    backgroundColor: colors.white,
    color: colors.textHigh,
    outlineWidth: 0,
  },
  focused: { borderColor: colors.textHigh },
  locked: { color: colors.textMid },
});
