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

/** Shares of the type size that a glyph of the bold face is wide, rounded up. */
const widthOf = (glyph: string) =>
  /[MW@]/.test(glyph) ? 1.03 : /[.,1IJ]/.test(glyph) ? 0.45 : 0.8;

/** The size in which a figure or a code fits into a width. */
export function figureSize(figure: string, width: number, most: number): number {
  const share = [...figure].reduce((sum, glyph) => sum + widthOf(glyph), 0);
  return Math.min(most, Math.floor(width / share));
}
