import { useSyncExternalStore } from 'react';
import { AccessibilityInfo } from 'react-native';
import { createListeners } from '../lib/listeners';

type ReduceMotion = boolean | null;

const changed = createListeners<ReduceMotion>();
let value: ReduceMotion = null;
let notices = 0;
let asking = false;
let system: { remove: () => void } | null = null;

function accept(next: boolean) {
  if (next === value) return;
  value = next;
  changed.emit(next);
}

function ask() {
  if (asking) return;
  asking = true;
  const seen = notices;
  AccessibilityInfo.isReduceMotionEnabled()
    .then((answer) => {
      // A notice that came while the system was thinking is newer than its answer.
      if (seen === notices) accept(answer);
    })
    .catch(() => {})
    .finally(() => {
      asking = false;
    });
}

function subscribe(onChange: () => void) {
  const remove = changed.add(onChange);
  system ??= AccessibilityInfo.addEventListener('reduceMotionChanged', (next) => {
    notices += 1;
    accept(next);
  });
  ask();
  return () => {
    remove();
    if (changed.size() > 0) return;
    system?.remove();
    system = null;
  };
}

const read = () => value;
const unknown = () => null;

/**
 * The system's reduce-motion setting, null until known. Continuous and interactive motion runs only
 * on exactly false; a one-off reveal runs unless it is true.
 */
export function useReduceMotion(): ReduceMotion {
  return useSyncExternalStore(subscribe, read, unknown);
}
