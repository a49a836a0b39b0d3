import * as SMS from 'expo-sms';
import { openLink } from './links';

/** Opens a text message for the user to send. */
export async function composeText(phone: string, message: string): Promise<void> {
  if (await SMS.isAvailableAsync()) await SMS.sendSMSAsync([phone], message);
  else await openLink(`sms:${phone}?body=${encodeURIComponent(message)}`);
}
