/*
 * Tests the preparation of a card deposit, with stubs in place of the server calls. The `prepare`
 * helper starts from a live setup in which a deposit can succeed, and a case overrides just the
 * part it is about. The tests go from new deposits to earlier payments, which must be finished or
 * reported first, and then to the refusals and their messages.
 */
import { prepareStripeDeposit, type StripeDepositCalls } from './stripeDeposit';
import { CONFIGURATION, testSession } from './testSession';

const { destinationAddress: WALLET } = CONFIGURATION;
const LIVE = {
  enabled: true,
  publishableKey: 'pk_live_x',
  testMode: false,
  chainId: 137,
  network: 'polygon',
  asset: 'USDC',
};
/**
 * Laid over `LIVE`, so `enabled` and `asset` keep their live values.
 */
const TEST = { publishableKey: 'pk_test_x', testMode: true, chainId: 8453, network: 'base' };
/** The server then tells nothing else. */
const SWITCHED_OFF = { enabled: false, testMode: undefined, chainId: undefined };
const NONE = { session: null, status: null, customerId: null };
const OPEN = { session: testSession(), status: 'requires_payment', customerId: 'ann' };

type Case = {
  amount?: string;
  pending?: unknown;
  config?: object;
  canFund?: boolean;
  hasComponent?: boolean;
  chainId?: number;
};

function prepare({
  amount,
  pending = NONE,
  config,
  canFund = true,
  hasComponent = true,
  chainId = 137,
}: Case) {
  const tokens = [{ symbol: 'USDC', address: WALLET }];
  // The chain offered here has to match the configured one, or no wallet is found: with 137
  // configured and 1 offered, the deposit is refused as still getting ready.
  const supportedChains = [{ chainId, name: 'x', tokens }];
  const calls: StripeDepositCalls = {
    getMe: async () => ({ userId: 'u1' }),
    checkoutsAnswered: async () => undefined,
    getPendingStripeDeposit: async () => pending,
    getStripeOnrampConfig: async () => ({ ...LIVE, ...config }),
    getAggDepositAddresses: async () => ({
      ready: true,
      evmAddress: WALLET,
      svmAddress: null,
      supportedChains,
    }),
    getDepositAddresses: jest.fn(),
    hasOnrampComponent: () => hasComponent,
  };
  const funding = { canFund, requireFundingMode: async () => 'agg' as const };
  const asked = { identity: 'ann', amount, funding };
  // `isCurrent` stays true, so a null result in these tests comes from the funding rule and not
  // from an overtaken request.
  return prepareStripeDeposit(
    { ...asked, isCurrent: () => true, onPendingRead: () => undefined },
    calls,
  );
}

it('prepares a new deposit for the account’s own wallet', async () => {
  // The lower and upper limits are themselves allowed, and the text is kept as given: '5.5' does
  // not become '5.50'.
  for (const amount of ['5', '5.5', '10000', '10000.00']) {
    const { identity, configuration } = { identity: 'ann', configuration: CONFIGURATION };
    const ready = { identity, result: null, userId: 'u1', configuration };
    expect(await prepare({ amount })).toEqual({ ...ready, requestAmount: amount, amount });
  }
  expect(await prepare({ amount: '25', canFund: false })).toBeNull();
});

it('finishes an open payment first, whatever else is asked for', async () => {
  // Each change would alter or stop a new deposit. The open one keeps its own 25.00, even when the
  // route asks for 80.00.
  for (const change of [{ amount: '80.00' }, { config: { enabled: false } }, { canFund: false }]) {
    expect(await prepare({ pending: OPEN, ...change })).toMatchObject({
      amount: '25.00',
      resumeSession: OPEN.session,
      resumeCustomerId: 'ann',
    });
  }
  // The session holds nothing but `testMode`, and the component is absent, which shows that a
  // finished payment is reported before either is looked at.
  const over = (status: string, testMode = false) =>
    prepare({ pending: { session: { testMode }, status }, canFund: false, hasComponent: false });
  expect(await over('rejected')).toMatchObject({ result: { rejected: true } });
  expect(await over('fulfillment_complete', true)).toMatchObject({
    result: { rejected: false, testMode: true },
  });
});

const UNVERIFIED = 'Could not verify the previous payment.';
const NO_AMOUNT = 'Choose a deposit amount between $5 and $10,000.';

// Texts are matched as substrings, so a part is enough. '4.99' and '10000.01' lie just outside the
// limits, '5.001' has a decimal too many, and '1e3' is refused although it would read as 1000. A
// test key with live mode is refused as well.
it.each<[Case, string]>([
  [{}, NO_AMOUNT],
  [{ amount: '4.99' }, NO_AMOUNT],
  [{ amount: '10000.01' }, NO_AMOUNT],
  [{ amount: '5.001' }, NO_AMOUNT],
  [{ amount: '1e3' }, NO_AMOUNT],
  [{ amount: '25', hasComponent: false }, 'Stripe checkout is not available in this app build.'],
  [{ amount: '25', config: SWITCHED_OFF }, 'Stripe deposits are currently unavailable.'],
  [{ amount: '25', config: { publishableKey: 'pk_test_x' } }, 'Stripe deposits are currently'],
  [{ amount: '25', config: { network: 'base' } }, 'Stripe could not prepare this deposit.'],
  [{ amount: '150.00', config: TEST, chainId: 8453 }, 'Sandbox deposits are limited to $100.'],
  [{ amount: '25', chainId: 1 }, 'Your deposit wallet is still getting ready.'],
  [{ pending: { ...OPEN, customerId: null } }, UNVERIFIED],
  // What can't be read may be a payment: it must not let a second one begin.
  [{ amount: '25', pending: {} }, UNVERIFIED],
  [{ amount: '25', pending: null }, UNVERIFIED],
])('refuses %j', async (given, text) => {
  await expect(prepare(given)).rejects.toThrow(text);
});
