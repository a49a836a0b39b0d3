/*
 * Draws a labelled text input in a bordered box, with an optional hint, lead and note around it.
 * The component holds no text itself: value and handlers pass through to the `TextInput`.
 */
import type { Ref } from 'react';
import { StyleSheet, Text, TextInput, type TextInputProps, View } from 'react-native';
import { CONTROL_BORDER, colors, textStyles } from './theme';

/**
 * `ref` is not taken out by name, so it goes on to the input with the other props.
 */
type Props = TextInputProps & {
  ref?: Ref<TextInput>;
  label: string;
  /** Stands beside the label. */
  hint?: string;
  /** Stands under the field. */
  note?: string;
  /**
   * Only changes colours, of the border, hint and note. The reason has to be put into words in
   * `hint` or `note`, whose live regions can announce a change.
   */
  wrong?: boolean;
  /** Stands in the field before what is typed. */
  lead?: string;
};

/**
 * `input` is spread last, so a caller can replace the spoken label or the placeholder colour.
 * `style` is taken out first, because in the spread it would replace the field's own style instead
 * of adding to it.
 */
export function TextField({ label, hint, note, wrong = false, lead, style, ...input }: Props) {
  return (
    <View style={styles.field}>
      <View style={styles.head}>
        <Text style={styles.label}>{label}</Text>
        {hint ? (
          <Text accessibilityLiveRegion="polite" style={[styles.hint, wrong && styles.wrong]}>
            {hint}
          </Text>
        ) : null}
      </View>
      <View style={[styles.box, wrong && styles.wrongBox]}>
        {lead ? <Text style={styles.lead}>{lead}</Text> : null}
        <TextInput
          accessibilityLabel={label}
          placeholderTextColor={colors.textLow}
          selectionColor={colors.blue500}
          style={[styles.input, style]}
          {...input}
        />
      </View>
      {note ? (
        <Text accessibilityLiveRegion="polite" style={[styles.note, wrong && styles.wrong]}>
          {note}
        </Text>
      ) : null}
    </View>
  );
}

/**
 * In the browser, `minWidth: 0` lets the input shrink beside a lead, and the outline settings
 * remove the focus ring. `wrongBox` and `wrong` are listed after the base styles, so their red
 * wins.
 */
const styles = StyleSheet.create({
  field: { alignSelf: 'stretch', gap: 6 },
  head: { flexDirection: 'row', justifyContent: 'space-between', gap: 12, paddingHorizontal: 4 },
  label: { ...textStyles.captionStrong, color: colors.textMid },
  hint: { flexShrink: 1, ...textStyles.caption, color: colors.textMid },
  box: {
    ...CONTROL_BORDER,
    minHeight: 52,
    paddingHorizontal: 16,
    borderRadius: 18,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: colors.white,
  },
  wrongBox: { borderColor: colors.red400 },
  lead: { ...textStyles.subheading, color: colors.textLow },
  input: {
    flex: 1,
    minWidth: 0,
    paddingVertical: 12,
    paddingHorizontal: 0,
    ...textStyles.subheading,
    color: colors.textHigh,
    outlineWidth: 0,
    outlineStyle: 'solid',
    outlineColor: 'transparent',
  },
  note: { ...textStyles.caption, minHeight: 18, paddingHorizontal: 4, color: colors.textMid },
  wrong: { color: colors.red600 },
});
