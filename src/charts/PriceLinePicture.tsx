/*
 * Paints a price line and its area at chosen moments, and between them moves the painted picture
 * to match the clock. The painted time feeds the path; the move compares the viewport of that time
 * with the present one, and the outer window cuts the result off at the tip. All of this runs on
 * shared values, so prices and time reach the screen without a React render.
 */
import { memo, useId } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedProps,
  useAnimatedStyle,
  useDerivedValue,
} from 'react-native-reanimated';
import Svg, { Defs, LinearGradient, Stop } from 'react-native-svg';
import { AnimatedPath, NO_ONE_DASH } from './animatedShapes';
import type { LineTip } from './PriceLineEnd';
import { pictureClock, pictureMove } from './pictureMotion';
import {
  followingPriceCoordinates,
  liveOddsViewport,
  livePriceViewport,
  priceLinePath,
  revealedPriceLine,
} from './priceLine';
import type { ChartDomain, PricePoint } from './types';
import type { PriceLineScale } from './usePriceLineScale';

export type PriceLinePlot = {
  observations: PricePoint[];
  domain: ChartDomain;
  /** The window through which the line moves. */
  camera: ChartDomain | null;
  width: number;
  height: number;
  continuationLimit: number;
};

type Props = {
  plot: SharedValue<PriceLinePlot>;
  clock: SharedValue<number>;
  scale: PriceLineScale;
  coordinates: Readonly<Pick<SharedValue<number[]>, 'get'>>;
  tip: Readonly<Pick<SharedValue<LineTip | null>, 'get'>>;
  color: string;
  width: number;
  height: number;
  isTrace: boolean;
  /** The line runs flat from its last point to the clock. */
  continues: boolean;
  area: boolean;
  dashed: boolean;
};

/**
 * The line and what lies under it. Any change in a vector picture paints the whole of it anew, so
 * this one changes with the prices only; the time moves it.
 */
export const PriceLinePicture = memo(function PriceLinePicture({
  plot,
  clock,
  scale,
  coordinates,
  tip,
  color,
  width,
  height,
  isTrace,
  continues,
  area,
  dashed,
}: Props) {
  const gradient = `price-line-area-${useId().replace(/\W/g, '')}`;
  // The painted time, the path and the move must all use the same viewport function, or the shift
  // would not fit what was painted.
  const viewportOf = isTrace ? livePriceViewport : liveOddsViewport;

  // Dependants run again only when this value changes, so as long as pictureClock returns the same
  // time, a clock tick alone does not rebuild the path. Without a camera the clock passes straight
  // through, and the path is rebuilt with it.
  const paintedMs = useDerivedValue(() => {
    const { camera } = plot.get();
    const atMs = clock.get();
    return camera ? pictureClock(camera, viewportOf(camera, atMs)) : atMs;
  });
  const picture = useDerivedValue(() => {
    const { observations, domain, camera, continuationLimit, ...size } = plot.get();
    const viewport = camera && viewportOf(camera, paintedMs.get());
    if (isTrace) {
      // With a camera the trace is painted up to the viewport's end, ahead of the clock, and the
      // window hides the surplus. Without one it is painted up to the clock's time.
      const line = revealedPriceLine(
        observations,
        size.width,
        size.height,
        viewport ?? domain,
        scale.get(),
        viewport ? viewport.endMs : paintedMs.get(),
      );
      const { path, startX, tipX, visible } = line;
      // Closes the line along the bottom, from below the tip back to below the start. An invisible
      // line gets an empty area, not a stray shape.
      const fill = `${path} L${tipX},${size.height} L${startX},${size.height} Z`;
      return { path, area: area && visible ? fill : '' };
    }
    let shown = coordinates.get();
    if (camera && viewport) {
      // Set before the coordinates are worked out, since the call below receives this viewport.
      // With an end of 5000 and a limit of 4200, the time is 4200.
      viewport.atMs = Math.min(viewport.endMs, continuationLimit);
      shown = followingPriceCoordinates(shown, camera, size.width, viewport, continues);
    }
    const path = priceLinePath(shown);
    // Coordinates are a flat list of x and y in turn, so the last x is second from the end: [0,
    // 40, 100, 60] gives 0 and 100. Four numbers, or two points, are the least that can enclose an
    // area.
    const [first, last] = [shown[0] ?? 0, shown[shown.length - 2] ?? 0];
    const fill = `${path} L${last},${size.height} L${first},${size.height} Z`;
    return { path, area: area && path !== '' && shown.length >= 4 ? fill : '' };
  });
  // Both props read one derived picture, so line and area come from the same calculation.
  const line = useAnimatedProps(() => ({ d: picture.get().path }));
  const fill = useAnimatedProps(() => ({ d: picture.get().area }));

  // Without a camera the picture stays where it was painted.
  const move = useAnimatedStyle(() => {
    const { camera, width: plotWidth } = plot.get();
    const { translateX, scaleX } = camera
      ? pictureMove(plotWidth, viewportOf(camera, paintedMs.get()), viewportOf(camera, clock.get()))
      : { translateX: 0, scaleX: 1 };
    return { transform: [{ translateX }, { scaleX }] };
  });
  // What is painted past the clock stays hidden. Whole tenths keep a resting edge from trembling.
  const reveal = useAnimatedStyle(() => {
    const end = tip.get();
    const { camera, width: plotWidth } = plot.get();
    if (!end) return { width: 0 };
    // An end at 123.46 gives a width of 123.5. Without a camera the full plot shows, once there is
    // a tip.
    return { width: camera ? Math.round(end.x * 10) / 10 : plotWidth };
  });

  // The inner view keeps the full width, so a narrower window crops the picture instead of
  // squeezing it.
  return (
    <Animated.View style={[styles.window, reveal]}>
      <Animated.View style={[{ width, height }, move]}>
        <Svg width={width} height={height}>
          {area ? (
            <>
              <Defs>
                <LinearGradient id={gradient} x1="0" y1="0" x2="0" y2="1">
                  <Stop offset="0" stopColor={color} stopOpacity={0.2} />
                  <Stop offset="1" stopColor={color} stopOpacity={0} />
                </LinearGradient>
              </Defs>
              <AnimatedPath
                testID="price-line-area"
                animatedProps={fill}
                fill={`url(#${gradient})`}
              />
            </>
          ) : null}
          <AnimatedPath
            animatedProps={line}
            fill="none"
            stroke={color}
            strokeWidth={2}
            strokeLinecap="round"
            strokeLinejoin="round"
            strokeDasharray={dashed ? NO_ONE_DASH : undefined}
          />
        </Svg>
      </Animated.View>
    </Animated.View>
  );
});

const styles = StyleSheet.create({
  window: { position: 'absolute', left: 0, top: 0, bottom: 0, overflow: 'hidden' },
});
