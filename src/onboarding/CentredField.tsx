/*
 * Draws a controlled, centred text input in the title style and lets useEndCaret supply an extra
 * element, a layout handler and a style for it. The text style is exported for fields that lay
 * themselves out.
 */
import { StyleSheet, TextInput, type TextInputProps, View } from 'react-native';
import { colors, textStyles } from '../ui/theme';
import { useEndCaret } from './useEndCaret';

type Props = TextInputProps & { value: string; placeholder: string };

/** It is large already, and what was typed must stay in sight. */
const MOST_GROWTH = 1.2;

/** One large line of text in the middle of a step. */
export function CentredField({ value, placeholder, ...rest }: Props) {
  // Style and growth cap must be the ones the input below uses.
  const caret = useEndCaret(value, placeholder, fieldText, MOST_GROWTH);
  // The caller's props are spread first, so an onLayout, style or maxFontSizeMultiplier among them
  // loses to the ones set here.
  return (
    <View style={styles.frame}>
      {caret.measure}
      <TextInput
        {...rest}
        maxFontSizeMultiplier={MOST_GROWTH}
        value={value}
        placeholder={placeholder}
        placeholderTextColor={colors.textLow}
        selectionColor={colors.blue500}
        onLayout={caret.onLayout}
        style={[fieldText, styles.field, caret.style]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { alignSelf: 'stretch', alignItems: 'center', marginTop: 20 },
  text: { ...textStyles.title, color: colors.textHigh },
  field: {
    alignSelf: 'stretch',
    minHeight: 56,
    padding: 0,
    textAlign: 'center',
    outlineWidth: 0,
    outlineStyle: 'solid',
    outlineColor: 'transparent',
  },
});

/**
 * Type and colour alone, without the box of the field.
 */
export const fieldText = styles.text;
