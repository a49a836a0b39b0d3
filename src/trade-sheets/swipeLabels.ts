/*
 * Holds the texts of the swipe button, keyed by step, and tells which steps count as blocked.
 */
import { TRADING_CLOSED } from '../trading/matchStart';

/** What the button under a trade says, by what the trade has come to. */
export const SWIPE_LABELS = {
  sending: 'Checking trade…',
  saved: 'Check previous trade',
  roundClosing: 'Round closing',
  roundUnavailable: 'Round unavailable',
  reviewTrade: 'Review trade',
  reviewVenues: 'Review venues',
  reviewSale: 'Review sale',
  quoting: 'Updating quote…',
  checkingFunds: 'Checking funds…',
  checkingPosition: 'Checking position…',
  noAmount: 'Enter amount',
  noSaleAmount: 'Enter an amount to sell',
  wrongAmount: 'Check amount',
  noPosition: 'Position not verified',
  noFunds: 'Verify trading funds',
  noQuote: 'Quote unavailable',
  retry: 'Quote unavailable · Retry',
  closed: TRADING_CLOSED,
} as const;

/**
 * Taken from the keys above, so a new label is a new step as well.
 */
export type SwipeStep = keyof typeof SWIPE_LABELS;

/**
 * Not every failure is blocked: retry also reads "Quote unavailable", yet it is left out here.
 */
export const isBlockedStep = (step: SwipeStep): boolean =>
  step === 'noQuote' || step === 'noFunds' || step === 'wrongAmount';
