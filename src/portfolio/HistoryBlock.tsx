/*
 * Draws one card with a heading, a money chart that can be scrubbed, and the notes that go with
 * it. The period supplies the content: historyChart turns its data into series, domain and scope,
 * and historyTexts picks the words. The card keeps no state, and scrubbing is passed on to the
 * parent through onScrubChange.
 */
import { useMemo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ProbabilityChart } from '../charts/ProbabilityChart';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import { historyChart, historyTexts } from './historyChart';
import type { Period } from './period';

type Props = { period: Period; isAgg: boolean; onScrubChange: (isScrubbing: boolean) => void };

export function HistoryBlock({ period, isAgg, onScrubChange }: Props) {
  const { data, timeframe } = period;
  // Stands in for the whole data object as a memo key. If historyChart came to read another field
  // of data, a change in that field alone would leave the old chart standing.
  const history = data?.history;
  // biome-ignore lint/correctness/useExhaustiveDependencies: other news of the account don't redraw the chart.
  const chart = useMemo(() => historyChart(data, timeframe), [history, timeframe]);
  // Worked out on each render, so the words follow changes in the period that don't touch the
  // chart.
  const texts = historyTexts(period, isAgg);
  return (
    <View style={styles.card}>
      <View>
        <Text accessibilityRole="header" style={styles.title}>
          {texts.title}
        </Text>
        {texts.recording ? <Text style={styles.text}>{texts.recording}</Text> : null}
      </View>
      <ProbabilityChart
        area
        valueMode="money"
        series={chart.series}
        domain={chart.domain}
        scrubScope={chart.scope}
        scrubPlacement="over-heading"
        scrubActivation="horizontal"
        onScrubChange={onScrubChange}
        emptyLabel={texts.emptyLabel}
        singlePointLabel={texts.singlePointLabel}
        style={styles.chart}
      />
      {texts.caption ? <Text style={styles.text}>{texts.caption}</Text> : null}
      {texts.missing ? <Text style={styles.text}>{texts.missing}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    ...CARD_SURFACE,
    padding: 16,
    gap: 12,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  // The plot has margins of its own.
  chart: { marginHorizontal: -16 },
  title: { ...textStyles.subheading, color: colors.textHigh },
  text: { ...textStyles.footnote, color: colors.textMid },
});
