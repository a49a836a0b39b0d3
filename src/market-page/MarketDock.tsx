/*
 * Reports the state of the market's reading over the end of the page. An ordinary page that is
 * busy gets a progress element for screen readers alone, a failed reading gets a pill with a retry
 * button, and otherwise nothing is drawn.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AlertText } from '../ui/AlertText';
import { PillButton } from '../ui/PillButton';
import { useTabBarClearance } from '../ui/TabBar';
import { CARD_SURFACE, colors, textStyles } from '../ui/theme';
import type { ShownReading } from '../ui/useReading';
import { roundThemeOf } from './marketClass';
import { usePage } from './page';

type Props = { reading: ShownReading<unknown>; onRetry: () => void };

/** Says over the page's end how its record is doing. */
export function MarketDock({ reading: { busy, error }, onRetry }: Props) {
  const { marketClass } = usePage();
  const { bottom } = useSafeAreaInsets();
  const tabBarRoom = useTabBarClearance();
  const isRound = roundThemeOf(marketClass) !== null;
  // Busy comes before the error here, so a retry hides the pill until it ends. A round page skips
  // this branch, and an earlier error stays in view while it is read again.
  if (busy && !isRound) {
    return (
      <View
        accessible
        accessibilityRole="progressbar"
        accessibilityLabel="Updating market"
        accessibilityState={{ busy }}
        style={styles.unseen}
      />
    );
  }
  if (error === undefined) return null;
  // Sits above the tab bar on round pages; elsewhere 16 above the inset, so an inset of 34 gives
  // 50.
  return (
    <View style={[styles.dock, { bottom: isRound ? tabBarRoom : bottom + 16 }]}>
      <View style={styles.pill}>
        <AlertText text="Market updates are unavailable." style={styles.text} />
        <PillButton label="Try again" onPress={onRetry} />
      </View>
    </View>
  );
}

/**
 * The unseen element keeps a size of 1 by 1 so that it exists for accessibility. The dock spans
 * the page's width, but box-none lets touches beside the pill reach the content below.
 */
const styles = StyleSheet.create({
  unseen: { position: 'absolute', bottom: 0, width: 1, height: 1, pointerEvents: 'none' },
  dock: {
    position: 'absolute',
    left: 16,
    right: 16,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  pill: {
    ...CARD_SURFACE,
    paddingVertical: 8,
    paddingLeft: 16,
    paddingRight: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderRadius: 24,
    backgroundColor: colors.white,
  },
  text: { flexShrink: 1, ...textStyles.bodySmall, color: colors.textHigh },
});
