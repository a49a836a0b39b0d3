/*
 * A button that toggles a list its parent owns: it holds no state, shows what expanded says, and
 * animates the layout change that a press causes.
 */
import { LayoutAnimation, StyleSheet, Text, View } from 'react-native';
import { Icon } from '../ui/Icon';
import { InteractionPressable } from '../ui/InteractionPressable';
import { murnAssets } from '../ui/murnAssets';
import { colors, textStyles } from '../ui/theme';
import { withHaptic } from '../ui/withHaptic';

/**
 * Rows that appear or go fade by opacity, while those that stay move to their new places over the
 * same 220 ms.
 */
const GROWTH = {
  duration: 220,
  create: { type: 'easeInEaseOut', property: 'opacity' },
  update: { type: 'easeInEaseOut' },
  delete: { type: 'easeInEaseOut', property: 'opacity' },
} as const;

/**
 * The count in further is shown while folded; when expanded, the label leaves it out.
 */
type Props = { further: number; expanded: boolean; onPress: () => void };

/** Unfolds the rest of a list, and folds it again. */
export const MoreButton = ({ further, expanded, onPress }: Props) => (
  <InteractionPressable
    accessibilityRole="button"
    accessibilityState={{ expanded }}
    onPress={withHaptic(() => {
      // Must run before onPress, because it applies to the next layout change, which is the one
      // onPress sets off.
      LayoutAnimation.configureNext(GROWTH);
      onPress();
    })}
    style={styles.more}
  >
    <Text style={styles.text}>{expanded ? 'Show less' : `Show more (${further})`}</Text>
    <View style={{ transform: [{ rotate: expanded ? '-90deg' : '90deg' }] }}>
      <Icon source={murnAssets.mIconChevronRight} size={16} />
    </View>
  </InteractionPressable>
);

const styles = StyleSheet.create({
  more: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    borderRadius: 16,
    backgroundColor: colors.neutral,
  },
  text: { ...textStyles.button, color: colors.textHigh },
});
