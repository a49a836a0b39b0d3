/*
 * Loads the story feed for one opening of the viewer and shows a spinner, a failure page with a
 * retry, or the stories. Once the feed is there, Stories drops what has ended, judged by the
 * server's clock, and keeps that list in state along with the position to start from. StoryPlayer
 * takes over from that position. Without one, a page offers either the other stories or the way to
 * adding one.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { getStoryFeed } from '../../server/endpoints/stories';
import type { StoryAuthor } from '../../server/records/people';
import { serverNow } from '../../server/serverClock';
import { useSignedIn } from '../../session/signedIn';
import { Cta } from '../../ui/Cta';
import { goBackOr } from '../../ui/goBack';
import { IconButton } from '../../ui/IconButton';
import { murnAssets } from '../../ui/murnAssets';
import { createReading } from '../../ui/reading';
import { Spinner } from '../../ui/Spinner';
import { colors } from '../../ui/theme';
import { useReading } from '../../ui/useReading';
import { SkyPage } from '../SkyPage';
import { lasting, startPlaylist } from './playlist';
import { StoryPlayer } from './StoryPlayer';

/** Read at each opening: what was seen or posted since the last one has changed it. */
const storyFeed = createReading('stories', (_: { openedAt: number }) => getStoryFeed());

const close = () => goBackOr('/community');

/** Everybody's stories, from the author in the address on. */
export function StoryViewer() {
  const { author } = useLocalSearchParams<{ author?: string }>();
  const { version } = useSignedIn();
  const { top } = useSafeAreaInsets();
  // Set once per mount, so rendering again asks for the same reading, while a new opening asks for
  // a new one.
  const [openedAt] = useState(() => Date.now());
  const { value, error, busy, again } = useReading(storyFeed, { openedAt });
  // Stories reads its props just once, into state. The key makes it start over when the session's
  // version or the author in the address changes. A value also wins over an error.
  if (value) return <Stories key={`${version} ${author}`} told={value.authors} first={author} />;
  // During a retry the error may still be set; busy then brings back the spinner.
  if (error !== undefined && !busy) {
    return (
      <SkyPage
        urgent
        title="Stories couldn’t be loaded"
        text="Check your connection and try again."
        onClose={close}
      >
        <Cta label="Try again" onPress={again} />
      </SkyPage>
    );
  }
  return (
    <View style={styles.waiting}>
      <StatusBar style="light" />
      <View accessible accessibilityLabel="Loading stories">
        <Spinner size={32} color={colors.white} />
      </View>
      <IconButton
        icon={murnAssets.studioClose}
        accessibilityLabel="Close stories"
        size={44}
        iconSize={24}
        onPress={close}
        style={[styles.close, { top: top + 12 }]}
      />
    </View>
  );
}

type Props = { told: readonly StoryAuthor[]; first?: string };

/** What was there when it was opened: later news don't shuffle the stories under the viewer. */
function Stories({ told, first }: Props) {
  const [authors] = useState(() => lasting(told, serverNow()));
  // Null when nothing lasts, or when the author asked for has no story left.
  const [start, setStart] = useState(() => startPlaylist(authors, first));
  if (start) {
    return (
      <>
        <StatusBar style="light" />
        <StoryPlayer start={start} onClose={close} />
      </>
    );
  }
  // With authors left, startPlaylist without a user enters the first one, so the button leads to a
  // playlist.
  return authors.length > 0 ? (
    <SkyPage title="This story is over" text="Stories last for 24 hours." onClose={close}>
      <Cta label="Watch other stories" onPress={() => setStart(startPlaylist(authors))} />
    </SkyPage>
  ) : (
    <SkyPage
      title="No stories right now"
      text="Be the first to show what you’re up to."
      onClose={close}
    >
      <Cta label="Add a story" onPress={() => router.replace('/stories/create')} />
    </SkyPage>
  );
}

const styles = StyleSheet.create({
  waiting: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.black,
  },
  close: { position: 'absolute', right: 12 },
});
