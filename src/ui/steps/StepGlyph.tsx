/*
 * Draws a step's mark: a turning ring for the active kind, a still drawing from `Mark` for the
 * others. Both are hidden from screen readers, which get the step's texts from the card instead.
 */
import { Animated, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { colors } from '../theme';
import { unspoken } from '../unspoken';
import { useTurn } from '../useTurn';
import { STEP_INKS } from './stepInks';
import type { StepKind } from './steps';

/**
 * Equal to the view box, so one drawing unit is one point.
 */
const SIZE = 24;

/** The mark in front of a step. */
export function StepGlyph({ kind }: { kind: StepKind }) {
  // The ring is a component of its own so that `useTurn` is mounted for active steps alone; it
  // also lets `Mark` exclude that kind.
  if (kind === 'active') return <TurningRing />;
  return (
    <View {...unspoken}>
      <Svg width={SIZE} height={SIZE} viewBox="0 0 24 24" fill="none">
        <Mark kind={kind} />
      </Svg>
    </View>
  );
}

/**
 * Filled marks have radius 11; outlined ones have radius 10 and a stroke of 2, half of it outside,
 * so both end at 11 and look equally large.
 */
function Mark({ kind }: { kind: Exclude<StepKind, 'active'> }) {
  switch (kind) {
    case 'done':
      return (
        <>
          <Circle cx={12} cy={12} r={11} fill={colors.success} />
          <Path d="m7.4 12.4 3.1 3.1 6.1-6.6" {...STROKE} />
        </>
      );
    case 'fail':
      return (
        <>
          <Circle cx={12} cy={12} r={11} fill={colors.redText} />
          <Path d="m8.5 8.5 7 7m0-7-7 7" {...STROKE} />
        </>
      );
    // `stroke` must follow the spread of `STROKE`, or the sign would be white on a pale fill.
    case 'warn':
      return (
        <>
          <Circle cx={12} cy={12} r={10} fill="#fff2d8" stroke="#f5a524" strokeWidth={2} />
          <Path
            d="M9.6 9.7a2.5 2.5 0 1 1 3.7 2.2c-.9.5-1.3 1-1.3 1.9M12 16.7v.1"
            {...STROKE}
            stroke={STEP_INKS.warn}
          />
        </>
      );
    default:
      return (
        <Circle
          cx={12}
          cy={12}
          r={10}
          stroke={colors.slate300}
          strokeWidth={2}
          strokeDasharray={kind === 'skip' ? '3 3.2' : undefined}
        />
      );
  }
}

const STROKE = {
  stroke: colors.white,
  strokeWidth: 2.2,
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
} as const;

/**
 * The circumference is 2π × 10, about 62.8. A dash of 17 and a gap of 46 make 63, so exactly one
 * arc shows, a little over a quarter of the ring.
 */
function TurningRing() {
  const rotate = useTurn();
  return (
    <Animated.View {...unspoken} style={{ width: SIZE, height: SIZE, transform: [{ rotate }] }}>
      <Svg width={SIZE} height={SIZE} viewBox="0 0 24 24" fill="none">
        <Circle cx={12} cy={12} r={10} stroke={colors.sky100} strokeWidth={3} />
        <Circle
          cx={12}
          cy={12}
          r={10}
          stroke={colors.sky700}
          strokeWidth={3}
          strokeLinecap="round"
          strokeDasharray="17 46"
          transform="rotate(-70 12 12)"
        />
      </Svg>
    </Animated.View>
  );
}
