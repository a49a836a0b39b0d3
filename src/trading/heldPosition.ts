/*
 * Decides what can be done with a position and builds the route for it. `positionOffer` first
 * settles the payout states and lets just an active, unsettled position through to selling, where
 * its legs are split into sellable ones and dust. `heldPositionRoute` reduces that offer to a
 * single target for a tap.
 */
import type { Href } from 'expo-router';
import {
  isQuotableSellVenue,
  largestSellLegs,
  type SellLeg,
  sellLegsParam,
  sharesOfLegs,
} from '../markets/sellLegs';
import type { AggPosition } from '../server/records/insights';
import { executableSellShares } from './sellShares';

export type HeldLeg = AggPosition['venues'][number];
type NamedLeg = HeldLeg & { venueMarketOutcomeId: string };

export type SaleOptions = {
  accountRestricted?: boolean;
  /** Offers one sale over all venues, where that is possible. */
  combined?: boolean;
  /** The order that bought the position. */
  buyOrderId?: string;
};

/**
 * The bound is exclusive: 0.004 can be dust, exactly 0.01 can't.
 */
const LEAST_SHARES = 0.01;
const SELF_PAYING = ['limitless', 'myriad'];

/**
 * A null or empty id fails, and the narrowed type lets the routes below use the id as a plain
 * string.
 */
const isNamed = (leg: HeldLeg): leg is NamedLeg => Boolean(leg.venueMarketOutcomeId);

/** Too little for the one venue that sells in whole hundredths. */
const isDust = ({ venue, size }: HeldLeg): boolean =>
  venue === 'polymarket' && size < LEAST_SHARES && executableSellShares(size, venue) === null;

function legsOf(position: AggPosition) {
  // The ids are made unique because legs may share one, and a claim should name it once.
  const held = position.venues.filter(({ size }) => size > 0);
  const named = held.filter(isNamed);
  return { held, named, outcomeIds: [...new Set(named.map((leg) => leg.venueMarketOutcomeId))] };
}

/**
 * One sale needs two or more sellable legs, all at quotable venues and no venue twice, on an
 * unrestricted account. Dust is counted from `held`, so a dust leg without an id still shows up
 * there, while a larger leg without one is in neither list.
 */
export function sellLegsOf(
  held: readonly HeldLeg[],
  legs: readonly NamedLeg[],
  combined: boolean,
  restricted: boolean,
): { dustLegs: HeldLeg[]; sellLegs: NamedLeg[]; oneSell: boolean } {
  const sellLegs = legs.filter((leg) => !isDust(leg));
  const venues = new Set(sellLegs.map(({ venue }) => venue));
  return {
    dustLegs: held.filter(isDust),
    sellLegs,
    oneSell:
      combined &&
      !restricted &&
      sellLegs.length >= 2 &&
      sellLegs.every(({ venue }) => isQuotableSellVenue(venue)) &&
      venues.size === sellLegs.length,
  };
}

const redeemTarget = ({ question, outcome }: AggPosition, outcomeIds: readonly string[]): Href => ({
  pathname: '/trade/redeem',
  params: { outcomeIds: JSON.stringify(outcomeIds), title: question, outcome },
});

/** A number's shortest decimal text, never with an exponent. */
const decimalText = (value: number): string =>
  String(value).includes('e') ? value.toFixed(20).replace(/\.?0+$/, '') : String(value);

/**
 * Options that are unset add no key at all. The size goes out as plain decimal text, so 1e-7 is
 * sent as '0.0000001'.
 */
const sellTarget = (
  { question, outcome }: AggPosition,
  { venue, venueMarketOutcomeId, size }: NamedLeg,
  { accountRestricted, buyOrderId }: SaleOptions,
): Href => ({
  pathname: '/trade/sell',
  params: {
    ...(accountRestricted && { positionExit: '1' }),
    venueMarketOutcomeId,
    outcome,
    title: question,
    shares: decimalText(size),
    venue,
    ...(buyOrderId && { buyOrderId }),
  },
});

/** What one sale takes in, the largest part first. */
const soldTogether = (legs: readonly NamedLeg[]): SellLeg[] =>
  largestSellLegs(legs.map((leg) => ({ ...leg, shares: leg.size })));

/**
 * The total is taken from the legs that `largestSellLegs` keeps, not from all that came in: ten
 * venues holding 1 to 10 shares give 52, not 55. The first kept leg lends the route its main
 * outcome id.
 */
export function combinedSellTarget(
  { question, outcome }: Pick<AggPosition, 'question' | 'outcome'>,
  sellLegs: readonly NamedLeg[],
  buyOrderId?: string,
): Href {
  const legs = soldTogether(sellLegs);
  return {
    pathname: '/trade/sell',
    params: {
      venueMarketOutcomeId: legs[0]?.venueMarketOutcomeId,
      outcome,
      title: question,
      shares: String(sharesOfLegs(legs)),
      legs: sellLegsParam(legs),
      ...(buyOrderId && { buyOrderId }),
    },
  };
}

type Sale = { leg: NamedLeg; route: Href };

/** What can be done with a position held at its venues. */
export type PositionOffer =
  | { kind: 'note'; text: string }
  | { kind: 'nothing' }
  | { kind: 'claim'; route: Href }
  | { kind: 'sell'; route: Href; venues: string[] }
  | { kind: 'venues'; sales: Sale[]; dust: number; unnamed: boolean };

export function positionOffer(position: AggPosition, options: SaleOptions = {}): PositionOffer {
  const { accountRestricted = false, combined = false, buyOrderId } = options;
  const { winner, redeemStatus, payoutEligible, status, settled } = position;
  const { held, named, outcomeIds } = legsOf(position);
  // Has to come before the claim test, since a payout under way can still be flagged eligible and
  // would be offered for claiming again.
  if (winner && redeemStatus === 'pending')
    return { kind: 'note', text: 'Payout is processing. Check Pending for its status.' };
  if (winner && redeemStatus === 'redeemed') return { kind: 'note', text: 'Payout claimed' };
  if (payoutEligible && outcomeIds.length > 0)
    return { kind: 'claim', route: redeemTarget(position, outcomeIds) };
  // One such venue among the held legs is enough, even if its leg has no id.
  const paysItself = held.some(({ venue }) => SELF_PAYING.includes(venue));
  if (winner && redeemStatus === 'eligible' && !payoutEligible && paysItself)
    return { kind: 'note', text: 'Paid out automatically by the venue' };
  if (status !== 'active' || settled === true) return { kind: 'nothing' };

  const { dustLegs, sellLegs, oneSell } = sellLegsOf(held, named, combined, accountRestricted);
  if (oneSell) {
    return {
      kind: 'sell',
      route: combinedSellTarget(position, sellLegs, buyOrderId),
      venues: soldTogether(sellLegs).map(({ venue }) => venue),
    };
  }
  const onlyDust = held.length > 0 && dustLegs.length === held.length;
  // A combined view leaves dust out while something can be sold. `unnamed` stays false when dust
  // is all there is, so the two explanations don't appear together.
  return {
    kind: 'venues',
    sales: sellLegs.map((leg) => ({ leg, route: sellTarget(position, leg, options) })),
    dust: combined && sellLegs.length > 0 ? 0 : dustLegs.length,
    unnamed: position.shares > 0 && named.length === 0 && !onlyDust,
  };
}

/** Where a tap on the position leads; null when it leads nowhere. */
export function heldPositionRoute(position: AggPosition, options: SaleOptions = {}): Href | null {
  const offer = positionOffer(position, options);
  if (offer.kind === 'claim' || offer.kind === 'sell') return offer.route;
  if (offer.kind !== 'venues') return null;
  // Sorts a copy, because sorting in place would reorder the offer's own list.
  const [largest] = [...offer.sales].sort((a, b) => b.leg.size - a.leg.size);
  return largest?.route ?? null;
}
