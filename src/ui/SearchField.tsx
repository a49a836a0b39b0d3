/*
 * Draws a search input with a magnifier, an optional clear button and its own focus ring. The text
 * belongs to the owner: typing and clearing both go out through `onChange` and come back as
 * `value`, and the only state held here is whether the input has focus.
 */
import { useRef, useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native';
import { Icon } from './Icon';
import { InteractionPressable } from './InteractionPressable';
import { murnAssets } from './murnAssets';
import { colors, fonts, textStyles } from './theme';

type Props = Pick<TextInputProps, 'autoCapitalize' | 'returnKeyType'> & {
  value: string;
  onChange: (text: string) => void;
  /**
   * Also read out as the name of the input, so it should make sense without the magnifier beside
   * it.
   */
  placeholder?: string;
  onFocus?: () => void;
  autoFocus?: boolean;
  /**
   * The button shows only while there is text to clear.
   */
  clearable?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function SearchField({
  value,
  onChange,
  placeholder = 'Search markets, events...',
  onFocus,
  autoFocus = false,
  clearable = false,
  returnKeyType = 'search',
  autoCapitalize,
  style,
}: Props) {
  // Needed to put the focus back after a clear.
  const input = useRef<TextInput>(null);
  // Decides only whether the ring is drawn; it doesn't move the focus.
  const [focused, setFocused] = useState(false);
  return (
    <View style={[styles.field, style]}>
      <Icon source={murnAssets.seMagnifier} size={20} color={colors.textMid} />
      <TextInput
        ref={input}
        value={value}
        onChangeText={onChange}
        placeholder={placeholder}
        placeholderTextColor="#9ca3af"
        accessibilityLabel={placeholder}
        autoFocus={autoFocus}
        autoCorrect={false}
        autoCapitalize={autoCapitalize}
        returnKeyType={returnKeyType}
        selectionColor={colors.textHigh}
        onFocus={() => {
          setFocused(true);
          onFocus?.();
        }}
        onBlur={() => setFocused(false)}
        style={styles.input}
      />
      {clearable && value !== '' ? (
        <InteractionPressable
          accessibilityRole="button"
          accessibilityLabel="Clear search"
          onPress={() => {
            // The owner has to pass the empty text back as `value`; until it does, the old query
            // and this button both stay.
            onChange('');
            // The button goes with the query; whoever pressed it goes on typing.
            input.current?.focus();
          }}
          style={styles.clear}
        >
          <Icon source={murnAssets.gcClose} size={14} color={colors.textMid} />
        </InteractionPressable>
      ) : null}
      {focused ? <View style={styles.focusRing} /> : null}
    </View>
  );
}

/**
 * The ring is laid over the field, so its coming and going shifts nothing, and it ignores pointers
 * so that touches reach the input and the clear button below it. In `input` the overrides must
 * follow the spread text style, or that style could replace them. The `minWidth` of 0 lets the
 * input shrink in a narrow row instead of pushing the clear button out.
 */
const styles = StyleSheet.create({
  field: {
    minHeight: 48,
    alignSelf: 'stretch',
    paddingLeft: 14,
    borderRadius: 12,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: colors.neutral,
  },
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: 48,
    paddingVertical: 0,
    paddingLeft: 10,
    paddingRight: 4,
    ...textStyles.subheading,
    fontFamily: fonts.regular,
    lineHeight: 24,
    letterSpacing: -0.32,
    color: colors.textHigh,
    // The field draws its own ring.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  clear: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
  focusRing: {
    ...StyleSheet.absoluteFill,
    borderRadius: 12,
    borderWidth: 2,
    borderColor: colors.primary,
    pointerEvents: 'none',
  },
});
