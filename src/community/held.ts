import { sameValue } from '../lib/sameValue';

/** What was read last, and what to say where nothing could be. */
export type Held<T> = { value: T | null; error: string | null };

export const NOT_READ: Held<never> = { value: null, error: null };

/** "anew" clears what is shown; "quiet" and "pull" keep it, and a failure then stays unsaid. */
export type Manner = 'anew' | 'quiet' | 'pull';

type Options<T> = {
  read: () => Promise<T>;
  failure?: string;
  /** Joins a reply to what is held, so that what hasn't changed isn't drawn again. */
  take?: (held: T | null, fresh: T) => T;
  show: (held: Held<T>) => void;
};

/** Something read again and again. A reply counts only until the next read begins. */
export function createHeld<T>({ read, failure = '', take = unchanged, show }: Options<T>) {
  let held: Held<T> = NOT_READ;
  let drop = () => {};
  let current: Promise<void> = Promise.resolve();

  function publish(next: Held<T>): void {
    held = next;
    show(next);
  }

  return {
    /** Comes to its end with the read, or when another takes its place. */
    load(manner: Manner = 'anew'): Promise<void> {
      drop();
      const isKept = manner === 'pull' || (manner === 'quiet' && held.value !== null);
      if (!isKept) publish(NOT_READ);
      current = new Promise((resolve) => {
        let isWanted = true;
        const end = () => {
          isWanted = false;
          resolve();
        };
        drop = end;
        read()
          .then(
            (fresh) => isWanted && publish({ value: take(held.value, fresh), error: null }),
            () => isWanted && held.value === null && publish({ value: null, error: failure }),
          )
          .finally(end);
      });
      return current;
    },
    settled: () => current,
    /** Something that the viewer did has changed it. */
    change(update: (value: T) => T): void {
      if (held.value !== null) publish({ ...held, value: update(held.value) });
    },
    close: () => drop(),
  };
}

export const unchanged = <T>(held: T | null, fresh: T): T =>
  held !== null && sameValue(held, fresh) ? held : fresh;
