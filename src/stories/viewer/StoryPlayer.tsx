/*
 * Plays stories full screen and turns touches into moves through the playlist. `useStoryPlayer`
 * holds the position, the picture's loading state and the progress; this component renders them
 * and reports back when the picture has loaded or failed and when a finger is down. Presses on two
 * zones step between stories, while a sideways swipe and a downward pull compete for the same
 * drag, to change author or to close. When nothing is shown it renders nothing.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useMemo, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ModeratedContent } from '../../people/ModeratedContent';
import { nameOf } from '../../people/personName';
import { announce } from '../../platform/announce';
import { ActionDialog } from '../../ui/ActionDialog';
import { ignoreClick } from '../../ui/browserPress';
import { Image } from '../../ui/Image';
import { Notice } from '../../ui/Notice';
import { Pressable } from '../../ui/Pressable';
import { Spinner } from '../../ui/Spinner';
import { colors } from '../../ui/theme';
import { useDragToClose } from '../../ui/useDragToClose';
import { useLatest } from '../../ui/useLatest';
import { useUpdateMotion } from '../../ui/useUpdateMotion';
import { useStageSize } from '../useStageSize';
import type { Playlist } from './playlist';
import { StoryHeader } from './StoryHeader';
import { StoryProgress } from './StoryProgress';
import { useStoryPlayer } from './useStoryPlayer';

/**
 * Points a sideways drag must cover by its end to change author: 30 does nothing, 60 does.
 */
const SWIPE = 40;
/**
 * How long a finger must rest before the header fades out of the way.
 */
const HOLD_MS = 200;

type Props = { start: Playlist; onClose: () => void };

/** Tap for the next one, hold to look longer, swipe for the next person, pull down to leave. */
export function StoryPlayer({ start, onClose }: Props) {
  const insets = useSafeAreaInsets();
  const stage = useStageSize();
  const player = useStoryPlayer(start, onClose);
  const [isHeld, setHeld] = useState(false);
  const { shown, place, picture, progress } = player;
  const { drag, gesture: pull } = useDragToClose({
    distance: 120,
    speed: 0.8,
    slop: 16,
    comeBack: 'glide',
    onClose: player.close,
  });
  const swipe = useAuthorSwipe(player.nextAuthor, player.previousAuthor);
  // The first of the two to activate cancels the other, so one drag can't both change the author
  // and close the player.
  const gesture = useMemo(() => Gesture.Race(pull, swipe), [pull, swipe]);
  // Keyed by author, so the fade and the growth from 0.94 to full size accompany a change of
  // person, not a step between stories of the same one.
  const arrival = useUpdateMotion(shown?.author.userId ?? null);

  // `place` counts from 0, so the first of three stories is spoken as "1 of 3".
  const spoken = shown
    ? `${player.isOwn ? 'Your story' : `Story of ${nameOf(shown.author.profile, 'trader')}`}, ${place + 1} of ${shown.author.stories.length}`
    : '';
  useEffect(() => announce(spoken), [spoken]);
  // Must stay below the hooks above: returning earlier would change how many run from one render
  // to the next.
  if (!shown) return null;
  const { author, story } = shown;

  // Shared by both zones. The player hears of a touch as soon as the finger lands, but the header
  // hides only after the hold time, so a quick tap doesn't make it flicker. Letting go undoes
  // both.
  const touch = {
    delayLongPress: HOLD_MS,
    onPressIn: () => player.setTouched(true),
    onLongPress: () => setHeld(true),
    onPressOut: () => {
      player.setTouched(false);
      setHeld(false);
    },
  };
  // The order of the layers matters: the zones lie over the picture and the failure notice, so a
  // tap there still moves on, and the header lies over the zones, so its buttons get their own
  // presses. The picture is keyed by story id, which mounts a fresh image for each story, with its
  // own load or error event. While the player is busy the stage takes no touches, but the dialog
  // sits outside it and still does.
  return (
    <View style={[styles.page, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
      <Image
        key={`behind-${story.id}`}
        source={{ uri: story.mediaUrl }}
        contentFit="cover"
        blurRadius={40}
        style={styles.behind}
      />
      <GestureDetector gesture={gesture}>
        <Animated.View
          style={[
            styles.stage,
            stage,
            player.isBusy && styles.untouchable,
            {
              opacity: arrival,
              transform: [
                { translateY: drag },
                { scale: arrival.interpolate({ inputRange: [0, 1], outputRange: [0.94, 1] }) },
              ],
            },
          ]}
        >
          <ModeratedContent authorId={author.userId}>
            <Image
              key={story.id}
              source={{ uri: story.mediaUrl }}
              contentFit="cover"
              accessible
              accessibilityRole="image"
              accessibilityLabel={spoken}
              onLoad={() => player.setPicture('shown')}
              onError={() => player.setPicture('failed')}
              style={styles.fill}
            />
          </ModeratedContent>
          {picture === 'failed' ? (
            <Notice
              fill
              title="This story couldn’t be loaded"
              text="Tap to see the next one."
              style={styles.notice}
            />
          ) : null}
          {picture === 'loading' || player.isBusy ? (
            <View style={styles.waiting}>
              <Spinner size={32} color={colors.white} />
            </View>
          ) : null}
          <View style={styles.zones}>
            <Pressable
              {...touch}
              accessibilityRole="button"
              accessibilityLabel="Previous story"
              onPress={player.previous}
              style={styles.previous}
            />
            <Pressable
              {...touch}
              accessibilityRole="button"
              accessibilityLabel="Next story"
              onPress={player.next}
              style={styles.next}
            />
          </View>
          <View style={[styles.top, isHeld && styles.hidden]}>
            <LinearGradient colors={['rgba(0,0,0,0.5)', 'transparent']} style={styles.shade} />
            <StoryProgress count={author.stories.length} current={place} progress={progress} />
            <StoryHeader
              author={author}
              story={story}
              viewerId={player.viewerId}
              isPaused={player.isPaused}
              onPause={player.setPaused}
              onDelete={player.askToDelete}
              onClose={player.close}
            />
          </View>
        </Animated.View>
      </GestureDetector>
      <ActionDialog dialog={player.dialog} onClose={player.closeDialog} />
    </View>
  );
}

/**
 * Builds the pan once and reads the callbacks through a ref, so new functions on a render don't
 * replace the gesture in the middle of a drag. It activates after 16 points sideways and fails
 * after 16 up or down, which leaves vertical drags to the pull. `runOnJS` is needed because the
 * handler calls ordinary JavaScript functions.
 */
function useAuthorSwipe(next: () => void, previous: () => void) {
  const latest = useLatest({ next, previous });
  return useMemo(
    () =>
      Gesture.Pan()
        .runOnJS(true)
        .activeOffsetX([-16, 16])
        .failOffsetY([-16, 16])
        .onEnd(({ translationX }, ended) => {
          // Comes before the checks, so it also runs for a swipe that is too short or was
          // cancelled.
          ignoreClick();
          if (!ended || Math.abs(translationX) < SWIPE) return;
          // A drag to the left has a negative translation: -60 goes to the next author, 60 to the
          // previous one.
          if (translationX < 0) latest.current.next();
          else latest.current.previous();
        }),
    [latest],
  );
}

/**
 * The zones split the width 1 to 2: of 360 points, 120 go back and 240 go on. `hidden` changes
 * opacity alone, so the header stays mounted during a hold. `shade` reaches 32 points below the
 * header to soften its edge and takes no touches.
 */
const styles = StyleSheet.create({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    backgroundColor: colors.black,
  },
  behind: { ...StyleSheet.absoluteFill, opacity: 0.55, transform: [{ scale: 1.5 }] },
  stage: { borderRadius: 20, overflow: 'hidden', backgroundColor: colors.alphaDark50 },
  fill: StyleSheet.absoluteFill,
  notice: { backgroundColor: colors.embedBlueBg },
  waiting: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  zones: { ...StyleSheet.absoluteFill, flexDirection: 'row' },
  untouchable: { pointerEvents: 'none' },
  previous: { flex: 1 },
  next: { flex: 2 },
  top: { position: 'absolute', top: 0, left: 0, right: 0, padding: 12, gap: 8 },
  hidden: { opacity: 0 },
  shade: { ...StyleSheet.absoluteFill, bottom: -32, pointerEvents: 'none' },
});
