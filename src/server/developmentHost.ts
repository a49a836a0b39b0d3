/*
 * Gives the host that Expo's config names, or null without one.
 */
import Constants from 'expo-constants';

export function developmentHost(): string | null {
  return Constants.expoConfig?.hostUri ?? null;
}
