import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { amountFontSize, LARGEST_AMOUNT } from './amountFontSize';
import { Caret } from './Caret';
import { Pressable } from './Pressable';
import { colors, fonts, textStyles } from './theme';
import { unspoken } from './unspoken';
import { useReduceMotion } from './useReduceMotion';

type Props = {
  /** Read out, and never drawn. */
  label: string;
  /** What is counted; a word is drawn small. */
  sign?: string;
  value: string;
  onChange: (text: string) => void;
  disabled: boolean;
  /** Opens the keyboard while there is no amount yet. */
  autoFocus?: boolean;
  /** Nothing can be sent now, so the keyboard stays away. */
  locked?: boolean;
};

const WORD_GLYPH = 15;
const WORD_GAP = 8;
/** All but nothing: the platforms still treat the field as one that can be seen. */
const HIDDEN = 'rgba(0,0,0,0.01)';

/** The amount as large as it fits, at any text size of the system, drawn over the field that is typed into. */
export function AmountInput({
  label,
  sign = '$',
  value,
  onChange,
  disabled,
  autoFocus = false,
  locked = false,
}: Props) {
  const input = useRef<TextInput>(null);
  const [width, setWidth] = useState(0);
  const [focused, setFocused] = useState(false);
  const reduceMotion = useReduceMotion();
  const empty = value === '';
  useEffect(() => {
    if (locked && empty) input.current?.blur();
  }, [empty, locked]);

  const isWord = sign.length > 1;
  const wordRoom = isWord ? sign.length * WORD_GLYPH + WORD_GAP : 0;
  const fontSize = amountFontSize(Math.max(0, width - wordRoom), value.length);
  const text = { fontSize, lineHeight: LARGEST_AMOUNT * 1.2, letterSpacing: fontSize * -0.02 };
  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      disabled={disabled}
      onPress={() => input.current?.focus()}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={styles.row}
    >
      <View {...unspoken} style={styles.drawn}>
        <Text
          allowFontScaling={false}
          style={isWord ? styles.word : [styles.text, text, styles.muted]}
        >
          {sign}
        </Text>
        <Text
          allowFontScaling={false}
          numberOfLines={1}
          style={[styles.text, text, empty && styles.muted]}
        >
          {value || '0'}
        </Text>
        {focused ? (
          <Caret height={0.78 * fontSize} lift={0.14 * fontSize} animate={reduceMotion === false} />
        ) : null}
      </View>
      <TextInput
        ref={input}
        allowFontScaling={false}
        accessibilityLabel={label}
        value={value}
        onChangeText={onChange}
        editable={!disabled}
        autoFocus={autoFocus && empty && !locked}
        keyboardType="decimal-pad"
        placeholder="0"
        placeholderTextColor={HIDDEN}
        selectionColor={HIDDEN}
        caretHidden
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        style={styles.input}
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { alignSelf: 'stretch', height: LARGEST_AMOUNT * 1.2, justifyContent: 'center' },
  drawn: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  text: { fontFamily: fonts.semibold, color: colors.textHigh, fontVariant: ['tabular-nums'] },
  word: { ...textStyles.title, marginRight: WORD_GAP, color: colors.textMid },
  muted: { color: colors.textLow },
  input: {
    ...StyleSheet.absoluteFill,
    padding: 0,
    textAlign: 'center',
    color: HIDDEN,
    outlineWidth: 0,
    outlineStyle: 'solid',
  },
});
