/*
 * Prices a trade and divides it into fills, one for each venue used. Buys start from an amount of
 * money with the fee inside and work out the shares; sales start from a number of shares and work
 * out the money. A trade that cannot be priced in full is refused with unavailable instead of
 * being cut down.
 */
import type { TradedOutcome } from '../markets/trading';
import { Refusal } from '../refusal';
import { nearestStep, usd, wholeSteps } from './amounts';
import { availableShares } from './wallet';
import type { Micros, Position, Quote, QuotedFill, Saving, Wallet } from './world';

const FEE = 0.01;
/** Above this a buy on the Auto route is spread over two venues. */
const SPLIT_ABOVE: Micros = 100_000_000;
const MOST_ON_FIRST = 0.7;
const DEPTH: Micros = 10_000_000_000;
/** How much dearer each further venue is, and every dollar of an order on one venue. */
const VENUE_STEP = 0.004;
const DOLLAR_STEP = 1 / 25_000;

export const unavailable = (providerStatus: string, details: Record<string, unknown> = {}) =>
  new Refusal(409, 'AGG_QUOTE_UNAVAILABLE', { providerStatus, ...details });

/**
 * Lets a caller ask first where buyFills and buyOn would throw.
 */
export const canBuy = (outcome: TradedOutcome, amount: Micros): boolean =>
  outcome.ask !== null && outcome.tradeable && amount <= DEPTH;

export function buyFills(
  outcome: TradedOutcome,
  { venue, amount }: Pick<Quote, 'venue' | 'amount'>,
  saving: Saving | undefined,
): QuotedFill[] {
  if (outcome.ask === null) throw unavailable('no_orderbooks');
  if (amount > DEPTH) throw unavailable('insufficient_depth');
  if (venue !== 'all') return [buyOn(outcome, venue, amount)];
  const [first, second] = outcome.venues;
  if (!first) throw unavailable('no_orderbooks');
  if (!second || (amount <= SPLIT_ABOVE && !saving)) return [buyOn(outcome, first, amount)];
  // The second venue gets what is left, so the two add up to the amount: 200,000,000 splits into
  // 140,000,000 and 60,000,000.
  const most = Math.round(amount * MOST_ON_FIRST);
  const route = [buyOn(outcome, first, most), buyOn(outcome, second, amount - most)];
  return saving ? cheapened(route, buyOn(outcome, first, amount).shares, amount, saving) : route;
}

export function buyOn(outcome: TradedOutcome, venue: string, amount: Micros): QuotedFill {
  const place = outcome.venues.indexOf(venue);
  if (place < 0 || outcome.ask === null) throw unavailable('no_orderbooks');
  // Fifty dollars on the second venue make the price 1 + 0.004 + 0.002 = 1.006 times the ask, so
  // 0.5 becomes 0.503.
  const dearer = 1 + place * VENUE_STEP + usd(amount) * DOLLAR_STEP;
  const price = Math.min(0.999, Math.round(outcome.ask * dearer * 10_000) / 10_000);
  // The fee is taken out of the amount: 10,100,000 is 10,000,000 for shares and 100,000 fee.
  const subtotal = Math.floor(amount / (1 + FEE));
  const shares = wholeSteps(subtotal / price);
  if (shares === 0) throw unavailable('insufficient_input_amount');
  return {
    venue,
    shares,
    price: Math.min(1, subtotal / shares),
    subtotal,
    fee: amount - subtotal,
  };
}

/** The same money for as many more shares as would have cost the saving on one venue. */
function cheapened(route: QuotedFill[], alone: Micros, amount: Micros, saving: Saving) {
  // With 200,000,000 shares for 100,000,000 on one venue, a saving of 2,000,000 makes it
  // 204,000,000. The last fill takes the rest, so rounding loses none.
  const wanted = nearestStep((alone * (amount + saving.amount)) / amount);
  let left = wanted;
  return route.map((fill, index) => {
    const last = index === route.length - 1;
    const shares = last ? left : wholeSteps((wanted * fill.subtotal * (1 + FEE)) / amount);
    left -= shares;
    return { ...fill, shares, price: fill.subtotal / shares };
  });
}

export function sellFills(
  wallet: Wallet,
  { bid: price }: TradedOutcome,
  held: Position[],
  amount: Micros,
): QuotedFill[] {
  if (price === null) throw unavailable('no_orderbooks');
  const fills: QuotedFill[] = [];
  let left = amount;
  // Positions are used up in the order given: selling 8 from holdings of 5 and 10 takes 5 and then
  // 3.
  for (const position of held) {
    const shares = Math.min(left, availableShares(wallet, position));
    const subtotal = Math.floor(shares * price);
    const fee = Math.floor(subtotal * FEE);
    left -= shares;
    if (shares > 0) fills.push({ venue: position.venue, shares, price, subtotal, fee });
  }
  if (left > 0) throw unavailable('insufficient_position');
  return fills;
}
