import { Text, type TextProps } from 'react-native';

/** A text of one line that shrinks, down to `minimumFontScale`, instead of being cut. */
export function FitText(props: TextProps) {
  return <Text numberOfLines={1} adjustsFontSizeToFit {...props} />;
}
