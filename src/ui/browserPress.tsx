import type { AccessibilityRole, AccessibilityState, PressableProps } from 'react-native';

export type Press = {
  role: AccessibilityRole | undefined;
  inert: boolean;
  state: AccessibilityState;
};

/** What a pressable needs only in a browser; native platforms have all of it built in. */
export const browserProps = (_press: Press): object | null => null;

export const isKeyboardFocus = (_event: unknown): boolean => true;

/** Has scripts wait until a button can be pressed. */
export const holdScripts = (_id: string, _ms: number): (() => void) | undefined => undefined;

export const TouchMargin = (_props: { hitSlop: PressableProps['hitSlop'] }) => null;

export const ignoreClick = () => {};

/** For a control that is dragged: Enter does the same. */
export const pressedByKey = (_press: () => void): object | null => null;
