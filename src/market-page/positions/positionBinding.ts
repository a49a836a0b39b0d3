/*
 * Decides whether an aggregated position belongs to the market or ladder rung on the page, and
 * builds the holding to show if it does. Both binders first take the legs that are still open,
 * then require a venue match for every one of them, and return null at the first doubt. A binding
 * carries the time at which its proof lapses, so it must not be used beyond that. Separate helpers
 * find other game lines by their question and split a bound holding by venue.
 */
import { isConditionId } from '../../lib/conditionId';
import { sameText } from '../../lib/sameText';
import { isFigure } from '../../lib/shape';
import { type Holding, holdingFigures } from '../../markets/holding';
import { venueHoldings } from '../../markets/venueHoldings';
import type { AggPosition, InsightsOrder } from '../../server/records/insights';
import type { MarketDetail, MarketOutcome } from '../../server/records/markets';
import { activeLegs, isDisplayText, legRow, venueMatch } from './positionProofs';

/** A position that is proven to be on a market, for as long as the proof holds. */
export type PositionBinding = { position: Holding; expiresAt: number };

/** A line of the page's game. */
export type GameLine = { conditionId: string; question: string };

/**
 * The largest number of distinct lines `linesFor` returns; with more it returns none.
 */
const MOST_LINES = 4;

/**
 * Loose equality lets both null and a missing winner count as undecided.
 */
const isUndecided = ({ winner }: { winner?: unknown }) => winner == null;

/**
 * Binds a position to a market with two sides. Each leg is proven by itself through `legRow`, and
 * the binding stands only if all legs lead to the same outcome token.
 */
export function bindAgg(
  agg: AggPosition,
  market: MarketDetail,
  now: number,
): PositionBinding | null {
  const active = activeLegs(agg);
  if (!active || market.tradeable !== true || !isUndecided(market)) return null;
  const found = active.legs.map((leg) => legRow(leg, agg.outcome, market, now));
  const proven = found.filter((proof) => proof !== null);
  const [first] = proven;
  const agree = proven.every(({ tokenId }) => tokenId === first?.tokenId);
  // One unproven leg rejects the whole position, since its figures cover all venues and can't be
  // shown for a part.
  if (!first || !agree || proven.length < found.length) return null;
  // Looks at `held`, which still includes dust, and not at `legs`: a crumb of 0.001 on a second
  // venue already leaves the position id null.
  const isNative = active.held.length === 1 && active.held[0]?.venue === 'polymarket';
  return {
    position: {
      positionId: isNative ? first.tokenId : null,
      conditionId: first.conditionId,
      category: market.category ?? null,
      title: market.question,
      question: market.question,
      imageUrl: market.imageUrl ?? null,
      outcome: first.outcome,
      ...holdingFigures(agg),
    },
    expiresAt: Math.min(...proven.map(({ expiresAt }) => expiresAt)),
  };
}

/** Binds a position to a rung of a ladder, which is a market by itself. */
export function bindLadderRow(
  agg: AggPosition,
  ladder: MarketDetail,
  row: MarketOutcome,
  now: number,
): PositionBinding | null {
  const active = activeLegs(agg);
  const isOpen = ladder.tradeable === true && isUndecided(ladder);
  // The ladder must say that it trades, while a rung is refused only if it says that it doesn't.
  if (!active || !isOpen || row.tradeable === false || !isUndecided(row)) return null;
  if (!isConditionId(row.id) || !isDisplayText(row.name)) return null;
  // Takes the spelling from this list, so `yes` is shown as `Yes`; an outcome other than these two
  // ends in null.
  const outcome = ['Yes', 'No'].find((side) => sameText(side, agg.outcome?.trim()));
  const expiresAt = row.matchesExpiresAtMs;
  if (!outcome || !isFigure(expiresAt)) return null;
  // `activeLegs` never returns an empty list of legs, so this can't pass without a check.
  const isProven = active.legs.every((leg) => {
    const match = venueMatch(row, now, leg.venue);
    // A rung lists one outcome id per venue, which stands for Yes. Another id in the same venue
    // market counts as No, and either must agree with the position's own outcome.
    const isYes = match?.venueMarketOutcomeIds[0] === leg.venueMarketOutcomeId;
    return match?.venueMarketId === leg.venueMarketId && isYes === (outcome === 'Yes');
  });
  if (!isProven) return null;
  // The rung's name stands in where the position has no question fit to show.
  const question = isDisplayText(agg.question) ? agg.question : row.name;
  return {
    position: {
      positionId: null,
      conditionId: row.id.toLowerCase(),
      category: ladder.category ?? null,
      title: question,
      question,
      imageUrl: row.imageUrl ?? ladder.imageUrl ?? null,
      outcome,
      ...holdingFigures(agg),
    },
    expiresAt,
  };
}

/** A question as far as venues write it alike. */
export const questionKey = (question: unknown): string | null =>
  isDisplayText(question)
    ? question
        .normalize('NFKC')
        .toLowerCase()
        .replace(/[\u2010-\u2015\u2212]/g, '-')
        .replace(/[\u2018\u2019\u201c\u201d"'`]/g, '')
        .replace(/\s+/g, ' ')
        .trim()
    : null;

/** The other lines of the game that a position may be on; none when too many ask the same. */
export function linesFor(
  { question }: Pick<AggPosition, 'question'>,
  lines: readonly GameLine[] | undefined,
  conditionId: string,
): string[] {
  const key = questionKey(question);
  if (key === null || !lines) return [];
  const ids = lines
    .filter(
      (line) =>
        isConditionId(line.conditionId) &&
        !sameText(line.conditionId, conditionId) &&
        questionKey(line.question) === key,
    )
    .map((line) => line.conditionId.toLowerCase());
  // Repeats are removed after lowering the case and before the limit, so one line listed twice
  // counts once.
  const distinct = [...new Set(ids)];
  return distinct.length > MOST_LINES ? [] : distinct;
}

/** Tells the venues apart where there are several. */
export function merged(
  binding: PositionBinding,
  orders: readonly InsightsOrder[],
): PositionBinding {
  const { agg } = binding.position;
  // Dust is no leg here, so a position with one sizeable leg keeps its binding as it is.
  if (!agg || (activeLegs(agg)?.legs.length ?? 0) < 2) return binding;
  const split = venueHoldings([binding.position], orders).find(
    ({ venueLegs = [] }) => venueLegs.length > 1,
  );
  // Only the holding is replaced; the expiry of the proof stays.
  return split ? { ...binding, position: split } : binding;
}
