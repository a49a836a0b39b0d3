import type { ReactNode } from 'react';
import { type LayoutChangeEvent, StyleSheet, Text } from 'react-native';
import { Tab } from './TabRow';
import type { TabItem } from './tabItem';
import { colors, textStyles } from './theme';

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
  const marked = item.key === value && !follower;
  return (
    <Tab {...tab} style={[styles.tab, fill && styles.fill, marked && styles.underlined]}>
      <Text numberOfLines={1} style={[styles.label, marked && styles.selectedLabel]}>
        {item.label}
      </Text>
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
  fill: { flex: 1, paddingHorizontal: 4 },
  underlined: { borderBottomColor: colors.primary },
  label: {
    ...textStyles.label,
    color: colors.textMid,
  },
  selectedLabel: { color: colors.textHigh },
});
