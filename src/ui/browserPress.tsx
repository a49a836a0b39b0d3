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

/** A scroll view's `keyboardDismissMode`. */
export const dismissOnDrag = 'on-drag';

/** Styles a scroll view: the Tab key and a growing field keep clear of a footer over its lower end. */
export const clearOfFooter = (_height: number): object | null => null;

export const ignoreClick = () => {};

/** For one of many in a row: the Tab key stops at one of them, and `steppedByKey` goes on. */
export const tabStop = (_isStop: boolean): object | null => null;

export const steppedByKey = (_step: (by: 1 | -1) => void): object | null => null;

/** For a control that is dragged: Enter and Space do the same. */
export const pressedByKey = (_press: () => void): object | null => null;
