import { createListeners } from '../lib/listeners';
import type { PushAccess } from './notifications';

// A page gets no push. `localStorage['murn.dev.pushToken']` stands for a device token, and
// `murnDevTap(response)` in the console for a tap on a notification. While
// 'murn.dev.notifications' is set, they are off: "askable" can be turned on, "refused" can't.
export const DEFAULT_ACTION = 'expo.modules.notifications.actions.DEFAULT';

const taps = createListeners<unknown>();
let last: unknown = null;

Object.assign(globalThis, {
  murnDevTap(response: unknown) {
    last = response;
    taps.emit(response);
  },
});

const token = () => localStorage.getItem('murn.dev.pushToken');

const OFF_KEY = 'murn.dev.notifications';

export const showNotifications = (): void => undefined;

export async function pushAccess(): Promise<PushAccess> {
  const off = localStorage.getItem(OFF_KEY);
  if (off === null) return 'granted';
  return off === 'refused' ? 'refused' : 'askable';
}

export async function askForPushAccess(): Promise<PushAccess> {
  if ((await pushAccess()) === 'askable') localStorage.removeItem(OFF_KEY);
  return pushAccess();
}

export const devicePushToken = async (_projectId: string): Promise<string | null> => token();

export const dismissAll = async (): Promise<void> => undefined;

export const lastResponse = (): unknown => last;

export const clearLastResponse = (): void => {
  last = null;
};

export const onResponse = (listener: (response: unknown) => void): (() => void) =>
  taps.add(listener);

export const onTokenChange =
  (_listener: () => void): (() => void) =>
  () =>
    undefined;
