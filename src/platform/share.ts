import { Share } from 'react-native';

/** How the share ended; "copied" only where there is no share sheet. */
export type ShareResult = 'shared' | 'dismissed' | 'copied';

export async function shareText(text: string): Promise<ShareResult> {
  const { action } = await Share.share({ message: text });
  return action === Share.dismissedAction ? 'dismissed' : 'shared';
}
