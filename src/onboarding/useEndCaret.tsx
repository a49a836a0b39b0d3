/*
 * Works out a style that puts the caret at the end of a centred placeholder. The caller has to
 * render the returned `measure` text and pass `onLayout` to the field, since the style needs both
 * widths; until they are known, or once there is text, it is null.
 */
import { type ReactNode, useState } from 'react';
import {
  type LayoutChangeEvent,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
} from 'react-native';
import { unspoken } from '../ui/unspoken';

const widthOf = ({ nativeEvent }: LayoutChangeEvent) => nativeEvent.layout.width;

/** Keeps the caret of an empty centred field behind its placeholder, not in the middle of it. */
export function useEndCaret(
  text: string,
  placeholder: string,
  textStyle: StyleProp<TextStyle>,
  maxFontSizeMultiplier: number,
) {
  const [fieldWidth, setFieldWidth] = useState(0);
  const [placeholderWidth, setPlaceholderWidth] = useState(0);
  const measured = text === '' && fieldWidth > 0 && placeholderWidth > 0;
  // In a field 300 wide with a placeholder of 120, the padding is 90, so the caret stands at 210,
  // just where the centred placeholder ends. A placeholder wider than the field gives 0.
  const style: TextStyle | null = measured
    ? { textAlign: 'right', paddingRight: Math.max(0, (fieldWidth - placeholderWidth) / 2) }
    : null;
  const measure: ReactNode = (
    <Text
      {...unspoken}
      numberOfLines={1}
      maxFontSizeMultiplier={maxFontSizeMultiplier}
      onLayout={(event) => setPlaceholderWidth(widthOf(event))}
      style={[textStyle, styles.measure]}
    >
      {placeholder}
    </Text>
  );
  return {
    onLayout: (event: LayoutChangeEvent) => setFieldWidth(widthOf(event)),
    style,
    measure,
  };
}

const styles = StyleSheet.create({
  measure: { position: 'absolute', opacity: 0, pointerEvents: 'none' },
});
