/*
 * Covers the entry parameters of the setup, the account lookup with its retries, card amount
 * limits, the endings of a card checkout, and access to contacts. The collaborators are passed in
 * as plain functions, so the stores run without a server or a phone. The account test uses fake
 * timers to get through the waits at once.
 */
import { createCardDeposit } from '../card/cardDeposit';
import { isCardAmount, NO_OFFERS } from '../card/cardProviders';
import { createInvites } from './invites';
import { createSetupAccount } from './setupAccount';
import { setupEntry } from './setupParams';

// 'Base' fails the lower-case pattern and falls back to ethereum; 1234567 has seven digits where
// six are allowed; 0.00 fits the pattern but isn't above zero. Without the funds view, even a
// valid amount and network are dropped.
test.each([
  [{ view: 'funds', amount: '10', network: 'polygon' }, ['10', 'polygon', 'crypto']],
  [{ view: 'funds', amount: '5.5', network: 'Base', method: 'card' }, ['5.5', 'ethereum', 'card']],
  [{ view: 'funds', amount: '1234567', network: 'x' }, ['', 'ethereum', 'crypto']],
  [{ view: 'funds', amount: '0.00' }, ['', 'ethereum', 'crypto']],
  [{ amount: '10', network: 'polygon' }, ['', 'ethereum', 'crypto']],
])('%j opens on %j', (params, expected) => {
  const { amount, network, method } = setupEntry(params);
  expect([amount, network, method]).toEqual(expected);
});

describe('the account', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  test('is asked for four times, and gets the topics picked meanwhile', async () => {
    jest.spyOn(console, 'warn').mockImplementation();
    const getMe = jest.fn().mockRejectedValue(new Error('offline'));
    const updateProfile = jest.fn(async () => ({}));
    const account = createSetupAccount({ getMe, updateProfile });
    account.start();
    // The waits of 2, 5 and 15 seconds add up to 22, so 120 seconds leave room to show that no
    // fifth call follows.
    await jest.advanceTimersByTimeAsync(120_000);
    expect(getMe).toHaveBeenCalledTimes(4);
    expect(account.get()).toEqual({ userId: null, failed: true });

    // There is no user id yet, so the topics are only held; the answer to the retry then sends
    // them.
    account.syncProfile({ topics: ['crypto'] });
    getMe.mockResolvedValue({ userId: 'u1' });
    account.retryMe();
    // Advancing by zero lets the pending promises settle without reaching a later timer.
    await jest.advanceTimersByTimeAsync(0);
    expect(account.get()).toEqual({ userId: 'u1', failed: false });
    expect(updateProfile).toHaveBeenCalledWith('u1', { topics: ['crypto'] });
  });
});

// The rows pin limits per provider: coinbase takes '5.' but not 4.99, moonpay refuses both
// 10000.01 and a third decimal, and stripe refuses 100.01.
test.each([
  ['5.', 'coinbase', true],
  ['4.99', 'coinbase', false],
  ['10000.01', 'moonpay', false],
  ['10.123', 'moonpay', false],
  ['100.01', 'stripe', false],
  ['500', 'applepay', true],
] as const)('%s by %s', (amount, provider, valid) => {
  const stripe = { enabled: true, testMode: true };
  expect(isCardAmount(amount, provider, { ...NO_OFFERS, stripe })).toBe(valid);
});

// A rejection with the cancel code ends the checkout without an error text, whereas an ordinary
// Error shows its own message.
test.each([
  ['finished', async () => undefined, { finished: true, error: null }],
  [
    'closed',
    async () => Promise.reject({ code: 'funding_flow_cancelled' }),
    { finished: false, error: null },
  ],
  [
    'failed',
    async () => Promise.reject(new Error('The card was declined.')),
    { finished: false, error: 'The card was declined.' },
  ],
])('a card checkout that is %s', async (_, open, expected) => {
  const deposit = createCardDeposit('50.00', {
    getMe: jest.fn(),
    getStripeOnrampConfig: jest.fn(),
    getCoinbaseOnrampConfig: jest.fn(),
    randomUuid: () => '',
    hasOnrampComponent: () => false,
    takesApplePay: () => false,
    dismissKeyboard: () => undefined,
  });
  const funding = { offers: () => true, open: jest.fn(open) };
  const address = `0x${'a'.repeat(40)}`;
  await deposit.openCardCheckout({
    identity: 'ann',
    gate: { captureFunding: () => () => true, requireFunding: async () => true },
    funding,
    readAddresses: async () => ({
      evm: { address, chains: [{ chainId: 137, assets: [{ symbol: 'USDC', address }] }] },
      solana: null,
      polymarketDepositWallet: null,
    }),
    openRoute: () => undefined,
  });
  // The deposit was created with '50.00', yet the request must carry '50'.
  const request = { address, amount: '50', provider: 'coinbase' };
  expect(funding.open).toHaveBeenCalledWith(request, expect.any(Function));
  expect(deposit.get()).toMatchObject({ ...expected, opening: false });
});

test('contacts can be asked for again once the settings allow them', async () => {
  let allowed = false;
  const invites = createInvites({
    askForContacts: async () => allowed,
    contactsAllowed: async () => allowed,
    // The first entry has no phone and is dropped; the second has an empty id and gets its name
    // instead.
    readContacts: async () => [
      { id: '1', name: 'Ada', phone: '' },
      { id: '', name: 'Ben', phone: '12' },
    ],
  });
  await invites.syncContacts();
  // While access is still refused, a recheck must leave the flag as it is.
  await invites.recheck();
  expect(invites.get().denied).toBe(true);
  allowed = true;
  await invites.recheck();
  expect(invites.get().denied).toBe(false);
  await invites.syncContacts();
  expect(invites.get().contacts).toEqual([{ id: 'Ben', name: 'Ben', phone: '12' }]);
});
