/*
 * Finds a market that shows a given sort of question at the sandbox's current time. Round lengths
 * are answered straight from the clock; for other sorts exampleOf returns the first listing that
 * passes the sort's test, or null when none does.
 */
import type { Sandbox } from '../sandbox';
import { DAY, HOUR } from './calendar';
import { gameByKey, listingsAt, roundFor } from './catalogue';
import { isCancelled, stateOf } from './marketState';
import { isRoundLength, roundMarket } from './rounds';
import type { Listing } from './types';

const SORTS = [
  'yes/no',
  'ladder',
  'strike',
  'game',
  'disputed',
  'resolved',
  '5m',
  '15m',
  '1h',
  '4h',
  'coin’s day',
  'equal answers',
  'answer without id',
  'bare card',
  'cancelled',
] as const;
/** "ladder" has seven answers; "strike" is about a coin's price; the lengths are Bitcoin rounds. */
export type MarketSort = (typeof SORTS)[number];

export const isMarketSort = (text: string): text is MarketSort =>
  SORTS.some((sort) => sort === text);

/** A market of each sort that can be shown at any hour. */
export function exampleOf(sandbox: Sandbox, sort: MarketSort): Omit<Listing, 'inLists'> | null {
  const now = sandbox.now();
  // This also narrows `sort`, so the switch below needs no cases for round lengths. It has no
  // default either: under strict checks, a sort added without a case does not compile.
  if (isRoundLength(sort)) {
    const round = roundFor('BTC', sort, now);
    return round && { market: roundMarket(round) };
  }
  const fits = ({ market, ladder, inLists }: Listing): boolean => {
    const { status, tradeable } = stateOf(sandbox, market);
    // A start time of its own rules a market out here, as does belonging to a ladder.
    const single = !ladder && market.kind === 'binary' && market.beginsAtMs === undefined;
    const strike = market.lineName !== undefined;
    const game = gameByKey(market.sports?.gameKey ?? '', now);
    switch (sort) {
      case 'yes/no':
        return inLists && tradeable && single && !strike && market.venues.length > 1;
      case 'ladder':
        return inLists && tradeable && ladder?.rungs.length === 7;
      case 'strike':
        return inLists && tradeable && single && strike;
      case 'game':
        // The zeros make a listing without a game fail. A game needs player props and more than an
        // hour until it starts.
        return inLists && (game?.props.length ?? 0) > 0 && (game?.startsAtMs ?? 0) > now + HOUR;
      case 'disputed':
        // `inLists` is not required, since the market wanted here has already closed.
        return single && market.disputed === true && status === 'closed';
      case 'resolved':
        return single && !strike && status === 'resolved';
      case 'coin’s day':
        // Fits the wording of the daily question; the hourly ones have a dash where this has "on".
        // `inLists` leaves out yesterday's.
        return inLists && market.question.includes('Up or Down on');
      case 'equal answers':
        // The check for a ladder matters: without it, a single market with no lineName would
        // compare undefined with undefined and pass.
        return inLists && ladder !== undefined && ladder.rungs[1]?.lineName === market.lineName;
      case 'answer without id':
        return inLists && market.leftOut === 'answer id';
      case 'bare card':
        return inLists && market.leftOut === 'details';
      case 'cancelled':
        // A cancelled market serves for four days after its closing time.
        return isCancelled(market, now) && market.closesAtMs > now - 4 * DAY;
    }
  };
  return listingsAt(now).find(fits) ?? null;
}
