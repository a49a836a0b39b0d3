/*
 * Shows a six-digit code as drawn cells while one TextInput, laid over them, does the typing. The
 * parent owns the value: text from the input is reduced to digits, goes out through onChange and
 * comes back as value, from which the cells are filled.
 */
import type { Ref } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { colors, textStyles } from '../ui/theme';

type Props = {
  value: string;
  onChange: (digits: string) => void;
  /**
   * True widens the gap between the two groups from 8 to 32; otherwise it equals the gap between
   * cells and the six read as one row.
   */
  grouped?: boolean;
  inputRef?: Ref<TextInput>;
};

const LENGTH = 6;
/**
 * Positions in the whole code, not within a group, so value[index] works in both halves.
 */
const GROUPS = [
  [0, 1, 2],
  [3, 4, 5],
];

/**
 * Drops whatever is not 0 to 9, then cuts: "12-345678" becomes "123456", and text without digits
 * becomes "".
 */
function codeDigits(text: string): string {
  return text.replace(/[^0-9]/g, '').slice(0, LENGTH);
}

/** Six cells for a one-time code, under one invisible input that takes every tap and the autofill. */
export function CodeCells({ value, onChange, grouped = false, inputRef }: Props) {
  // The active cell is the next to be filled. With "12" that is index 2, the third cell; with six
  // digits no index equals the length, so none is marked.
  return (
    <View style={styles.row}>
      <View style={[styles.cells, grouped && styles.groups]}>
        {GROUPS.map((group) => (
          <View key={group[0]} style={styles.cells}>
            {group.map((index) => (
              <View key={index} style={[styles.cell, index === value.length && styles.active]}>
                <Text allowFontScaling={false} style={styles.digit}>
                  {value[index] ?? ''}
                </Text>
              </View>
            ))}
          </View>
        ))}
      </View>
      <TextInput
        ref={inputRef}
        accessibilityLabel="Six-digit code"
        value={value}
        onChangeText={(text) => onChange(codeDigits(text))}
        keyboardType="number-pad"
        inputMode="numeric"
        maxLength={LENGTH}
        autoComplete="one-time-code"
        textContentType="oneTimeCode"
        caretHidden
        selectionColor="transparent"
        style={styles.input}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center' },
  cells: { flexDirection: 'row', gap: 8 },
  groups: { gap: 32 },
  cell: {
    width: 32,
    height: 96,
    paddingVertical: 24,
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: colors.onDisabled,
  },
  active: { borderBottomColor: colors.textHigh, backgroundColor: 'rgba(226,232,240,.45)' },
  digit: {
    ...textStyles.pageTitle,
    fontSize: 40,
    lineHeight: 48,
    letterSpacing: -0.8,
    color: colors.textHigh,
  },
  // Some systems give no autofill to a fully transparent field.
  input: {
    ...StyleSheet.absoluteFill,
    padding: 0,
    color: 'rgba(0,0,0,0.0039)',
    outlineWidth: 0,
    outlineColor: 'transparent',
    outlineStyle: 'solid',
  },
});
