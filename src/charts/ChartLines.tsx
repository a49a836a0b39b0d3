/*
 * Puts the lines of a chart into one layer that takes no touches and fades when its data goes
 * stale. A single choice, made for the whole chart, decides whether its series go to the animated
 * line or to the still history line. Both get the same points, size and value range, so the choice
 * changes how a line moves and not where its values lie.
 */
import { Animated, StyleSheet } from 'react-native';
import { AnimatedPriceLine } from './AnimatedPriceLine';
import { seriesId } from './chartSeries';
import { PriceHistoryLine } from './PriceHistoryLine';
import type { PlotSize } from './plot';
import type { HistoryChart } from './useHistoryChart';
import { useStaleFade } from './useStaleFade';

type Props = {
  chart: HistoryChart;
  size: PlotSize;
  animateUpdates: boolean;
  motionActive: boolean;
  stale: boolean;
  paused: boolean;
  area: boolean;
  pulse: boolean;
};

/** Every line of a chart whose window stands still or follows the clock. */
export function ChartLines({
  chart,
  size,
  animateUpdates,
  motionActive,
  stale,
  paused,
  area,
  pulse,
}: Props) {
  const { valueMode, window, following, cryptoPrice, live, animate, scopeKey } = chart;
  // A live chart keeps its normal opacity even while stale, because only stale charts that are not
  // live ask for the fade.
  const opacity = useStaleFade(stale && !live, animate);
  // The window doubles as the switch: undefined selects the still line. Money charts and charts
  // without a window therefore end up there even with animateUpdates set.
  const moving = animateUpdates && valueMode !== 'money' ? window : undefined;
  return (
    <Animated.View style={[styles.layer, { opacity }]}>
      {chart.lines.map((series, index) => {
        // The id keys the element, and joined to scopeKey it tells the animated line which series
        // in which scope it shows.
        const id = seriesId(series, index);
        const shared = {
          points: series.points,
          color: series.color,
          dashed: series.dashed,
          width: size.width,
          height: size.height,
          yDomain: chart.yDomain,
        };
        return moving ? (
          <AnimatedPriceLine
            key={id}
            {...shared}
            scopeKey={`${scopeKey}:${id}`}
            domain={following ?? moving}
            paused={paused}
            motionActive={motionActive}
            preserveHistoryShape={cryptoPrice}
            followUpdatesOnly={cryptoPrice}
            followingScale={cryptoPrice ? chart.animatedScale : undefined}
            followingWindow={following}
            followingClock={following && chart.clock}
            scrubAtMs={chart.viewport?.atMs}
          />
        ) : (
          <PriceHistoryLine
            key={id}
            {...shared}
            area={area}
            live={live}
            animate={animate && !stale}
            exact={valueMode === 'money'}
            pulse={pulse && !stale && series.points.length > 0}
            view={chart.scrubScope}
            domain={window}
            current={series.points.length > 0 ? series.current : undefined}
          />
        );
      })}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
