/*
 * Draws one tab as a single-line label above a bottom border that is coloured while the tab is
 * selected. The tab keeps no state: selection comes from comparing the item's key with the row's
 * `value`, and the other props go on to `Tab`.
 */
import type { ReactNode } from 'react';
import { type LayoutChangeEvent, StyleSheet, Text } from 'react-native';
import { FitText } from './FitText';
import { Tab, useTabShare } from './TabRow';
import type { TabItem } from './tabItem';
import { colors, ONE_LINE_GROWTH, textStyles } from './theme';

type Props = {
  item: TabItem;
  value: string;
  onChange: (key: string) => void;
  fill?: boolean;
  /** A line and labels that follow a pager are drawn elsewhere; the tab then shows no selection. */
  follower?: ReactNode;
  onLayout?: (event: LayoutChangeEvent) => void;
};

export function UnderlineTab({ fill = false, follower, ...tab }: Props) {
  const { item, value } = tab;
  const Label = fill ? FitText : Text;
  // Read even when `fill` is off, because hooks must run in the same order on each render; the
  // share is applied to a filling tab only.
  const share = useTabShare();
  // Selection changes colours but not the 1-point border width, so the label does not shift when a
  // tab is chosen.
  const marked = item.key === value && !follower;
  return (
    <Tab {...tab} style={[styles.tab, fill && [share, styles.fill], marked && styles.underlined]}>
      <Label
        numberOfLines={1}
        maxFontSizeMultiplier={fill ? ONE_LINE_GROWTH : undefined}
        style={[styles.label, marked && styles.selectedLabel]}
      >
        {item.label}
      </Label>
      {follower}
    </Tab>
  );
}

const styles = StyleSheet.create({
  tab: {
    minHeight: 44,
    minWidth: 44,
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 1,
    borderBottomColor: 'transparent',
  },
  fill: { paddingHorizontal: 4 },
  underlined: { borderBottomColor: colors.primary },
  label: {
    ...textStyles.label,
    color: colors.textMid,
  },
  selectedLabel: { color: colors.textHigh },
});
