import { useLayoutEffect, useRef } from 'react';
import { monotonicNow } from '../platform/monotonic';
import { holdScripts } from './browserPress';

/** No eye reads in less. */
const READING_MS = 300;

/** Whether the work of the button with this id has only just come; empty for one that moves no money. */
export function useUnseen(id: string, work: string): () => boolean {
  const since = useRef(Number.NEGATIVE_INFINITY);
  useLayoutEffect(() => {
    if (!work) return;
    since.current = monotonicNow();
    return holdScripts(id, READING_MS);
  }, [id, work]);
  return () => work !== '' && monotonicNow() - since.current < READING_MS;
}
