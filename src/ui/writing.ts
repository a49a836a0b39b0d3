import { useEffect, useMemo } from 'react';
import { useSignedIn } from '../session/signedIn';

/** What people write in places of one kind, such as the comments under posts. */
export const createWriting = <Writing>(
  begin: (place: string) => Writing,
  isUnsent: (writing: Writing) => boolean,
) => ({ begin, isUnsent, left: new Map<string, Writing>() });

/**
 * What the person signed in writes in a place. While it is on its way, or couldn't be sent, it
 * outlives its screen, and is there again for as long as the app runs.
 */
export function useWriting<Writing>(
  { begin, isUnsent, left }: ReturnType<typeof createWriting<Writing>>,
  place: string,
): Writing {
  const { identity } = useSignedIn();
  const key = JSON.stringify([identity, place]);
  const writing = useMemo(() => left.get(key) ?? begin(place), [left, key, begin, place]);
  useEffect(
    () => () => {
      if (isUnsent(writing)) left.set(key, writing);
      else left.delete(key);
    },
    [left, key, isUnsent, writing],
  );
  return writing;
}
