/*
 * Turns the state of a trade into one picture. Two early returns take the loading state and the
 * two results that have artwork, so the drawn disc at the end is left with 'waiting', 'remainder'
 * and 'warning'. `PlaceholderDisc` has the same size as that disc and stands in for the spinner
 * when `quiet` is set.
 */
import { Animated, StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { Image } from '../ui/Image';
import { colors } from '../ui/theme';
import { useSkeletonPulse } from '../ui/usePulse';
import {
  type TradeGraphic,
  tradePlacementAssets,
  tradePlacementHeaderGeometry,
} from './placementArt';
import { TradeLoadingIndicator } from './TradeLoadingIndicator';

export type TradeHeroStatus =
  'processing' | 'waiting' | 'success' | 'remainder' | 'warning' | 'error';

/**
 * `graphic` counts only for 'success' and `quiet` only for 'processing'; the other states ignore
 * them.
 */
type Props = { status: TradeHeroStatus; graphic?: TradeGraphic; quiet?: boolean };

export function StatusGraphic({ status, graphic = 'success', quiet = false }: Props) {
  if (status === 'processing') {
    return quiet ? <PlaceholderDisc /> : <TradeLoadingIndicator size={96} floating />;
  }
  if (status === 'success' || status === 'error') {
    // An error shows the 'failed' art whatever `graphic` says. The same key picks the picture and
    // its geometry, and must be present in both tables. `placed` makes the image absolute, so it
    // takes up no room in the layout.
    const key = status === 'error' ? 'failed' : graphic;
    return (
      <Image
        source={tradePlacementAssets[key]}
        contentFit="fill"
        style={[styles.placed, tradePlacementHeaderGeometry[key]]}
      />
    );
  }
  // 'remainder' gets the receipt, 'waiting' a circle with clock hands, and what is left a circle
  // with an exclamation mark. A status added to the type would end up with that mark unless it is
  // handled above.
  return (
    <View style={styles.disc}>
      <Svg
        width={64}
        height={64}
        fill="none"
        stroke={colors.textMid}
        strokeWidth={3}
        strokeLinecap="round"
        strokeLinejoin="round"
      >
        {status === 'remainder' ? <Receipt /> : <Circle cx={32} cy={32} r={24} />}
        {status === 'waiting' ? <Path d="M32 18V33L42 39" strokeWidth={3.5} /> : null}
        {status !== 'remainder' && status !== 'waiting' ? (
          <>
            <Path d="M32 20V34" strokeWidth={3.5} />
            <Circle cx={32} cy={43} r={2} fill={colors.textMid} stroke="none" />
          </>
        ) : null}
      </Svg>
    </View>
  );
}

const Receipt = () => (
  <Path d="M17 52V15A3 3 0 0 1 20 12H44A3 3 0 0 1 47 15V52L40 48L32 52L24 48L17 52M25 24H39M25 32H39M25 40H32" />
);

/**
 * `placeholder` follows `disc` in the list so that its background replaces the disc's; the pulse
 * then fades the whole view.
 */
export function PlaceholderDisc() {
  const opacity = useSkeletonPulse();
  return <Animated.View style={[styles.disc, styles.placeholder, { opacity }]} />;
}

const styles = StyleSheet.create({
  placed: { position: 'absolute' },
  disc: {
    width: 88,
    height: 88,
    borderRadius: 44,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255,255,255,0.72)',
  },
  placeholder: { backgroundColor: colors.alphaWhite60 },
});
