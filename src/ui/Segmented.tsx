import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { InteractionPressable } from './InteractionPressable';
import { selectTab } from './selectTab';
import { colors, fonts } from './theme';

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
  value,
  onChange,
  fit = false,
  style,
}: Props<Item>) {
  const look = fit ? fitted : equal;
  return (
    <View accessibilityRole="tablist" style={[styles.row, style]}>
      {items.map((item) => {
        const selected = item === value;
        return (
          <InteractionPressable
            key={item}
            accessibilityRole="tab"
            accessibilityState={{ selected }}
            hitSlop={{ top: 6, bottom: 6 }}
            onPress={() => selectTab(item, value, onChange)}
            style={[styles.segment, look.segment, selected && look.selected]}
          >
            <Text
              numberOfLines={1}
              style={[styles.label, look.label, selected && styles.selectedLabel]}
            >
              {item}
            </Text>
          </InteractionPressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignSelf: 'stretch' },
  segment: { height: 32, borderRadius: 40, alignItems: 'center', justifyContent: 'center' },
  label: { fontSize: 14, color: colors.alphaDark60 },
  selectedLabel: { color: colors.textHigh },
});

const equal = StyleSheet.create({
  segment: { flex: 1 },
  selected: { backgroundColor: colors.alphaDark7 },
  label: { fontFamily: fonts.semibold, lineHeight: 18, letterSpacing: -0.21 },
});

const fitted = StyleSheet.create({
  segment: { paddingHorizontal: 12 },
  selected: {
    paddingHorizontal: 16,
    backgroundColor: '#ffffff',
    boxShadow: '0px 8px 11px rgba(29,41,61,0.08)',
  },
  label: { fontFamily: fonts.regular, lineHeight: 22, letterSpacing: -0.28 },
});
