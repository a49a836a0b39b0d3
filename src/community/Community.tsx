/*
 * Lays five pages side by side in a horizontal strip with tabs floating above it. The pager holds
 * the position: its page decides which tab is current, and its offset moves the underline and
 * fades the white fill while a finger drags. Tab presses and route parameters both go through the
 * pager's open. One community object, made once per mount, carries the shared choices to the
 * pages, ReadAhead and Sharing.
 */
import { useLocalSearchParams } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { guildList } from '../people/guilds/membership';
import { useSignedIn } from '../session/signedIn';
import { usePageWidth } from '../ui/pageWidth';
import { StatusBarBlur } from '../ui/StatusBarBlur';
import { colors } from '../ui/theme';
import { UnderlineTabs } from '../ui/UnderlineTabs';
import { createCommunity, PAGES, type PageKey } from './communityState';
import { DiscoverPage } from './DiscoverPage';
import { FollowingPage } from './FollowingPage';
import { GuildsPage } from './GuildsPage';
import { LeaderboardPage } from './LeaderboardPage';
import { Page } from './Page';
import { ChromeHeight, TABS_HEIGHT } from './PageShell';
import { ReadAhead } from './ReadAhead';
import { ReferralsPage } from './ReferralsPage';
import { Sharing } from './Sharing';
import { usePager } from './usePager';

/**
 * Gives -1 for a missing or unknown key, so callers have to guard against it.
 */
const placeOf = (key: string | undefined) => PAGES.findIndex((page) => page.key === key);

/** Of the white behind the tabs, page by page: a hero shows through. */
const FILL = [1, 0, 1, 1, 0];

/** What one person sees must never be shown to the next. */
export function Community() {
  // A new identity is a new key: React unmounts the old tree, and createCommunity runs again with
  // fresh state.
  return <CommunityOf key={useSignedIn().identity} />;
}

function CommunityOf() {
  const width = usePageWidth();
  const { top } = useSafeAreaInsets();
  const { tab, at } = useLocalSearchParams<{ tab?: string; at?: string }>();
  const [community] = useState(createCommunity);
  // An unknown tab starts on page 0, since -1 is raised to 0.
  const pager = usePager(PAGES.length, width, Math.max(0, placeOf(tab)));
  const { open } = pager;
  // A first guess until onLayout reports the measured height, so that pages have a value for their
  // first drawing.
  const [chromeHeight, setChromeHeight] = useState(top + TABS_HEIGHT);
  const [scrolls] = useState(() => ({
    leaderboard: new Animated.Value(0),
    referrals: new Animated.Value(0),
  }));

  // Starts with the parameters of the first render, which the pager has already used as its
  // starting page, so the effect does nothing on mount.
  const asked = useRef(`${tab} ${at}`);
  useEffect(() => {
    const before = asked.current;
    asked.current = `${tab} ${at}`;
    const place = placeOf(tab);
    // The effect also runs when only open changes; without this check the viewer would be thrown
    // back to the tab of the route. A new `at` with the same tab does count as a new request.
    if (asked.current === before || place < 0) return;
    open(place);
    if (at && tab === 'leaderboard') community.set({ boardWindow: 'This week' });
    if (at && tab === 'guilds') void guildList.expire();
  }, [tab, at, open, community]);

  const current = PAGES[pager.page]?.key ?? 'discover';
  // These are only elements: a page mounts once the pager's isMounted lets it into the strip.
  const pages: Record<PageKey, ReactNode> = {
    discover: <DiscoverPage community={community} isCurrent={current === 'discover'} />,
    leaderboard: <LeaderboardPage community={community} scrollY={scrolls.leaderboard} />,
    guilds: <GuildsPage community={community} />,
    following: <FollowingPage community={community} isCurrent={current === 'following'} />,
    referrals: <ReferralsPage community={community} scrollY={scrolls.referrals} />,
  };
  const places = PAGES.map((_, place) => place);
  // Offsets at which a page fills the view: with a width of 390 they are 0, 390, 780 and so on.
  // Interpolation pairs them by index with FILL, so a new page needs an entry there too.
  const stops = places.map((place) => place * width);

  return (
    <View style={styles.screen}>
      <ReadAhead community={community} current={current} />
      <ChromeHeight value={chromeHeight}>
        <Animated.ScrollView
          {...pager.stripProps}
          horizontal
          pagingEnabled
          bounces={false}
          overScrollMode="never"
          directionalLockEnabled
          keyboardShouldPersistTaps="handled"
          scrollsToTop={false}
          showsHorizontalScrollIndicator={false}
          scrollEventThrottle={16}
          style={styles.strip}
          contentContainerStyle={styles.pages}
        >
          {PAGES.map(({ key }, place) => (
            <Page key={key} width={width} isCurrent={key === current}>
              {pager.isMounted(place) ? pages[key] : null}
            </Page>
          ))}
        </Animated.ScrollView>
      </ChromeHeight>
      {current === 'leaderboard' || current === 'referrals' ? (
        <StatusBarBlur
          key={current}
          scrollY={scrolls[current]}
          extraHeight={Math.max(0, chromeHeight - top)}
        />
      ) : null}
      <View
        onLayout={({ nativeEvent }) => setChromeHeight(nativeEvent.layout.height)}
        style={styles.chrome}
      >
        <Animated.View
          style={[
            styles.fill,
            { opacity: pager.offset.interpolate({ inputRange: stops, outputRange: FILL }) },
          ]}
        />
        <View style={{ height: top }} />
        <UnderlineTabs
          scroll
          items={PAGES}
          value={current}
          onChange={(key) => open(placeOf(key))}
          progress={pager.offset.interpolate({ inputRange: stops, outputRange: places })}
        />
      </View>
      <Sharing community={community} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.white },
  strip: { flex: 1 },
  // Each page scrolls by itself.
  pages: { height: '100%' },
  chrome: { position: 'absolute', top: 0, left: 0, right: 0 },
  fill: { ...StyleSheet.absoluteFill, backgroundColor: colors.white },
});
