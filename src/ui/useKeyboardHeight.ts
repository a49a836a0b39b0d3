import { useKeyboardState } from 'react-native-keyboard-controller';

/** 0 while the keyboard is away. To stay clear of it, draw a `KeyboardRoom`. */
export const useKeyboardHeight = (): number =>
  useKeyboardState(({ isVisible, height }) => (isVisible ? height : 0));

export const useKeyboardVisible = (): boolean => useKeyboardState(({ isVisible }) => isVisible);
