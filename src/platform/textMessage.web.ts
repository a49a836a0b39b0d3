/*
 * Hands the message over in an `sms:` link, encoded so that an `&` or a line break stays within
 * the body.
 */
import { openLink } from './links';

export const composeText = (phone: string, message: string): Promise<void> =>
  openLink(`sms:${phone}?body=${encodeURIComponent(message)}`);
