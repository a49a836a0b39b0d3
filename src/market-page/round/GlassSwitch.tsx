/*
 * Gives the shared TabRow the look of a rounded, half-transparent pill. The selection stays with
 * the caller: value and onChange pass straight through, and only the two style props are held back
 * to be merged here.
 */
import { type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { type TabChoice, TabRow } from '../../ui/TabRow';
import { colors, textStyles } from '../../ui/theme';

/**
 * One Key type runs through the items, the value and onChange, so the caller gets back a key of
 * its own type without a cast.
 */
type Props<Key extends string> = {
  items: readonly TabChoice<Key>[];
  value: Key | undefined;
  onChange: (key: Key) => void;
  /** Of a tab. */
  height: number;
  style?: StyleProp<ViewStyle>;
  tabStyle: StyleProp<ViewStyle>;
};

/** Tabs on a pill that lets the sky shine through. */
export function GlassSwitch<Key extends string>({ style, tabStyle, ...row }: Props<Key>) {
  // Later styles win. A caller's style can override the pill's, but the white of a selected tab
  // still covers a background from tabStyle.
  return (
    <TabRow
      {...row}
      gap={2}
      style={[styles.group, style]}
      tabStyle={(selected, { pending }) => [
        styles.tab,
        tabStyle,
        selected && styles.selected,
        pending && styles.pending,
      ]}
    >
      {({ label }, selected) => (
        <Text style={[styles.label, selected && styles.selectedLabel]}>{label}</Text>
      )}
    </TabRow>
  );
}

const styles = StyleSheet.create({
  group: {
    padding: 3,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: colors.alphaWhite50,
    backgroundColor: colors.alphaWhite38,
  },
  tab: { borderRadius: 999, alignItems: 'center', justifyContent: 'center' },
  selected: { backgroundColor: colors.white, boxShadow: '0px 1px 3px rgba(29,41,61,0.12)' },
  pending: { opacity: 0.5 },
  label: { ...textStyles.bodySmallStrong, color: colors.alphaDark50 },
  selectedLabel: { color: colors.textHigh },
});
