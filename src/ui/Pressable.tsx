import { type Ref, useId, useRef } from 'react';
import {
  type GestureResponderEvent,
  // biome-ignore lint/style/noRestrictedImports: the one place that hears taps.
  Pressable as NativePressable,
  type PressableProps as NativeProps,
  type View,
} from 'react-native';
import { type Tap, taps } from '../platform/taps';
import { useUnseen } from './useUnseen';

export type PressableProps = NativeProps & {
  /**
   * What it does, where it stays while its work changes: neither a second tap nor a press that
   * began before is for the new work.
   */
  job?: string;
  /** Where it moves money: what would be sent. */
  figures?: string;
  ref?: Ref<View>;
};

/** Screen readers, switches, keys and tests press without a touch; a browser's Enter is a bare event. */
const isTouch = (event?: Partial<GestureResponderEvent>) =>
  Boolean(event?.nativeEvent?.pageX || event?.nativeEvent?.pageY);

/** What every control is made of. It leaves out taps that were meant for something else. */
export function Pressable({
  job = '',
  figures,
  onPress,
  onLongPress,
  onPressIn,
  ...rest
}: PressableProps) {
  const id = useId();
  const thing = onPress || onLongPress ? [id, job, figures].join(' ') : '';
  const isUnseen = useUnseen(id, figures === undefined ? '' : thing);
  const tap = useRef<(Tap & { thing: string }) | null>(null);
  const isMeant = () => !tap.current || (tap.current.isMeant && tap.current.thing === thing);
  const hear = ({ nativeEvent }: GestureResponderEvent) => {
    const heard = isUnseen() ? '' : thing;
    return { ...taps.begin(heard, nativeEvent), thing: heard };
  };
  return (
    <NativePressable
      {...rest}
      nativeID={figures === undefined ? rest.nativeID : id}
      android_disableSound={!onPress}
      onPressIn={(event) => {
        tap.current = isTouch(event) ? hear(event) : null;
        if (isMeant()) onPressIn?.(event);
      }}
      onLongPress={onLongPress && ((event) => isMeant() && onLongPress(event))}
      onPress={(event) => {
        // A touch that scrolled away has left its tap behind.
        if (!isTouch(event)) tap.current = null;
        // A browser may tell only of the click, as on a strip that still moves.
        else tap.current ??= hear(event);
        const meant = isMeant() && tap.current?.end(event.nativeEvent) !== false;
        tap.current = null;
        if (meant) onPress?.(event);
      }}
    />
  );
}
