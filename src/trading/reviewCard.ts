/*
 * Turns one row of a venue comparison into the texts of its card, both shown and spoken. The row's
 * quote supplies price and shares; without one, its part of the route or the held shares fill the
 * same places. The caption is picked separately, by the first condition that fits.
 */
import { displayShares } from '../markets/shares';
import { displaySharePrice } from '../money/format';
import type { TradeAction, TradeVenueReviewModel, VenueReviewRow } from './venueReviewTypes';

const UNAVAILABLE: Readonly<Record<string, string>> = {
  insufficient_position: 'Not enough shares to sell',
  region_restricted: 'Not available in your region',
  no_sellers: 'No sellers right now',
  no_buyers: 'No buyers right now',
};

const STATUS_WORDS = {
  checking: 'Checking…',
  unavailable: 'Unavailable',
  not_compared: 'Not compared',
  in_route: 'Not compared',
  quoted: null,
} as const;

/**
 * Tested with >=, so 10,000 itself is long; a missing count is taken as 0.
 */
const LONG_COUNT = 10_000;

type Look = {
  model: TradeVenueReviewModel;
  action: TradeAction;
  scanning: boolean;
  loading: boolean;
  priceUpdated: boolean;
};

/**
 * The order is the priority. An estimate is named as such before anything else, and an updated
 * price is announced only once loading has ended.
 */
function captionOf(row: VenueReviewRow, { model, loading, priceUpdated }: Look): string {
  const { status, difference, fewerThanRoute } = row;
  if (row.estimate) return 'Estimate';
  if (row.selected && priceUpdated && !loading) return 'Price updated';
  if (status === 'checking') return 'Checking…';
  if (status === 'not_compared') return 'Select to get a quote';
  if (status === 'in_route') return 'Part of Auto route';
  if (status === 'unavailable') {
    return (
      (row.reason && Object.hasOwn(UNAVAILABLE, row.reason) && UNAVAILABLE[row.reason]) ||
      'Quote unavailable'
    );
  }
  if (row.autoSelected) return 'Selected by Auto';
  if (row.best) return 'Recommended';
  if (fewerThanRoute != null) return `${displayShares(fewerThanRoute)} fewer shares alone`;
  // A difference of 0 is no disadvantage, so such a row goes on to 'Current quote'.
  if (difference != null && difference > 0) return `${displayShares(difference)} fewer shares`;
  // Past this line only the 'all' row is left, the one that can be split.
  if (row.venue !== 'all') return 'Current quote';
  return model.split ? `Split across ${model.route.length} venues` : 'Automatic routing';
}

/** Whether a count of shares in the list reaches the balloons. */
export const hasLongCounts = ({ rows }: TradeVenueReviewModel): boolean =>
  rows.some(
    ({ quote, heldShares }) =>
      Math.max(quote?.estimatedShares ?? 0, Number(heldShares ?? 0)) >= LONG_COUNT,
  );

/** Every text of a venue's card. */
export function reviewCardTexts(row: VenueReviewRow, look: Look) {
  const { quote, status, heldShares, routeShares } = row;
  const { action, scanning } = look;
  const about = row.estimate ? '~' : '';
  const held = heldShares == null ? null : `${displayShares(heldShares)} held`;
  const part = status === 'in_route' && routeShares != null ? displayShares(routeShares) : null;

  const price = quote && `${about}${displaySharePrice(quote.estimatedAvgPrice)}`;
  const shares = quote && `${about}${displayShares(quote.estimatedShares)} shares`;
  // With 40 shares in the route and 100 held this reads '40 of 100 held', with none known '40
  // shares'.
  const heldPart = part && (held ? `${part} of ${held}` : `${part} shares`);
  const waits = status === 'not_compared' || status === 'checking';
  // The held count stands in only while a quote may still come; an unavailable row shows none.
  const statusValue = heldPart ?? (waits ? held : null);

  const caption = captionOf(row, look);
  // The mark is for buys only and stays away while venues are being scanned.
  const inRoute = action === 'buy' && row.inRoute && !scanning;
  const spokenQuote = quote ? `${shares}, ${price} per share` : statusValue;
  // Without a quote, a part of 40 with 100 held is spread over two places: '40 shares' as the
  // price and 'of 100 held' as the value. With neither quote nor part, the price is a dash and the
  // status word speaks.
  return {
    caption,
    inRoute,
    price: price ?? (part ? `${part} shares` : '—'),
    value: shares ?? (part ? held && `of ${held}` : statusValue),
    statusWord: quote || part ? null : STATUS_WORDS[status],
    spoken: [row.best && 'Best', inRoute && 'In route', caption, !scanning && spokenQuote]
      .filter(Boolean)
      .join(', '),
  };
}
