import { useEffect } from 'react';
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { speakAlert } from '../platform/announce';

/** For an alert of several texts: says it as it comes, and again when it says something else. */
export function useSpokenAlert(text: string | false | null | undefined): void {
  useEffect(() => {
    if (text) speakAlert(text);
  }, [text]);
}

type Props = { text?: string | false | null; style?: StyleProp<TextStyle> };

/** Words that must not be missed. Nothing where there is no text. */
export function AlertText({ text, style }: Props) {
  useSpokenAlert(text);
  return text ? (
    <Text accessibilityRole="alert" style={style}>
      {text}
    </Text>
  ) : null;
}
