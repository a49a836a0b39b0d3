/*
 * Connects the markets with the trading ledger: it describes an outcome for an order, prices a
 * share at an earlier moment, decides a market and records fills. Markets are looked up by the
 * sandbox clock on each call, and an unknown id is answered with null, false or no action instead
 * of an error. Deciding a market and recording a fill also publish to followers, once the change
 * has been made.
 */
import type { Sandbox } from '../sandbox';
import { bookOf } from './book';
import { ladderById, ladderOf, marketById } from './catalogue';
import { tokenId } from './ids';
import { chanceOf, complement, decide, stateOf } from './marketState';
import { pictureUrl } from './pictures';
import type { Fill } from './world';

/** One outcome as the trading ledger needs it. */
export type TradedOutcome = {
  conditionId: string;
  outcomeIndex: number;
  outcomeId: string;
  outcome: string;
  question: string;
  category: string | null;
  imageUrl: string | null;
  kind: 'binary' | 'multi' | 'game';
  closesAtMs: number | null;
  venues: string[];
  tradeable: boolean;
  /** Prices from 0 to 1; null when nobody offers. */
  bid: number | null;
  ask: number | null;
  /** null until the market is decided. */
  won: boolean | null;
};

export function tradedOutcome(
  sandbox: Sandbox,
  conditionId: string,
  outcomeIndex: number,
): TradedOutcome | null {
  const now = sandbox.now();
  const market = marketById(conditionId, now);
  // Beyond refusing other outcomes, this narrows the index to 0 or 1, which the pair of books and
  // the pair of names below rely on.
  if (!market || (outcomeIndex !== 0 && outcomeIndex !== 1)) return null;
  const { tradeable, winner } = stateOf(sandbox, market);
  const { bid, ask } = bookOf(sandbox, market)[outcomeIndex];
  return {
    conditionId: market.conditionId,
    outcomeIndex,
    outcomeId: tokenId(market.conditionId, outcomeIndex),
    outcome: market.names[outcomeIndex],
    question: market.question,
    category: market.category,
    imageUrl: pictureUrl(sandbox, market.art.emoji, market.art.tint),
    kind: ladderOf(market, now) ? 'multi' : market.kind,
    closesAtMs: market.closesAtMs,
    venues: market.venues,
    tradeable,
    bid,
    ask,
    won: winner === null ? null : winner === outcomeIndex,
  };
}

/** What a share was worth at a moment in the past. */
export function priceThen(
  sandbox: Sandbox,
  { conditionId, outcomeIndex }: { conditionId: string; outcomeIndex: number },
  atMs: number,
): number | null {
  // The market is found by the present time and only its chance is taken at atMs. Without a market
  // the chance is null and is passed on as it is, not turned into a complement.
  const market = marketById(conditionId, sandbox.now());
  const chance = market && chanceOf(sandbox, market, atMs);
  return outcomeIndex === 0 || chance === null ? chance : complement(chance);
}

/** Of a ladder, the index names the answer that came true. False without such a market or outcome. */
export function decideMarket(sandbox: Sandbox, conditionId: string, winningIndex: number): boolean {
  const rung = ladderById(conditionId, sandbox.now())?.rungs[winningIndex];
  const market = rung ?? marketById(conditionId, sandbox.now());
  // A rung wins by its own Yes, so index 2 of a ladder decides the third rung with outcome 0. For
  // a single market the index is the outcome itself.
  const winner = rung ? 0 : winningIndex;
  if (!market || (winner !== 0 && winner !== 1)) return false;
  // Deciding can touch more than one market, and each gets its own message. The state is read
  // after decide has run, so the message names the winner on record.
  for (const decided of decide(sandbox, market, winner, true)) {
    const state = stateOf(sandbox, decided);
    sandbox.publish(`oracle:${decided.conditionId}`, {
      conditionId: decided.conditionId,
      outcome: decided.names[state.winner ?? 0],
      ts: sandbox.now(),
    });
  }
  return true;
}

const KEPT_FILLS = 500;

/** Shows an order's fill in the market's activity and to everybody who follows its trades. */
export function recordFill(sandbox: Sandbox, fill: Omit<Fill, 'atMs'>): void {
  const now = sandbox.now();
  const market = marketById(fill.conditionId, now);
  if (!market) return;
  const { fills } = sandbox.world.markets;
  // The market's own id replaces the one passed in, so that the stored fill and the channel below
  // use the same id.
  fills.push({ ...fill, conditionId: market.conditionId, atMs: now });
  // Below the limit the count is negative, which splice treats as 0, so nothing is removed. With
  // 501 fills the oldest one goes. The limit covers the fills of the whole sandbox, not those of
  // one market.
  fills.splice(0, fills.length - KEPT_FILLS);
  sandbox.changed();
  sandbox.publish(`trades:${market.conditionId}`, {
    ts: now,
    probability: chanceOf(sandbox, market, now),
    outcome: market.names[fill.outcomeIndex === 0 ? 0 : 1],
    outcomeIndex: fill.outcomeIndex,
  });
}
