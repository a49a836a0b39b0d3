/*
 * Puts a round's price and its hours into text. Both exported functions depend only on their
 * arguments, with the present moment passed in, so a caller has to call again as time goes on.
 */
import { dateText } from '../../lib/dateText';
import type { FiveMinuteTheme } from '../../markets/coins';
import type { HeroPrice } from '../../markets/types';
import { displayPrice, groupedAmount } from '../../money/format';
import type { CryptoBucket } from '../../rounds/cryptoBucket';

export const DELAYED_MS = 45_000;

type Round = {
  bucket: CryptoBucket | null;
  endMs: number;
  /** A read has ended, so that old prices are the newest there are. */
  loaded: boolean;
  theme: FiveMinuteTheme | null;
};

/** Where a round's coin stands, or where it ended. */
export function roundPrice({ bucket, endMs, loaded, theme }: Round, now: number): HeroPrice {
  const ended = now >= endMs;
  // A closing price counts only from the round's end; before that it is ignored.
  const closePrice = ended ? bucket?.closePrice : null;
  const latest = bucket?.points.at(-1);
  // An ended round is never stale, nor is one without points or before the first read has ended.
  const stale = !ended && loaded && latest !== undefined && now - latest.atMs > DELAYED_MS;
  let label = stale ? 'Price delayed' : 'Current price';
  if (ended) label = closePrice ? 'Final price' : 'Last price';

  // Without a closing price the newest point stands in.
  const usd = closePrice ?? latest?.usd;
  if (!bucket || usd === undefined) return { value: 'Price unavailable', label };
  const value =
    bucket.quoteAsset === 'USDT'
      ? `${groupedAmount(usd)} USDT`
      : displayPrice(usd, theme?.digits ?? 2);
  return { value, label, stale };
}

/**
 * "3:05 PM" becomes "3:05PM", so the last two characters are the half of the day that roundTimes
 * compares. The pattern also matches a narrow no-break space.
 */
const clockText = (atMs: number) => dateText(atMs, '3:05 PM', 'en-US').replace(/\s/, '');

/** The time of a round: 3:05–3:10PM. */
export function roundTimes(startMs: number, endMs: number): string {
  const [start, end] = [clockText(startMs), clockText(endMs)];
  return `${start.slice(-2) === end.slice(-2) ? start.slice(0, -2) : start}–${end}`;
}
