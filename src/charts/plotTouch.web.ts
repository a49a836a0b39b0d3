import type { ViewStyle } from 'react-native';
import type { ScrubActivation } from './plotTouch';

const press = { userSelect: 'none', cursor: 'auto', touchAction: 'none' } as const;
const horizontal = { ...press, touchAction: 'pan-y' } as const;

/** Tells the browser which drags on the plot are not for scrolling the page. */
export function plotTouch(activation: ScrubActivation | null): ViewStyle | null {
  if (!activation) return null;
  return activation === 'press' ? press : horizontal;
}
