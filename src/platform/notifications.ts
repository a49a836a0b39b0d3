import * as Notifications from 'expo-notifications';

export type PermissionStatus = 'granted' | 'denied' | 'undetermined';

/** The action of a tap on the notification itself, not on one of its buttons. */
export const DEFAULT_ACTION: string = Notifications.DEFAULT_ACTION_IDENTIFIER;

export async function permissionStatus(): Promise<PermissionStatus> {
  return (await Notifications.getPermissionsAsync()).status;
}

/** The token under which the push service reaches this device for the project. */
export async function devicePushToken(projectId: string): Promise<string | null> {
  return (await Notifications.getExpoPushTokenAsync({ projectId })).data;
}

export async function dismissAll(): Promise<void> {
  await Notifications.dismissAllNotificationsAsync();
}

// Responses come from outside: readers check them before use.
export const lastResponse = (): unknown => Notifications.getLastNotificationResponse();

export const clearLastResponse = (): void => Notifications.clearLastNotificationResponse();

export function onResponse(listener: (response: unknown) => void): () => void {
  const subscription = Notifications.addNotificationResponseReceivedListener(listener);
  return () => subscription.remove();
}

export function onTokenChange(listener: () => void): () => void {
  const subscription = Notifications.addPushTokenListener(() => listener());
  return () => subscription.remove();
}
