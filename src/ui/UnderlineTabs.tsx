/*
 * Draws a tab row above a hairline, either as a scrolling strip or as a plain row with one
 * `UnderlineTab` per item. The caller owns the selection: `value` comes in, and `onChange` is
 * passed down to report a new key.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { ScrollingTabs } from './ScrollingTabs';
import type { TabItem } from './tabItem';
import type { AnimatedNumber } from './tabStrip';
import { colors } from './theme';
import { UnderlineTab } from './UnderlineTab';

type Props = {
  items: readonly TabItem[];
  /** Key of the selected tab. */
  value: string;
  onChange: (key: string) => void;
  scroll?: boolean;
  /** The tabs share the row's width equally. */
  fill?: boolean;
  /** Position of a horizontal pager in tabs; followed in a scrolling row only. */
  progress?: AnimatedNumber;
  style?: StyleProp<ViewStyle>;
};

export function UnderlineTabs({
  items,
  value,
  onChange,
  scroll = false,
  fill = false,
  progress,
  style,
}: Props) {
  // Scrolling wins over `fill`, which is not passed on here; the plain row below in turn leaves
  // `progress` unread.
  if (scroll) {
    return (
      <View accessibilityRole="tablist" style={[styles.hairline, style]}>
        <ScrollingTabs items={items} value={value} onChange={onChange} progress={progress} />
      </View>
    );
  }
  // The 12-point inset is dropped for filling tabs, so that their shares divide the whole width of
  // the row.
  return (
    <View
      accessibilityRole="tablist"
      style={[styles.hairline, styles.row, !fill && styles.inset, style]}
    >
      {items.map((item) => (
        <UnderlineTab key={item.key} item={item} value={value} fill={fill} onChange={onChange} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  hairline: { borderBottomWidth: 1, borderBottomColor: colors.borderMid },
  row: { flexDirection: 'row' },
  inset: { paddingHorizontal: 12 },
});
