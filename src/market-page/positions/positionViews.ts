/*
 * Turns holdings into the texts that cards, bubbles and the holders' list show. `betView` formats
 * one holding and keeps the raw numbers in `usd`, because `overviewView` sums those and not the
 * rounded texts. `myPositionsView` joins the two and adds the overview for more than one bet.
 * Missing figures stay null through the sums and become a dash or an absent text at the end, so
 * that they aren't mistaken for zero.
 */
import { figureOrNull, isFigure } from '../../lib/shape';
import {
  entryCents,
  type Holding,
  holdingPnl,
  pnlNote,
  type ReasonText,
} from '../../markets/holding';
import { displayShares } from '../../markets/shares';
import type { MarketFact } from '../../markets/types';
import { displayMoney, groupedNumber, signedMoney } from '../../money/format';
import { sideOf } from '../../money/marketSides';
import { venueDisplayName } from '../../money/venueNames';
import type { MyPick } from '../hero/PickBubble';

type Tone = MyPick['tone'];
type PillTone = 'yes' | 'no' | 'other';
type Named = { pill: string; name: string };

type Figures = {
  venueText: string;
  value: string;
  valueLabel: string;
  pnl: string | null;
  pnlTone: Tone;
  pnlLabel: string;
  invested: string;
};

export type BetView = Named &
  Figures & {
    /**
     * Tells bets apart in a list; see `keyOf` for what goes into it.
     */
    key: string;
    pillTone: PillTone;
    venues: string[];
    shares: string;
    entry: string;
    /**
     * Filled only for a bet with two or more venue legs; otherwise empty.
     */
    legs: { venue: string; name: string; shares: string; value: string | null }[];
    note: string | null;
    holding: Holding;
    /** The numbers behind the texts. */
    usd: {
      value: number | null;
      invested: number | null;
      pnl: number | null;
      pnlEstimated: boolean;
      valueEstimated: boolean;
    };
  };

export type PositionsOverview = Figures & { bets: number; venues: number; notes: string[] };

export type MarketPositionView = {
  venue: string;
  /**
   * The tone is left out for a profit of zero or none, and the percentage wherever it can't be
   * compared with the cost.
   */
  summary: { pnl: string; pnlLabel: string; pnlTone?: 'up' | 'down'; pnlPercent?: string };
};

export type BetTarget =
  { line: { side: string | null; name: string } } | { row: string } | { market: string };

/**
 * A set keeps the order of first appearance, so venues sorted by size stay that way.
 */
const distinct = (names: string[]) => [...new Set(names)];

/** Null as soon as one part of the sum is missing. */
const sumOf = (values: readonly (number | null)[]) =>
  values.every(isFigure) ? values.reduce((sum, value) => sum + value, 0) : null;

export function toneOf(usd: number | null): Tone {
  // Rounds first, so the tone follows whole cents: 0.004 becomes 0 and is flat, 0.006 becomes 1
  // and is up. A missing amount is flat too.
  const cents = Math.round((usd ?? 0) * 100);
  if (cents === 0) return 'flat';
  return cents > 0 ? 'up' : 'down';
}

/**
 * No names give an empty string and one name stands alone; three read as `A, B and C`.
 */
export const joinAnd = (names: readonly string[]): string =>
  names.length < 2 ? names.join() : `${names.slice(0, -1).join(', ')} and ${names.at(-1)}`;

export const pillToneOf = (text: string): PillTone => sideOf(text) ?? 'other';

const signedOrNone = (usd: number | null) => (usd === null ? null : signedMoney(usd));

/**
 * What the shares still held cost: 0.40 times 40 shares is 16. A missing or negative price gives
 * null, while a price of zero is a valid cost.
 */
export function costOf({ avgEntryPrice, currentSharesBalance }: Holding): number | null {
  if (!isFigure(avgEntryPrice) || avgEntryPrice < 0 || !isFigure(currentSharesBalance)) return null;
  return avgEntryPrice * currentSharesBalance;
}

export function pickBubble(holding: Holding, reasonText: ReasonText): MyPick {
  const { pnl } = holdingPnl(holding, reasonText);
  // Applies to aggregated holdings only. Once no shares are left, an entry price has nothing to
  // refer to and is dropped.
  const isSoldOut = holding.agg && !((holding.currentSharesBalance ?? 0) > 0);
  return {
    pnl: signedOrNone(pnl),
    tone: toneOf(pnl),
    entry: isSoldOut ? null : entryCents(holding),
  };
}

export function picksBubble(holdings: readonly Holding[], reasonText: ReasonText): MyPick {
  // One holding without a profit makes the whole sum null; unlike the overview, the bubble has no
  // room to say which is missing.
  const pnl = sumOf(holdings.map((holding) => holdingPnl(holding, reasonText).pnl));
  return { pnl: signedOrNone(pnl), tone: toneOf(pnl), entry: null, bets: holdings.length };
}

export function betName(holding: Holding, target: BetTarget): Named {
  // A blank outcome counts as Yes. For a line, a side label that isn't blank takes precedence over
  // it.
  const pill = holding.outcome?.trim() || 'Yes';
  if ('line' in target) return { pill: target.line.side?.trim() || pill, name: target.line.name };
  return { pill, name: 'row' in target ? target.row : target.market };
}

const heldVenues = ({ agg }: Holding) =>
  (agg?.venues ?? []).filter(({ size }) => isFigure(size) && size > 0);

/**
 * Largest first.
 */
const bySize = (a: { size: number }, b: { size: number }) => b.size - a.size;

export function holdingVenues(holding: Holding): string[] {
  // Existing venue legs keep their order; otherwise the held parts are sorted by size.
  // `heldVenues` filters into a new array, so sorting in place doesn't reorder the holding's own
  // list.
  const parts = holding.venueLegs ?? heldVenues(holding).sort(bySize);
  return parts.length > 0
    ? distinct(parts.map(({ venue }) => venueDisplayName(venue)))
    : [holding.venue || 'Polymarket'];
}

/**
 * An empty note becomes null, so that there is one value for no note.
 */
export const betNote = (holding: Holding, reasonText: ReasonText): string | null =>
  pnlNote(holding, reasonText) || null;

/**
 * Names the ids on each venue as well, so two bets on the same market and outcome get different
 * keys if their venue parts differ. The parts are sorted because their order in the record must
 * not change the key.
 */
function keyOf(holding: Holding): string {
  const { conditionId, positionId, outcome, agg } = holding;
  const venues = heldVenues(holding)
    .map(({ venue, venueMarketOutcomeId }) => `${venue}:${venueMarketOutcomeId}`)
    .sort()
    .join('|');
  // JSON keeps the fields apart and null distinct from text, which plain joining would not.
  return JSON.stringify([conditionId, positionId, outcome, agg?.id ?? null, venues || null]);
}

export function betView(holding: Holding, { pill, name }: Named, reasonText: ReasonText): BetView {
  const { pnl, label, estimatedValue } = holdingPnl(holding, reasonText);
  const { currentValueUsd, currentSharesBalance } = holding;
  const venueLegs = holding.venueLegs ?? [];
  const invested = costOf(holding);
  const venues = holdingVenues(holding);
  // With venue legs the total is their sum, so the number agrees with the parts listed below it:
  // 30 and 10 give 40.
  const shares =
    venueLegs.length > 0
      ? venueLegs.reduce((sum, leg) => sum + leg.shares, 0)
      : currentSharesBalance;
  return {
    key: keyOf(holding),
    pill,
    pillTone: pillToneOf(pill),
    name,
    venues,
    venueText: joinAnd(venues),
    value: displayMoney(currentValueUsd),
    valueLabel: estimatedValue ? 'Est. value' : 'Value',
    pnl: signedOrNone(pnl),
    pnlTone: toneOf(pnl),
    pnlLabel: label ?? 'P&L',
    invested: displayMoney(invested),
    shares: displayShares(shares),
    entry: entryCents(holding) ?? '—',
    legs:
      venueLegs.length < 2
        ? []
        : venueLegs.map((leg) => ({
            venue: leg.venue,
            name: venueDisplayName(leg.venue),
            shares: `${displayShares(leg.shares)} sh`,
            value: isFigure(leg.valueUsd) ? `≈ ${displayMoney(leg.valueUsd)}` : null,
          })),
    note: betNote(holding, reasonText),
    holding,
    usd: {
      value: figureOrNull(currentValueUsd),
      invested,
      pnl,
      pnlEstimated: label?.startsWith('Est.') ?? false,
      valueEstimated: estimatedValue,
    },
  };
}

/**
 * Adds up the bets on the page. Profit and the other sums treat gaps differently: profit is summed
 * over the bets that have one and says so, while value and invested are missing as soon as one bet
 * lacks them.
 */
export function overviewView(bets: readonly BetView[]): PositionsOverview {
  const told = bets.filter(({ usd }) => isFigure(usd.pnl));
  // Stays empty when no bet has a profit. There is then no total that could leave something out,
  // so neither the count nor the notes appear.
  const untold = told.length > 0 ? bets.filter((bet) => !told.includes(bet)) : [];
  const pnl = told.length > 0 ? sumOf(told.map(({ usd }) => usd.pnl)) : null;
  // One estimated profit makes the whole total an estimate.
  const label = told.some(({ usd }) => usd.pnlEstimated) ? 'Est. total P&L' : 'Total P&L';
  const venues = distinct(bets.flatMap((bet) => bet.venues));
  return {
    venueText: joinAnd(venues),
    value: displayMoney(sumOf(bets.map(({ usd }) => usd.value))),
    valueLabel: bets.some(({ usd }) => usd.valueEstimated) ? 'Est. total value' : 'Total value',
    pnl: signedOrNone(pnl),
    pnlTone: toneOf(pnl),
    pnlLabel: untold.length > 0 ? `${label}, ${told.length} of ${bets.length} bets` : label,
    invested: displayMoney(sumOf(bets.map(({ usd }) => usd.invested))),
    bets: bets.length,
    venues: venues.length,
    notes: untold.map(({ pill, pillTone, name, venueText }) => {
      // A pill such as `Over 2.5` says enough alone, but Yes or No needs the name after it, as in
      // `Yes Rain`.
      const bet = pillTone === 'other' ? pill : `${pill} ${name}`;
      return `${bet}: ${venueText} gives no P&L for it, so the total leaves it out`;
    }),
  };
}

export function myPositionsView(
  holdings: readonly Holding[],
  nameOf: (holding: Holding) => Named,
  reasonText: ReasonText,
): { bets: BetView[]; overview?: PositionsOverview } {
  const bets = holdings.map((holding) => betView(holding, nameOf(holding), reasonText));
  // The `overview` key is absent, not null, for fewer than two bets.
  return bets.length > 1 ? { bets, overview: overviewView(bets) } : { bets };
}

/** The viewer's own line among the top holders. */
export function marketPositionView(
  holding: Holding,
  _view: unknown,
  reasonText: ReasonText,
): MarketPositionView {
  const { venueLegs, venue, unrealizedPnlUsd } = holding;
  const { pnl, label } = holdingPnl(holding, reasonText);
  // Undefined when no venue part is held, and the holding's own venue text is used then.
  const [largest] = heldVenues(holding).sort(bySize);
  const ownText = venue || 'Polymarket';
  // A holding split over venues keeps its joint text, such as `Kalshi + Polymarket`, instead of
  // the largest venue alone.
  const isSplit = (venueLegs?.length ?? 0) > 1 && Boolean(venue);
  const summary: MarketPositionView['summary'] = {
    pnl: pnl === null ? '—' : signedMoney(pnl),
    pnlLabel: label ?? 'P&L',
  };
  // Skips both null and zero. The sign is taken before rounding, so 0.004 is up here although
  // `toneOf` calls it flat.
  if (pnl) summary.pnlTone = pnl > 0 ? 'up' : 'down';
  const invested = costOf(holding);
  // The cost covers only the shares still held, so a percentage is given only if the profit is
  // exactly the unrealized one. A profit of 4 on 16 gives 25.0%; with earlier sales mixed in, the
  // two would not belong together.
  if (pnl !== null && pnl === unrealizedPnlUsd && invested !== null && invested > 0) {
    // Drops the sign, which the profit text already carries.
    summary.pnlPercent = `${Math.abs((pnl / invested) * 100).toFixed(1)}%`;
  }
  return { venue: isSplit || !largest ? ownText : venueDisplayName(largest.venue), summary };
}

/**
 * Puts the number of traders right before the `Resolves` fact, or last without one. The given list
 * is left as it is: the result is a new array even when there is nothing to add.
 */
export function withTradersFact(facts: readonly MarketFact[], traders: number): MarketFact[] {
  if (traders <= 0) return [...facts];
  const fact = { label: 'Traders', value: groupedNumber(traders) };
  const resolves = facts.findIndex(({ label }) => label === 'Resolves');
  const place = resolves < 0 ? facts.length : resolves;
  return [...facts.slice(0, place), fact, ...facts.slice(place)];
}
