/*
 * Turns the route's parameters into a BuyTarget. A value that fails its check becomes a default
 * instead of an error, so the sheet opens with whatever is usable. onlyVenue is settled first,
 * because the start venue and both end times depend on it.
 */
import { BUY_QUOTE_VENUES } from '../../server/endpoints/trading';
import { sideLabelParam } from '../sideLabels';

type Name =
  | 'market'
  | 'side'
  | 'outcome'
  | 'title'
  | 'yesLabel'
  | 'noLabel'
  | 'sideLabel'
  | 'venue'
  | 'onlyVenue'
  | 'amountUsd'
  | 'roundEndMs'
  | 'resolvesAtMs'
  | 'position';

/** The parameters of "/trade/buy", as an address may hold them. */
export type TradeBuyParams = { [Param in Name]?: string | string[] };

export type BuyTarget = {
  conditionId: string;
  /**
   * Only the exact text "no" gives 1; anything else, a missing side included, gives 0.
   */
  outcomeIndex: 0 | 1;
  /** The tapped outcome's name. */
  outcome: string;
  title: string;
  /** What the market calls its sides; empty where that wasn't told. */
  sideNames: readonly [yes: string, no: string];
  sideLabel: string | null;
  startVenue: string;
  /** A round's market trades at one venue alone. */
  onlyVenue: string | null;
  /**
   * Digits with at most two decimals, or empty: "12.50" is kept, while "12.", ".5" and "1.234" are
   * dropped.
   */
  amount: string;
  /**
   * Set only when onlyVenue is, and resolvesAtMs only when it isn't, so the two never appear
   * together.
   */
  roundEndMs: number | null;
  resolvesAtMs: number | null;
  /** More of what is already held. */
  adds: boolean;
};

export const isQuotableVenue = (venue: string): boolean =>
  BUY_QUOTE_VENUES.some((known) => known === venue);

/**
 * Empty text converts to 0 and is turned down along with negatives, fractions and numbers beyond
 * the safe integer range.
 */
const timeOf = (text: string): number | null => {
  const time = Number(text);
  return Number.isSafeInteger(time) && time > 0 ? time : null;
};

export function readBuyParams(params: TradeBuyParams): BuyTarget {
  // A repeated parameter arrives as an array, of which the first value counts.
  const text = (name: Name): string => {
    const value = params[name];
    return (Array.isArray(value) ? value[0] : value) ?? '';
  };
  const only = text('onlyVenue');
  const onlyVenue = only !== 'all' && isQuotableVenue(only) ? only : null;
  const venue = text('venue');
  const amount = text('amountUsd');
  const resolvesAt = text('resolvesAtMs');
  return {
    conditionId: text('market'),
    outcomeIndex: text('side') === 'no' ? 1 : 0,
    outcome: text('outcome'),
    title: text('title'),
    sideNames: [text('yesLabel'), text('noLabel')],
    sideLabel: sideLabelParam(text('sideLabel')),
    startVenue: onlyVenue ?? (isQuotableVenue(venue) ? venue : 'all'),
    onlyVenue,
    amount: /^\d+(?:\.\d{1,2})?$/.test(amount) ? amount : '',
    roundEndMs: onlyVenue ? timeOf(text('roundEndMs')) : null,
    resolvesAtMs: !onlyVenue && /^\d+$/.test(resolvesAt) ? timeOf(resolvesAt) : null,
    adds: text('position') === '1',
  };
}
