/*
 * Holds the pure rules behind a quote's state: how an amount is written, which selections can be
 * asked for, and what may be shown at a given moment. The key ties a state to its selection. A
 * state whose key no longer fits is replaced by a fresh start, and one whose quote has ended loses
 * its preview. Nothing here fetches or sets timers.
 */
import { isConditionId } from '../lib/conditionId';
import { isOpaqueId } from '../lib/opaqueId';
import type { BuyQuoteState, TradeSelection } from './quote';

export const TYPING_DEBOUNCE_MS = 200;
export const RETRY_DELAYS_MS = [2_000, 5_000, 10_000] as const;

const MAX_AMOUNT = 100_000;

/** Two selections ask for the same quote exactly when their keys are equal. */
export function buyQuoteKey(selection: TradeSelection): string {
  // The market id is lowered and a missing side counts as buy, so those spellings share a key. The
  // amount is taken as it stands and should be canonical beforehand. JSON keeps neighbouring
  // fields from running together.
  return JSON.stringify([
    (selection.conditionId ?? '').toLowerCase(),
    selection.outcomeIndex,
    selection.amountUsd,
    selection.venue,
    selection.side ?? 'buy',
    selection.venueMarketOutcomeId ?? null,
    selection.positionExit === true,
  ]);
}

/** 007.50 as 7.5: the one way to write an amount. */
export function canonicalDecimal(text: string): string {
  // Expects digits with at most one point. "007.50" splits into 007 and 50, which become 7 and 5;
  // "0.00" loses both parts and ends as 0 without a point.
  const [whole = '', fraction = ''] = text.split('.');
  const decimals = fraction.replace(/0+$/, '');
  return (whole.replace(/^0+/, '') || '0') + (decimals && `.${decimals}`);
}

export function quoteAmount(text: string, side: 'buy' | 'sell' = 'buy'): string | null {
  // The lookahead demands a digit at the start or right after a leading point, so .5 and 5. pass
  // but a lone point does not. Sales count shares and allow 6 decimals, purchases count dollars
  // and allow 2.
  const typed = side === 'sell' ? /^(?=\.?\d)\d*(?:\.\d{0,6})?$/ : /^(?=\.?\d)\d*(?:\.\d{0,2})?$/;
  if (typeof text !== 'string' || !typed.test(text)) return null;
  const amount = canonicalDecimal(text);
  return Number(amount) > 0 && Number(amount) <= MAX_AMOUNT ? amount : null;
}

function startOf(selection: TradeSelection): [BuyQuoteState['status'], string | null] {
  const { side, venue, venueMarketOutcomeId, positionExit, amountUsd } = selection;
  // A held outcome id is enough to identify a sale, so the condition id is demanded just when this
  // is false.
  const sellsHeld = side === 'sell' && isOpaqueId(venueMarketOutcomeId);
  // The market is judged before the amount, so an empty amount on an unusable market reads as
  // invalid and not idle.
  if (positionExit && (!sellsHeld || venue === 'all'))
    return ['invalid', 'Open a specific held venue position from Portfolio.'];
  if (!sellsHeld && !isConditionId(selection.conditionId))
    return ['invalid', 'Choose a live market to preview.'];
  if (amountUsd === '') return ['idle', null];
  if (quoteAmount(amountUsd, side) !== null) return ['loading', null];
  return [
    'invalid',
    side === 'sell'
      ? 'Enter up to 100,000 shares with at most 6 decimal places.'
      : 'Enter an amount up to $100,000 with at most 2 decimal places.',
  ];
}

export function initialBuyQuoteState(selection: TradeSelection): BuyQuoteState {
  const [status, error] = startOf(selection);
  return {
    key: buyQuoteKey(selection),
    status,
    preview: null,
    error,
    errorCode: null,
    retryable: false,
    refusal: null,
  };
}

/** What may be shown now: a state of an earlier selection, or a quote that ended, may not. */
export function quoteStateAt(
  state: BuyQuoteState,
  selection: TradeSelection,
  now: number,
): BuyQuoteState {
  if (state.key !== buyQuoteKey(selection)) return initialBuyQuoteState(selection);
  const expiresAtMs = state.preview?.expiresAtMs;
  // A preview without a numeric expiry does not end here. At the exact moment of expiry it is
  // already over.
  const isOver = typeof expiresAtMs === 'number' && expiresAtMs <= now;
  return isOver ? { ...state, status: 'expired', preview: null } : state;
}

/**
 * Expired counts as busy too, so a state whose quote has just run out does not read as settled.
 */
export const isQuoteBusy = ({ status }: BuyQuoteState): boolean =>
  status === 'loading' || status === 'refreshing' || status === 'expired';
