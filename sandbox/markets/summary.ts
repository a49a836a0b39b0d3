/*
 * Builds the replies that describe a market or a ladder, joining its fixed facts with the state
 * and chance of the moment. summaryOf sends a listing with a ladder to ladderSummary and others to
 * marketSummary; both draw on the same helpers and so share most fields. cardOf then takes away
 * what a listing is marked to leave out. A single time is read for each summary, so that status,
 * chance and volume belong together.
 */
import type { Sandbox } from '../sandbox';
import { venueMarketId, venueOutcomeId } from '../venueOutcome';
import { DAY, HOUR, MINUTE } from './calendar';
import { tokenId } from './ids';
import { chanceOf, complement, type MarketState, stateOf } from './marketState';
import { pictureUrl } from './pictures';
import { drawn, seedOf } from './random';
import type { Ladder, Listing, Market } from './types';

export type Summary = ReturnType<typeof summaryOf>;

/** A market as list replies carry it. */
export const summaryOf = (
  sandbox: Sandbox,
  { market, ladder }: Omit<Listing, 'inLists'>,
  inFull = false,
) => (ladder ? ladderSummary(sandbox, ladder, inFull) : marketSummary(sandbox, market, inFull));

/** A market as lists have it: what some of them leave out is in its own record. */
export function cardOf({ market }: Pick<Listing, 'market'>, summary: Summary) {
  const { conditionId, question, outcomes } = summary;
  if (market.leftOut === 'details') return { conditionId, question };
  if (market.leftOut === undefined) return summary;
  // What remains here is a listing that lacks one answer's id: the first outcome loses it and the
  // others keep theirs. For a ladder, market is the first rung, which carries the mark of its
  // topic.
  const isFirst = (id: string) => id === outcomes[0]?.id;
  return {
    ...summary,
    outcomes: outcomes.map(({ id, ...answer }) => (isFirst(id) ? answer : { id, ...answer })),
  };
}
export type Card = ReturnType<typeof cardOf>;

export function marketSummary(sandbox: Sandbox, market: Market, inFull = false) {
  const now = sandbox.now();
  const state = stateOf(sandbox, market, now);
  const chance = chanceOf(sandbox, market, now);
  return {
    ...common(sandbox, market, now),
    conditionId: market.conditionId,
    question: market.question,
    slug: market.slug,
    kind: market.kind as string,
    event: null as { id: string; title: string; slug: string; marketCount: number } | null,
    ...(market.lineName !== undefined && { lineName: market.lineName }),
    ...(market.sports && { sports: market.sports }),
    outcomes: market.names.map((name, index) =>
      outcome(state, index, {
        id: tokenId(market.conditionId, index),
        name,
        outcomeIndex: index,
        probability: index === 0 ? chance : complement(chance),
        ...matchOf(market, [index], now, inFull),
      }),
    ),
    status: state.status,
    tradeable: state.tradeable,
    winner: state.winner === null ? null : market.names[state.winner],
    ...(state.winner !== null && { winningOutcomeId: tokenId(market.conditionId, state.winner) }),
    ...moneyOf([market], now),
    ...matchOf(market, [0, 1], now, inFull),
  };
}

function ladderSummary(sandbox: Sandbox, ladder: Ladder, inFull: boolean) {
  const now = sandbox.now();
  // The first rung lends the ladder its category, tags, picture, venues and closing time.
  const [lead] = ladder.rungs;
  if (!lead) throw new RangeError(`${ladder.slug} has no answers`);
  const rungs = ladder.rungs.map((market) => ({ market, state: stateOf(sandbox, market, now) }));
  // One tradeable rung keeps the ladder open. With none left it is closed until the last rung is
  // resolved.
  const open = rungs.some(({ state }) => state.tradeable);
  const resolved = rungs.every(({ state }) => state.status === 'resolved');
  // No winner is named while a rung is unresolved, even if another has already come true. Where
  // several answers can come true, the first in rung order is taken; where none did, winner stays
  // null and winningOutcomeId is absent.
  const winner = resolved ? rungs.find(({ state }) => state.winner === 0)?.market : undefined;
  return {
    ...common(sandbox, lead, now),
    conditionId: ladder.conditionId,
    question: ladder.title,
    slug: ladder.slug,
    kind: 'multi',
    event: {
      id: `event-${ladder.conditionId.slice(2, 14)}`,
      title: ladder.title,
      slug: ladder.slug,
      marketCount: rungs.length,
    },
    outcomes: rungs.map(({ market, state }) => ({
      ...outcome(state, 0, {
        id: market.conditionId,
        name: market.lineName ?? market.question,
        probability: chanceOf(sandbox, market, now),
        ...matchOf(market, [0], now, inFull),
      }),
      closesAtMs: market.closesAtMs,
    })),
    status: open ? 'open' : resolved ? 'resolved' : 'closed',
    tradeable: open,
    winner: winner?.lineName ?? null,
    ...(winner && { winningOutcomeId: winner.conditionId }),
    ...moneyOf(ladder.rungs, now),
    ...matchOf(lead, [0], now, inFull),
  };
}

/**
 * A market can be looked up before it opens, so the opening time is held to the present at the
 * latest.
 */
const common = (sandbox: Sandbox, market: Market, now: number) => ({
  category: market.category,
  tags: market.tags,
  closesAtMs: market.closesAtMs,
  opensAtMs: Math.min(market.opensAtMs, now),
  imageUrl: pictureUrl(sandbox, market.art.emoji, market.art.tint),
  venues: market.venues,
});

/**
 * The winner field is absent until the market is decided, and from then on true or false for the
 * outcome.
 */
const outcome = <T extends { probability: number }>(
  { status, tradeable, winner }: MarketState,
  index: number,
  fields: T,
) => ({
  ...fields,
  priceCents: centsOf(fields.probability),
  status,
  tradeable,
  ...(winner !== null && { winner: winner === index }),
});

/** Halves go to the likelier side, so that two sides add up to 100. */
const centsOf = (probability: number): number =>
  probability > 0.5 ? Math.round(probability * 100) : 100 - Math.round((1 - probability) * 100);

/** The venues were last compared a few minutes ago. Lists leave out what they matched. */
function matchOf(market: Market, outcomeIndexes: number[], now: number, inFull: boolean) {
  // Rounded down to ten minutes, so replies within that span agree: at 12:37 the check reads 12:30
  // and expires at 18:30.
  const checkedAtMs = Math.floor(now / (10 * MINUTE)) * 10 * MINUTE;
  const { conditionId } = market;
  return {
    matchStatus: 'verified',
    matchedVenues: market.venues,
    matchedMarkets: (inFull ? market.venues : []).map((venue) => ({
      venue,
      venueMarketId: venueMarketId(venue, conditionId),
      venueMarketOutcomeIds: outcomeIndexes.map((outcomeIndex) =>
        venueOutcomeId({ venue, conditionId, outcomeIndex }),
      ),
    })),
    matchesCheckedAtMs: checkedAtMs,
    matchesExpiresAtMs: checkedAtMs + 6 * HOUR,
  };
}

/** Turnover grows over a market's life, so its last day is always part of the whole. */
function moneyOf(markets: Market[], now: number) {
  const traded = (market: Market, atMs: number) => {
    const life = market.closesAtMs - market.opensAtMs;
    // Held between 0 and 1 because a negative number to the power of 1.4 is NaN, and so that
    // turnover stops growing at the close. Halfway through its life a market has traded 0.5 **
    // 1.4, about 38% of its turnover.
    const part = Math.min(1, Math.max(0, (atMs - market.opensAtMs) / life));
    return market.turnoverUsd * part ** 1.4;
  };
  // The volume of the last day is the difference of two such totals. It equals the whole volume on
  // the first day and falls to 0 a day after the close.
  const total = (atMs: number) => markets.reduce((sum, market) => sum + traded(market, atMs), 0);
  // Between 4% and 7% of the full turnover, fixed by the first market's slug. Turn 9 keeps this
  // draw apart from turn 1, which decides outcomes in questionsOf.
  const depth = 0.04 + 0.03 * drawn(seedOf(markets[0]?.slug ?? ''), 9);
  const turnover = markets.reduce((sum, market) => sum + market.turnoverUsd, 0);
  return {
    volumeUsd: Math.round(total(now)),
    volume24hUsd: Math.round(total(now) - total(now - DAY)),
    liquidityUsd: Math.round(turnover * depth),
  };
}
