/*
 * Copies the text in place of sharing; a failed copy rejects.
 */
import { copyText } from './clipboard';
import type { ShareResult } from './share';

export async function shareText(text: string): Promise<ShareResult> {
  await copyText(text);
  return 'copied';
}
