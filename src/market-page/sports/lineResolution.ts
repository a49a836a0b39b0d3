/*
 * Works out how a sports card stands: open, decided but not settled, split, or resolved.
 * `sportsCardResolution` starts from `marketResolution`, using the page's fresher facts if the
 * card is the page's own market, and then lays pending results and the live book's winner over it.
 * `lineResolution` narrows that for markets listed as lines, and the last three functions turn the
 * outcome into a name, a note and a yes-or-no result.
 */
import { areMarkets } from '../../lib/conditionId';
import { sameText } from '../../lib/sameText';
import { lineOutcomes } from '../../markets/sides';
import { sideOf } from '../../money/marketSides';
import type { BoardMarket } from '../../server/records/markets';
import { type MarketResolution, marketResolution, PAID_HALF } from '../marketResolution';
import type { MarketPageView } from '../pageView';
import type { LiveLines } from './liveLines';
import { isPlayerProp } from './sportLineRow';

/** The page's own market, which hears of its end before the board does. */
export type PageState = { view: MarketPageView; resolution: MarketResolution };

export type SportsCardResolution = MarketResolution & {
  /**
   * A player's prop whose first side can't be made out; it can't be traded.
   */
  sidesUnavailable: boolean;
  /** The winner is known, but not settled. */
  decided: boolean;
  split: 'settled' | 'pending' | null;
};

/** The market as its page knows it. */
function withPageState(market: BoardMarket, { view, resolution }: PageState) {
  // Keyed by outcome id, so the page's results reach the right outcomes even if the board orders
  // them differently.
  const results = new Map(
    view.outcomes.map(({ outcomeId }, place) => [outcomeId, resolution.results[place]]),
  );
  return {
    ...market,
    status: resolution.status,
    tradeable: resolution.canTrade,
    winner: resolution.winnerName,
    winningOutcomeId: view.winningOutcomeId,
    outcomes: market.outcomes.map((outcome) =>
      results.has(outcome.id) ? { ...outcome, winner: results.get(outcome.id) } : outcome,
    ),
  };
}

export function sportsCardResolution(
  market: BoardMarket,
  page?: PageState,
  decidedWinner: LiveLines['decidedWinner'] = () => null,
): SportsCardResolution {
  const isOwn = page !== undefined && sameText(market.conditionId, page.view.key);
  const base = marketResolution(isOwn ? withPageState(market, page) : market);
  const sidesUnavailable = isPlayerProp(market) && !lineOutcomes(market)[0];
  const canTrade = base.canTrade && !sidesUnavailable;
  // Shared by every state in which buying must stop; the row flags keep one entry per outcome.
  const halted = {
    ...base,
    sidesUnavailable,
    canTrade: false,
    rowCanTrade: market.outcomes.map(() => false),
  };

  const isUndecided = base.status !== 'resolved' && !base.winnerName;
  // Once a market is resolved or has a winner, a pending result no longer matters.
  const pending = isUndecided ? market.pendingResult : undefined;
  const isSplitting = pending ? 'split' in pending : false;
  // Comes before the search for a winner, because a split has none and each outcome's result must
  // be null.
  if (isUndecided && (market.split || isSplitting)) {
    return {
      ...halted,
      winnerName: null,
      results: market.outcomes.map(() => null),
      decided: false,
      split: market.split ? 'settled' : 'pending',
    };
  }
  // A pending result goes before the book, which is asked only while the card could still trade.
  const winnerName = pending?.winner || (canTrade ? decidedWinner(market.conditionId) : null);
  const results = market.outcomes.map(({ name }) => sameText(name, winnerName));
  // A winner that matches no outcome is not adopted; the card then keeps its base state.
  if (winnerName && results.includes(true)) {
    return { ...halted, winnerName, results, decided: true, split: null };
  }
  const state = sidesUnavailable ? halted : { ...base, sidesUnavailable };
  return { ...state, decided: false, split: null };
}

/** As a line is listed and bought: answers that are markets of their own are no sides of it. */
export function lineResolution(
  market: BoardMarket,
  page: PageState,
  decidedWinner: LiveLines['decidedWinner'],
): SportsCardResolution {
  const resolution = sportsCardResolution(market, page, decidedWinner);
  if (!areMarkets(market.outcomes)) return resolution;
  const rowCanTrade = resolution.rowCanTrade.map(() => false);
  return { ...resolution, sidesUnavailable: true, canTrade: false, rowCanTrade };
}

export function resultName(resolution: SportsCardResolution): string {
  const { split, winnerName, status, sidesUnavailable } = resolution;
  if (split) return 'Not played';
  if (winnerName) return winnerName;
  if (status === 'resolved') return 'Resolved';
  return sidesUnavailable ? 'Sides unavailable' : 'Pending';
}

export function resultVolume(
  volume: string | null,
  { split, decided }: SportsCardResolution,
): string | undefined {
  const notes = { settled: PAID_HALF, pending: 'Settles 50/50' };
  const note = split ? notes[split] : decided && 'Settles after the match';
  // Empty parts drop out together with their separator: "Vol. $1.2k" on a decided card reads "Vol.
  // $1.2k · Settles after the match", and with neither part the result is undefined.
  return [volume, note].filter(Boolean).join(' · ') || undefined;
}

/**
 * True or false tells how the line ended, null that it isn't known. With a winner on the "no" side
 * the answer is false even when results are [true, false], as they are where "No" is listed first.
 */
export function sportsResult({ winnerName, results }: SportsCardResolution): boolean | null {
  const side = sideOf(winnerName);
  const hasWinner = results.includes(true);
  if (winnerName && !side) return hasWinner || null;
  // The line may list its "No" first.
  return side && hasWinner ? side === 'yes' : (results[0] ?? null);
}
