/*
 * Draws the bar at the top of a screen: an optional back button, a one-line title, then the
 * balance chip and an optional icon button. Passing `onBack` both adds the back button and picks
 * the sub-page title and tighter padding, so there is no separate flag for that look. The bar
 * keeps no state of its own and hands presses on to the caller's callbacks.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BackButton } from './BackButton';
import { BalanceChip } from './BalanceChip';
import type { Picture } from './Icon';
import { IconButton } from './IconButton';
import { colors, ONE_LINE_GROWTH, textStyles } from './theme';

type Props = {
  title?: string;
  /** Shows the back button and switches to the smaller look of a sub-page. */
  onBack?: () => void;
  /**
   * Without a picture no button is drawn, even if `onAction` or `actionLabel` is given.
   */
  action?: Picture;
  onAction?: () => void;
  actionLabel?: string;
  transparent?: boolean;
  /**
   * False still mounts the chip, which then draws nothing.
   */
  showBalance?: boolean;
};

export function AppTopBar({
  title,
  onBack,
  action,
  onAction,
  actionLabel,
  transparent = false,
  showBalance = true,
}: Props) {
  // The inset is padding inside the filled view, so the background reaches up behind the status
  // bar while the content stays below it.
  const { top } = useSafeAreaInsets();
  return (
    <View style={[{ paddingTop: top }, !transparent && styles.filled]}>
      <View style={[styles.bar, onBack && styles.subPageBar]}>
        {onBack ? <BackButton onPress={onBack} hitSlop={10} /> : null}
        <Text
          numberOfLines={1}
          maxFontSizeMultiplier={ONE_LINE_GROWTH}
          style={[styles.title, onBack && styles.subPageTitle]}
        >
          {title}
        </Text>
        <View style={styles.actions}>
          <BalanceChip hidden={!showBalance} />
          {action ? (
            <IconButton icon={action} onPress={onAction} accessibilityLabel={actionLabel} />
          ) : null}
        </View>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  filled: { backgroundColor: colors.bg },
  bar: {
    minHeight: 44,
    paddingLeft: 12,
    paddingRight: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  subPageBar: { paddingLeft: 8, gap: 8 },
  actions: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: {
    flex: 1,
    ...textStyles.title,
    color: colors.textHigh,
  },
  subPageTitle: { ...textStyles.heading, letterSpacing: 0 },
});
