import { Alert } from 'react-native';

export type DialogButton = {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
};
export type DialogRequest = { title: string; message?: string; buttons?: DialogButton[] };

export function showDialog({ title, message, buttons }: DialogRequest): void {
  Alert.alert(title, message, buttons);
}
