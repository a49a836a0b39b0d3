/*
 * Copies a referral code, or shares it inside a ready message.
 */
import { copyText } from '../platform/clipboard';
import { shareText } from '../platform/share';

export async function copyReferralCode(code: string): Promise<void> {
  try {
    await copyText(code);
  } catch {
    // Replaces whatever the clipboard threw, so that callers meet one message for every failure to
    // copy.
    throw new Error('Clipboard unavailable');
  }
}

export const referralShareMessage = (code: string): string =>
  `Join me on Murn — use my code ${code}`;

/** Whether the code was passed on. */
export const shareReferralCode = async (code: string): Promise<boolean> =>
  (await shareText(referralShareMessage(code))) === 'shared';
