import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { FitText } from './FitText';
import { Icon } from './Icon';
import { InteractionPressable } from './InteractionPressable';
import { selectTab } from './selectTab';
import type { TabItem } from './tabItem';
import { colors, fonts } from './theme';

type Props = {
  items: readonly TabItem[];
  value: string;
  onChange: (key: string) => void;
  /** The pills share the row's width equally; a label too long for its pill is drawn smaller. */
  fill?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function TabPills({ items, value, onChange, fill = false, style }: Props) {
  const Label = fill ? FitText : Text;
  return (
    <View accessibilityRole="tablist" style={[styles.row, style]}>
      {items.map(({ key, label, icon }) => {
        const selected = key === value;
        const ink = selected ? colors.textHigh : colors.textMid;
        return (
          <InteractionPressable
            key={key}
            accessibilityRole="tab"
            accessibilityState={{ selected }}
            hitSlop={{ top: 5, bottom: 5 }}
            onPress={() => selectTab(key, value, onChange)}
            style={[styles.pill, fill && styles.fill, selected && styles.selected]}
          >
            {icon ? <Icon source={icon} size={16} color={ink} /> : null}
            <Label numberOfLines={1} minimumFontScale={0.8} style={[styles.label, { color: ink }]}>
              {label}
            </Label>
          </InteractionPressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 4 },
  pill: {
    height: 34,
    minWidth: 48,
    paddingHorizontal: 12,
    borderRadius: 17,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
  },
  fill: { flex: 1, paddingHorizontal: 6 },
  selected: { backgroundColor: colors.neutralTapped },
  label: {
    flexShrink: 1,
    fontFamily: fonts.medium,
    fontSize: 14,
    lineHeight: 22,
    letterSpacing: -0.28,
    textAlign: 'center',
  },
});
