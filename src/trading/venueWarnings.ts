/*
 * Picks the warnings that concern one venue out of untyped data and reduces them to a single
 * reason or sentence. Both readers share one filter, which skips entries that are not records or
 * name another venue, so malformed input gives null instead of an exception. An empty side is
 * reported apart from the main warning, because it counts only for the action that needs that
 * side.
 */
import { isRecord, own } from '../lib/record';
import { PROVIDER_STATUS_COPY } from './failureTexts';
import { sentenceOf } from './quoteReason';

const NOTICES = [
  'low_liquidity',
  'app_fee_unsupported',
  'referral_unpaid_on_solana',
  'referrer_not_activated_on_hypercore',
  'sell_fee_unsupported_venue',
  'sell_fee_multi_venue',
  'sell_fee_unsupported_wallet',
  'sell_referral_unsupported_venue',
];
/** Nobody stands on the side that the action needs. */
const EMPTY_SIDE = { buy: 'bid_only_no_asks', sell: 'ask_only_no_bids' } as const;

type Action = 'buy' | 'sell';

/**
 * Takes the bare code as well as a sentence that begins with the English phrase, in upper or lower
 * case.
 */
export const regionRestricted = (reason: unknown): boolean =>
  reason === 'geo_blocked' ||
  (typeof reason === 'string' && /^venue not available in your region\b/i.test(reason));

/**
 * Both empty-side codes count here whatever the action is, so neither can become a venue's main
 * warning.
 */
export const informationalWarning = (reason: unknown): boolean =>
  [...NOTICES, ...Object.values(EMPTY_SIDE)].some((known) => known === reason);

export const emptySideWarning = (reason: unknown, action: Action): boolean =>
  reason === EMPTY_SIDE[action];

const reasonsOf = (warnings: unknown, venue: string): unknown[] =>
  (Array.isArray(warnings) ? warnings : []).flatMap((warning: unknown) =>
    isRecord(warning) && warning.venue === venue ? [warning.reason] : [],
  );

export function emptySide(warnings: unknown, venue: string, action: Action): string | null {
  const isEmpty = reasonsOf(warnings, venue).some((reason) => emptySideWarning(reason, action));
  return isEmpty ? EMPTY_SIDE[action] : null;
}

/** The one warning that matters for a venue. */
export function venueWarning(warnings: unknown, venue: string): string | null {
  const reasons = reasonsOf(warnings, venue).filter((reason) => !informationalWarning(reason));
  if (reasons.length === 0) return null;
  // A region block wins from any position: after `['other', 'geo_blocked']` the result is
  // `geo_blocked`. Otherwise the first reason stands.
  const reason = reasons.find(regionRestricted) ?? reasons[0];
  // A reason that is empty or no string still counts as a warning, under a general code.
  return typeof reason === 'string' && reason ? reason : 'venue_warning';
}

export const quoteWarning = (reason: string | null | undefined): string | null =>
  reason ? (own(PROVIDER_STATUS_COPY, reason) ?? sentenceOf(reason)) : null;
