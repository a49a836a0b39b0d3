/*
 * Draws the bar over the hero with a back button at the left, the category in the middle and two
 * actions at the right. It passes each press straight to the callback it was given. The memo holds
 * as long as those callbacks keep their identity between renders.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { IconButton } from '../../ui/IconButton';
import { murnAssets } from '../../ui/murnAssets';
import { colors, textStyles } from '../../ui/theme';

type Props = {
  category?: string;
  onBack?: () => void;
  onCopy?: () => void;
  onShare?: () => void;
};

export const HeroTopBar = memo(function HeroTopBar({ category, onBack, onCopy, onShare }: Props) {
  const { top } = useSafeAreaInsets();
  // The top inset is a margin, so the bar starts below the status bar while the sky behind it
  // still reaches the screen's edge.
  return (
    <View style={[styles.bar, { marginTop: top }]}>
      <View style={styles.middle}>
        <Text numberOfLines={1} style={styles.category}>
          {category}
        </Text>
      </View>
      <IconButton
        icon={murnAssets.mIconBack}
        accessibilityLabel="Back"
        size={24}
        iconSize={12}
        hitSlop={18}
        onPress={onBack}
      />
      <View style={styles.actions}>
        <IconButton
          icon={murnAssets.mIconBookmark}
          accessibilityLabel="Copy market link"
          onPress={onCopy}
        />
        <IconButton
          icon={murnAssets.mIconShareTop}
          accessibilityLabel="Share market"
          onPress={onShare}
        />
      </View>
    </View>
  );
});

/**
 * The middle layer fills the bar, which centres the category on the bar itself and not on the
 * space left between unequal buttons. Its side padding of 96 keeps long names off the buttons, and
 * without `pointerEvents: 'none'` it could take their touches.
 */
const styles = StyleSheet.create({
  bar: {
    minHeight: 56,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  middle: {
    ...StyleSheet.absoluteFill,
    paddingHorizontal: 96,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  category: { ...textStyles.label, color: colors.textHigh },
  actions: { flexDirection: 'row', alignItems: 'center', gap: 4 },
});
