/*
 * Draws a heading that opens a menu at its own place and reports the option chosen there. A press
 * measures the heading in the window; that measurement is kept as state, and its presence is what
 * shows the menu. The menu holds no choice of its own: `value` comes from the parent, and
 * `onSelect` asks the parent to change it. Choosing, pressing outside or a request to close clears
 * the measurement.
 */
import { useRef, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { haptics } from '../platform/haptics';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { Overlay } from '../ui/Overlay';
import { Pressable } from '../ui/Pressable';
import { CARD_SURFACE, colors, fonts, textStyles } from '../ui/theme';
import { type Anchor, menuPlace } from './menuPlace';

type Option<Key extends string> = { key: Key; label: string; detail?: string };

/**
 * `Key` ties the options, the value and the callback to one set of strings, so a caller can't be
 * handed a key that it didn't offer.
 */
type Props<Key extends string> = {
  variant: 'title' | 'period';
  label: string;
  /**
   * Drawn for the 'title' variant only. A count of 0 is shown; null and undefined leave it out.
   */
  count?: number | null;
  options: readonly Option<Key>[];
  value: Key;
  onSelect: (key: Key) => void;
  align: 'left' | 'right';
  menuWidth: number;
  accessibilityLabel: string;
};

/** A heading that says what is shown, and opens the choice of what else there is. */
export function HeadingPicker<Key extends string>({
  variant,
  label,
  count,
  accessibilityLabel,
  ...menu
}: Props<Key>) {
  const trigger = useRef<View>(null);
  // Doubles as the open state: null is closed. So the menu can't be open without a place to stand.
  const [anchor, setAnchor] = useState<Anchor | null>(null);
  const isTitle = variant === 'title';
  // The arrow is an SVG path and takes no colour from the text beside it, so it has to be given
  // the matching one.
  const ink = isTitle ? colors.textHigh : colors.textMid;
  // Measured at each press, as the heading may have scrolled since the last one. The answer comes
  // by callback, so the menu appears after it and not within the press itself; if the heading is
  // gone, nothing opens.
  const open = () =>
    trigger.current?.measureInWindow((x, y, width, height) => setAnchor({ x, y, width, height }));

  // The menu is mounted only while there is an anchor, so each opening starts afresh. What the
  // heading doesn't use itself reaches the menu through `menu`.
  return (
    <>
      <InteractionPressable
        ref={trigger}
        feedback="opacity"
        hitSlop={8}
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        accessibilityState={{ expanded: anchor !== null }}
        onPress={open}
        style={styles.trigger}
      >
        <Text style={isTitle ? styles.title : styles.period}>{label}</Text>
        {isTitle && count != null ? <Text style={styles.count}>{count}</Text> : null}
        <Svg width={12} height={12} viewBox="0 0 12 12" fill="none">
          <Path
            d="M2.5 4.5 6 8l3.5-3.5"
            stroke={ink}
            strokeWidth={1.6}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        </Svg>
      </InteractionPressable>
      {anchor ? <Menu {...menu} anchor={anchor} onClose={() => setAnchor(null)} /> : null}
    </>
  );
}

type MenuProps<Key extends string> = Pick<
  Props<Key>,
  'options' | 'value' | 'onSelect' | 'align' | 'menuWidth'
> & { anchor: Anchor; onClose: () => void };

/**
 * Generic like the heading, so that the key given to `onSelect` keeps its exact type on the way
 * up.
 */
function Menu<Key extends string>({
  options,
  value,
  onSelect,
  align,
  menuWidth,
  anchor,
  onClose,
}: MenuProps<Key>) {
  // The hook renders the menu again when the window's width changes, and `menuPlace` then works
  // with the new width.
  const { width: windowWidth } = useWindowDimensions();
  // Closes in either case. Choosing what is already shown does no more than that: no haptic, and
  // no `onSelect` that could make the parent load the same thing again.
  const choose = (key: Key) => {
    onClose();
    if (key === value) return;
    haptics.selection();
    onSelect(key);
  };
  // The backdrop comes before the menu and so lies beneath it: a press beside the menu closes it,
  // one on an option doesn't reach the backdrop. `tabIndex` keeps it out of the keyboard's tab
  // order. The dividing line belongs to the later option, so three options have two lines and none
  // at the top.
  return (
    <Overlay animationType="fade" onRequestClose={onClose}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Close menu"
        tabIndex={-1}
        onPress={onClose}
        style={styles.backdrop}
      />
      <View
        accessibilityRole="menu"
        style={[
          styles.menu,
          { width: menuWidth },
          menuPlace(anchor, { align, menuWidth, windowWidth }),
        ]}
      >
        {options.map(({ key, label, detail }, place) => (
          <Pressable
            key={key}
            role="menuitem"
            aria-checked={key === value}
            accessibilityState={{ selected: key === value }}
            onPress={() => choose(key)}
            style={({ pressed }) => [
              styles.item,
              place > 0 && styles.rule,
              pressed && styles.pressed,
            ]}
          >
            <Text style={styles.itemLabel}>{label}</Text>
            {detail ? <Text style={styles.detail}>{detail}</Text> : null}
            <View style={styles.check}>
              {key === value ? <Icon source={murnAssets.mIconCheck} size={16} /> : null}
            </View>
          </Pressable>
        ))}
      </View>
    </Overlay>
  );
}

/**
 * The menu's `overflow` cuts the background of a pressed first or last option to the rounded
 * corners. `check` keeps its 16 by 16 even when empty, so rows are laid out alike whether chosen
 * or not, and its automatic margin pushes it to the right edge.
 */
const styles = StyleSheet.create({
  trigger: { minHeight: 32, flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { ...textStyles.title, fontFamily: fonts.headingBold, color: colors.textHigh },
  period: { ...textStyles.bodySmallStrong, color: colors.textMid },
  count: { ...textStyles.subheading, color: colors.textLow },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(17,17,17,0.06)' },
  menu: {
    ...CARD_SURFACE,
    position: 'absolute',
    borderRadius: 20,
    backgroundColor: colors.white,
    overflow: 'hidden',
  },
  item: {
    minHeight: 48,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
  },
  rule: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.borderMid },
  pressed: { backgroundColor: colors.neutral },
  itemLabel: { ...textStyles.label, color: colors.textHigh },
  detail: { ...textStyles.caption, color: colors.textMid },
  check: { width: 16, height: 16, marginLeft: 'auto' },
});
