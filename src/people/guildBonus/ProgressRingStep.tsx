/*
 * Draws a ring that fills with progress around a picture of the gift. The fraction goes through
 * progressArc, whose share decides between the bare track, an arc with an arrowhead, and a closed
 * circle. The same arc is painted twice, first wider and blurred as a glow, then sharp on top.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Defs, FeGaussianBlur, Filter, G, Path } from 'react-native-svg';
import { Image } from '../../ui/Image';
import { colors } from '../../ui/theme';
import { BONUS_ART, BONUS_GREEN } from './bonusArt';
import { progressArc } from './progressArc';

const GLOW = 'bonusRingStepGlow';
/**
 * With a stroke of 9 the outer edge lies at 45.5 + 4.5 = 50, just filling the box of 100 units.
 */
const ring = { cx: 50, cy: 50, r: 45.5 };

type ArcProps = { arc: ReturnType<typeof progressArc>; width: number; arrowWidth: number };

/**
 * A full turn needs a Circle, because an SVG arc that ends where it starts draws nothing. It has
 * no end either, so the arrowhead is left out.
 */
const Arc = ({ arc: { share, path, arrow }, width, arrowWidth }: ArcProps) => (
  <>
    {share < 1 ? (
      <Path d={path} fill="none" stroke={BONUS_GREEN} strokeWidth={width} />
    ) : (
      <Circle {...ring} fill="none" stroke={BONUS_GREEN} strokeWidth={width} />
    )}
    {share < 1 ? (
      <Path
        d="M0 -9L0 9L10 0Z"
        transform={arrow}
        fill={BONUS_GREEN}
        stroke={BONUS_GREEN}
        strokeWidth={arrowWidth}
        strokeLinejoin="round"
      />
    ) : null}
  </>
);

/** How far the next step is, drawn around the present it leads to. */
export function ProgressRingStep({ fraction }: { fraction: number }) {
  // Later code reads arc.share, not the raw fraction, since the share stays within 0 and 1 even
  // for NaN or 2.
  const arc = progressArc(fraction);
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityValue={{ min: 0, max: 100, now: Math.round(100 * arc.share) }}
      style={styles.area}
    >
      <Svg width={124} height={124} viewBox="-12 -12 124 124" style={styles.drawing}>
        <Defs>
          <Filter id={GLOW} filterUnits="userSpaceOnUse" x={-12} y={-12} width={124} height={124}>
            <FeGaussianBlur stdDeviation={3.5} />
          </Filter>
        </Defs>
        <Circle {...ring} fill={colors.white} fillOpacity={0.35} stroke="#64748b" strokeWidth={9} />
        {arc.share > 0 ? (
          <>
            <G opacity={0.95} filter={`url(#${GLOW})`}>
              <Arc arc={arc} width={12} arrowWidth={3} />
            </G>
            <Arc arc={arc} width={9} arrowWidth={1.5} />
          </>
        ) : null}
      </Svg>
      <Image source={BONUS_ART.gift} contentFit="contain" style={styles.gift} />
    </View>
  );
}

/**
 * The drawing sticks out of the area by 12 on each side, matching the -12 of its viewBox, so the
 * glow isn't cut off while the layout still counts 100.
 */
const styles = StyleSheet.create({
  area: { position: 'absolute', right: 12, top: 24, width: 100, height: 100 },
  drawing: { position: 'absolute', left: -12, top: -12 },
  gift: {
    position: 'absolute',
    left: 19,
    top: 19,
    width: 62,
    height: 62,
    transform: [{ rotate: '10deg' }],
  },
});
