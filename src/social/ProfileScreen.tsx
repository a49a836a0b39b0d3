/*
 * Shows somebody's public profile: a head over a sky background, a short description, and their
 * activity below. The profile comes from useProfilePage, and the parts that depend on it wait
 * until it is there. One animated scroll value drives the scroll view and both headers, the one
 * that scrolls and the one that is pinned. Pulling to refresh can also reload the activity,
 * through a ref that the activity list fills while it is mounted.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { activityPages } from '../people/feed/activityFeed';
import { ModeratedContent } from '../people/ModeratedContent';
import { personTarget, useModerationSlot } from '../people/moderationSlot';
import type { PublicProfile } from '../server/records/people';
import { useIsSignedIn } from '../session/signedIn';
import { goBackOr } from '../ui/goBack';
import { HomeRefreshScrollView } from '../ui/HomeRefreshScrollView';
import { Notice } from '../ui/Notice';
import { PinnedPageHeader } from '../ui/PinnedPageHeader';
import { usePageWidth } from '../ui/pageWidth';
import { ScrollingPageHeader } from '../ui/ScrollingPageHeader';
import { TabBar, useTabBarClearance } from '../ui/TabBar';
import { colors, textStyles } from '../ui/theme';
import { homeRefreshRestingOffset } from '../ui/useHeaderRefresh';
import { BlockedNotice } from './BlockedNotice';
import { ProfileActivity } from './ProfileActivity';
import { PublicProfileBackground } from './PublicProfileBackground';
import { PublicProfileHero } from './PublicProfileHero';
import { tradingCaption } from './profileText';
import { useProfilePage } from './useProfilePage';
import { useViewerKey } from './useViewerKey';

const back = () => goBackOr('/profile');

export function ProfileScreen() {
  // A changed viewer key mounts a new ProfileView, so that the measured head height, the scroll
  // value and the refresh ref of one profile do not carry over to the next.
  const { handle = '' } = useLocalSearchParams<{ handle: string }>();
  return (
    <View style={styles.page}>
      <ProfileView key={useViewerKey(handle)} handle={handle} />
      <TabBar />
    </View>
  );
}

function ProfileView({ handle }: { handle: string }) {
  // Filled by ProfileActivity while it is mounted and null otherwise. It is read at the moment of
  // the call, so the function below finds the newest refresh, or resolves at once when there is no
  // list.
  const refreshActivity = useRef<(() => Promise<void>) | null>(null);
  const page = useProfilePage(handle, async () => refreshActivity.current?.());
  const { profile, isPrivate, message, refreshing, refresh } = page;
  const isSignedIn = useIsSignedIn();
  // Starts on the activity before the profile has arrived. The list itself mounts only after that,
  // so without this the two reads would run one after the other.
  useEffect(() => {
    if (isSignedIn) activityPages.readAhead({ profileHandle: handle });
  }, [isSignedIn, handle]);

  const width = usePageWidth();
  const { top } = useSafeAreaInsets();
  const restingOffset = homeRefreshRestingOffset(top);
  // Starts at the resting offset and not at zero, so that the headers are drawn in their
  // unscrolled state before the first scroll event.
  const [scrollY] = useState(() => new Animated.Value(restingOffset));
  // Zero until the head has been laid out. The background takes this height, so it grows with the
  // head when the hero appears in it.
  const [headHeight, setHeadHeight] = useState(0);
  const { Menu } = useModerationSlot();

  // Spread into both headers, so that title, back button, menu and scroll position agree as one
  // gives way to the other. The menu needs a user to point at, so it waits for the profile.
  const header = {
    title: 'Profile details',
    onBack: back,
    scrollY,
    restingOffset,
    right: profile ? <Menu target={personTarget(profile.userId, profile)} /> : null,
  };
  // With a profile on hand this stands above it and the old content stays readable. Without one it
  // takes the place of the content, ahead of the private notice and the loading text.
  const failure = message ? (
    <Notice title={message} action={{ label: 'Retry', onPress: refresh }} urgent />
  ) : null;
  return (
    <>
      <HomeRefreshScrollView
        width={width}
        refreshOffset={top}
        refreshing={refreshing}
        onRefresh={refresh}
        paddingBottom={useTabBarClearance()}
        scrollY={scrollY}
        statusBarBlur={false}
        background={
          profile ? (
            <ModeratedContent authorId={profile.userId}>
              <PublicProfileBackground width={width} height={headHeight} />
            </ModeratedContent>
          ) : null
        }
      >
        <View onLayout={({ nativeEvent }) => setHeadHeight(nativeEvent.layout.height)}>
          <ScrollingPageHeader {...header} />
          {profile ? (
            <ModeratedContent authorId={profile.userId}>
              <PublicProfileHero
                profile={profile}
                follows={page.follows}
                busy={page.busy}
                own={page.isOwn}
                onFollow={page.toggleFollow}
                onOpenFollowers={followersOpener(profile)}
              />
            </ModeratedContent>
          ) : null}
        </View>
        <View style={styles.content}>
          {profile ? (
            <ModeratedContent authorId={profile.userId} fallback={<BlockedNotice />}>
              {failure}
              <About profile={profile} />
              {profile.handle ? (
                <ProfileActivity handle={handle} refreshRef={refreshActivity} />
              ) : null}
            </ModeratedContent>
          ) : (
            (failure ??
            (isPrivate ? (
              <Notice title="Private profile" />
            ) : (
              <Text style={styles.caption}>Loading profile…</Text>
            )))
          )}
        </View>
      </HomeRefreshScrollView>
      <PinnedPageHeader {...header} />
    </>
  );
}

/**
 * A profile without a handle gives undefined, and the hero then draws its follower count as plain
 * text and not as a button. The handle is encoded so that a character such as a slash stays within
 * one path segment.
 */
const followersOpener = ({ handle }: PublicProfile) =>
  handle ? () => router.push(`/followers/${encodeURIComponent(handle)}`) : undefined;

function About({ profile }: { profile: PublicProfile }) {
  const { displayName, handle, bio } = profile;
  // False when the display name merely repeats the handle, so the name line is left out: "ann"
  // with handle "ann" shows none, while "Ann Lee" does. The comparison is exact, so "Ann" is shown
  // too.
  const name = displayName !== handle && displayName;
  const caption = tradingCaption(profile);
  return (
    <>
      {name || bio ? (
        <View>
          {name ? <Text style={styles.name}>{name}</Text> : null}
          {bio ? <Text style={styles.bio}>{bio}</Text> : null}
        </View>
      ) : null}
      {caption ? <Text style={styles.caption}>{caption}</Text> : null}
    </>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  content: { padding: 12, paddingTop: 20, gap: 16 },
  name: { paddingHorizontal: 4, ...textStyles.bodyStrong, color: colors.textHigh },
  bio: { paddingHorizontal: 4, ...textStyles.body, color: colors.slate600 },
  caption: { ...textStyles.caption, textAlign: 'center', color: colors.textMid },
});
