/*
 * Decides what a checkout allows and what the user is told about it, without keeping state or
 * calling the server. The checkout and the events of the screen go into checkoutStanding, whose
 * flags choose the view and its buttons. statusTexts then words that same standing, so texts and
 * buttons rest on one judgement. Amounts from the server are turned into display text separately.
 */
import { displayMoney } from '../../money/format';
import {
  awaitsPayment,
  type CoinbaseOnrampConfig,
  type CoinbaseSession,
  type CoinbaseSessionState,
  coinbaseSessionState,
} from './coinbaseSession';

export type CoinbaseCheckout = {
  userId: string;
  config: CoinbaseOnrampConfig;
  destination: string;
  session: CoinbaseSession;
  /** What the user asked for; an earlier checkout may be for another amount. */
  requestAmount: string;
  /** An earlier checkout was taken up again. */
  resumed: boolean;
  /** Shown for its status alone. */
  recoveryOnly: boolean;
};

/** What has happened to a checkout on this screen. */
export type CheckoutEvents = {
  /**
   * Cleared by a reload, unlike the two failures below, which rule a reload out.
   */
  pageFailed: boolean;
  initFailed: boolean;
  sessionFailed: boolean;
  /** The user goes on with the amount of the earlier checkout. */
  acceptsSaved: boolean;
  /** The page's last error, and whether the server has told of the checkout since. */
  error: { code: string; verified: boolean } | null;
};

export const NO_EVENTS: CheckoutEvents = {
  pageFailed: false,
  initFailed: false,
  sessionFailed: false,
  acceptsSaved: false,
  error: null,
};

export type CheckoutStanding = {
  state: CoinbaseSessionState;
  ended: boolean;
  testLost: boolean;
  differs: boolean;
  /**
   * Unpaid and marked abandoned by the server, with both the session and the configuration live.
   */
  abandoned: boolean;
  /** What may be done now. */
  showsPage: boolean;
  continuesSaved: boolean;
  startsRequested: boolean;
  startsEnded: boolean;
  reloads: boolean;
  /** A new checkout of the same amount, in place of one that can't be paid. */
  replaces: 'test' | 'live' | null;
  checks: boolean;
};

/**
 * Matched exactly, so an unfamiliar code counts as final.
 */
const RETRYABLE = ['ERROR_CODE_INTERNAL', 'ERROR_CODE_INIT'];

/** Errors that another try may mend; any other is the provider's last word. */
export const isRetryable = (code: string): boolean => RETRYABLE.includes(code);

export function checkoutStanding(
  { session, config, requestAmount, resumed, recoveryOnly }: CoinbaseCheckout,
  { pageFailed, initFailed, sessionFailed, acceptsSaved, error }: CheckoutEvents,
): CheckoutStanding {
  const { status, paymentLinkUrl, recoveryReason } = session;
  const state = coinbaseSessionState(status);
  const ended = recoveryReason === 'order_not_found';
  const testLost = recoveryReason === 'sandbox_order_not_found';
  const active = !recoveryOnly;
  const isCheckout = active && state === 'checkout';
  // Compared as numbers, so "25" and "25.00" are the same amount.
  const isOtherAmount = Number(requestAmount) !== Number(session.fiatAmount);
  // Accepting the saved amount clears this, which opens the page and withdraws the offer of the
  // requested amount.
  const differs = resumed && active && isOtherAmount && !acceptsSaved;

  const isUnpaid = awaitsPayment(status);
  // Session and configuration must agree on the mode, here and for abandoned. A test session under
  // a live configuration, or the reverse, gets neither.
  const testAwaits = isUnpaid && config.testMode && session.testMode;
  const abandoned = isUnpaid && !config.testMode && !session.testMode && session.abandoned === true;
  // An error blocks a new checkout until a status answer has arrived since, because the payment
  // might have gone through despite it. A final error blocks it even then.
  const mayReplace = error === null || (error.verified && isRetryable(error.code));
  // A failed session normally closes off new checkouts; an unpaid test checkout is the exception.
  const testRetry = testAwaits && sessionFailed && mayReplace;
  const isOpen = active && mayReplace && (!sessionFailed || testRetry);
  // A page that merely failed to load is not stuck: reloading the same checkout is offered instead
  // of a second one.
  const isStuck = initFailed || !paymentLinkUrl || testRetry;
  // After ERROR_CODE_INIT the error is unverified, so this is false. Once a status check succeeds
  // and the session is still unpaid, it turns true and replaces becomes "live" for a live
  // checkout.
  const replaces = isOpen && !differs && !ended && isUnpaid && isStuck;
  // differs keeps showsPage and continuesSaved apart, and likewise replaces and startsRequested,
  // so the user isn't offered two amounts as equals.
  return {
    state,
    ended,
    testLost,
    differs,
    abandoned,
    showsPage: isCheckout && !differs && !!paymentLinkUrl && !pageFailed,
    continuesSaved: isCheckout && differs && !!paymentLinkUrl && !pageFailed && !sessionFailed,
    startsRequested: isOpen && differs && (testAwaits || abandoned),
    startsEnded: active && ended,
    reloads: isCheckout && !differs && pageFailed && !initFailed && !sessionFailed,
    replaces: replaces ? (testLost || testRetry ? 'test' : 'live') : null,
    checks: state !== 'completed' && state !== 'failed' && !ended,
  };
}

const dollars = (amount: string) => displayMoney(Number(amount));

/**
 * The order of the cases matters: the first that fits wins. An ended checkout is told as such even
 * if its amount also differs, and sessionFailed counts only when the session is neither completed,
 * failed nor processing.
 */
export function statusTexts(
  { session, requestAmount }: CoinbaseCheckout,
  standing: CheckoutStanding,
  sessionFailed: boolean,
): { title: string; text: string } {
  const { state } = standing;
  if (standing.ended) {
    return {
      title: 'This checkout ended',
      text: 'Coinbase no longer has this checkout, so it can’t be paid. You can start a new one.',
    };
  }
  if (standing.differs) {
    const advice =
      standing.abandoned && standing.startsRequested
        ? 'It hasn’t been paid, so you can start a new one instead. That doesn’t cancel a payment already submitted.'
        : 'Review the saved checkout before continuing.';
    return {
      title: 'Saved checkout has a different amount',
      text: `You requested ${dollars(requestAmount)}. A saved ${dollars(session.fiatAmount)} checkout is still active. ${advice}`,
    };
  }
  if (standing.testLost) {
    return {
      title: 'Test checkout unavailable',
      text: 'Coinbase could not find this saved test checkout. Start a new test checkout to continue.',
    };
  }
  if (state === 'completed') {
    return session.testMode
      ? {
          title: 'Test transfer completed',
          text: 'This was a sandbox payment. No real funds were deposited.',
        }
      : {
          title: 'USDC sent to your wallet',
          text: 'Your Murn balance will update when the USDC deposit arrives.',
        };
  }
  if (state === 'failed') {
    return {
      title: 'Payment could not be completed',
      text: 'Coinbase could not complete this payment. Return to Add Funds to try again.',
    };
  }
  // Shared by a payment in process and one whose state is unclear, as paying again could charge
  // twice in both.
  const secondCharge =
    'You can close this screen and return to check the status. Starting another payment could result in a second charge.';
  if (state === 'processing') return { title: 'Payment is processing', text: secondCharge };
  return sessionFailed
    ? {
        title: 'Checkout could not continue',
        text: 'Coinbase ended this checkout. You can return to Add Funds and choose another payment method.',
      }
    : { title: 'Checking your payment', text: secondCharge };
}

/** What the server says arrives, cut to cents; null when that is nothing. */
export function usdcFromServer(amount: unknown): string | null {
  // Takes plain decimals only, so "1e3" and signed amounts give null. Leading zeros go, but one
  // digit always stays before the point: "007.5" gives "7" and "5".
  const match = typeof amount === 'string' ? /^0*(\d+)(?:\.(\d+))?$/.exec(amount.trim()) : null;
  if (!match) return null;
  const [, whole = '', fraction = ''] = match;
  // Works on the digits and cuts, so "12.345" becomes 12.34 and is not rounded up to promise more
  // than arrives.
  const cents = fraction.slice(0, 2).padEnd(2, '0');
  // "0.001" leaves "0" and "00", with no digit above zero, hence null.
  return /[1-9]/.test(whole + cents) ? `${whole}.${cents}` : null;
}
