/*
 * Lays out two kinds of page: a flat one that starts below the tabs, and one whose hero reaches up
 * under them. Both hand their refresh props to a scroll view and leave room for the tab bar at the
 * bottom. The hero page also drives a scroll value owned by its caller, and derives from it the
 * pull that its hero's sky follows.
 */
import { createContext, type ReactNode, useContext, useEffect, useMemo } from 'react';
import { type Animated, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { SkyHold } from '../markets/HeroSky';
import { EdgeScrollView } from '../ui/EdgeScrollView';
import { HomeRefreshScrollView } from '../ui/HomeRefreshScrollView';
import { usePageWidth } from '../ui/pageWidth';
import { useTabBarClearance } from '../ui/TabBar';
import { colors } from '../ui/theme';
import { homeRefreshRestingOffset } from '../ui/useHeaderRefresh';
import { CommunityHeroSky, HERO_HEIGHT } from './HeroFrame';

/** Of the tabs over the pages, without the status bar. */
export const TABS_HEIGHT = 47;
const TOP_BAR = 44;

/** How far the tabs reach down over the pages. */
export const ChromeHeight = createContext(0);

type Props = { refreshing: boolean; onRefresh: () => void; children: ReactNode };

/**
 * Pads the content of both pages, and `pageWide` takes it back with a negative margin, so the two
 * must stay equal for a row to reach the edges.
 */
const SIDE = 16;
/** For a row that scrolls from one edge of the page to the other. */
export const pageWide = { marginHorizontal: -SIDE, flexGrow: 0 } as const;
export const pageInset = { paddingHorizontal: SIDE } as const;

export function FlatPage({ children, ...pull }: Props) {
  return (
    <View style={[styles.flat, { paddingTop: useContext(ChromeHeight) }]}>
      <EdgeScrollView
        {...pull}
        edgeColor={colors.white}
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        paddingBottom={useTabBarClearance()}
      >
        <View style={styles.content}>{children}</View>
      </EdgeScrollView>
    </View>
  );
}

export type HeroPlace = { topOffset: number; skyHold: SkyHold };

type HeroProps = Props & {
  scrollY: Animated.Value;
  /** The hero, which lies under the tabs. */
  hero: (place: HeroPlace) => ReactNode;
};

export function HeroPage({ scrollY, hero, children, ...pull }: HeroProps) {
  const width = usePageWidth();
  // With a top inset of 59 this is 59 + 44 + 47 = 150.
  const topOffset = useSafeAreaInsets().top + TOP_BAR + TABS_HEIGHT;
  const resting = homeRefreshRestingOffset(topOffset);
  // The value outlives this page, so it is put at rest both on arrival and on leaving. Otherwise
  // it would still hold the offset where the page was last scrolled.
  useEffect(() => {
    scrollY.setValue(resting);
    return () => scrollY.setValue(resting);
  }, [scrollY, resting]);
  // Zero at rest and when scrolled further up, because the right side is clamped. The left side
  // goes on at the same slope, so a pull of 30 beyond rest gives -30.
  const skyHold = useMemo(
    () =>
      scrollY.interpolate({
        inputRange: [resting - 1, resting],
        outputRange: [-1, 0],
        extrapolateRight: 'clamp',
      }),
    [scrollY, resting],
  );
  return (
    <HomeRefreshScrollView
      {...pull}
      width={width}
      refreshOffset={topOffset}
      paddingBottom={useTabBarClearance()}
      scrollY={scrollY}
      statusBarBlur={false}
      background={<CommunityHeroSky height={topOffset + HERO_HEIGHT} />}
    >
      {hero({ topOffset, skyHold })}
      <View style={styles.content}>{children}</View>
    </HomeRefreshScrollView>
  );
}

const styles = StyleSheet.create({
  flat: { flex: 1 },
  content: { padding: SIDE, gap: 16 },
});
