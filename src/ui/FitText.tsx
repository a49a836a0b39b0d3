import { Text, type TextProps } from 'react-native';

/** A text of one line that shrinks instead of being cut; Android doesn't stop at `minimumFontScale`. */
export function FitText(props: TextProps) {
  return <Text numberOfLines={1} adjustsFontSizeToFit {...props} />;
}
