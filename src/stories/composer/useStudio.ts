/*
 * Holds the state of a story in the making and takes it through sharing. `share` moves `progress`
 * from making to sharing, has the publisher render and send the picture, and ends in shared or
 * back in making with a failure text. Giving up returns to making at once, so an older attempt may
 * still finish later and must recognise that it is no longer wanted.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';
import type { View } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import { announce } from '../../platform/announce';
import { haptics } from '../../platform/haptics';
import { pictureOf } from '../../platform/viewImage';
import { ApiError } from '../../server/apiError';
import { getMe } from '../../server/endpoints/accounts';
import { getStoryFeed, postStory, signStoryUpload } from '../../server/endpoints/stories';
import { sendPicture } from '../../server/endpoints/uploads';
import { socialRefusal } from '../../server/failures';
import { STORY_PICTURE } from '../useStageSize';
import { FIRST_SPOT } from './CaptionView';
import type { Caption } from './captionLooks';
import type { Size } from './framing';
import { createPublisher } from './publisher';
import { useFraming } from './useFraming';

const SHARED_MS = 1_100;

function failureText(error: unknown): string {
  const isOff = error instanceof ApiError && error.status === 501;
  return (
    socialRefusal(error) ??
    (isOff
      ? 'Stories can’t be shared right now. Try again later.'
      : 'Your story wasn’t shared. It’s all still here: try again.')
  );
}

export type Photo = Size & { uri: string };

/** What is made of a photo, until it is shared. */
export function useStudio(photo: Photo, stage: Size, onShared: () => void) {
  const picture = useRef<View>(null);
  const framing = useFraming(photo, stage);
  const spot = useSharedValue(FIRST_SPOT);
  const [caption, setCaption] = useState<Caption>({ text: '', look: 'Paper' });
  const [isWriting, setWriting] = useState(false);
  const [progress, setProgress] = useState<'making' | 'sharing' | 'shared'>('making');
  const [failure, setFailure] = useState<string | null>(null);
  /** It was given up, and is there all the same. */
  const [isTooLate, setTooLate] = useState(false);
  // Created once per mounted screen, because the publisher remembers what it has sent. A new one
  // on each render would upload the picture again on a retry.
  const [publish] = useState(() =>
    createPublisher({ getMe, signStoryUpload, sendPicture, postStory, getStoryFeed }),
  );

  // Whoever was elsewhere meanwhile sees it on coming back.
  useFocusEffect(
    useCallback(() => {
      // The timer runs while the screen has focus: losing focus clears it, and coming back starts
      // the full wait again.
      if (progress !== 'shared') return;
      const timer = setTimeout(onShared, SHARED_MS);
      return () => clearTimeout(timer);
    }, [progress, onShared]),
  );

  const sharing = useRef<AbortController>(null);
  async function share() {
    if (progress !== 'making') return;
    const own = new AbortController();
    sharing.current = own;
    setProgress('sharing');
    setFailure(null);
    setTooLate(false);
    try {
      // Has to contain whatever changes the look of the picture, because the publisher reuses the
      // uploaded one as long as this string stays the same.
      const design = JSON.stringify([photo.uri, framing.frame.get(), caption, spot.get()]);
      await publish(design, () => pictureOf(picture, STORY_PICTURE, 'jpg'), own.signal);
      // After giving up and sharing again, a newer controller stands here, and the older attempt
      // must not touch its state.
      if (sharing.current !== own) return;
      // Whoever gave it up is making something else of it by now, and isn't led away.
      if (own.signal.aborted) {
        setTooLate(true);
        return;
      }
      haptics.success();
      announce('Your story is shared');
      setProgress('shared');
    } catch (error) {
      // `giveUp` has already gone back to making, so the error of an abandoned attempt isn't
      // shown.
      if (own.signal.aborted) return;
      haptics.error();
      setFailure(failureText(error));
      setProgress('making');
    }
  }

  return {
    picture,
    framing,
    spot,
    caption,
    isWriting,
    write: () => setWriting(true),
    finishWriting(written: Caption) {
      setCaption(written);
      setWriting(false);
    },
    progress,
    failure,
    isTooLate,
    share,
    giveUp() {
      sharing.current?.abort();
      setProgress('making');
    },
  };
}
