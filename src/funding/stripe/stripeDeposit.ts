/*
 * Prepares a card deposit in a fixed order, so that an earlier payment is dealt with before a new
 * one can begin. The user, the unanswered checkouts and the pending payment come first; a finished
 * payment is returned as a result, and an open one is resumed with its own amount and wallet.
 * Configuration, network, limit and wallet are checked after that, and a failed check throws a
 * text meant for the user. `isCurrent` is asked after each awaited call, and null ends a
 * preparation that was overtaken.
 */
import { flag, number, orElse, type Read, record, text } from '../../lib/reader';
import { isRecord } from '../../lib/record';
import { displayPrice } from '../../money/format';
import type { getMe } from '../../server/endpoints/accounts';
import type {
  getPendingStripeDeposit,
  getStripeOnrampConfig,
} from '../../server/endpoints/funding';
import { isEvmAddress } from '../crypto/depositAddresses';
import type { FundingAuthority } from '../fundingAuthority';
import { readUsdcWallet, type WalletCalls, walletNotReady } from '../usdcWallet';
import {
  isStripeKey,
  type StripeDepositConfiguration,
  type StripeDepositSession,
  stripeLimits,
  validateStripeQuote,
  validStripeAmount,
} from './stripeQuote';

export type StripeDepositCalls = WalletCalls & {
  getMe: typeof getMe;
  getPendingStripeDeposit: typeof getPendingStripeDeposit;
  getStripeOnrampConfig: typeof getStripeOnrampConfig;
  checkoutsAnswered: () => Promise<unknown>;
  hasOnrampComponent: () => boolean;
};

type Asked = {
  identity: string;
  /** The route's, in dollars. */
  amount: string | undefined;
  funding: Pick<FundingAuthority, 'canFund' | 'requireFundingMode'>;
  /**
   * Once this is false, the preparation stops at its next check and returns null.
   */
  isCurrent: () => boolean;
  /**
   * Called when the pending payment has been read and understood, ahead of the checks that follow.
   * A reply that can't be read throws before this.
   */
  onPendingRead: () => void;
};

/** How an earlier payment ended, as far as the card is concerned. */
type Result = { rejected: boolean; testMode: boolean };

export type PreparedStripeDeposit = {
  identity: string;
  /** Null for an earlier payment, which is shown whatever amount the route names. */
  requestAmount: string | null;
} & (
  | { result: Result }
  | {
      result: null;
      userId: string;
      amount: string;
      configuration: StripeDepositConfiguration;
      resumeSession?: StripeDepositSession;
      resumeCustomerId?: string;
    }
);

/**
 * An earlier payment with one of these statuses is reported and not resumed. All but 'rejected'
 * count as submitted.
 */
const OVER = ['fulfillment_processing', 'fulfillment_complete', 'rejected'];

/**
 * A field that can't be read gets a fallback that later checks turn down: chain 0, for one, is
 * neither 137 nor 8453.
 */
const readConfig = record({
  enabled: orElse(flag, false),
  publishableKey: orElse(text, ''),
  testMode: orElse(flag, false),
  chainId: orElse(number, 0),
  network: orElse(text, ''),
  asset: orElse(text, ''),
});
type Config = Read<typeof readConfig>;

/**
 * All that a card deposit needs before a card is touched, or null when the asking is over. A payment
 * that the server still holds open always goes first.
 */
export async function prepareStripeDeposit(
  { identity, amount: asked, funding, isCurrent, onPendingRead }: Asked,
  calls: StripeDepositCalls,
): Promise<PreparedStripeDeposit | null> {
  const { userId } = await calls.getMe();
  if (!isCurrent()) return null;
  // This has to come before the pending read, which could otherwise miss a checkout that is about
  // to open.
  await calls.checkoutsAnswered();
  if (!isCurrent()) return null;
  const { session, status, customerId } = readPending(await calls.getPendingStripeDeposit(userId));
  if (!isCurrent()) return null;
  onPendingRead();

  if (session && OVER.some((over) => over === status)) {
    const result = { rejected: status === 'rejected', testMode: session.testMode === true };
    return { identity, requestAmount: null, result };
  }
  // Being unable to fund stops a new deposit quietly, without an error, but leaves an open payment
  // free to go on.
  if (!session && !funding.canFund) return null;
  // The live limits apply here because the configuration, and with it `testMode`, has not been
  // read yet. An amount of 150.00 passes now and is refused further down if the mode turns out to
  // be a sandbox with a limit of $100.
  if (!session && !validStripeAmount(asked, false)) {
    const { least, most } = stripeLimits(false);
    throw new Error(
      `Choose a deposit amount between ${displayPrice(least, 0)} and ${displayPrice(most, 0)}.`,
    );
  }
  if (!calls.hasOnrampComponent()) {
    throw new Error(
      'Stripe checkout is not available in this app build. Please update the app or choose another provider.',
    );
  }
  // A payment being resumed can do without a funding mode, as its wallet is already in the
  // session. A new one can't, and ends with null.
  const mode = session && !funding.canFund ? null : await funding.requireFundingMode();
  if (!isCurrent() || (!session && !mode)) return null;

  const config = readConfig(await calls.getStripeOnrampConfig(userId));
  if (!isCurrent()) return null;
  const { publishableKey, testMode } = config;
  // Switching deposits off stops new ones only. The key has to fit the mode in both cases.
  if (!(session || config.enabled) || !isStripeKey(publishableKey, testMode)) {
    throw new Error('Stripe deposits are currently unavailable. Please choose another provider.');
  }
  const network = deliveryNetwork(config);
  const amount = session ? quotedAmount(session) : (asked ?? '');
  const { most } = stripeLimits(testMode);
  if (testMode && Number(amount) > most) {
    throw new Error(`Sandbox deposits are limited to ${displayPrice(most, 0)}.`);
  }
  // A new deposit looks up the wallet for the configured chain, while a resumed one keeps the
  // address its session was made with.
  const destinationAddress =
    mode && !session
      ? await readUsdcWallet(mode, userId, config.chainId, calls)
      : session?.destinationAddress;
  if (!isCurrent()) return null;
  if (!isEvmAddress(destinationAddress)) throw walletNotReady();
  const configuration = { publishableKey, network, testMode, destinationAddress };
  const ready = { identity, result: null, userId, configuration };
  if (!session) return { ...ready, requestAmount: amount, amount };

  // The session is held against the same amount and configuration that are returned with it.
  // Resuming also needs a status and a customer, so an open session with a null `customerId` is
  // refused.
  validateStripeQuote(session, amount, configuration);
  if (!status || !customerId) throw unverified();
  return {
    ...ready,
    requestAmount: null,
    amount,
    resumeSession: session,
    resumeCustomerId: customerId,
  };
}

const unverified = () => new Error('Could not verify the previous payment. Please try again.');

/** Only a plain null says that no payment is open: anything unclear must not lead to a second one. */
function readPending(reply: unknown) {
  // An empty object is refused too, since its `session` is undefined and not null. A status or
  // customer of the wrong type becomes null instead, which matters later only if there is a
  // session.
  if (!isRecord(reply) || !(reply.session === null || isRecord(reply.session))) throw unverified();
  const { session, status, customerId } = reply;
  return {
    session,
    status: typeof status === 'string' ? status : null,
    customerId: typeof customerId === 'string' ? customerId : null,
  };
}

function quotedAmount({ quote }: Record<string, unknown>): string {
  return isRecord(quote) && typeof quote.sourceAmount === 'string' ? quote.sourceAmount : '';
}

function deliveryNetwork({ testMode, chainId, network, asset }: Config): 'polygon' | 'base' {
  // Chain, network and asset must all agree. A live configuration with chain 137 but network
  // 'base' throws, as does any asset other than 'USDC'.
  const expected = testMode
    ? ({ chainId: 8453, network: 'base' } as const)
    : ({ chainId: 137, network: 'polygon' } as const);
  if (chainId !== expected.chainId || network !== expected.network || asset !== 'USDC') {
    throw new Error('Stripe could not prepare this deposit. Please try again.');
  }
  return expected.network;
}
