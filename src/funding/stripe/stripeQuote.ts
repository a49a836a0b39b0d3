import { isRecord } from '../../lib/record';
import { sameText } from '../../lib/sameText';
import type { OnrampNetwork } from '../../platform/onrampKit';
import { isEvmAddress } from '../crypto/depositAddresses';

/** Where a card deposit is to arrive, and through which side of the provider. */
export type StripeDepositConfiguration = {
  publishableKey: string;
  network: OnrampNetwork;
  destinationAddress: string;
  testMode: boolean;
};

/** A card deposit as the server made it. Amounts are dollars as texts. */
export type StripeDepositSession = {
  sessionId: string;
  onrampSessionId: string;
  destinationAddress: string;
  network: OnrampNetwork;
  testMode: boolean;
  quote: {
    currency: 'usd';
    asset: 'USDC';
    sourceAmount: string;
    transactionFee: string;
    networkFee: string;
    /** What the card is charged. */
    sourceTotalAmount: string;
    destinationAmount: string;
  };
};

/** What one card deposit may come to, in whole dollars. */
const LIMITS = { live: { least: 5, most: 10_000 }, test: { least: 5, most: 100 } };

export const stripeLimits = (testMode: boolean) => LIMITS[testMode ? 'test' : 'live'];

const KEY_START = { test: 'pk_test_', live: 'pk_live_' };

export const isStripeKey = (key: unknown, testMode: boolean): key is string =>
  typeof key === 'string' && key.startsWith(testMode ? KEY_START.test : KEY_START.live);

/** An exact count of the smallest units, or null for what isn't a plain decimal of that size. */
export function decimalUnits(text: unknown, places: number): bigint | null {
  const match = typeof text === 'string' ? /^(\d{1,12})(?:\.(\d+))?$/.exec(text) : null;
  const [, whole = '', fraction = ''] = match ?? [];
  if (!match || fraction.length > places) return null;
  return BigInt(whole + fraction.padEnd(places, '0'));
}

export function validStripeAmount(amount: unknown, testMode: boolean): boolean {
  const cents = decimalUnits(amount, 2);
  const { least, most } = stripeLimits(testMode);
  return cents !== null && cents >= least * 100 && cents <= most * 100;
}

/** Lets no session be shown or paid that differs from what was asked for, by a cent or a letter. */
export function validateStripeQuote(
  session: unknown,
  amount: unknown,
  configuration: StripeDepositConfiguration,
): asserts session is StripeDepositSession {
  if (!isRecord(session) || !agrees(session, amount, configuration)) {
    throw new Error('Stripe returned an unexpected quote. Please request a new quote.');
  }
}

function agrees(
  session: Record<string, unknown>,
  amount: unknown,
  { destinationAddress, network, testMode }: StripeDepositConfiguration,
): boolean {
  const { quote, sessionId, onrampSessionId } = session;
  if (typeof sessionId !== 'string' || sessionId === '') return false;
  if (typeof onrampSessionId !== 'string' || !/^cos_\w+$/.test(onrampSessionId)) return false;
  if (!isEvmAddress(destinationAddress) || !isEvmAddress(session.destinationAddress)) return false;
  if (!sameText(session.destinationAddress, destinationAddress)) return false;
  if (session.network !== network || session.testMode !== testMode) return false;
  if (!validStripeAmount(amount, testMode)) return false;
  if (!isRecord(quote) || quote.currency !== 'usd' || quote.asset !== 'USDC') return false;
  const source = decimalUnits(quote.sourceAmount, 2);
  const total = decimalUnits(quote.sourceTotalAmount, 2);
  const networkFee = decimalUnits(quote.networkFee, 2);
  const fee = decimalUnits(quote.transactionFee, 2);
  const received = decimalUnits(quote.destinationAmount, 6);
  if (source === null || total === null || networkFee === null || fee === null) return false;
  return (
    received !== null &&
    received > 0n &&
    source === decimalUnits(amount, 2) &&
    total === source + networkFee + fee
  );
}
