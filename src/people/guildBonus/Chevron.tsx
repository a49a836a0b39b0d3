/*
 * Draws a small arrow pointing right, in two sizes, for rows and calls that lead somewhere.
 */
import Svg, { Path } from 'react-native-svg';
import { colors } from '../../ui/theme';

type Props = { color?: string; size?: 'small' | 'big' };

export function Chevron({ color = colors.textHigh, size = 'small' }: Props) {
  // Both sizes share one viewBox of 11 by 14, so the big one scales the same path up.
  const big = size === 'big';
  return (
    <Svg
      width={big ? 12 : 11}
      height={big ? 16 : 14}
      viewBox="0 0 11 14"
      fill="none"
      style={{ marginLeft: 2, marginTop: 1 }}
    >
      <Path
        d="M4 1.8L8.2 7L4 12.2"
        stroke={color}
        strokeWidth={big ? 2.6 : 2.4}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}
