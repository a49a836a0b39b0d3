import { Alert } from 'react-native';
import { wayOut } from './dialogWayOut';

export type DialogButton = {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
};
export type DialogRequest = { title: string; message?: string; buttons?: DialogButton[] };

export function showDialog({ title, message, buttons = [{ text: 'OK' }] }: DialogRequest): void {
  const way = wayOut(buttons);
  Alert.alert(title, message, buttons, { cancelable: Boolean(way), onDismiss: way?.onPress });
}
