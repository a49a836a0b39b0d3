import { areMarkets, isConditionId } from '../../lib/conditionId';
import { sameText } from '../../lib/sameText';
import { isFigure } from '../../lib/shape';
import { isQuotableSellVenue } from '../../markets/sellLegs';
import { sideOf } from '../../money/marketSides';
import type { AggPosition } from '../../server/records/insights';
import type { MarketDetail, MarketOutcome } from '../../server/records/markets';

type VenuePart = AggPosition['venues'][number];

/** A venue's part of a position that names what is held there. */
export type HeldLeg = VenuePart & { venueMarketOutcomeId: string };

/** What a venue calls an outcome. */
export type VenueListing = NonNullable<MarketOutcome['matchedMarkets']>[number];

/** That an outcome of a market and one of a venue are the same. */
export type VenueProof = {
  /** In lower case. */
  conditionId: string;
  tokenId: string;
  outcome: string;
  marketId: string;
  outcomeId: string;
  expiresAt: number;
};

export type ActiveLegs = { legs: HeldLeg[]; held: VenuePart[] };

const DUST_SHARES = 0.01;
const MAX_TOKEN = 2n ** 256n - 1n;

// biome-ignore lint/suspicious/noControlCharactersInRegex: those are what it looks for.
const CONTROL = /[\u0000-\u001f\u007f]/;

export const isDisplayText = (value: unknown): value is string =>
  typeof value === 'string' && value.length <= 256 && value.trim() !== '' && !CONTROL.test(value);

const isTokenId = (value: unknown): value is string =>
  typeof value === 'string' && /^(?:0|[1-9]\d{0,77})$/.test(value) && BigInt(value) <= MAX_TOKEN;

/** Its rows are markets of their own, also where no event is told. */
export const isLadder = ({ kind, event, outcomes }: MarketDetail) =>
  kind === 'multi' && ((event?.marketCount ?? 0) > 1 || areMarkets(outcomes));

/** When what a venue lists for this outcome stops counting; null while it doesn't count at all. */
function verifiedUntil(
  { matchStatus, matchesExpiresAtMs, matchedMarkets }: MarketOutcome,
  now: number,
): number | null {
  const isVerified = matchStatus === 'verified' && Array.isArray(matchedMarkets);
  return isVerified && isFigure(matchesExpiresAtMs) && matchesExpiresAtMs > now
    ? matchesExpiresAtMs
    : null;
}

export function venueMatch(
  outcome: MarketOutcome,
  now: number,
  venue: string,
): VenueListing | null {
  const { matchesCheckedAtMs, matchedMarkets } = outcome;
  const isChecked = isFigure(matchesCheckedAtMs) && matchesCheckedAtMs <= now;
  if (verifiedUntil(outcome, now) === null || !isChecked) return null;
  const [match, ...others] = matchedMarkets?.filter((each) => each.venue === venue) ?? [];
  if (!match || others.length > 0 || !isDisplayText(match.venueMarketId)) return null;
  const ids: unknown = match.venueMarketOutcomeIds;
  return Array.isArray(ids) && ids.length === 1 && isDisplayText(ids[0]) ? match : null;
}

/** The two sides of a market that trades by itself. */
export function nativeRows(market: MarketDetail): (MarketOutcome & { id: string })[] {
  const { outcomes } = market;
  const [first, second, ...others] = outcomes;
  if (!isConditionId(market.conditionId) || isLadder(market)) return [];
  if (!first || !second || others.length > 0) return [];
  if (first.id === second.id || sameText(first.name, second.name)) return [];
  return outcomes.flatMap((outcome) => {
    const { id, name } = outcome;
    return isTokenId(id) && isDisplayText(name) ? [{ ...outcome, id }] : [];
  });
}

export const proofs = (market: MarketDetail, now: number, venue: string): VenueProof[] =>
  nativeRows(market).flatMap((row) => {
    const { venueMarketId, venueMarketOutcomeIds = [] } = venueMatch(row, now, venue) ?? {};
    const [outcomeId] = venueMarketOutcomeIds;
    const { id, name, matchesExpiresAtMs: expiresAt } = row;
    if (!venueMarketId || !outcomeId || !isFigure(expiresAt)) return [];
    const conditionId = market.conditionId.toLowerCase();
    return [
      { conditionId, tokenId: id, outcome: name, marketId: venueMarketId, outcomeId, expiresAt },
    ];
  });

/** What is held of a position that is still open, or null where its record doesn't add up. */
export function activeLegs(position: AggPosition): ActiveLegs | null {
  const { status, settled, redeemStatus, payoutEligible, shares, venues } = position;
  const isOpen = status === 'active' && settled !== true && redeemStatus === 'ineligible';
  if (!isOpen || payoutEligible !== false || !isFigure(shares) || shares <= 0) return null;
  if (!Array.isArray(venues) || !venues.every(({ size }) => isFigure(size) && size >= 0)) {
    return null;
  }
  const held = venues.filter(({ size }) => size > 0);
  const sum = held.reduce((total, { size }) => total + size, 0);
  if (held.length === 0 || Math.abs(sum - shares) > Math.max(1e-6, shares * 1e-6)) return null;

  const sizeable = held.filter(({ size }) => size >= DUST_SHARES);
  const parts = sizeable.length > 0 ? sizeable : held;
  const legs = parts.filter(
    (part): part is HeldLeg =>
      isQuotableSellVenue(part.venue) &&
      isDisplayText(part.venueMarketId) &&
      isDisplayText(part.venueMarketOutcomeId),
  );
  const venueCount = new Set(legs.map(({ venue }) => venue)).size;
  return venueCount === parts.length ? { legs, held } : null;
}

/** The market's own outcome that a venue's leg is a part of. */
export function legRow(
  { venue, venueMarketId, venueMarketOutcomeId }: HeldLeg,
  outcome: string,
  market: MarketDetail,
  now: number,
): VenueProof | null {
  const known = proofs(market, now, venue).filter(({ marketId }) => marketId === venueMarketId);
  const exact = known.filter(({ outcomeId }) => outcomeId === venueMarketOutcomeId);
  const [proof, ...others] = exact.length > 0 ? exact : known;
  if (!proof || others.length > 0) return null;
  if (exact.length > 0) return proof;

  // The venue names one side only, and the leg holds the other.
  const rows = nativeRows(market);
  const other = rows.find(({ id }) => id !== proof.tokenId);
  const until = other && verifiedUntil(other, now);
  if (!other || !until || rows.length !== 2) return null;
  if (other.matchedMarkets?.some((match) => match.venue === venue)) return null;
  const side = sideOf(other.name);
  const provenSide = sideOf(proof.outcome);
  if (!side || !provenSide || side === provenSide || sideOf(outcome) !== side) return null;
  return {
    ...proof,
    tokenId: other.id,
    outcome: other.name,
    outcomeId: venueMarketOutcomeId,
    expiresAt: Math.min(proof.expiresAt, until),
  };
}
