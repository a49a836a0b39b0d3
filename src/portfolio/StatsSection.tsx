/*
 * Composes the overview part of the portfolio from cards that all read the same data and period.
 * It keeps no state of its own: the parent supplies the figures and hears of period changes and
 * scrubbing through callbacks. The allocation and rank cards appear when there is something to put
 * in them, while the others stay in place during loading.
 */
import { StyleSheet, Text, View } from 'react-native';
import { shareText } from '../platform/share';
import { Cta } from '../ui/Cta';
import { murnAssets } from '../ui/murnAssets';
import { CARD_SURFACE, colors, fonts, textStyles } from '../ui/theme';
import type { BreakdownRow } from './allocation';
import { CashCard } from './CashCard';
import { HistoryBlock } from './HistoryBlock';
import type { InsightsData } from './insightsData';
import type { Period } from './period';
import { RankCard } from './RankCard';
import { type PeriodChoice, SectionHead } from './SectionHead';
import { StatCards } from './StatCards';
import { pnlCards, resultCards, statsMessage } from './statFigures';

type Props = PeriodChoice & {
  data: InsightsData | null;
  period: Period;
  loading: boolean;
  openHoldings: number;
  breakdown: readonly BreakdownRow[];
  /**
   * Asked when the share button is pressed; if it answers false, the press does nothing.
   */
  isCurrent: () => boolean;
  onScrubChange: (isScrubbing: boolean) => void;
};

export function StatsSection({
  data,
  period,
  loading,
  openHoldings,
  breakdown,
  isCurrent,
  onScrubChange,
  ...choice
}: Props) {
  // The loose comparison covers data that is still null as well as data without an `agg`, so both
  // count as false.
  const isAgg = data?.agg != null;
  // Starting from 0 with a strict comparison leaves out rows with no fill, so the card is hidden
  // when they are all 0. On a tie the earlier row stays: of 0.2, 0.4 and 0.4 the second is taken.
  const largest = breakdown.reduce<BreakdownRow | null>(
    (most, row) => (row.fill > (most?.fill ?? 0) ? row : most),
    null,
  );
  const share = () => {
    // Checked at the press and not while rendering, as the answer may have changed since the last
    // render.
    if (!isCurrent()) return;
    // Nothing went wrong for somebody who thinks better of it.
    shareText(statsMessage(period, openHoldings)).catch(() => undefined);
  };
  return (
    <>
      <SectionHead title="Overview" {...choice} />
      <CashCard data={data} loading={loading} />
      <HistoryBlock period={period} isAgg={isAgg} onScrubChange={onScrubChange} />
      <StatCards cards={pnlCards(period)} />
      <StatCards cards={resultCards(period, { isAgg, openHoldings })} />
      {largest ? (
        <View accessible style={styles.largest}>
          <Text style={styles.name}>{largest.name}</Text>
          <Text style={styles.text}>
            <Text style={styles.strong}>Largest allocation</Text> with {largest.rate} in profit
          </Text>
        </View>
      ) : null}
      <Cta
        label="Share stats"
        icon={murnAssets.inIconShare}
        disabled={!period.data}
        onPress={share}
      />
      {data?.rank ? <RankCard rank={data.rank} /> : null}
    </>
  );
}

const styles = StyleSheet.create({
  largest: {
    ...CARD_SURFACE,
    padding: 16,
    gap: 2,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  name: { ...textStyles.subheading, color: colors.textHigh },
  text: { ...textStyles.bodySmall, color: colors.textMid },
  strong: { fontFamily: fonts.semibold, color: colors.textHigh },
});
