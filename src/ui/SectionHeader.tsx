/*
 * Shows the title of a section. With `onPress` it is a button with a chevron; without it the same
 * row is announced as a heading and has no chevron.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Icon } from './Icon';
import { InteractionPressable } from './InteractionPressable';
import { murnAssets } from './murnAssets';
import { colors, fonts, textStyles } from './theme';
import { withHaptic } from './withHaptic';

type Props = { title: string; onPress?: () => void; style?: StyleProp<ViewStyle> };

export function SectionHeader({ title, onPress, style }: Props) {
  return (
    <InteractionPressable
      accessible
      accessibilityRole={onPress ? 'button' : 'header'}
      accessibilityLabel={title}
      hitSlop={{ top: 7, bottom: 7 }}
      onPress={withHaptic(onPress)}
      style={[styles.row, style]}
    >
      <Text style={styles.title}>{title}</Text>
      {onPress ? (
        <View style={styles.chevron}>
          <Icon source={murnAssets.mIconChevronRight} size={16} color={colors.textHigh} />
        </View>
      ) : null}
    </InteractionPressable>
  );
}

/**
 * The title shrinks, so a long one wraps and leaves the chevron its full 28. With the chevron the
 * row is at least 28 high, and the hit slop of 7 above and below brings that to 42.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  title: {
    flexShrink: 1,
    ...textStyles.title,
    fontFamily: fonts.headingBold,
    color: colors.textHigh,
  },
  chevron: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center' },
});
