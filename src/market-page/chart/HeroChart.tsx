/*
 * Lays out a market's chart with its legend above and a note below. It keeps no state: the page's
 * props are passed on to ProbabilityChart under that component's names, and a round adds a look of
 * its own. As it is memoised, it skips a redraw only if its lists and handlers keep their
 * identity.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ProbabilityChart } from '../../charts/ProbabilityChart';
import type { ChartDomain, ChartRefLine, ChartSeries } from '../../charts/types';
import type { ChartKeyEntry } from '../../markets/types';
import { colors, textStyles } from '../../ui/theme';
import { ChartKey } from './ChartKey';

export type HeroChartProps = {
  series?: ChartSeries[];
  domain?: ChartDomain;
  chartValueMode?: 'percent' | 'price';
  chartPriceDigits?: number;
  chartRefLine?: ChartRefLine;
  chartKey?: readonly ChartKeyEntry[];
  /** What the lines of the key are about, where the title doesn't say. */
  chartKeySubject?: string;
  /** A note under the chart. */
  chartRangeLabel?: string;
  /**
   * An empty text is passed on as undefined, as if none had been given; the same goes for the
   * activity label.
   */
  chartEmptyLabel?: string;
  chartActivityLabel?: string;
  chartLoading?: boolean;
  chartRefreshing?: boolean;
  chartActivityPaused?: boolean;
  chartLive?: boolean;
  chartStale?: boolean;
  /**
   * Zero is passed on as undefined, so it means "not set" and not a window without length.
   */
  chartLiveWindowMs?: number;
  chartAnimateUpdates?: boolean;
  chartFollowTime?: boolean;
  chartMotionActive?: boolean;
  onChartScrub?: (isScrubbing: boolean) => void;
  /** What the chart shows: another market or round ends a scrub. */
  chartScope?: string;
};

/**
 * The range and the mode serve only to build the scrub scope; the chart doesn't get them as props
 * of their own.
 */
type Props = HeroChartProps & { range?: string; mode?: string; isRound: boolean };

export const HeroChart = memo(function HeroChart({
  chartKey,
  chartKeySubject,
  chartRangeLabel,
  isRound,
  ...chart
}: Props) {
  // These three become one string, such as ["m1","1W","Odds"]. A change to any of them gives
  // another scope, while equal parts give an equal string at every draw, which a fresh array would
  // not.
  const { chartScope = null, range = null, mode = null } = chart;
  return (
    <View style={[styles.block, isRound && styles.roundBlock]}>
      {chartKey ? (
        <ChartKey entries={chartKey} subject={chartKeySubject} style={styles.key} />
      ) : null}
      <ProbabilityChart
        series={chart.series}
        domain={chart.domain}
        valueMode={chart.chartValueMode}
        priceDigits={chart.chartPriceDigits}
        refLine={chart.chartRefLine}
        live={chart.chartLive}
        liveWindowMs={chart.chartLiveWindowMs || undefined}
        loading={chart.chartLoading}
        refreshing={chart.chartRefreshing}
        activityPaused={chart.chartActivityPaused}
        stale={chart.chartStale}
        emptyLabel={chart.chartEmptyLabel || undefined}
        activityLabel={chart.chartActivityLabel || undefined}
        animateUpdates={chart.chartAnimateUpdates}
        followTime={chart.chartFollowTime}
        motionActive={chart.chartMotionActive}
        onScrubChange={chart.onChartScrub}
        scrubScope={JSON.stringify([chartScope, range, mode])}
        {...(isRound ? ROUND_LOOK : null)}
      />
      {chartRangeLabel ? <Text style={styles.rangeLabel}>{chartRangeLabel}</Text> : null}
    </View>
  );
});

const styles = StyleSheet.create({
  block: { paddingVertical: 12 },
  roundBlock: { paddingTop: 8 },
  key: { paddingHorizontal: 16 },
  roundChart: { height: 158 },
  rangeLabel: {
    ...textStyles.tiny,
    textAlign: 'center',
    color: colors.textMid,
  },
});

/**
 * Has to stand below the styles, since it reads them while the module loads; the component above
 * reads it only when it draws. Its props are spread last, and only for a round, so other charts
 * get no fixed height from here.
 */
const ROUND_LOOK = {
  referenceAppearance: 'crypto',
  fullProbabilityRange: true,
  // The next round's chart starts at the size of this one.
  plotMemory: 'round',
  style: styles.roundChart,
} as const;
