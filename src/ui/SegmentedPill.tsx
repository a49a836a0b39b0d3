/*
 * Offers a choice of one among several texts as a bordered, rounded track in which the selected
 * segment is a raised white card. `TabRow` gets the items, the value and the change handler, while
 * the flags here only add styles on top of the basic track and segment.
 */
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { FitText } from './FitText';
import { TabRow } from './TabRow';
import { CARD_BORDER, colors, fonts, ONE_LINE_GROWTH, textStyles } from './theme';

type Props<Item extends string> = {
  /** Each text is both key and label. */
  items: readonly Item[];
  value: Item;
  onChange: (item: Item) => void;
  /** Lets a sky shine through. */
  glass?: boolean;
  /** As wide as its container, in equal shares. */
  fill?: boolean;
  /** Least width of a segment. */
  segmentWidth?: number;
  style?: StyleProp<ViewStyle>;
};

/**
 * `glass` and `fill` are independent and can be combined. Without `segmentWidth` the least width
 * is undefined, which sets no limit.
 */
export function SegmentedPill<Item extends string>({
  items,
  glass = false,
  fill = false,
  segmentWidth,
  style,
  ...choice
}: Props<Item>) {
  return (
    <TabRow
      {...choice}
      items={items.map((item) => ({ key: item, label: item }))}
      height={32}
      style={[styles.track, glass && styles.glass, fill && styles.stretched, style]}
      tabStyle={(selected) => [
        styles.segment,
        { minWidth: segmentWidth },
        fill && styles.share,
        selected && styles.selected,
      ]}
    >
      {({ label }, selected) => (
        <FitText
          maxFontSizeMultiplier={ONE_LINE_GROWTH}
          style={[styles.label, selected && styles.selectedLabel]}
        >
          {label}
        </FitText>
      )}
    </TabRow>
  );
}

/**
 * Order matters where these are combined: `stretched` has to follow `track` to replace its
 * centring, and `share` has to follow `segment` to cut the side padding from 12 to 4, which leaves
 * 16 more for the label in an equal share. Unselected segments carry a transparent border, so they
 * take up the space of a border without showing one.
 */
const styles = StyleSheet.create({
  track: {
    alignSelf: 'center',
    padding: 3,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: colors.borderLow,
    backgroundColor: colors.neutral,
  },
  glass: { borderColor: colors.alphaWhite50, backgroundColor: 'rgba(255,255,255,0.4)' },
  stretched: { alignSelf: 'stretch' },
  segment: {
    paddingHorizontal: 12,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: 'transparent',
    alignItems: 'center',
    justifyContent: 'center',
  },
  share: { flex: 1, paddingHorizontal: 4 },
  selected: {
    ...CARD_BORDER,
    backgroundColor: colors.white,
    boxShadow: '0px 1px 3px rgba(29,41,61,0.10)',
  },
  label: { ...textStyles.button, fontFamily: fonts.regular, color: colors.alphaDark60 },
  selectedLabel: { fontFamily: fonts.medium, color: colors.textHigh },
});
