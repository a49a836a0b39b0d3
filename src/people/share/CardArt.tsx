/*
 * Lays an image over its parent in a square box, placed from the right and top edges; `contain`
 * keeps its proportions.
 */
import { Image, type ImageSourcePropType } from 'react-native';

type Props = {
  source: ImageSourcePropType;
  size: number;
  right: number;
  top: number;
  /**
   * In degrees, clockwise where positive.
   */
  turn?: number;
};

/** An object that floats in a picture's sky. */
export const CardArt = ({ source, size, right, top, turn = 0 }: Props) => (
  <Image
    source={source}
    resizeMode="contain"
    style={{
      position: 'absolute',
      right,
      top,
      width: size,
      height: size,
      transform: [{ rotate: `${turn}deg` }],
    }}
  />
);
