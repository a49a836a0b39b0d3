/*
 * Decides whether a sell quote can be used, and converts between dollars and shares. A reply is
 * first narrowed to the held venues, a quote then gives the share count for a sum of dollars, and
 * the next quote is checked against both the request and that sum. Those comparisons use bigint
 * millionths and exact ratios, so floating-point rounding can't tip them. The fee estimate at the
 * end uses ordinary numbers.
 */
import { isRecord } from '../lib/record';
import type { AggQuote, QuoteTotals, TradeSelection } from '../money/quote';
import { quoteAmount } from '../money/quoteState';
import { quoteMatchesSelection, tradeAmountAtomic } from '../money/tradeAmounts';
import { serverNow } from '../server/serverClock';
import { MAX_SELL_SHARES, shareAtomic, shareStep, venueShares } from './sellShares';

const MAX_FILLS = 100;
const MAX_DOLLAR_TEXT = 32;
const MICRO = 1_000_000n;
/**
 * In millionths of a dollar: 10_000 / 1_000_000 is 0.01.
 */
const CENT = 10_000n;

type Ratio = { over: bigint; under: bigint };

/** The exact value of a number's decimal text. */
function positiveRatio(value: unknown): Ratio | null {
  if (typeof value !== 'number' || !Number.isFinite(value) || value <= 0) return null;
  // Large and tiny numbers print with an exponent, so both forms are handled. 0.29 becomes 29 over
  // 100; 1e-7 has power -7 and becomes 1 over 10_000_000.
  const [digits = '', exponent = '0'] = String(value).split('e');
  const [whole = '', fraction = ''] = digits.split('.');
  const power = Number(exponent) - fraction.length;
  const scale = 10n ** BigInt(Math.abs(power));
  const over = BigInt(whole + fraction);
  return power < 0 ? { over, under: scale } : { over: over * scale, under: 1n };
}

export function dollarAmountAtomic(text: string): string | null {
  const amount = quoteAmount(text);
  return amount && text.length <= MAX_DOLLAR_TEXT ? tradeAmountAtomic(amount) : null;
}

const isLive = ({ expiresAtMs }: AggQuote, now: number) =>
  typeof expiresAtMs === 'number' && expiresAtMs > now;

/**
 * Flags are compared strictly, so a quote that lacks `executable` or `previewOnly` is refused, as
 * is one that expires exactly now.
 */
const isExecutableSale = (quote: AggQuote, venue: string, now: number): boolean =>
  quote.side === 'sell' &&
  quote.executable === true &&
  quote.previewOnly === false &&
  quote.selectedVenue === venue &&
  quote.status === 'quoted' &&
  quote.providerStatus === 'ok' &&
  isLive(quote, now);

/** An Auto sale that touches the venue with the coarsest steps must keep to them. */
export const stepVenue = (venue: string, { quote }: AggQuote): string =>
  venue === 'all' && quote?.fills?.some((fill) => fill.venue === 'polymarket')
    ? 'polymarket'
    : venue;

/** The server counts what every venue holds, of which one sale may take in only a part. */
export function sellableAt({ heldVenues, venue }: TradeSelection, reply: unknown): unknown {
  if (!heldVenues || !isRecord(reply) || !Array.isArray(reply.sellVenueAvailability)) return reply;
  const held = reply.sellVenueAvailability.filter(
    (each) => isRecord(each) && heldVenues.includes(String(each.venue)),
  );
  const shares = held.map(({ availableShares }) => shareAtomic(availableShares) ?? 0n);
  const sum = shares.reduce((total, each) => total + each, 0n);
  // Only an Auto sale is lowered, and only to a positive sum: venues holding 3 and 4 turn a
  // reported 10 into 7. Unreadable holdings count as 0, and a sum of 0 leaves the reported figure
  // alone.
  const isLess = venue === 'all' && sum > 0n && sum < (shareAtomic(reply.sellableShares) ?? 0n);
  const sellableShares = isLess ? Number(sum) / Number(MICRO) : reply.sellableShares;
  return { ...reply, sellableShares, sellVenueAvailability: held };
}

/** Whether the quote sells what was asked, and every part of it adds up. */
export function sellQuoteFits(
  quote: AggQuote | null | undefined,
  selection: TradeSelection,
  now = serverNow(),
): boolean {
  const { venue, venueMarketOutcomeId, heldOutcomeIds } = selection;
  if (!quote || selection.side !== 'sell' || !isExecutableSale(quote, venue, now)) return false;
  if (quote.source !== 'agg' || !quote.quoteId || !quoteMatchesSelection(quote, selection))
    return false;
  const amountAtomic = tradeAmountAtomic(selection.amountUsd);
  if (amountAtomic === null || quote.amountAtomic !== amountAtomic) return false;

  const requested = BigInt(amountAtomic);
  const sellable = shareAtomic(quote.sellableShares);
  const estimate = shareAtomic(quote.quote?.estimatedShares);
  if (sellable === null || estimate === null) return false;
  // The quote may cover fewer shares than requested, as in a thin market, but the request itself
  // must not exceed what is sellable.
  if (estimate > requested || requested > sellable) return false;
  const fills = quote.quote?.fills;
  if (!Array.isArray(fills) || fills.length === 0 || fills.length > MAX_FILLS) return false;
  if (!positiveRatio(quote.quote?.subtotalUsd)) return false;

  const isAuto = venue === 'all';
  // Without an outcome in the selection, fills of any outcome pass. With one, a single-venue sale
  // accepts that outcome alone, while Auto also accepts the other held ones.
  const isHeld = (id: string) =>
    !venueMarketOutcomeId ||
    id === venueMarketOutcomeId ||
    (isAuto && heldOutcomeIds?.includes(id) === true);
  let sum = 0n;
  for (const fill of fills) {
    const shares = shareAtomic(fill?.shares);
    if (shares === null || !isHeld(fill.venueMarketOutcomeId)) return false;
    if (!isAuto && fill.venue !== venue) return false;
    sum += shares;
  }
  // Exact in millionths: fills of 0.1 and 0.2 make 300_000n and match 0.3, which a sum of floats
  // would miss.
  return sum === estimate;
}

/** How many shares to sell for a sum of dollars, at the quote's average price. */
export function dollarSellShares(
  dollars: string,
  quote: AggQuote | null,
  venue: string,
  now = serverNow(),
): string | null {
  if (!quote) return null;
  const target = dollarAmountAtomic(dollars);
  const subtotal = positiveRatio(quote.quote?.subtotalUsd);
  const estimate = shareAtomic(quote.quote?.estimatedShares);
  const sellable = shareAtomic(quote.sellableShares);
  if (!target || !subtotal || estimate === null || sellable === null) return null;
  if (!isExecutableSale(quote, venue, now)) return null;
  // For 25 dollars, with 100 shares quoted at 50 dollars, this is 25_000_000 × 100_000_000 / (50 ×
  // 1_000_000) = 50_000_000, or 50 shares. The division drops any remainder, so the count isn't
  // rounded up.
  const exact = (BigInt(target) * estimate * subtotal.under) / (subtotal.over * MICRO);
  const shares = venueShares(exact, stepVenue(venue, quote));
  const atomic = shareAtomic(shares);
  // Null when the sum needs more than the holding or the general limit; the count isn't cut down
  // to fit.
  return atomic !== null && atomic <= sellable && atomic <= MAX_SELL_SHARES ? shares : null;
}

/** Whether the quoted sale comes as close below the sum as the venue's steps allow. */
export function dollarTargetMatches(dollars: string, quote: AggQuote | null): boolean {
  if (!quote) return false;
  const target = dollarAmountAtomic(dollars);
  const subtotal = positiveRatio(quote.quote?.subtotalUsd);
  const estimate = shareAtomic(quote.quote?.estimatedShares);
  if (!target || !subtotal || estimate === null) return false;
  // Both sides are multiplied by the subtotal's denominator, so that nothing is divided.
  const worth = subtotal.over * MICRO;
  const shortfall = BigInt(target) * subtotal.under - worth;
  // The sale must not exceed the sum, must miss it by less than a cent, and the missing part must
  // be worth less than one more share step at the average price. For 25 dollars, a subtotal of
  // 24.995 passes the first two tests, while 25.01 fails the first.
  return (
    shortfall >= 0n &&
    shortfall < CENT * subtotal.under &&
    shortfall * estimate < worth * shareStep(stepVenue(quote.selectedVenue, quote))
  );
}

const isAmount = (value: unknown): value is number => Number.isFinite(value) && Number(value) >= 0;

function venueFeesOf({ venueFeesUsd, fills }: QuoteTotals): number | null {
  // A total that is present but invalid gives null, without falling back on the fills. When it is
  // absent, each fill needs a valid fee, because a partial sum would understate the fees.
  if (venueFeesUsd != null) return isAmount(venueFeesUsd) ? venueFeesUsd : null;
  if (!Array.isArray(fills) || fills.length === 0) return null;
  const fees = fills.map((fill) => fill?.venueFeeUsd);
  const sum = fees.every(isAmount) ? fees.reduce((total, fee) => total + fee, 0) : null;
  return isAmount(sum) ? sum : null;
}

export function sellQuoteEstimate(totals: QuoteTotals | null): {
  venueFeesUsd: number | null;
  proceedsUsd: number | null;
} {
  const venueFeesUsd = totals ? venueFeesOf(totals) : null;
  if (!totals || venueFeesUsd === null || !isAmount(totals.subtotalUsd))
    return { venueFeesUsd, proceedsUsd: null };
  const proceeds = totals.subtotalUsd - venueFeesUsd;
  // Fees above the subtotal, such as 1.2 on 1, leave the proceeds unknown instead of negative,
  // while the fees are still returned.
  return { venueFeesUsd, proceedsUsd: isAmount(proceeds) ? proceeds : null };
}
