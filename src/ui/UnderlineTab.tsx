import type { ReactNode } from 'react';
import { type LayoutChangeEvent, StyleSheet, Text } from 'react-native';
import { InteractionPressable } from './InteractionPressable';
import type { TabItem } from './tabItem';
import { colors, fonts } from './theme';

type Props = {
  item: TabItem;
  selected: boolean;
  fill?: boolean;
  /** A line and labels that follow a pager are drawn elsewhere; the tab then shows no selection. */
  follower?: ReactNode;
  onPress: () => void;
  onLayout?: (event: LayoutChangeEvent) => void;
};

export function UnderlineTab({ item, selected, fill = false, follower, onPress, onLayout }: Props) {
  const marked = selected && !follower;
  return (
    <InteractionPressable
      accessibilityRole="tab"
      accessibilityLabel={item.label}
      accessibilityState={{ selected }}
      onPress={onPress}
      onLayout={onLayout}
      style={[styles.tab, fill && styles.fill, marked && styles.underlined]}
    >
      <Text numberOfLines={1} style={[styles.label, marked && styles.selectedLabel]}>
        {item.label}
      </Text>
      {follower}
    </InteractionPressable>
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
    fontFamily: fonts.medium,
    fontSize: 15,
    lineHeight: 20,
    letterSpacing: -0.3,
    color: colors.textMid,
  },
  selectedLabel: { color: colors.textHigh },
});
