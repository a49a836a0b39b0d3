/*
 * Draws a row of rounded pills on top of `TabRow`, which handles selection, presses and touch
 * areas. By default pills are as wide as their content; with `fill` they share the row, and their
 * labels may shrink to 80 per cent.
 */
import { type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { FitText } from './FitText';
import { Icon } from './Icon';
import { TabRow, useTabShare } from './TabRow';
import type { TabItem } from './tabItem';
import { colors, textStyles } from './theme';
import { useLargerText } from './useLargerText';

type Props = {
  items: readonly TabItem[];
  value: string;
  onChange: (key: string) => void;
  /** The pills share the row's width; a label too long for its pill is drawn smaller. */
  fill?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function TabPills({ fill = false, ...row }: Props) {
  const Label = fill ? FitText : Text;
  // Both hooks run whatever `fill` says, as hooks must run in the same order on each render. That
  // is also why `useLargerText()` stands before `!fill` below: the other way round, `||` could
  // skip it.
  const share = useTabShare();
  // Larger labels need the room that the icons take.
  const hasIcons = !useLargerText() || !fill;
  // At a height of 34, `Tab` extends touches by 5 above and below to reach 44, and by 2 on each
  // side into the gap of 4.
  return (
    <TabRow
      {...row}
      height={34}
      gap={4}
      tabStyle={(selected) => [
        styles.pill,
        fill && [share, styles.fill],
        selected && styles.selected,
      ]}
    >
      {({ label, icon }, selected) => {
        const ink = selected ? colors.textHigh : colors.textMid;
        return (
          <>
            {icon && hasIcons ? <Icon source={icon} size={16} color={ink} /> : null}
            <Label numberOfLines={1} minimumFontScale={0.8} style={[styles.label, { color: ink }]}>
              {label}
            </Label>
          </>
        );
      }}
    </TabRow>
  );
}

const styles = StyleSheet.create({
  pill: {
    minWidth: 48,
    paddingHorizontal: 12,
    borderRadius: 17,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
  },
  fill: { paddingHorizontal: 6 },
  selected: { backgroundColor: colors.neutralTapped },
  label: {
    flexShrink: 1,
    ...textStyles.button,
    textAlign: 'center',
  },
});
