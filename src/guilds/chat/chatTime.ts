import { dateText } from '../../lib/dateText';
/** The time of day of a message, or of now. */
export const chatTime = (at: string | number = Date.now()): string => dateText(at, '03:05 PM');
