/*
 * Turns the round lengths on offer into tabs of the glass switch and reports a press as the length
 * itself. The caller owns the selection. Since the component is memoised, it skips a redraw only
 * while the caller passes the same options array and the same onSelect.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { ROUND_LENGTH_LABEL, type RoundLength } from '../../rounds/roundLengths';
import { GlassSwitch } from './GlassSwitch';

/**
 * Selected and pending are separate, so one tab can stay selected while another is still pending.
 */
export type RoundLengthOption = {
  length: RoundLength;
  label: string;
  selected: boolean;
  /** A switch to this length is under way. */
  pending: boolean;
};

export type RoundLengths = {
  options: readonly RoundLengthOption[];
  onSelect: (length: RoundLength) => void;
};

export const RoundLengthSwitch = memo(function RoundLengthSwitch({
  options,
  onSelect,
}: RoundLengths) {
  return (
    <GlassSwitch
      items={options.map(({ length, label, pending }) => ({
        key: length,
        label,
        pending,
        spoken: `${ROUND_LENGTH_LABEL[length].spoken} rounds`,
      }))}
      value={options.find(({ selected }) => selected)?.length}
      onChange={onSelect}
      height={28}
      style={styles.group}
      tabStyle={styles.tab}
    />
  );
});

const styles = StyleSheet.create({
  group: { alignSelf: 'flex-start' },
  tab: { minWidth: 48, paddingHorizontal: 12 },
});
