import { useEffect, useState } from 'react';

/** About as long as it takes to see that a figure is another one. */
const READING_MS = 1_000;

/**
 * For a button that moves money: its `job`, and whether that is still too new to have been read.
 * `figures` is what it would send, in the words of the screen; without any it moves nothing.
 * `read` has been seen before the button came.
 */
export function useReadFirst(label: string, figures?: string, read: string | null = null) {
  const job = figures === undefined ? label : `${label} ${figures}`;
  const shown = figures === undefined ? null : job;
  const [known, setKnown] = useState(read && `${label} ${read}`);
  useEffect(() => {
    if (known === shown) return;
    const timer = setTimeout(() => setKnown(shown), READING_MS);
    return () => clearTimeout(timer);
  }, [known, shown]);
  return { job, isNew: shown !== null && shown !== known };
}
