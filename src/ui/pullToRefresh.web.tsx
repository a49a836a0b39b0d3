/*
 * Draws a round refresh button while the page is near its top. A listener on the page's scroll
 * value reduces each position to a yes or no, which decides whether the button is rendered at all;
 * `refreshing` then swaps its icon for a spinner and takes its press away.
 */
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { InteractionPressable } from './InteractionPressable';
import type { RefreshButtonProps } from './pullToRefresh';
import { Spinner } from './Spinner';
import { colors } from './theme';
import { withHaptic } from './withHaptic';

/**
 * In points, and not included: at 47 the button shows, at 48 it is gone.
 */
const TOP = 48;

/** Browsers have nothing to pull; `RefreshButton` stands in. */
export function refreshControl() {
  return undefined;
}

/**
 * The default room of 32 puts the button 16 above the bottom; a room of 20 would give 4, so the
 * floor of 12 holds.
 */
export function RefreshButton({ refreshing, onRefresh, room = 32, scrollY }: RefreshButtonProps) {
  // The listener hears only of changes, so until the first one the page counts as being at its
  // top.
  const [atTop, setAtTop] = useState(true);
  useEffect(() => {
    const id = scrollY.addListener(({ value }) => setAtTop(value < TOP));
    return () => scrollY.removeListener(id);
  }, [scrollY]);
  // Stands after the hooks, so that the listener lives on while the button is hidden and can bring
  // it back.
  if (!atTop) return null;
  return (
    <InteractionPressable
      accessibilityRole="button"
      accessibilityLabel="Refresh"
      accessibilityState={{ busy: refreshing }}
      onPress={refreshing ? undefined : withHaptic(onRefresh)}
      style={[styles.button, { bottom: Math.max(12, room - 16) }]}
    >
      {refreshing ? (
        <Spinner size={18} color={colors.textHigh} />
      ) : (
        <Svg width={18} height={18} viewBox="0 0 18 18" fill="none">
          <Path
            d="M15 9a6 6 0 1 1-1.8-4.3M15 2.6v3.2h-3.2"
            stroke={colors.textHigh}
            strokeWidth={1.6}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        </Svg>
      )}
    </InteractionPressable>
  );
}

const styles = StyleSheet.create({
  button: {
    // First for the Tab key, yet over the content and centred over the tab bar's round button.
    zIndex: 1,
    position: 'absolute',
    right: 26,
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.alphaWhite83,
    boxShadow: '0 4px 14px rgba(0,27,41,0.10)',
  },
});
