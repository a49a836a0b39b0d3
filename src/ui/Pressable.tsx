import { type Ref, useId, useRef } from 'react';
import {
  // biome-ignore lint/style/noRestrictedImports: the one place that hears taps.
  Pressable as NativePressable,
  type PressableProps as NativeProps,
  type View,
} from 'react-native';
import { type Tap, taps } from '../platform/taps';

export type PressableProps = NativeProps & {
  /**
   * What it does, where it stays while its work changes: neither a second tap nor a press that
   * began before is for the new work.
   */
  job?: string;
  ref?: Ref<View>;
};

/** What every control is made of. It leaves out taps that were meant for something else. */
export function Pressable({ job = '', onPress, onLongPress, onPressIn, ...rest }: PressableProps) {
  const id = useId();
  // What does nothing yet has another job once it does something.
  const thing = `${id} ${onPress ? job : 'none'}`;
  // Screen readers and keys press without one.
  const tap = useRef<(Tap & { thing: string }) | null>(null);
  const isMeant = () => !tap.current || (tap.current.isMeant && tap.current.thing === thing);
  return (
    <NativePressable
      {...rest}
      android_disableSound={!onPress}
      onPressIn={(event) => {
        tap.current = { ...taps.begin(thing, event.nativeEvent), thing };
        if (isMeant()) onPressIn?.(event);
      }}
      onLongPress={onLongPress && ((event) => isMeant() && onLongPress(event))}
      onPress={(event) => {
        const meant = isMeant();
        // A browser's Enter comes as a bare key event.
        tap.current?.end(event.nativeEvent?.timestamp);
        tap.current = null;
        if (meant) onPress?.(event);
      }}
    />
  );
}
