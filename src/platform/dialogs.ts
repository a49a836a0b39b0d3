import { Alert } from 'react-native';
import { wayOut } from './dialogWayOut';
import { taps } from './taps';

export type DialogButton = {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
};
export type DialogRequest = { title: string; message?: string; buttons?: DialogButton[] };

let next: ReturnType<typeof setTimeout> | undefined;

/** Waits out a second tap, which a window of the system's would take for an answer. */
export function showDialog({ title, message, buttons = [{ text: 'OK' }] }: DialogRequest): void {
  const way = wayOut(buttons);
  clearTimeout(next);
  next = setTimeout(
    () =>
      Alert.alert(title, message, buttons, { cancelable: Boolean(way), onDismiss: way?.onPress }),
    taps.restsIn(),
  );
}
