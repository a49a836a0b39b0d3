import type { ReactNode } from 'react';
import {
  type LayoutChangeEvent,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { haptics } from '../platform/haptics';
import { InteractionPressable } from './InteractionPressable';
import { useLargerText } from './useLargerText';

const LEAST_TOUCH = 44;

/** How tabs fill their row: with equal shares, or by what their labels need where the text is larger. */
export const useTabShare = (): ViewStyle => ({
  flexGrow: 1,
  flexShrink: 1,
  flexBasis: useLargerText() ? 'auto' : 0,
});

export type TabChoice<Key extends string> = {
  /** Unique within its row. */
  key: Key;
  label: string;
  /** What a screen reader says, where the label alone says too little. */
  spoken?: string;
  /** The choice is being carried out. */
  pending?: boolean;
};

type TabProps<Key extends string> = {
  item: TabChoice<Key>;
  /** Key of the selected tab. */
  value: Key | undefined;
  /** Hears every press; only one that changes the selection ticks. */
  onChange: (key: Key) => void;
  /** Of a tab less than 44 points high: touches reach beyond it by what is missing. */
  height?: number;
  /** Room between the tabs, which their touches share. */
  gap?: number;
  style?: StyleProp<ViewStyle>;
  onLayout?: (event: LayoutChangeEvent) => void;
  children: ReactNode;
};

/** How a tab behaves, whatever it looks like. Stands in a `TabRow`, or in a "tablist" of its own kind. */
export function Tab<Key extends string>({
  item: { key, label, spoken = label, pending = false },
  value,
  onChange,
  height = LEAST_TOUCH,
  gap = 0,
  ...rest
}: TabProps<Key>) {
  const selected = key === value;
  const beyond = (LEAST_TOUCH - height) / 2;
  return (
    <InteractionPressable
      {...rest}
      accessibilityRole="tab"
      accessibilityLabel={spoken}
      accessibilityState={{ selected, busy: pending }}
      disabled={pending}
      hitSlop={{ top: beyond, bottom: beyond, left: gap / 2, right: gap / 2 }}
      onPress={() => {
        if (!selected) haptics.selection();
        onChange(key);
      }}
    />
  );
}

type RowProps<Key extends string, Item extends TabChoice<Key>> = Pick<
  TabProps<Key>,
  'value' | 'onChange' | 'gap'
> & {
  items: readonly Item[];
  height: number;
  style?: StyleProp<ViewStyle>;
  tabStyle?: (selected: boolean, item: Item) => StyleProp<ViewStyle>;
  /** Draws what a tab shows. */
  children: (item: Item, selected: boolean) => ReactNode;
};

/** The row under every kind of tabs: the kinds differ in looks only. */
export function TabRow<Key extends string, Item extends TabChoice<Key>>({
  items,
  value,
  height,
  gap = 0,
  style,
  tabStyle,
  children,
  ...rest
}: RowProps<Key, Item>) {
  return (
    <View accessibilityRole="tablist" style={[styles.row, { gap }, style]}>
      {items.map((item) => {
        const selected = item.key === value;
        return (
          <Tab
            {...rest}
            key={item.key}
            item={item}
            value={value}
            height={height}
            gap={gap}
            style={[{ minHeight: height }, tabStyle?.(selected, item)]}
          >
            {children(item, selected)}
          </Tab>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row' } });
