/*
 * Finds the slug of the round running at `now`: slugs with a known round length go through that
 * length's window, hourly slugs through the New York clock, and others give null.
 */
import { isRoundLength, newYorkOffsetMs, ROUND_SLUG, roundWindow } from '../../rounds/roundRules';
import { HOURLY_SLUG, MONTHS } from '../round/cryptoMarket';

function hourSlug(coin: string, atMs: number): string {
  // Adding the offset lets the UTC getters read New York's wall clock.
  const time = new Date(atMs + newYorkOffsetMs(atMs));
  const hours = time.getUTCHours();
  const month = MONTHS.split('|')[time.getUTCMonth()];
  // Hours 0 and 12 both leave 0 and so show 12: 0 is 12am, 12 is 12pm, 13 is 1pm.
  const hour = `${hours % 12 || 12}${hours < 12 ? 'am' : 'pm'}`;
  return `${coin}-up-or-down-${month}-${time.getUTCDate()}-${hour}-et`;
}

/** The slug of the round that runs now in place of the given one. */
export function liveSlugForLane(slug: string, now: number): string | null {
  const [coin = ''] = slug.split('-');
  const length = ROUND_SLUG.exec(slug)?.[1];
  if (isRoundLength(length)) return roundWindow(coin, length, now).slug;
  return HOURLY_SLUG.test(slug) ? hourSlug(coin, now) : null;
}
