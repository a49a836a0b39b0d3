/*
 * Opens a system alert after the rest time that taps gives. One timer serves the whole module, so
 * a newer request replaces one that hasn't opened yet.
 */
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

/**
 * Reports the touch as ended in a system window before the button's own action runs.
 */
const answer = (act?: () => void) => () => {
  taps.endInSystemWindow();
  act?.();
};

/** Waits out a second tap, which a window of the system's would take for an answer. */
export function showDialog({ title, message, buttons = [{ text: 'OK' }] }: DialogRequest): void {
  const way = wayOut(buttons);
  const answers = buttons.map((button) => ({ ...button, onPress: answer(button.onPress) }));
  // Dismissing the dialog runs the action of the way out, just as its button would.
  const options = { cancelable: Boolean(way), onDismiss: answer(way?.onPress) };
  clearTimeout(next);
  next = setTimeout(() => Alert.alert(title, message, answers, options), taps.restsIn());
}
