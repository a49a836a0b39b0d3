import { useRef } from 'react';

/** The value of the moment when `isHeld` began, for as long as it lasts. */
export function useHeldWhile<T>(isHeld: boolean, value: T): T {
  const last = useRef(value);
  if (!isHeld) last.current = value;
  return last.current;
}
