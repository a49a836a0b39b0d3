/*
 * Draws a rising arrow in the brand colour; the path is laid out on a grid of 20 by 20 and scales
 * with size.
 */
import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { colors } from '../ui/theme';
import { unspoken } from '../ui/unspoken';

export const TrendUp = ({ size = 20 }: { size?: number }) => (
  <View {...unspoken}>
    <Svg width={size} height={size} viewBox="0 0 20 20" fill="none">
      <Path
        d="M3 14L8 9L11 12L17 6M12 6H17V11"
        stroke={colors.brand}
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  </View>
);
