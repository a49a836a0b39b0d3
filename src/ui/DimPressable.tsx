/*
 * Wraps `InteractionPressable` with its feedback turned off and keeps a pressed state of its own.
 * With that feedback off the inner surface reports no press to a style function, so the press
 * events set the state here before they reach the caller.
 */
import { useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { InteractionPressable, type InteractionPressableProps } from './InteractionPressable';

/**
 * `feedback` and function styles are withheld, since both would compete with the dimming done
 * here.
 */
type Props = Omit<InteractionPressableProps, 'feedback' | 'style'> & {
  style?: StyleProp<ViewStyle>;
  pressedOpacity: number;
};

/** A pressable that only dims, to an opacity of its own, the moment it is pressed. */
export function DimPressable({ style, pressedOpacity, onPressIn, onPressOut, ...rest }: Props) {
  const [pressed, setPressed] = useState(false);
  return (
    <InteractionPressable
      {...rest}
      feedback="none"
      onPressIn={(event) => {
        setPressed(true);
        onPressIn?.(event);
      }}
      onPressOut={(event) => {
        setPressed(false);
        onPressOut?.(event);
      }}
      style={[style, pressed && { opacity: pressedOpacity }]}
    />
  );
}
