/*
 * Renders a heading row with a title on the left and a period picker on the right. The period
 * isn't held here: it comes in as a prop and a new choice goes out through the callback, so the
 * label changes once the parent passes the new value back.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { InsightsTimeframe } from '../server/records/insights';
import { colors, fonts, textStyles } from '../ui/theme';
import { HeadingPicker } from './HeadingPicker';
import { PERIODS, periodLabelOf } from './period';

export type PeriodChoice = {
  timeframe: InsightsTimeframe;
  onTimeframe: (timeframe: InsightsTimeframe) => void;
};

/**
 * A string title gets the header role and the heading style; another node is rendered as it is and
 * must bring both itself.
 */
type Props = PeriodChoice & { title: string | ReactNode };

/** Heads a section: what it shows, and for which period. */
export function SectionHead({ title, timeframe, onTimeframe }: Props) {
  // A timeframe missing from the list still gets a label, so the picker is never blank.
  const label = PERIODS.find(({ key }) => key === timeframe)?.label ?? 'All time';
  return (
    <View style={styles.row}>
      {typeof title === 'string' ? (
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
      ) : (
        title
      )}
      <HeadingPicker
        variant="period"
        label={label}
        options={PERIODS}
        value={timeframe}
        onSelect={onTimeframe}
        align="right"
        menuWidth={210}
        accessibilityLabel={`Period: ${periodLabelOf(timeframe)}. Change period`}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  title: {
    flexShrink: 1,
    ...textStyles.title,
    fontFamily: fonts.headingBold,
    color: colors.textHigh,
  },
});
