/*
 * On import, gives the request module the headers and the install id that go with this build.
 */
import { appInfo, readAndroidId } from '../platform/appInfo';
import { setAppBuildHeaders, setInstallId } from '../server/request';

export const APP_BUILD_HEADERS: Record<string, string> = {
  'X-Murn-Platform': appInfo.platform,
  ...(appInfo.buildVersion ? { 'X-Murn-App-Build': appInfo.buildVersion } : {}),
};

export async function readInstallId(): Promise<string | null> {
  const id = (await readAndroidId().catch(() => null))?.trim() ?? '';
  // Accepts 1 to 128 printable ASCII characters without blanks. A failed read becomes an empty
  // text, and so null.
  return /^[!-~]{1,128}$/.test(id) ? id : null;
}

setAppBuildHeaders(APP_BUILD_HEADERS);
// Hands over the promise itself, so loading doesn't wait for the read.
setInstallId(readInstallId());
