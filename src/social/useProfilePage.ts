/*
 * Turns the reading of one profile into what its page shows: the profile, one message at most, the
 * follow state and two actions. Doubts about a reading are kept as that reading's time, so they
 * lapse by themselves once a reading with another time arrives. The follow store has the last word
 * on the follower count and the button, except where the follow state is unknown.
 */
import { useState } from 'react';
import { follows, useFollow } from '../people/useFollows';
import { ApiError } from '../server/apiError';
import { useReading } from '../ui/useReading';
import { profileReading } from './profilePage';

const isNotFound = (error: unknown) => error instanceof ApiError && error.status === 404;

/** Somebody's public profile, and whether the viewer follows them. `readOthers` is part of a refresh. */
export function useProfilePage(handle: string, readOthers: () => Promise<unknown>) {
  const { value, error, readAt, busy, refreshing, again } = useReading(profileReading, handle);
  const [isReadingOthers, setReadingOthers] = useState(false);
  /** The readings, by their time, that a refresh or a refused follow has put in doubt. */
  const [refreshed, setRefreshed] = useState<number>();
  const [refused, setRefused] = useState<number>();

  const isPrivate = isNotFound(error);
  // An error beside an older profile hides it only after a refresh from that same reading. If it
  // was read at 5000 and `refresh` noted 5000, an error while `readAt` is still 5000 counts as a
  // failure.
  const hasFailed = error !== undefined && (value === undefined || refreshed === readAt);
  const loaded = isPrivate || hasFailed ? undefined : value;
  const isOwn = loaded?.viewerId === loaded?.profile.userId;
  const isRefused = refused === readAt;
  const { followers } = loaded?.profile ?? {};
  const served = { follows: loaded?.follows ?? false, followers, readAt };
  const follow = useFollow(loaded?.profile.userId ?? '', served);
  const isRefreshing = refreshing || isReadingOthers;

  // The order matters: work under way silences everything, and a failed load is told before any
  // doubt about following.
  function messageNow(): string | null {
    if (busy || isPrivate) return null;
    if (hasFailed) return 'This profile could not be loaded. Please try again.';
    if (isRefused) {
      return 'We could not confirm your following preference. Retry loading this profile before trying again.';
    }
    return loaded && !isOwn && loaded.follows === null
      ? 'Following status could not be loaded. Retry to update it.'
      : null;
  }

  return {
    profile: loaded && {
      ...loaded.profile,
      followers: loaded.follows === null ? followers : follow.followers,
    },
    isOwn,
    isPrivate: isPrivate && !busy,
    message: messageNow(),
    /** Null while unknown, and for the viewer's own profile. */
    follows: isRefused || !loaded || loaded.follows === null ? null : follow.confirmed,
    busy: follow.busy || isRefreshing,
    refreshing: isRefreshing,

    async refresh(): Promise<void> {
      if (isRefreshing || follow.busy) return;
      // Noted before reading again, so that an error from this refresh is matched to the reading
      // it began with.
      setRefreshed(readAt);
      setReadingOthers(true);
      again();
      // A failure of the other readings is dropped here, so the flag is still lowered.
      await readOthers().catch(() => {});
      setReadingOthers(false);
    },

    /** The button changes once the server has confirmed it. */
    async toggleFollow(): Promise<void> {
      if (!loaded || loaded.follows === null || isRefreshing) return;
      const { viewerId, profile } = loaded;
      // A result means that the follow was refused. `follows` is then null until the profile has
      // been read anew.
      if (await follows.toggle(viewerId, profile.userId, served)) setRefused(readAt);
    },
  };
}
