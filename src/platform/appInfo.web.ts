import type { AppInfo } from './appInfo';

// A browser page is no build of the app. `localStorage['murn.dev.build']` makes it one, so that
// the update gate can be seen; 'murn.dev.installId' stands for the device's id.
export const appInfo: AppInfo = {
  platform: 'android',
  applicationId: 'app.murn.browser',
  buildVersion: localStorage.getItem('murn.dev.build'),
  projectId: 'browser',
};

export async function readAndroidId(): Promise<string | null> {
  return localStorage.getItem('murn.dev.installId');
}
