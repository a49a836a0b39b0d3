/*
 * A virtualised list over the header layer that `useHeaderRefresh` supplies. The hook's `scrollY`
 * links the list with the refresh button and the status bar's blur, and its `scrollProps` connect
 * the list to the hook. The layer is drawn before the list, so the items pass over it.
 */
import { useRef } from 'react';
import { Animated, type FlatListProps, StyleSheet, View } from 'react-native';
import { RefreshButton } from './pullToRefresh';
import { StatusBarBlur } from './StatusBarBlur';
import { type HeaderRefreshProps, useHeaderRefresh } from './useHeaderRefresh';
import { useTabScrollToTop } from './useTabScrollToTop';

/**
 * The props left out belong to the hook, whose `scrollProps` are spread last.
 */
type Props<Item> = HeaderRefreshProps &
  Omit<
    FlatListProps<Item>,
    | keyof HeaderRefreshProps
    | 'onScroll'
    | 'scrollEventThrottle'
    | 'refreshControl'
    | 'nestedScrollEnabled'
  > & { scrollY?: Animated.Value; statusBarBlur?: boolean };

/** The virtualised form of `HomeRefreshScrollView`, always over the home sky. */
export function HomeRefreshFlatList<Item>({
  width,
  refreshOffset,
  refreshing,
  onRefresh,
  scrollY: givenScrollY,
  statusBarBlur = true,
  style,
  ...list
}: Props<Item>) {
  const ref = useRef<Animated.FlatList<Item>>(null);
  // No `background` is passed, which leaves the hook to its default.
  const { resting, scrollY, layer, scrollProps } = useHeaderRefresh(
    { width, refreshOffset, refreshing, onRefresh },
    { scrollY: givenScrollY },
  );
  const scrollsToTop = useTabScrollToTop(ref);
  // The button needs the list's bottom padding as a number. Styles `[{ padding: 8 }, {
  // paddingBottom: 96 }]` give 96; `padding` alone or a percentage gives undefined. The empty
  // object stands in when there is no content style.
  const { paddingBottom } = StyleSheet.flatten(list.contentContainerStyle) ?? {};

  return (
    <View style={styles.root}>
      {layer}
      <RefreshButton
        refreshing={refreshing}
        onRefresh={onRefresh}
        room={typeof paddingBottom === 'number' ? paddingBottom : undefined}
        scrollY={scrollY}
      />
      <Animated.FlatList<Item>
        alwaysBounceVertical
        showsVerticalScrollIndicator={false}
        // The library's types take every item for an animated value.
        {...(list as Animated.AnimatedProps<FlatListProps<Item>>)}
        ref={ref}
        scrollsToTop={scrollsToTop}
        style={[styles.fill, style]}
        {...scrollProps}
      />
      {statusBarBlur ? <StatusBarBlur scrollY={scrollY} restingOffset={resting} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  root: { flex: 1, overflow: 'hidden' },
  fill: { flex: 1 },
});
