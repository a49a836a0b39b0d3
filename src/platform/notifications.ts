import * as Notifications from 'expo-notifications';

/** Whether the phone shows our notifications, and if not, whether it can still be asked to. */
export type PushAccess = 'granted' | 'askable' | 'refused';

// Where a push names no channel, the native module falls back to this one, and so does the manifest.
const CHANNEL = 'expo_notifications_fallback_notification_channel';

/** Shows what comes while the app is open too, in a channel with a name people understand. */
export function showNotifications(): void {
  Notifications.setNotificationHandler({
    handleNotification: async () => ({
      shouldShowBanner: true,
      shouldShowList: true,
      // Android shows no banner for a silent one.
      shouldPlaySound: true,
      shouldSetBadge: false,
    }),
  });
  Notifications.setNotificationChannelAsync(CHANNEL, {
    name: 'Trades, follows and markets',
    importance: Notifications.AndroidImportance.HIGH,
    enableVibrate: true,
  }).catch(() => undefined);
}

/** The action of a tap on the notification itself, not on one of its buttons. */
export const DEFAULT_ACTION: string = Notifications.DEFAULT_ACTION_IDENTIFIER;

// Android 13 says "denied" before anybody was asked: only the second field tells.
function accessOf({ status, canAskAgain }: Notifications.NotificationPermissionsStatus) {
  if (status === 'granted') return 'granted';
  return canAskAgain ? 'askable' : 'refused';
}

export const pushAccess = async (): Promise<PushAccess> =>
  accessOf(await Notifications.getPermissionsAsync());

export const askForPushAccess = async (): Promise<PushAccess> =>
  accessOf(await Notifications.requestPermissionsAsync());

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
