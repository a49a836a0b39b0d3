import * as SMS from 'expo-sms';
import { openLink } from './links';
import { shareText } from './share';

/** Opens a text message for the user to send; on a phone without an app for these, the share sheet. */
export async function composeText(phone: string, message: string): Promise<void> {
  try {
    if (await SMS.isAvailableAsync()) await SMS.sendSMSAsync([phone], message);
    else await openLink(`sms:${phone}?body=${encodeURIComponent(message)}`);
  } catch {
    await shareText(message);
  }
}
