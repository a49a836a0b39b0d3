/*
 * Draws the heart 16 points wide, filled when liked and a mere outline otherwise.
 */
import Svg, { Path } from 'react-native-svg';
import { colors } from '../ui/theme';

/**
 * Measured in the units of the viewBox below, so the two have to change together.
 */
const HEART =
  'M8 13.33C4.7 11.2 2 8.9 2 6.13C2 4.2 3.45 2.67 5.27 2.67C6.4 2.67 7.4 3.1 8 3.67C8.6 3.1 9.6 2.67 10.73 2.67C12.55 2.67 14 4.2 14 6.13C14 8.9 11.3 11.2 8 13.33Z';

export function HeartIcon({ liked = false }: { liked?: boolean }) {
  return (
    <Svg width={16} height={16} viewBox="0 0 16 16">
      <Path
        d={HEART}
        fill={liked ? colors.red400 : 'none'}
        stroke={liked ? colors.red400 : colors.textMid}
        strokeWidth={1.33333}
        strokeLinejoin="round"
      />
    </Svg>
  );
}
