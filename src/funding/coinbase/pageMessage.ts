/*
 * Reads one message from the payment page and turns it into a notice, a change to the checkout's
 * events, or both. Null tells the caller to ignore the message, while an empty object means that
 * it came in the expected form but calls for nothing. No state is kept here: the caller passes in
 * the events so far, and their error decides whether the page is still listened to.
 */
import { fieldsOf, isRecord, own, parseJson } from '../../lib/record';
import { type CheckoutEvents, isRetryable } from './coinbaseCheckout';

const PREFIX = 'onramp_api.';
const LONGEST_TEXT = 500;

/**
 * These texts win over the page's own message for the same code.
 */
const SESSION_ERRORS: Record<string, string> = {
  ERROR_CODE_GUEST_TRANSACTION_LIMIT:
    'Coinbase’s guest transaction limit has been reached. Please try again later.',
  ERROR_CODE_GUEST_TRANSACTION_COUNT:
    'Coinbase’s guest transaction count limit has been reached. This checkout cannot continue until the limit changes.',
  ERROR_CODE_LIMITS_UPGRADE_BLOCKED:
    'Coinbase blocked the guest limit verification. This checkout cannot proceed; repeating verification will not resolve it.',
};

export type PageNews = {
  notice?: string;
  /** The page can't go on: buttons that were drawn before count no more. */
  events?: Partial<CheckoutEvents>;
};

/** What the provider's page says; null for what isn't its word, or comes after its last one. */
export function readPageMessage(text: string, { error }: CheckoutEvents): PageNews | null {
  const message = parseJson(text);
  if (!isRecord(message)) return null;
  const { eventName, data } = message;
  if (typeof eventName !== 'string' || !eventName.startsWith(PREFIX)) return null;
  // Once an error that can't be retried is recorded, later messages are dropped, so a late
  // 'cancel' can't replace its notice.
  if (error && !isRetryable(error.code)) return null;

  const { errorMessage, errorCode } = fieldsOf(data);
  // Anything but a string becomes null, which lets the `??` fallbacks below take over. Longer
  // texts are cut to 500 characters.
  const said = typeof errorMessage === 'string' ? errorMessage.slice(0, LONGEST_TEXT) : null;
  const code = typeof errorCode === 'string' ? errorCode : '';
  const found = { code, verified: false };
  switch (eventName.slice(PREFIX.length)) {
    case 'load_error':
      // Only ERROR_CODE_INIT records an error here. With another code the page merely counts as
      // failed, and its later messages are still read.
      return {
        notice: said ?? 'This checkout could not load. You can try loading it again.',
        events: {
          pageFailed: true,
          ...(code === 'ERROR_CODE_INIT' ? { initFailed: true, error: found } : {}),
        },
      };
    case 'session_error':
      return {
        notice:
          own(SESSION_ERRORS, code) ??
          said ??
          'Coinbase could not continue this checkout. Check its status before trying again.',
        events: { pageFailed: true, sessionFailed: true, error: found },
      };
    // No events are sent along, so the page isn't marked as failed and the checkout can go on.
    case 'commit_error':
    case 'polling_error':
      return {
        notice:
          said ??
          'Coinbase could not complete this payment. Check your payment method and try again.',
      };
    case 'cancel':
      return {
        notice: 'Payment sheet closed. You can continue here or return to Add Funds.',
      };
    default:
      return {};
  }
}
