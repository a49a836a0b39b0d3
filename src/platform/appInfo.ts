/*
 * Gathers what identifies the installed app, and reads the Android id on demand.
 */
import * as Application from 'expo-application';
import Constants from 'expo-constants';

export type AppInfo = {
  platform: 'android';
  applicationId: string | null;
  buildVersion: string | null;
  projectId: string | null;
};

/**
 * Typed as unknown because the config isn't checked; anything but a non-empty string ends as null
 * below.
 */
const projectId: unknown =
  Constants.expoConfig?.extra?.eas?.projectId ?? Constants.easConfig?.projectId;

export const appInfo: AppInfo = {
  platform: 'android',
  applicationId: Application.applicationId,
  buildVersion: Application.nativeBuildVersion,
  projectId: typeof projectId === 'string' && projectId !== '' ? projectId : null,
};

export async function readAndroidId(): Promise<string | null> {
  return Application.getAndroidId();
}
