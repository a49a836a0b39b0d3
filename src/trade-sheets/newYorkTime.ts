/*
 * Writes an instant as New York wall-clock time, or gives null for anything that is not a valid
 * time.
 */
import { newYorkOffsetMs } from '../rounds/roundRules';

const MONTHS = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ');

/** Jan 5, 2026, 3:07 PM ET */
export function formatNewYorkInstant(instant: unknown): string | null {
  if (typeof instant !== 'number' || Number.isNaN(new Date(instant).getTime())) return null;
  // Shifted by the offset so that the UTC getters read New York's clock, whatever zone the device
  // is in.
  const there = new Date(instant + newYorkOffsetMs(instant));
  const hour = there.getUTCHours();
  const minutes = String(there.getUTCMinutes()).padStart(2, '0');
  const day = `${MONTHS[there.getUTCMonth()]} ${there.getUTCDate()}, ${there.getUTCFullYear()}`;
  // Hours 0 and 12 both leave 0 and are written as 12; 15 becomes 3 PM.
  return `${day}, ${hour % 12 || 12}:${minutes} ${hour < 12 ? 'AM' : 'PM'} ET`;
}
