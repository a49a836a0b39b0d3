/*
 * Lets someone choose one order and one status for the markets a search has found. The choices are
 * a draft held by the sheet: chips and the clear button change the draft alone, and the caller
 * hears of it when Apply is pressed. Closing the sheet in another way hands nothing over.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { haptics } from '../../platform/haptics';
import { Cta } from '../../ui/Cta';
import { InteractionPressable } from '../../ui/InteractionPressable';
import { Sheet } from '../../ui/Sheet';
import { colors, textStyles } from '../../ui/theme';
import { EMPTY_SEARCH_FILTERS, type SearchFilters, SORTS, STATUSES } from './filters';

/**
 * Without a `value` the sheet starts from the empty filters.
 */
type Props = {
  value?: SearchFilters;
  onClose: () => void;
  onApply?: (filters: SearchFilters) => void;
};

/** Nothing resolved is ever found, so that choice is shown but can't be made. */
const isOffered = (status: SearchFilters['status']) => status !== 'Resolved';

export function FiltersSheet({ value = EMPTY_SEARCH_FILTERS, onClose, onApply }: Props) {
  // The given value is read when the sheet mounts. A value that changes while it stays mounted
  // does not reach the draft.
  const [sort, setSort] = useState(value.sort);
  // A status that is not offered starts as none. Otherwise its chip would be chosen yet disabled,
  // so pressing it could not undo the choice, and Apply would pass it on.
  const [status, setStatus] = useState<SearchFilters['status']>(
    isOffered(value.status) ? value.status : null,
  );

  function clear() {
    // With nothing chosen there is nothing to clear, and so no haptic either.
    if (sort || status) haptics.selection();
    setSort(null);
    setStatus(null);
  }
  function apply() {
    haptics.confirm();
    // After clearing, both are null, which is how the caller learns that no filter is left. The
    // sheet does not call `onClose` here, so closing it after Apply is up to the caller.
    onApply?.({ sort, status });
  }
  return (
    <Sheet onClose={onClose} bodyStyle={styles.body}>
      <View style={styles.heading}>
        <Text accessibilityRole="header" style={styles.title}>
          Filters
        </Text>
        <InteractionPressable accessibilityRole="button" hitSlop={12} onPress={clear}>
          <Text style={styles.clear}>Clear filters</Text>
        </InteractionPressable>
      </View>
      <Group label="Sort by">
        {SORTS.map(({ key, label }) => (
          <Chip
            key={key}
            label={label}
            selected={sort === key}
            onPress={() => setSort(sort === key ? null : key)}
          />
        ))}
      </Group>
      <Group label="Event status">
        {STATUSES.map((each) => (
          <Chip
            key={each}
            label={each}
            selected={status === each}
            disabled={!isOffered(each)}
            onPress={() => setStatus(status === each ? null : each)}
          />
        ))}
      </Group>
      <View style={styles.notes}>
        <Text style={styles.note}>
          Search currently returns open markets. Resolved markets are unavailable.
        </Text>
        <Text style={styles.note}>
          Filters apply to the market results returned for this search.
        </Text>
      </View>
      <Cta label="Apply" onPress={apply} />
    </Sheet>
  );
}

/**
 * The label is given twice: as text for the eye, and as the name of the group for a screen reader.
 */
const Group = ({ label, children }: { label: string; children: ReactNode }) => (
  <View role="group" aria-label={label} style={styles.group}>
    <Text style={styles.label}>{label}</Text>
    <View style={styles.chips}>{children}</View>
  </View>
);

type ChipProps = { label: string; selected: boolean; disabled?: boolean; onPress: () => void };

/**
 * Draws one choice and keeps no state of its own. The parent decides what a press means, and here
 * a press on the chosen chip sets the choice back to null.
 */
function Chip({ label, selected, disabled = false, onPress }: ChipProps) {
  // The haptic comes with choosing and with undoing a choice alike.
  const press = () => {
    haptics.selection();
    onPress();
  };
  // The slop adds 4 above and below, so a chip 36 high can be touched over 44. Rows of chips stand
  // 8 apart, so the added areas meet without overlapping.
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityState={{ selected, disabled }}
      disabled={disabled}
      hitSlop={{ top: 4, bottom: 4 }}
      onPress={disabled ? undefined : press}
      style={[styles.chip, selected && styles.selected, disabled && styles.disabled]}
    >
      <Text style={[styles.chipText, selected && styles.selectedText]}>{label}</Text>
    </InteractionPressable>
  );
}

/**
 * The styles for a chosen and a disabled chip stand after `chip` in the list given to it, and so
 * override its background or add to it.
 */
const styles = StyleSheet.create({
  body: { alignItems: 'stretch', gap: 24 },
  heading: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { ...textStyles.pageTitle, color: colors.textHigh },
  clear: { ...textStyles.button, color: colors.textMid },
  group: { gap: 10 },
  label: { ...textStyles.label, color: colors.textHigh },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    minHeight: 36,
    paddingHorizontal: 14,
    borderRadius: 18,
    justifyContent: 'center',
    backgroundColor: colors.neutral,
  },
  selected: { backgroundColor: colors.primary },
  disabled: { opacity: 0.45 },
  chipText: { ...textStyles.button, color: colors.textHigh },
  selectedText: { color: colors.white },
  notes: { gap: 4 },
  note: { ...textStyles.footnote, color: colors.textMid },
});
