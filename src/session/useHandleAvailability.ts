/*
 * Turns the typed username into a state with a text to show. Short or badly formed names are
 * settled on the device; the rest go to the server once the text has stood still for 400 ms.
 * handleRefusal maps the error codes of a refused save to the same states, which fit the setter
 * the hook returns.
 */
import { useEffect, useState } from 'react';
import { own } from '../lib/record';
import { ApiError } from '../server/apiError';
import { checkHandle } from '../server/endpoints/accounts';
import { HANDLE_FORMAT_HINT, isValidHandleFormat } from './handleRule';

export type Availability = 'idle' | 'checking' | 'free' | 'taken' | 'invalid' | 'blocked';

export const HANDLE_STATUS: Readonly<Record<Availability, string>> = {
  idle: ' ',
  checking: ' ',
  free: '✓ Available',
  taken: 'That username is taken.',
  blocked: 'That username isn’t allowed. Try another.',
  invalid: HANDLE_FORMAT_HINT,
};

export const isRefusedHandle = (availability: Availability): boolean =>
  ['taken', 'blocked', 'invalid'].includes(availability);

const REFUSALS: Readonly<Record<string, Availability>> = {
  HANDLE_TAKEN: 'taken',
  VALIDATION_FAILED: 'invalid',
  CONTENT_NOT_ALLOWED: 'blocked',
};

/** What a refused save tells of the username; undefined when it was refused for something else. */
export const handleRefusal = (error: unknown): Availability | undefined =>
  error instanceof ApiError ? own(REFUSALS, error.code) : undefined;

const CHECK_AFTER_MS = 400;

async function askAvailability(handle: string): Promise<Availability> {
  try {
    const { available, reason } = await checkHandle(handle);
    if (available) return 'free';
    if (reason === 'INVALID_FORMAT') return 'invalid';
    // Any other reason for a name that can't be had counts as taken.
    return reason === 'NOT_ALLOWED' ? 'blocked' : 'taken';
  } catch {
    // A check that failed says nothing about the name, and idle is not among the refused states.
    return 'idle';
  }
}

/** Whether the username on screen can be had; a save that learns more may say so. */
export function useHandleAvailability(text: string) {
  const [availability, setAvailability] = useState<Availability>('idle');
  useEffect(() => {
    const handle = text.trim();
    // Measured after trimming: " ab " has 2 characters and stays idle, with no format hint yet.
    if (handle.length < 3) return setAvailability('idle');
    if (!isValidHandleFormat(handle)) return setAvailability('invalid');
    setAvailability('checking');
    // Clearing the timer can't call back a request already sent; this flag keeps its late answer
    // from overwriting the state of newer text.
    let wanted = true;
    const timer = setTimeout(async () => {
      const answer = await askAvailability(handle);
      if (wanted) setAvailability(answer);
    }, CHECK_AFTER_MS);
    return () => {
      wanted = false;
      clearTimeout(timer);
    };
  }, [text]);
  return [availability, setAvailability] as const;
}
