/*
 * Holds the state behind the story player: the current position in the playlist, whether its
 * picture has loaded, and what makes it pause. Moves go through turnTo, whether they come from the
 * clock, a press, a deletion or a block, and a move to null closes the player. The clock runs
 * while the picture is shown and nothing holds it. A shown picture also marks its story as viewed.
 */
import { useContext, useEffect, useRef, useState } from 'react';
import { useLivePriceFocus } from '../../live/useLivePriceFocus';
import { ModerationContext, useModerationState } from '../../moderation/useModeration';
import { useModerationSlot } from '../../people/moderationSlot';
import { isScreenReaderOn } from '../../platform/screenReader';
import { ApiError } from '../../server/apiError';
import { deleteStory, markStoryViewed } from '../../server/endpoints/stories';
import type { DialogAction } from '../../ui/ActionDialog';
import { Image } from '../../ui/Image';
import { useSaving } from '../../ui/useSaving';
import {
  nextAuthor,
  nextStory,
  type Playlist,
  previousAuthor,
  previousStory,
  shownIn,
  upcoming,
  withoutAuthor,
  withoutStory,
} from './playlist';
import { useStoryClock } from './useStoryClock';

const PREFETCHED = 2;

/**
 * A 404 on deletion means that the story no longer exists, which is as good as having deleted it.
 */
const isGone = (error: unknown) => error instanceof ApiError && error.status === 404;

/** Plays the list to its end, and keeps what has been seen. */
export function useStoryPlayer(start: Playlist, onOver: () => void) {
  const moderation = useContext(ModerationContext);
  const viewerId = useModerationState(moderation, (state) => state.viewerId);
  const { isBlocked } = useModerationSlot();
  const isPresent = useLivePriceFocus();
  const [list, setList] = useState(start);
  const [picture, setPicture] = useState<'loading' | 'shown' | 'failed'>('loading');
  const [isTouched, setTouched] = useState(false);
  const [isPaused, setPaused] = useState(false);
  const [deletion, setDeletion] = useState<'asked' | 'failed' | null>(null);
  const { saving: isDeleting, save } = useSaving();
  // Ids already reported as viewed, so that going back to a story doesn't report it again.
  const seen = useRef(new Set<string>());
  // Turns false on closing or unmounting, whichever comes first; the effect sets it again if React
  // runs the effects anew.
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);

  const shown = shownIn(list);
  const storyId = shown?.story.id;
  const authorId = shown?.author.userId;
  // Without the first check, a missing author and a missing viewer would be equal, both undefined.
  const isOwn = authorId !== undefined && authorId === viewerId;
  // One that was left open on another screen waits there.
  const [leftOpen] = useState(() => moderation?.getState().target ?? null);
  const isMenuOpen = useModerationState(
    moderation,
    ({ target }) => target !== null && target !== leftOpen && target.authorId === authorId,
  );

  /** Once: a second press while the screen fades would close the one below it. */
  const close = () => {
    if (!isOpen.current) return;
    isOpen.current = false;
    onOver();
  };
  // The picture goes back to loading just for another story. Going back from the very first story
  // gives the same id in a new list object: the picture stays shown, and the clock still begins
  // anew.
  const turnTo = (next: Playlist | null) => {
    if (!next) return close();
    if (shownIn(next)?.story.id !== storyId) setPicture('loading');
    setList(next);
  };
  const runs =
    picture === 'shown' &&
    isPresent &&
    !isTouched &&
    !isPaused &&
    !isMenuOpen &&
    !deletion &&
    !isDeleting;
  // The list object is the turn, so each setList with a new object restarts the progress.
  const progress = useStoryClock(list, runs, () => turnTo(nextStory(list)));

  // Whoever listens needs time of their own.
  useEffect(() => {
    isScreenReaderOn().then(
      (isOn) => isOn && setPaused(true),
      () => {},
    );
  }, []);

  useEffect(() => {
    const next = upcoming(list, PREFETCHED);
    // Fetching ahead is a head start and no more, so a failure is ignored.
    if (next.length > 0) Image.prefetch(next).catch(() => {});
  }, [list]);

  useEffect(() => {
    if (picture !== 'shown' || !storyId || seen.current.has(storyId)) return;
    seen.current.add(storyId);
    // Forgetting the id lets a later showing of the story report it again.
    markStoryViewed(storyId).catch(() => seen.current.delete(storyId));
  }, [picture, storyId]);

  const isUnwanted = authorId !== undefined && isBlocked(authorId);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a block takes the author away.
  useEffect(() => {
    // Waits until the menu is closed and the screen is present. With authorId among the
    // dependencies, the author who moves up is checked as well.
    if (isUnwanted && !isMenuOpen && isPresent) turnTo(withoutAuthor(list));
  }, [authorId, isUnwanted, isMenuOpen, isPresent]);

  // The request hands back the step to take next: the failure dialog, or turning to the list
  // without the story. The clock stands still during a deletion, so it can't move the list on
  // meanwhile.
  const remove = () =>
    save(async () => {
      if (!viewerId || !storyId) return;
      try {
        await deleteStory(viewerId, storyId);
      } catch (error) {
        if (!isGone(error)) return () => setDeletion('failed');
      }
      return () => turnTo(withoutStory(list));
    });

  const keep: DialogAction = { label: 'Keep it' };
  const dialogs = {
    asked: {
      title: 'Delete this story?',
      message: 'Nobody will be able to watch it any more.',
      actions: [{ label: 'Delete', tone: 'destructive', onPress: remove }, keep],
    },
    failed: {
      title: 'Your story is still there',
      message: 'It couldn’t be deleted. Check your connection and try again.',
      actions: [{ label: 'Try again', tone: 'primary', onPress: remove }, keep],
    },
  } as const;

  return {
    shown,
    place: list.story,
    isOwn,
    viewerId,
    progress,
    picture,
    setPicture,
    isPaused,
    setPaused,
    setTouched,
    isBusy: isDeleting,
    dialog: deletion && dialogs[deletion],
    closeDialog: () => setDeletion(null),
    close,
    askToDelete: () => setDeletion('asked'),
    next: () => turnTo(nextStory(list)),
    previous: () => turnTo(previousStory(list)),
    nextAuthor: () => turnTo(nextAuthor(list)),
    previousAuthor: () => turnTo(previousAuthor(list)),
  };
}
