/*
 * Tells whether a typed username can be had, asking the server only after the local rules pass and
 * typing has paused. Each change of text cancels the check before it. The setter is returned too,
 * so a caller can overrule the answer until the text next changes.
 */
import { useEffect, useState } from 'react';
import { checkHandle } from '../server/endpoints/accounts';
import { isValidHandleFormat } from '../session/handleRule';

export type Availability = 'idle' | 'checking' | 'free' | 'taken' | 'invalid' | 'blocked';

const CHECK_AFTER_MS = 400;

async function askAvailability(handle: string): Promise<Availability> {
  try {
    const { available, reason } = await checkHandle(handle);
    if (available) return 'free';
    if (reason === 'INVALID_FORMAT') return 'invalid';
    return reason === 'NOT_ALLOWED' ? 'blocked' : 'taken';
  } catch {
    // A failed request says nothing about the name, so it must not show as taken.
    return 'idle';
  }
}

/** Whether the username on screen can be had; a save that learns more may say so. */
export function useHandleAvailability(text: string) {
  const [availability, setAvailability] = useState<Availability>('idle');
  useEffect(() => {
    const handle = text.trim();
    if (handle.length < 3) return setAvailability('idle');
    if (!isValidHandleFormat(handle)) return setAvailability('invalid');
    setAvailability('checking');
    let wanted = true;
    const timer = setTimeout(async () => {
      const answer = await askAvailability(handle);
      if (wanted) setAvailability(answer);
    }, CHECK_AFTER_MS);
    return () => {
      // Clearing the timer cannot stop a request already sent; this drops its late answer.
      wanted = false;
      clearTimeout(timer);
    };
  }, [text]);
  return [availability, setAvailability] as const;
}
