import { Linking } from 'react-native';

/** Opens an address in the browser or the app that answers it; fails when nothing does. */
export async function openLink(url: string): Promise<void> {
  await Linking.openURL(url);
}
