import { haptics } from '../platform/haptics';

/** Every press is reported; only one that changes the selection ticks. */
export function selectTab<Key extends string>(key: Key, value: Key, onChange: (key: Key) => void) {
  if (key !== value) haptics.selection();
  onChange(key);
}
