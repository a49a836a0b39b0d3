/*
 * A scrolling page whose header layer, offset and refresh handling come from `useHeaderRefresh`.
 * The scroll view, the refresh button and the status bar's blur share that one offset. Keyboard
 * handling, scrolling to a target and the blur are each optional. The caller may pass its own ref
 * or offset to steer or follow the page from outside.
 */
import { type ReactNode, type RefObject, useRef } from 'react';
import { Animated, Platform, type ScrollView, StyleSheet, View } from 'react-native';
import { KeyboardRoom } from './KeyboardRoom';
import { RefreshButton } from './pullToRefresh';
import { StatusBarBlur } from './StatusBarBlur';
import { type HeaderRefreshProps, useHeaderRefresh } from './useHeaderRefresh';
import { type ScrollTarget, useScrollTarget } from './useScrollTarget';
import { useTabScrollToTop } from './useTabScrollToTop';

type Props = HeaderRefreshProps & {
  paddingBottom?: number;
  children?: ReactNode;
  /** Left out: the home sky. Null: none. */
  background?: ReactNode;
  scrollY?: Animated.Value;
  statusBarBlur?: boolean;
  /**
   * Handed to `useHeaderRefresh` along with the offset; this component doesn't call it.
   */
  onScrollOffset?: (offset: number) => void;
  keyboardAware?: boolean;
  scrollTarget?: ScrollTarget | null;
  scrollRef?: RefObject<ScrollView | null>;
};

/**
 * `handled` lets a button in the page take its tap while the keyboard is open, instead of the tap
 * only closing the keyboard. The insets work on iOS alone; elsewhere `KeyboardRoom` is mounted for
 * them.
 */
const keyboardProps = {
  keyboardShouldPersistTaps: 'handled',
  automaticallyAdjustKeyboardInsets: true,
  keyboardDismissMode: 'interactive',
} as const;

/** A sky-headed page: its content scrolls over the header art, which holds still under a pull. */
export function HomeRefreshScrollView({
  width,
  refreshOffset,
  refreshing,
  onRefresh,
  paddingBottom,
  children,
  background,
  scrollY: givenScrollY,
  statusBarBlur = true,
  onScrollOffset,
  keyboardAware = false,
  scrollTarget,
  scrollRef,
}: Props) {
  const ownRef = useRef<ScrollView>(null);
  // The ref that the hooks below work on is the one attached to the view, whoever made it.
  const ref = scrollRef ?? ownRef;
  // `background` goes on without a default, because undefined and null mean different things.
  const { resting, scrollY, layer, scrollProps } = useHeaderRefresh(
    { width, refreshOffset, refreshing, onRefresh },
    { background, scrollY: givenScrollY, onScrollOffset },
  );
  const scrollsToTop = useTabScrollToTop(ref, 0);
  // The resting offset goes along with the target. Its props are spread before `scrollProps`, so
  // the header's win where both set the same one.
  const targetProps = useScrollTarget(ref, scrollTarget, resting);

  return (
    <View style={styles.root}>
      {layer}
      <RefreshButton
        refreshing={refreshing}
        onRefresh={onRefresh}
        room={paddingBottom}
        scrollY={scrollY}
      />
      <Animated.ScrollView
        ref={ref}
        alwaysBounceVertical
        showsVerticalScrollIndicator={false}
        scrollsToTop={scrollsToTop}
        contentContainerStyle={{ paddingBottom }}
        style={styles.fill}
        {...(keyboardAware ? keyboardProps : null)}
        {...targetProps}
        {...scrollProps}
      >
        {children}
      </Animated.ScrollView>
      {/* An iPhone's scroll view makes the room itself. */}
      {keyboardAware && Platform.OS !== 'ios' ? <KeyboardRoom /> : null}
      {statusBarBlur ? <StatusBarBlur scrollY={scrollY} restingOffset={resting} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  root: { flex: 1, overflow: 'hidden' },
  fill: { flex: 1 },
});
