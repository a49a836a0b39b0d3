import { dateText } from '../../lib/dateText';
/** The time of day of a message, or of now. */
export const chatTime = (at?: string | number | null): string =>
  dateText(at ?? Date.now(), '03:05 PM');
