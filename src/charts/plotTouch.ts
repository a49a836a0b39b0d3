import type { ViewStyle } from 'react-native';

export type ScrubActivation = 'press' | 'horizontal';

/** A phone's scroll views ask before they take a touch; only browsers need to be told beforehand. */
export const plotTouch = (_activation: ScrubActivation | null): ViewStyle | null => null;
