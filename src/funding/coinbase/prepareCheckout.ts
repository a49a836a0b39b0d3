import { isRecord } from '../../lib/record';
import type { getMe } from '../../server/endpoints/accounts';
import type {
  createCoinbaseDepositSession,
  getCoinbaseOnrampConfig,
  getPendingCoinbaseDeposit,
} from '../../server/endpoints/funding';
import type { FundingAuthority } from '../fundingAuthority';
import { readUsdcWallet, type WalletCalls } from '../usdcWallet';
import type { CoinbaseCheckout } from './coinbaseCheckout';
import {
  readCoinbaseConfig,
  validateCoinbaseSession,
  validCoinbaseAmount,
} from './coinbaseSession';

/** What the screen was opened with. */
export type CoinbaseLaunch = {
  amount?: string;
  requestId?: string;
  checkoutIdentity?: string;
  checkoutMode?: string;
};

/** A checkout to be made. Repeated with the same id, it is made once. */
export type CheckoutRequest = {
  requestId: string;
  fiatAmount: string;
  /** The earlier checkout whose place it takes. */
  instead?: string;
  /** The same, while the provider still holds it. */
  replaceSessionId?: string;
};

export type CheckoutCalls = WalletCalls & {
  getMe: typeof getMe;
  getCoinbaseOnrampConfig: typeof getCoinbaseOnrampConfig;
  getPendingCoinbaseDeposit: typeof getPendingCoinbaseDeposit;
  createCoinbaseDepositSession: typeof createCoinbaseDepositSession;
  takesApplePay: () => boolean;
};

type Asked = {
  identity: string;
  launch: CoinbaseLaunch;
  request: CheckoutRequest;
  funding: Pick<FundingAuthority, 'canFund' | 'requireFundingMode'>;
};

const POLYGON = 137;

export const isLaunched = ({ requestId, checkoutIdentity, checkoutMode }: CoinbaseLaunch) =>
  Boolean(requestId || checkoutIdentity || checkoutMode);

/** Takes up the checkout that is open, else makes one; null while the account can't be funded. */
export async function prepareCheckout(
  { identity, launch, request, funding }: Asked,
  calls: CheckoutCalls,
): Promise<CoinbaseCheckout | null> {
  if (!calls.takesApplePay()) {
    throw new Error(
      'Apple Pay deposits are available on iPhone. Please choose another payment method.',
    );
  }
  const { userId } = await calls.getMe();
  const config = readCoinbaseConfig(await calls.getCoinbaseOnrampConfig(userId));
  const isTest = launch.checkoutMode === 'sandbox';
  if (isLaunched(launch) && (launch.checkoutIdentity !== identity || config.testMode !== isTest)) {
    throw new Error('This checkout is no longer available. Return to Add Funds to start again.');
  }

  const reply = await calls.getPendingCoinbaseDeposit(userId);
  const saved = isRecord(reply) ? reply.session : undefined;
  // Only a plain null says that none is open: anything unclear must not lead to a second payment.
  if (saved !== null && !isRecord(saved)) {
    throw new Error('We could not verify your saved payment status. Please check again later.');
  }
  const resumes = saved !== null && saved.sessionId !== request.instead;
  const mode = funding.canFund ? await funding.requireFundingMode() : null;
  if (!mode && !resumes) return null;
  const destination = mode
    ? await readUsdcWallet(mode, userId, POLYGON, calls)
    : String(saved?.destinationAddress);

  const { fiatAmount, requestId, replaceSessionId } = request;
  const shared = { userId, config, destination, requestAmount: launch.amount ?? fiatAmount };
  const takeUp = (): CoinbaseCheckout => {
    validateCoinbaseSession(saved, config, destination);
    const requestAmount = shared.requestAmount || saved.fiatAmount;
    return { ...shared, requestAmount, session: saved, resumed: true, recoveryOnly: !mode };
  };
  if (resumes && !(mode && isTest)) return takeUp();
  if (!validCoinbaseAmount(fiatAmount, config)) {
    throw new Error(
      `Choose a deposit amount between $${config.minAmount} and $${config.maxAmount}.`,
    );
  }
  try {
    const body = { requestId, fiatAmount, replaceSessionId };
    const session = await calls.createCoinbaseDepositSession(userId, body);
    validateCoinbaseSession(session, config, destination, fiatAmount);
    return { ...shared, session, resumed: false, recoveryOnly: false };
  } catch (error) {
    // A test moves no money: each launch may have a checkout of its own, if the server lets it.
    if (resumes && isRecord(error) && error.code === 'PAYMENT_PENDING') return takeUp();
    throw error;
  }
}
