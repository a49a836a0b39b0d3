/*
 * Lays out the row above the chart, with the choice of what is drawn on the left and the choice of
 * time span on the right. The number of modes and `isRound` decide which control appears on each
 * side, and no choice is stored here. A tap goes out through `onMode` or `onRange`, and the row
 * changes when the parent passes the new `mode` or `range` back.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Segmented } from '../../ui/Segmented';
import { TabRow } from '../../ui/TabRow';
import { colors, textStyles } from '../../ui/theme';
import { GlassSwitch } from '../round/GlassSwitch';
import { RANGES, type Range } from './heroTables';

/**
 * The type parameter ties the list, the chosen mode and the callback to one set of names, so a
 * caller gets its own union back from `onMode` instead of a plain string.
 */
export type HeroChartControlsProps<Mode extends string = string> = {
  modes?: readonly Mode[];
  mode?: Mode;
  onMode?: (mode: Mode) => void;
  range?: Range;
  onRange?: (range: Range) => void;
  hideRanges?: boolean;
  /** A round's length, shown in place of the ranges. */
  windowLabel?: string;
};

type Props<Mode extends string> = HeroChartControlsProps<Mode> & { isRound: boolean };

/** What the chart shows, on the left, and how much time, on the right. */
export function HeroChartControls<Mode extends string>({
  modes = [],
  mode = modes[0],
  onMode = () => undefined,
  range = '1W',
  onRange = () => undefined,
  hideRanges = false,
  windowLabel = '5 min',
  isRound,
}: Props<Mode>) {
  // The name serves as key and label, so two modes must not share a name. `spoken` turns "Price"
  // into "Price chart", the label under which a tab is found by accessibility.
  const tabs = modes.map((name) => ({
    key: name,
    label: name,
    spoken: `${name} chart`,
  }));
  // Fewer than two tabs give the fixed heading "Odds", even if the one mode is named "Price". With
  // `hideRanges` the right side is empty, except in a round, where `windowLabel` takes the place.
  return (
    <View style={[styles.row, isRound && styles.roundRow]}>
      {tabs.length < 2 ? <Text style={styles.heading}>Odds</Text> : null}
      {tabs.length > 1 && isRound ? (
        <GlassSwitch
          items={tabs}
          value={mode}
          onChange={onMode}
          height={34}
          style={styles.switch}
          tabStyle={styles.switchTab}
        />
      ) : null}
      {tabs.length > 1 && !isRound ? (
        <TabRow items={tabs} value={mode} onChange={onMode} height={20} gap={16}>
          {({ label }, selected) => (
            <Text style={[styles.heading, !selected && styles.dimmed]}>{label}</Text>
          )}
        </TabRow>
      ) : null}
      {hideRanges ? null : (
        <Segmented fit items={RANGES} value={range} onChange={onRange} style={styles.ranges} />
      )}
      {hideRanges && isRound ? (
        <View style={styles.window}>
          <Text style={styles.windowText}>{windowLabel}</Text>
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    paddingHorizontal: 16,
    paddingTop: 4,
    minHeight: 36,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
  },
  roundRow: { paddingTop: 0, paddingBottom: 4 },
  heading: { ...textStyles.label, color: colors.textHigh },
  dimmed: { color: colors.alphaDark50 },
  ranges: { alignSelf: 'center', flexShrink: 1 },
  switch: { width: 218, flexShrink: 1 },
  switchTab: { flex: 1 },
  window: {
    minHeight: 32,
    paddingHorizontal: 12,
    justifyContent: 'center',
    borderRadius: 40,
    backgroundColor: colors.alphaWhite60,
  },
  windowText: { ...textStyles.bodySmallStrong, color: colors.textHigh },
});
