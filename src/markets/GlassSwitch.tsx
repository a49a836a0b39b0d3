/*
 * Draws one tab for each item and reports the key of a pressed tab. It keeps no selection of its
 * own: the highlight and the waiting state come in with the items, so the parent has to pass new
 * items before a press shows.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { haptics } from '../platform/haptics';
import { InteractionPressable } from '../ui/InteractionPressable';
import { colors, fonts } from '../ui/theme';

type Item<Key extends string> = {
  /**
   * Serves as the React key as well as the value handed to onSelect, so it must be unique among
   * the items.
   */
  key: Key;
  label: string;
  spoken: string;
  selected: boolean;
  /**
   * While set, the tab is dimmed, announced as busy and takes no presses.
   */
  pending?: boolean;
};

type Props<Key extends string> = {
  items: readonly Item<Key>[];
  onSelect: (key: Key) => void;
  /** How far touches reach above and below the tabs. */
  slop: number;
  style?: StyleProp<ViewStyle>;
  /**
   * Applied before the selected style, so the white background of the selected tab wins over one
   * given here.
   */
  tabStyle: StyleProp<ViewStyle>;
};

/** Tabs on a pill that lets the sky shine through. */
export function GlassSwitch<Key extends string>({
  items,
  onSelect,
  slop,
  style,
  tabStyle,
}: Props<Key>) {
  return (
    <View accessibilityRole="tablist" style={[styles.group, style]}>
      {items.map(({ key, label, spoken, selected, pending = false }) => (
        <InteractionPressable
          key={key}
          accessibilityRole="tab"
          accessibilityLabel={spoken}
          accessibilityState={{ selected, busy: pending }}
          disabled={pending}
          hitSlop={{ top: slop, bottom: slop }}
          onPress={() => {
            // Pressing the selected tab again gives no haptic but still calls onSelect, so the
            // handler must cope with a repeated key.
            if (!selected) haptics.selection();
            onSelect(key);
          }}
          style={[styles.tab, tabStyle, selected && styles.selected, pending && styles.pending]}
        >
          <Text style={[styles.label, selected && styles.selectedLabel]}>{label}</Text>
        </InteractionPressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  group: {
    flexDirection: 'row',
    padding: 3,
    gap: 2,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.5)',
    backgroundColor: 'rgba(255,255,255,0.38)',
  },
  tab: { borderRadius: 999, alignItems: 'center', justifyContent: 'center' },
  selected: { backgroundColor: '#ffffff', boxShadow: '0px 1px 3px rgba(29,41,61,0.12)' },
  pending: { opacity: 0.5 },
  label: { fontFamily: fonts.medium, fontSize: 14, lineHeight: 18, color: colors.alphaDark50 },
  selectedLabel: { color: colors.textHigh },
});
