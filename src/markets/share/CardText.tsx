import { Text, type TextProps } from 'react-native';
import { fonts } from '../../ui/theme';

type Props = TextProps & { text: string; size: number; weight?: keyof typeof fonts };

/** Text of a picture: it has the picture's measure, whatever type size the device is set to. */
export function CardText({ text, size, weight = 'medium', style, ...rest }: Props) {
  const look = {
    fontFamily: fonts[weight],
    fontSize: size,
    lineHeight: Math.round(size * 1.25),
    letterSpacing: -0.02 * size,
  };
  return (
    <Text allowFontScaling={false} style={[look, style]} {...rest}>
      {text}
    </Text>
  );
}

/** The size in which a figure of so many characters fits into a width. */
export const figureSize = (figure: string, width: number, most: number): number =>
  Math.min(most, Math.floor(width / (figure.length * 0.64)));
