import { createListeners } from '../lib/listeners';
import type { PermissionStatus } from './notifications';

// A page gets no push. `localStorage['murn.dev.pushToken']` stands for a device token, and
// `murnDevTap(response)` in the console for a tap on a notification.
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

export const permissionStatus = async (): Promise<PermissionStatus> =>
  token() === null ? 'undetermined' : 'granted';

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
