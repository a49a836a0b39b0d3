/*
 * Offers a choice of one among several texts set side by side. Each text is turned into an item
 * for `TabRow`, the value and its change handler are passed straight through, and what is added
 * here is the look of the segments.
 */
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { FitText } from './FitText';
import { TabRow } from './TabRow';
import { colors, fonts, ONE_LINE_GROWTH, textStyles } from './theme';

/**
 * The texts must differ from one another, since two equal ones would share a key.
 */
type Props<Item extends string> = {
  /** Each text is both key and label. */
  items: readonly Item[];
  value: Item;
  onChange: (item: Item) => void;
  /** Segments as wide as their labels, the selected one raised. */
  fit?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function Segmented<Item extends string>({
  items,
  fit = false,
  style,
  ...choice
}: Props<Item>) {
  // Both sheets define the same three names, so nothing below has to ask again which look is in
  // use.
  const look = fit ? fitted : equal;
  return (
    <TabRow
      {...choice}
      items={items.map((item) => ({ key: item, label: item }))}
      height={32}
      style={[styles.row, style]}
      tabStyle={(selected) => [styles.segment, look.segment, selected && look.selected]}
    >
      {({ label }, selected) => (
        <FitText
          maxFontSizeMultiplier={ONE_LINE_GROWTH}
          style={[styles.label, look.label, selected && styles.selectedLabel]}
        >
          {label}
        </FitText>
      )}
    </TabRow>
  );
}

const styles = StyleSheet.create({
  row: { alignSelf: 'stretch' },
  segment: { borderRadius: 40, alignItems: 'center', justifyContent: 'center' },
  label: { color: colors.alphaDark60 },
  selectedLabel: { color: colors.textHigh },
});

/**
 * Selecting changes only the background here, so no segment moves.
 */
const equal = StyleSheet.create({
  segment: { flex: 1 },
  selected: { backgroundColor: colors.alphaDark7 },
  label: { ...textStyles.button, fontFamily: fonts.semibold, lineHeight: 18, letterSpacing: -0.21 },
});

/**
 * The selected segment has 16 of padding on each side in place of 12, so it is 8 wider than at
 * rest and its neighbours shift when the choice changes.
 */
const fitted = StyleSheet.create({
  segment: { paddingHorizontal: 12 },
  selected: {
    paddingHorizontal: 16,
    backgroundColor: colors.white,
    boxShadow: '0px 8px 11px rgba(29,41,61,0.08)',
  },
  label: { ...textStyles.button, fontFamily: fonts.regular },
});
