/*
 * Checks the rules for amounts, page addresses, sessions and failure texts by calling the
 * functions directly, with no screen or server. The frame and session cases start from a sample
 * that passes and lay a small change over it, so a refusal can be traced to that change. The
 * amounts and addresses are plain lists in which every entry has to give the same answer.
 */
import { ApiError } from '../../server/apiError';
import { coinbaseErrorMessage, coinbaseRetryDelayMs } from './coinbaseFailures';
import {
  coinbaseSessionState,
  isCoinbaseNavigationAllowed,
  isCoinbasePaymentUrl,
  validateCoinbaseSession,
  validCoinbaseAmount,
} from './coinbaseSession';
import { testCheckoutSession, WALLET } from './testCheckout';

const PAGE = 'https://pay.coinbase.com/v2/x?y=1';
const RISK = 'https://risk.checkout.com/frame';

it('takes plain amounts within the limits', () => {
  // One limit is text and the other a number, as the config allows both. A minimum of 0 leaves it
  // to the separate "more than zero" rule to refuse '0' and '0.00'.
  const limits = { minAmount: '0', maxAmount: 50 };
  const passes = (amount: string) => validCoinbaseAmount(amount, limits);
  expect(['10', '10.5', '10.50', '50'].every(passes)).toBe(true);
  // `some` has to be false, so a single accepted entry fails the test. '51' is well formed but
  // over the maximum; '10.505' has one decimal too many.
  expect(['10.505', '.5', '10.', '+10', '1e1', '1,0', ' 10', '0', '0.00', '51'].some(passes)).toBe(
    false,
  );
});

it('opens the checkout page, and the risk check only inside it', () => {
  // Host names ignore case and 443 is the usual port of https, so this is the same place as the
  // plain address.
  expect(isCoinbasePaymentUrl('https://PAY.coinbase.com:443')).toBe(true);
  for (const address of [
    'http://pay.coinbase.com/',
    'https://ann@pay.coinbase.com/',
    'https://pay.coinbase.com:8443/',
    'https://pay.coinbase.com.evil.test/',
    'https://evil.test\\@pay.coinbase.com/',
    'pay',
    null,
  ]) {
    // In the last web address a backslash ends the host, as URL parsers read it as a slash; what
    // follows the @ must not pass for the host.
    expect(isCoinbasePaymentUrl(address)).toBe(false);
  }
  const frame = { url: RISK, isTopFrame: false, mainDocumentURL: PAGE };
  expect(isCoinbaseNavigationAllowed({ url: PAGE })).toBe(true);
  expect(isCoinbaseNavigationAllowed(frame)).toBe(true);
  for (const change of [
    { isTopFrame: true },
    { isTopFrame: undefined },
    { hasTargetFrame: false },
    { mainDocumentURL: RISK },
    { url: 'https://risk.checkout.com:444/' },
  ]) {
    // `isTopFrame` has to be exactly false: when it is undefined, the risk page is refused just as
    // it is in the top frame.
    expect(isCoinbaseNavigationAllowed({ ...frame, ...change })).toBe(false);
  }
});

const LIVE = { testMode: false, minAmount: '5.00', maxAmount: '500.00' };

// The upper-case wallet shows that letter case in the address doesn't matter; `replace` restores
// the small x of the prefix. A link may be null but not undefined, and a recovery reason passes
// only with a null link and the mode that belongs to it.
it.each([
  [{ destinationAddress: WALLET.toUpperCase().replace('0X', '0x') }, true],
  [{ network: 'base' }, false],
  [{ asset: 'usdc' }, false],
  [{ fiatAmount: '26.00' }, false],
  [{ paymentLinkUrl: undefined }, false],
  [{ paymentLinkUrl: RISK }, false],
  [{ recoveryReason: 'order_not_found' }, false],
  [{ recoveryReason: 'order_not_found', paymentLinkUrl: null }, true],
  [{ recoveryReason: 'sandbox_order_not_found', paymentLinkUrl: null }, false],
  [{ recoveryReason: 'other', paymentLinkUrl: null }, false],
  [{ testMode: true }, false],
])('judges a session with %j', (change, passes) => {
  // The expected 25 is compared as a number, so it equals '25.00'. '26.00' lies within the limits
  // and fails on this comparison alone.
  const check = () => validateCoinbaseSession(testCheckoutSession(change), LIVE, WALLET, 25);
  if (passes) expect(check).not.toThrow();
  else expect(check).toThrow('Could not verify this Apple Pay deposit.');
});

it('words failures and waits', () => {
  const limited = (retryAfterMs?: number, code = 'RATE') =>
    new ApiError(429, code, 'x', undefined, retryAfterMs);
  // In turn: rounded up, capped at an hour, and three times the usual minute for a hint that is no
  // positive number.
  const waits = [1.5, 7_200_000, 0, -1, undefined].map((ms) => coinbaseRetryDelayMs(limited(ms)));
  expect(waits).toEqual([2, 3_600_000, 60_000, 60_000, 60_000]);
  expect(coinbaseErrorMessage(limited())).toMatch(/^Checkout requests are temporarily limited/);
  // A known code outranks the general text for limits, although the status is 429 in both cases.
  expect(coinbaseErrorMessage(limited(1, 'COINBASE_RATE_LIMITED'))).toMatch(/^Coinbase’s request/);
  const limiter = new ApiError(503, 'COINBASE_UNAVAILABLE', 'x', { reason: 'limiter_unavailable' });
  expect(coinbaseErrorMessage(limiter)).toMatch(/^Checkout is temporarily unavailable/);
  expect(coinbaseErrorMessage('x')).toBe('Could not prepare Apple Pay. Please try again.');
  // Each plain object inherits a `constructor`, so a bare index into the table would find a
  // function where no state exists.
  expect(coinbaseSessionState('constructor')).toBe('unknown');
});
