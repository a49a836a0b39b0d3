/*
 * Tells how a market stands and what its side 0 is worth at a moment. Decisions and set prices
 * stored in the sandbox's world are laid over the market's own `winner` and `chanceAt`. `setPrice`
 * and `decide` write to that store, `stateOf` and `chanceOf` read it on each call. Both readers
 * look at a decision first, then at cancellation, then at settlement; they have to keep the same
 * order to agree.
 */
import type { Sandbox } from '../sandbox';
import { ladderOf } from './catalogue';
import type { Market } from './types';

export type MarketState = {
  status: 'open' | 'closed' | 'resolved';
  tradeable: boolean;
  /** Known once resolved. */
  winner: 0 | 1 | null;
  /** The book has one side left, although trading may still go on. */
  decided: 0 | 1 | null;
};

export const isCancelled = ({ cancelledAtMs }: Market, atMs: number): boolean =>
  cancelledAtMs !== undefined && atMs >= cancelledAtMs;

export function stateOf(sandbox: Sandbox, market: Market, now = sandbox.now()): MarketState {
  const decision = sandbox.world.markets.decisions[market.conditionId];
  // A decision made after `now` does not count yet, so an earlier moment can still be asked about.
  const made = decision && decision.atMs <= now ? decision : null;
  if (!made && isCancelled(market, now)) {
    return { status: 'closed', tradeable: false, winner: null, decided: null };
  }
  if (made?.settled || now >= market.settlesAtMs) {
    // A stored decision outranks the market's own result, even when settlement comes by the clock.
    const winner = made?.winner ?? market.winner();
    return { status: 'resolved', tradeable: false, winner, decided: winner };
  }
  const past = now >= market.closesAtMs;
  // Between closing and settling, a market traded to the end stays open with `decided` set and
  // `winner` still null. Others are closed by then, and `decided` is filled only if a decision was
  // made.
  const decided = made?.winner ?? (past && market.tradedToTheEnd ? market.winner() : null);
  const open = !past || market.tradedToTheEnd === true;
  return { status: open ? 'open' : 'closed', tradeable: open, winner: null, decided };
}

/**
 * Chances are kept to thousandths, which is a tenth of a percent.
 */
const FINEST = 1000;

/** The chance of side 0 at a moment, now or in the past. */
export function chanceOf(sandbox: Sandbox, market: Market, atMs: number): number {
  const { decisions, prices } = sandbox.world.markets;
  const decision = decisions[market.conditionId];
  // Settled or not, a decision moves the chance to the very end from its moment on; earlier
  // moments keep their old price.
  if (decision && atMs >= decision.atMs) return decision.winner === 0 ? 1 : 0;
  if (isCancelled(market, atMs)) return 0.5;
  if (atMs >= market.settlesAtMs) return market.winner() === 0 ? 1 : 0;
  // `findLast` relies on prices lying in order of time, as `setPrice` appends them. Before the
  // first set price the market's own course applies.
  const set = prices[market.conditionId]?.findLast(({ atMs: from }) => from <= atMs);
  const chance = set?.chance ?? market.chanceAt(Math.min(atMs, market.closesAtMs));
  return Math.round(within(chance) * FINEST) / FINEST;
}

/**
 * Exactly 0 and 1 are left to markets whose result is known; a price of 1 set by hand reads as
 * 0.997.
 */
const within = (chance: number): number => Math.min(0.997, Math.max(0.003, chance));

/**
 * Rounding removes the floating-point remainder: 1 - 0.9 gives 0.1, not 0.09999999999999998.
 */
export const complement = (chance: number): number => Math.round((1 - chance) * FINEST) / FINEST;

export function setPrice(sandbox: Sandbox, { conditionId }: Market, chance: number): void {
  const { prices } = sandbox.world.markets;
  prices[conditionId] = [...(prices[conditionId] ?? []), { atMs: sandbox.now(), chance }];
  sandbox.changed();
}

/** Of answers that exclude each other, a Yes to one is a No to the others. */
export function decide(
  sandbox: Sandbox,
  market: Market,
  winner: 0 | 1,
  settled: boolean,
): Market[] {
  const now = sandbox.now();
  // A No to one answer leaves the others undecided, so the ladder is looked up only for a Yes.
  const ladder = winner === 0 ? ladderOf(market, now) : null;
  const others = ladder?.exclusive
    ? ladder.rungs.filter(({ conditionId }) => conditionId !== market.conditionId)
    : [];
  const { decisions } = sandbox.world.markets;
  decisions[market.conditionId] = { winner, atMs: now, settled };
  for (const { conditionId } of others) decisions[conditionId] = { winner: 1, atMs: now, settled };
  sandbox.changed();
  // The caller gets each market whose decision was written, the given one first.
  return [market, ...others];
}
