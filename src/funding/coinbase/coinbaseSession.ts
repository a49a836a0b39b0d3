import { flag, number, type Read, record, text } from '../../lib/reader';
import { isRecord, own } from '../../lib/record';
import { sameText } from '../../lib/sameText';
import type { PageRequest } from '../../platform/paymentPageKit';

/** What one guest checkout may come to, in dollars. */
const readAmount = (value: unknown): string | number =>
  typeof value === 'number' ? number(value) : text(value);
export const readCoinbaseConfig = record({
  testMode: flag,
  minAmount: readAmount,
  maxAmount: readAmount,
});
export type CoinbaseOnrampConfig = Read<typeof readCoinbaseConfig>;

export type CoinbaseSession = {
  sessionId: string;
  orderId: string;
  /** The provider's own word for it. */
  status: string;
  testMode: boolean;
  asset: 'USDC';
  network: 'polygon';
  destinationAddress: string;
  /** What is paid, fees included. */
  fiatAmount: string;
  /** Why the provider no longer has the order, when it doesn't. */
  recoveryReason?: 'order_not_found' | 'sandbox_order_not_found' | null;
  /** The provider's page to pay on. */
  paymentLinkUrl: string | null;
  purchaseAmount?: unknown;
  /** Left without a payment. */
  abandoned?: unknown;
};

export type CoinbaseSessionState = 'checkout' | 'processing' | 'completed' | 'failed' | 'unknown';

const PENDING_VERIFICATION = 'ONRAMP_ORDER_STATUS_PENDING_VERIFICATION';
const PENDING_PAYMENT = 'ONRAMP_ORDER_STATUS_PENDING_PAYMENT';
const PENDING_AUTH = 'ONRAMP_ORDER_STATUS_PENDING_AUTH';

export const awaitsPayment = (status: unknown): boolean =>
  status === PENDING_VERIFICATION || status === PENDING_PAYMENT;

const STATES: Record<string, CoinbaseSessionState> = {
  [PENDING_AUTH]: 'checkout',
  [PENDING_VERIFICATION]: 'checkout',
  [PENDING_PAYMENT]: 'checkout',
  ONRAMP_ORDER_STATUS_PROCESSING: 'processing',
  ONRAMP_ORDER_STATUS_COMPLETED: 'completed',
  ONRAMP_ORDER_STATUS_FAILED: 'failed',
};

export const coinbaseSessionState = (status: unknown): CoinbaseSessionState =>
  own(STATES, status) ?? 'unknown';

export function validCoinbaseAmount(
  amount: unknown,
  { minAmount, maxAmount }: Pick<CoinbaseOnrampConfig, 'minAmount' | 'maxAmount'>,
): amount is string {
  if (typeof amount !== 'string' || !/^\d+(?:\.\d{1,2})?$/.test(amount)) return false;
  const value = Number(amount);
  return (
    value > 0 && Number.isFinite(value) && value >= Number(minAmount) && value <= Number(maxAmount)
  );
}

const CHECKOUT_HOST = 'pay.coinbase.com';
/** Where the card processor looks for fraud, from a frame inside the checkout page. */
const RISK_CHECK_HOST = 'risk.checkout.com';

/** A user name, another port or anything odd before the path makes it another place. */
function isPageOf(host: string, address: unknown): boolean {
  const match =
    typeof address === 'string' ? /^https:\/\/([^/?#\\]+)(?:[/?#]|$)/i.exec(address) : null;
  const place = match?.[1]?.toLowerCase();
  return place === host || place === `${host}:443`;
}

export const isCoinbasePaymentUrl = (value: unknown): value is string =>
  isPageOf(CHECKOUT_HOST, value);

/** Nothing but the checkout page itself, and the risk check in a frame of it. */
export const isCoinbaseNavigationAllowed = (request: PageRequest | null): boolean =>
  isCoinbasePaymentUrl(request?.url) ||
  (request?.isTopFrame === false &&
    request.hasTargetFrame !== false &&
    isCoinbasePaymentUrl(request.mainDocumentURL) &&
    isPageOf(RISK_CHECK_HOST, request.url));

/** A session that isn't wholly what was asked for is not shown at all. */
export function validateCoinbaseSession(
  session: unknown,
  config: CoinbaseOnrampConfig,
  destination: string,
  expectedAmount?: string | number | null,
): asserts session is CoinbaseSession {
  if (!isRecord(session) || !agrees(session, config, destination, expectedAmount)) {
    throw new Error(
      'Could not verify this Apple Pay deposit. Please return to Add Funds and try again.',
    );
  }
}

const isFilled = (value: unknown) => typeof value === 'string' && value !== '';

function agrees(
  session: Record<string, unknown>,
  config: CoinbaseOnrampConfig,
  destination: string,
  expectedAmount?: string | number | null,
): boolean {
  const { status, destinationAddress, fiatAmount, paymentLinkUrl } = session;
  return (
    isFilled(session.sessionId) &&
    isFilled(session.orderId) &&
    typeof status === 'string' &&
    typeof session.testMode === 'boolean' &&
    session.testMode === config.testMode &&
    session.asset === 'USDC' &&
    session.network === 'polygon' &&
    sameText(destinationAddress, destination) &&
    validCoinbaseAmount(fiatAmount, config) &&
    (expectedAmount == null || Number(fiatAmount) === Number(expectedAmount)) &&
    hasSoundRecovery(session) &&
    (paymentLinkUrl === null || isCoinbasePaymentUrl(paymentLinkUrl))
  );
}

function hasSoundRecovery({
  recoveryReason = null,
  paymentLinkUrl,
  testMode,
  status,
}: Record<string, unknown>): boolean {
  if (recoveryReason === null) return true;
  const isUnpaid = awaitsPayment(status);
  const isKnown =
    (recoveryReason === 'sandbox_order_not_found' && testMode === true && isUnpaid) ||
    (recoveryReason === 'order_not_found' &&
      testMode === false &&
      (isUnpaid || status === PENDING_AUTH));
  return isKnown && paymentLinkUrl === null;
}
