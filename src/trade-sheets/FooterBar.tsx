/*
 * Pins a row of buttons to the lower end of its parent, over an optional gradient.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

type Props = {
  children: ReactNode;
  veiled?: boolean;
  /**
   * The bar lies over the content and takes no room in the layout, so this is how a parent can
   * learn its height.
   */
  onLayout?: (event: LayoutChangeEvent) => void;
};

/** A row of buttons over a sheet's lower end; what scrolls beneath it fades out. */
export function FooterBar({ children, veiled = true, onLayout }: Props) {
  // An inset of 34 gives 34 + 36 = 70 of padding; without an inset the minimum of 20 gives 56.
  const { bottom } = useSafeAreaInsets();
  return (
    <View onLayout={onLayout} style={[styles.bar, { paddingBottom: Math.max(bottom, 20) + 36 }]}>
      {veiled ? (
        <LinearGradient
          colors={['rgba(250,250,250,0)', 'rgba(250,250,250,0.8)', 'rgba(250,250,250,0.8)']}
          locations={[0, 0.176, 1]}
          style={styles.veil}
        />
      ) : null}
      {children}
    </View>
  );
}

/**
 * Touches beside the buttons go through to what lies beneath, as neither the bar nor the veil
 * takes them.
 */
const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    flexDirection: 'row',
    gap: 8,
    paddingTop: 24,
    paddingHorizontal: 16,
    pointerEvents: 'box-none',
  },
  veil: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
