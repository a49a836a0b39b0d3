/*
 * Draws the row of tabs that picks a round length. It keeps no choice itself: the parent's value
 * marks the selected tab, and a press only reports through onChange, so the mark moves once the
 * parent passes the new value back.
 */
import { StyleSheet, Text } from 'react-native';
import { TabRow } from '../ui/TabRow';
import { colors, fonts, textStyles } from '../ui/theme';
import { ROUND_LENGTH_LABEL, ROUND_LENGTHS, type RoundLength } from './roundLengths';

/**
 * Built once at load, so TabRow gets the same array on each render.
 */
const TABS = ROUND_LENGTHS.map((length) => ({
  key: length,
  label: ROUND_LENGTH_LABEL[length].tab,
}));

type Props = { value: RoundLength; onChange: (length: RoundLength) => void };

export const LengthSwitch = ({ value, onChange }: Props) => (
  <TabRow
    items={TABS}
    value={value}
    onChange={onChange}
    height={34}
    gap={2}
    style={styles.row}
    tabStyle={(selected) => [styles.tab, selected && styles.selectedTab]}
  >
    {({ label }, selected) => (
      <Text numberOfLines={1} style={[styles.label, selected && styles.selectedLabel]}>
        {label}
      </Text>
    )}
  </TabRow>
);

/**
 * The tab radius follows from the row's: 20 less 1 of border and 2 of padding is 17.
 */
const styles = StyleSheet.create({
  row: {
    marginHorizontal: 16,
    marginTop: 4,
    padding: 2,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: colors.borderLow,
    backgroundColor: colors.white,
  },
  tab: { flex: 1, borderRadius: 17, alignItems: 'center', justifyContent: 'center' },
  selectedTab: { backgroundColor: colors.primary },
  label: { ...textStyles.button, fontFamily: fonts.regular, color: colors.alphaDark60 },
  selectedLabel: { fontFamily: fonts.medium, color: colors.white },
});
