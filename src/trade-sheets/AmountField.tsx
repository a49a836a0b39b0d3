/*
 * Draws a labelled amount input with optional prefix, unit and hint, a focus ring, and a button
 * that puts the keyboard away. The text belongs to the caller: each change is normalized,
 * remembered in a ref and handed to onChange, and comes back as value. Comparing value with that
 * ref tells typed text from an amount set elsewhere, which is then selected as a whole.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, Text, TextInput, View } from 'react-native';
import { isDecimal, normalizeDecimalInput } from '../money/decimalInput';
import { haptics } from '../platform/haptics';
import { AlertText } from '../ui/AlertText';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { CONTROL_BORDER, colors, textStyles } from '../ui/theme';
import { useKeyboardVisible } from '../ui/useKeyboardHeight';

type Props = {
  label: string;
  value: string;
  onChange: (text: string) => void;
  /**
   * An empty string leaves the sign out.
   */
  prefix?: string;
  unit?: string;
  hint?: string;
  /**
   * Colours the border and the ring but shows no words; the message below is for malformed text.
   */
  error?: boolean;
  autoFocus?: boolean;
};

/** Shows and hands on whatever is typed; what the amount may be is the caller's to say. */
export function AmountField({
  label,
  value,
  onChange,
  prefix = '$',
  unit,
  hint,
  error = false,
  autoFocus,
}: Props) {
  const [focused, setFocused] = useState(false);
  // The last text handed to onChange. It is a ref because it is just compared with value and needs
  // no render of its own.
  const typed = useRef('');
  // Set for a moment to select everything. The next selection change clears it, and undefined
  // gives the cursor back to the input; a fixed range would hold it in place.
  const [selection, setSelection] = useState<{ start: number; end: number }>();
  // An amount that comes from elsewhere, maybe just now, makes way for what is typed.
  useLayoutEffect(() => {
    // With "1" typed and "250" then set by the caller, the range is 0 to 3, and the next digit
    // replaces it all. A caller that alters the typed text before passing it back sets this off
    // too.
    if (focused && value !== typed.current) setSelection({ start: 0, end: value.length });
  }, [focused, value]);
  const keyboardVisible = useKeyboardVisible();
  const malformed = !isDecimal(value);
  const wrong = malformed || error;
  // Both are needed: the keyboard may be up for another field, and a focused field may have no
  // keyboard on screen.
  const showsDone = focused && keyboardVisible;

  return (
    <View style={[styles.field, wrong && styles.wrong]}>
      {focused ? <View style={[styles.ring, wrong && styles.wrongRing]} /> : null}
      <Text style={styles.label}>{label}</Text>
      <View style={[styles.row, showsDone && styles.besideDone]}>
        {prefix ? <Text style={styles.value}>{prefix}</Text> : null}
        <TextInput
          accessibilityLabel={label}
          value={value}
          onChangeText={(text) => {
            // Stored before onChange, so that the effect finds the two equal when the new value
            // arrives.
            typed.current = normalizeDecimalInput(text);
            onChange(typed.current);
          }}
          selection={selection}
          onSelectionChange={() => setSelection(undefined)}
          autoFocus={autoFocus}
          keyboardType="decimal-pad"
          placeholder="0"
          placeholderTextColor={colors.textHigh}
          selectionColor={colors.primary}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          style={[styles.value, styles.input]}
        />
        {unit ? <Text style={styles.unit}>{unit}</Text> : null}
        {hint ? <Text style={styles.hint}>{hint}</Text> : null}
      </View>
      <AlertText
        text={malformed ? 'Enter a positive decimal amount.' : null}
        style={styles.message}
      />
      {showsDone ? (
        <InteractionPressable
          accessibilityRole="button"
          accessibilityLabel="Done"
          hitSlop={8}
          onPress={() => {
            haptics.selection();
            Keyboard.dismiss();
          }}
          style={styles.done}
        >
          <Icon source={murnAssets.rtCheck} size={18} color={colors.white} />
        </InteractionPressable>
      ) : null}
    </View>
  );
}

const RADIUS = 24;

/**
 * The button takes 12 + 38 = 50 points at the right. The row ends at 16 + 52 = 68, which keeps the
 * text clear of it. A top margin of minus half its height centres the button.
 */
const styles = StyleSheet.create({
  field: {
    ...CONTROL_BORDER,
    borderRadius: RADIUS,
    paddingHorizontal: 16,
    paddingVertical: 12,
    backgroundColor: colors.white,
  },
  wrong: { borderColor: '#ffa2a2' },
  ring: {
    position: 'absolute',
    top: -2,
    right: -2,
    bottom: -2,
    left: -2,
    borderWidth: 2,
    borderRadius: RADIUS,
    borderColor: colors.primary,
    pointerEvents: 'none',
  },
  wrongRing: { borderColor: colors.red400 },
  label: { ...textStyles.captionStrong, color: colors.textMid },
  row: { flexDirection: 'row', alignItems: 'center' },
  besideDone: { paddingRight: 52 },
  value: { ...textStyles.hero, color: colors.textHigh },
  input: { flex: 1, minWidth: 0, padding: 0, outlineWidth: 0, outlineStyle: 'solid' },
  unit: { ...textStyles.subheading, marginLeft: 8, color: colors.textMid },
  hint: { ...textStyles.caption, marginLeft: 8, color: colors.textMid },
  message: { ...textStyles.captionStrong, marginTop: 4, color: colors.red500 },
  done: {
    position: 'absolute',
    right: 12,
    top: '50%',
    marginTop: -19,
    width: 38,
    height: 38,
    borderRadius: 19,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primary,
  },
});
