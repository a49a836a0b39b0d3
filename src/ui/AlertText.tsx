import { useEffect, useRef } from 'react';
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { speakAlert } from '../platform/announce';
import { SupportMail } from './SupportMail';

/**
 * For an alert of several texts: says it as it comes, and again when it says something else. What
 * fails once more after `retrying` is no news.
 */
export function useSpokenAlert(text: string | false | null | undefined, retrying = false): void {
  const said = useRef<string | null>(null);
  useEffect(() => {
    if (!text && retrying) return;
    // Seconds that are counted down are said once.
    const words = text ? text.replace(/\d+s\b/g, '') : null;
    if (text && words !== said.current) speakAlert(text);
    said.current = words;
  }, [text, retrying]);
}

type Props = { text?: string | false | null; style?: StyleProp<TextStyle> };

/** Words that must not be missed. Nothing where there is no text. */
export function AlertText({ text, style }: Props) {
  useSpokenAlert(text);
  return text ? (
    <>
      <Text accessibilityRole="alert" style={style}>
        {text}
      </Text>
      <SupportMail text={text} />
    </>
  ) : null;
}
