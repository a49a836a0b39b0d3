import { useEffect, useMemo } from 'react';
import { useSignedIn } from '../session/signedIn';

/** What people write in places of one kind, such as the comments under posts. */
export const createWriting = <Writing>(
  begin: (place: string) => Writing,
  isUnsent: (writing: Writing) => boolean,
) => ({ begin, isUnsent, held: new Map<string, { writing: Writing; screens: number }>() });

/**
 * What the person signed in writes in a place, the same on every screen that shows the place. While
 * it is on its way, or couldn't be sent, it outlives them, and is there again for as long as the
 * app runs.
 */
export function useWriting<Writing>(
  { begin, isUnsent, held }: ReturnType<typeof createWriting<Writing>>,
  place: string,
): Writing {
  const { identity } = useSignedIn();
  const key = JSON.stringify([identity, place]);
  const own = useMemo(
    () => held.get(key) ?? { writing: begin(place), screens: 0 },
    [held, key, begin, place],
  );
  useEffect(() => {
    held.set(key, own);
    own.screens += 1;
    return () => {
      own.screens -= 1;
      if (own.screens === 0 && !isUnsent(own.writing)) held.delete(key);
    };
  }, [held, key, isUnsent, own]);
  return own.writing;
}
