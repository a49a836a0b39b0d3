import { ROUND_LENGTHS } from '../../rounds/roundLengths';
import { newYorkOffsetMs, roundWindow } from '../../rounds/roundRules';
import { HOURLY_SLUG, MONTHS } from '../round/cryptoMarket';

const ROUND_SLUG = /^(?:btc|eth|sol|xrp)-updown-(5m|15m|4h)-\d{9,12}$/;

function hourSlug(coin: string, atMs: number): string {
  const time = new Date(atMs + newYorkOffsetMs(atMs));
  const hours = time.getUTCHours();
  const month = MONTHS.split('|')[time.getUTCMonth()];
  const hour = `${hours % 12 || 12}${hours < 12 ? 'am' : 'pm'}`;
  return `${coin}-up-or-down-${month}-${time.getUTCDate()}-${hour}-et`;
}

/** The slug of the round that runs now in place of the given one. */
export function liveSlugForLane(slug: string, now: number): string | null {
  const [coin = ''] = slug.split('-');
  const told = ROUND_SLUG.exec(slug)?.[1];
  const length = ROUND_LENGTHS.find((each) => each === told);
  if (length) return roundWindow(coin, length, now).slug;
  return HOURLY_SLUG.test(slug) ? hourSlug(coin, now) : null;
}
