/*
 * Feeds the story row from the story authors, the viewer's id and the viewer's photo. The viewer's
 * own story comes first, then the cell for adding one, then the other authors in the order they
 * were read.
 */
import { router } from 'expo-router';
import { useEffect } from 'react';
import { useOwnAccount, useViewerId } from '../people/ownAccount';
import { nameOf } from '../people/personName';
import type { StoryAuthor } from '../server/records/people';
import { Image } from '../ui/Image';
import { useReading } from '../ui/useReading';
import { storyRow } from './readings';
import { StoryRow, type StoryRowEntry } from './StoryRow';

const PREFETCHED = 8;

const openStories = (author: string) => router.push({ pathname: '/stories', params: { author } });

/** The viewer's own stories, the way to add one, and what others tell. */
export function Stories() {
  const authors = useReading(storyRow, 'all').value;
  const viewerId = useViewerId();
  const photo = useOwnAccount().value?.profile.avatarUrl;
  // Fetches the first picture of each of the first eight authors ahead of time. An author without
  // one adds nothing, so fewer may be fetched. A failure is ignored, because this is only a head
  // start.
  useEffect(() => {
    const first = authors
      ?.slice(0, PREFETCHED)
      .flatMap(({ stories }) => stories[0]?.mediaUrl ?? []);
    if (first?.length) Image.prefetch(first).catch(() => {});
  }, [authors]);

  // A viewer without stories gets no cell of their own, and the filter below keeps them out of the
  // others too.
  const own = authors?.find(({ userId, stories }) => userId === viewerId && stories.length > 0);
  const entryOf = ({ userId, profile, allSeen }: StoryAuthor): StoryRowEntry => ({
    name: nameOf(profile, 'trader'),
    authorId: userId,
    artUri: profile?.avatarUrl,
    unseen: !allSeen,
    onPress: () => openStories(userId),
  });
  return (
    <StoryRow
      onAdd={() => router.push('/stories/create')}
      stories={[
        ...(own ? [{ ...entryOf(own), name: 'Your story', artUri: photo, own: true }] : []),
        { add: true, name: 'Add story' },
        ...(authors ?? []).filter(({ userId }) => userId !== viewerId).map(entryOf),
      ]}
    />
  );
}
