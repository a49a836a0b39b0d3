/*
 * Keeps the last copied text in state until its time is up; a failed copy changes nothing.
 */
import { useEffect, useRef, useState } from 'react';
import { copyText } from '../platform/clipboard';

/** Copies a text, and tells for a while which one it was. */
export function useCopied(shownMs: number) {
  const [copied, setCopied] = useState<string | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const copy = (value: string) => {
    copyText(value)
      .then(() => {
        // Otherwise the timer of an earlier copy would clear the newer one too soon.
        clearTimeout(timer.current);
        setCopied(value);
        timer.current = setTimeout(() => setCopied(null), shownMs);
      })
      .catch(() => undefined);
  };
  return { copied, copy };
}
