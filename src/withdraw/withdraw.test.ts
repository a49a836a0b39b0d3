/*
 * Drives the withdraw object through its public methods, without React, against a fake server and
 * device. setUp builds these fakes, and reviewed goes on from there to a finished review, where
 * many of the tests start. Time stands still unless a test moves world.now, and settle lets the
 * answers come in. The tests then look at the state, at what the page would say about it and at
 * the calls the fakes received, above all whether anything was sent.
 */
import { OPERATION_PENDING_MESSAGE } from '../money/texts';
import type { AggWithdrawal, PendingWithdrawal, WithdrawalEntry } from '../money/withdrawals';
import { ApiError } from '../server/apiError';
import type { AggBalanceRecord, BalanceRecord } from '../wallet/balance';
import type { WithdrawSetup } from './core';
import { reviewFlags } from './quoteRules';
import { statusPage } from './statusView';
import { createWithdraw, type Withdraw } from './withdraw';

const ANN = 'did:privy:ann';
const ADDRESS = `0x${'ab'.repeat(20)}`;
/**
 * Has a different form from ADDRESS, so it fits the Solana network of setUp but not its Polygon
 * one.
 */
const SOLANA = '7xKXtg2CW87d97TXJSDpbD5jBkheTqA83TZRuJosgAsU';
const START = Date.parse('2026-04-01T10:00:00Z');
const iso = (time: number) => new Date(time).toISOString();

/**
 * Both times in managedFunds come from `now`, so a balance is fresh when it is made and ages as a
 * test moves world.now on.
 */
const aggBalance = (now: number, usd = 50): AggBalanceRecord => ({
  source: 'agg',
  userId: ANN,
  fundingAuthority: 'agg',
  totalUsd: usd,
  availableUsd: usd,
  usdTotal: '0',
  usdTotalAtomic: '0',
  pendingAtomic: '0',
  balances: [],
  lastCreditedAt: null,
  verified: true,
  reason: null,
  executionReady: true,
  managedFunds: {
    basis: 'agg_managed_v1',
    observedAt: iso(now),
    cashAsOf: iso(now),
    totalUsd: usd,
    availableUsd: usd,
    unclassifiedGroups: 0,
    issues: [],
  },
});
const legacyBalance: BalanceRecord = {
  source: 'legacy',
  userId: ANN,
  fundingAuthority: 'legacy',
  availableUsd: 50,
};

/**
 * `more` is spread last and can replace any field. The key 'earlier' differs from the 'fresh' that
 * a new request gets, which is how the tests tell an old withdrawal from the one just submitted.
 * As it stands, a terminal row counts as a success.
 */
const row = (state: 'pending' | 'terminal', more: object = {}): WithdrawalEntry => ({
  source: 'agg',
  row: {
    id: 'w1',
    userId: ANN,
    kind: 'withdrawal',
    idempotencyKey: 'earlier',
    state,
    terminal: state === 'terminal',
    request: {
      previewId: 'p',
      amountAtomic: '3000000',
      tokenSymbol: 'USDC',
      destinationChainId: 137,
      destinationAddress: ADDRESS,
    },
    snapshot: { status: 'completed', completedAmountAtomic: '3000000' },
    ...more,
  } as AggWithdrawal,
});
/**
 * Carries the same key as row() and no withdrawalId, like a request whose answer never came. The
 * cast covers the fields that are left out.
 */
const savedBefore = { userId: ANN, idempotencyKey: 'earlier', source: 'agg' } as PendingWithdrawal;

/**
 * setImmediate comes after the promise callbacks that are already queued, so chains of fakes that
 * answer at once have run to their end by then.
 */
const settle = () => new Promise((resolve) => setImmediate(resolve));

/** A server and a device whose answers each test bends where it needs to. */
function setUp(changes: Partial<WithdrawSetup> = {}) {
  // `saved` plays the device's store for the one unfinished request, and `previews` numbers the
  // quotes p1, p2 and so on.
  const world = { now: START, saved: null as PendingWithdrawal | null, previews: 0 };
  const setup = {
    now: () => world.now,
    serverNow: () => world.now,
    isAppActive: () => true,
    isSignedIn: () => true,
    randomUuid: () => 'fresh',
    pasteText: async () => ADDRESS,
    haptics: { success: jest.fn(), warning: jest.fn(), error: jest.fn() },
    getMe: async () => ({ userId: ANN }),
    getBalance: async (): Promise<BalanceRecord> => aggBalance(world.now),
    getAggDepositAddresses: async () => ({
      ready: true,
      evmAddress: null,
      svmAddress: null,
      supportedChains: [
        {
          chainId: 137,
          name: 'Polygon',
          withdrawalSupported: true,
          tokens: [{ symbol: 'USDC', address: `0x${'c0'.repeat(20)}` }],
        },
        {
          chainId: 5,
          name: 'Solana',
          withdrawalSupported: true,
          tokens: [{ symbol: 'USDC', address: 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGkZwyTDt1v' }],
        },
      ],
    }),
    getAggWithdrawals: async () => ({ withdrawals: [] }),
    previewAggWithdrawal: jest.fn(async ({ amountAtomic }: { amountAtomic: string }) => ({
      previewId: `p${++world.previews}`,
      amountAtomic,
      pricingStatus: 'quoted',
      receiveAmountAtomic: '4900000',
      feeAtomic: '100000',
      debitAtomic: amountAtomic,
      expiresAt: iso(world.now + 60_000),
    })),
    readPendingWithdrawal: async () => world.saved,
    readWithdrawal: async () => row('pending'),
    recoverWithdrawal: async () => row('pending'),
    refreshWithdrawalHistory: async (_: string, entries: readonly WithdrawalEntry[]) => [
      ...entries,
    ],
    submitWithdrawal: jest.fn(async (withdrawal: PendingWithdrawal) => {
      // The request is saved before the answer and stays saved. A test that brings its own
      // submitWithdrawal has to set world.saved itself if the request is to be found later.
      world.saved = withdrawal;
      return row('pending');
    }),
    openMoneyBeforeSend: async () => [],
    openMoneyBehind: async () => [],
    readOpenMoney: async () => {},
    invalidateTradingAccount: () => {},
    releaseRecentTradingAccount: () => {},
    tradingCashMovedAt: () => null,
    lastKnownBalance: () => null,
  };
  // The fakes are changed in place, so the returned setup is the very object that withdraw holds.
  // Tests rely on this when they swap a function such as getMe halfway through.
  Object.assign(setup, changes);
  const withdraw = createWithdraw(ANN, setup);
  return { withdraw, world, setup };
}

/**
 * Leaves a reviewed withdrawal of 5 USDC, or 5000000 atomic, on chain 137. It uses up the first
 * preview, p1, so call counts in the tests start at one and the next quote is p2.
 */
async function reviewed(changes: Partial<WithdrawSetup> = {}) {
  const made = setUp(changes);
  const { withdraw } = made;
  withdraw.focus(null);
  await settle();
  withdraw.editAmount('5');
  withdraw.toAddress();
  withdraw.editAddress(ADDRESS);
  await withdraw.review();
  // A preparation that went wrong fails here, not later as a puzzling result of the test itself.
  expect(withdraw.get()).toMatchObject({ phase: 'review', error: null });
  return made;
}

test('what was reviewed is sent once, however often the button is pressed', async () => {
  const { withdraw, setup } = await reviewed();
  // Two presses at once try the guard against a send that is still running; the third, after the
  // answer, tries the one against a finished send.
  await Promise.all([withdraw.submit(), withdraw.submit()]);
  await withdraw.submit();
  expect(setup.submitWithdrawal).toHaveBeenCalledTimes(1);
  expect(setup.submitWithdrawal).toHaveBeenCalledWith(
    expect.objectContaining({
      idempotencyKey: 'fresh',
      previewId: 'p1',
      request: {
        amountAtomic: '5000000',
        tokenSymbol: 'USDC',
        destinationChainId: 137,
        destinationAddress: ADDRESS,
      },
    }),
    expect.any(Function),
    expect.any(Function),
  );
  expect(withdraw.get()).toMatchObject({ phase: 'status', busy: false });
});

test('after a halt nothing is reviewed until the form was shown again', async () => {
  const { withdraw, setup } = await reviewed();
  const halt = new ApiError(503, 'WITHDRAWALS_HALTED', 'Paused.');
  // The first rejection meets the requote, the second the review at the end of the first round
  // below.
  setup.previewAggWithdrawal.mockRejectedValueOnce(halt).mockRejectedValueOnce(halt);
  await withdraw.requote(true);
  expect(withdraw.get()).toMatchObject({ halted: true, quoteError: 'Paused.' });
  // The review before and the requote make two calls. In the first round the halted review adds
  // none, so the count stays 2; after the form was shown, the next review makes call 3 and is
  // halted again. The second round finds 3 still, and its last review gets a real quote.
  for (const asked of [2, 3]) {
    withdraw.editAddress(ADDRESS);
    await withdraw.review();
    expect(withdraw.get()).toMatchObject({ phase: 'address', error: 'Paused.' });
    expect(setup.previewAggWithdrawal).toHaveBeenCalledTimes(asked);
    withdraw.toForm();
    withdraw.toAddress();
    expect(withdraw.get()).toMatchObject({ phase: 'address', error: null });
    await withdraw.review();
  }
  expect(withdraw.get()).toMatchObject({ phase: 'review', halted: false, error: null });
});

// The methods are taken off the object and called alone, so these cases also need them to work
// without `this`.
test.each<[string, (withdraw: Withdraw) => void]>([
  ['the connection is back', ({ loadMissing }) => loadMissing()],
  ['money has settled', ({ moneySettled }) => moneySettled()],
])('a form that could not be read is read once %s', async (_, tell) => {
  const { withdraw, setup } = setUp();
  const { getMe } = setup;
  // With getMe failing, not even the source is known, which sets this apart from a form that
  // merely lacks a balance.
  setup.getMe = () => Promise.reject(new TypeError('Lost.'));
  withdraw.focus(null);
  await settle();
  expect(withdraw.get()).toMatchObject({ source: null, error: 'Lost.' });
  setup.getMe = getMe;
  tell(withdraw);
  await settle();
  expect(withdraw.get()).toMatchObject({ source: 'agg', error: null });
});

test.each<[string, (withdraw: Withdraw) => unknown]>([
  ['news of money', ({ moneySettled }) => moneySettled()],
  ['the form', ({ load }) => load()],
  ['a review', ({ review }) => review()],
])('a balance read for %s stands against the late answer of an older read', async (_, readAnew) => {
  const { withdraw, world, setup } = setUp();
  withdraw.focus(null);
  await settle();
  withdraw.editAmount('5');
  withdraw.toAddress();
  withdraw.editAddress(ADDRESS);
  // Puts the first balance 70 s into the past before the two competing reads begin.
  world.now += 70_000;
  // Replaced by the real resolver when getBalance is called. That has to happen inside
  // moneySettled itself, because the next line already swaps in the answer of 80; a later call
  // would leave this function empty and the test without a late answer.
  let answerLate = (_: BalanceRecord) => {};
  setup.getBalance = () => new Promise((resolve) => (answerLate = resolve));
  withdraw.moneySettled();
  setup.getBalance = async () => aggBalance(world.now, 80);
  readAnew(withdraw);
  await settle();
  // The older read answers last, with 50. Going by order of arrival would put 50 over the newer
  // 80.
  answerLate(aggBalance(world.now, 50));
  await settle();
  expect(withdraw.available().spendable).toBe(80);
});

test('funds that can’t be understood are read again, and what was known stays', async () => {
  const { withdraw, world, setup } = setUp();
  const { getBalance } = setup;
  // The account is known to be agg, but without managedFunds there is nothing to base an amount
  // on, so the source is set and the balance stays null.
  setup.getBalance = async () => ({ ...aggBalance(world.now), managedFunds: null });
  withdraw.focus(null);
  await settle();
  expect(withdraw.get()).toMatchObject({ source: 'agg', balance: null });
  expect(withdraw.evidenceDelay()).toBe(5_000);
  setup.getBalance = getBalance;
  await withdraw.renewEvidence();
  expect(withdraw.available().spendable).toBe(50);

  world.now += 61_000;
  setup.getBalance = async () => ({ ...aggBalance(world.now), managedFunds: null });
  await withdraw.renewEvidence();
  // After 61 s the old balance no longer allows spending, yet its 50 can still be shown. The wait
  // is again the 5 s of a first failure.
  expect(withdraw.available()).toMatchObject({ spendable: null, shown: 50 });
  expect(withdraw.evidenceDelay()).toBe(5_000);
});

test('marks that nobody sees don’t keep a pasted address from being paid', async () => {
  // The escapes are two marks for writing direction and a zero-width space. None is visible, but
  // an address that kept them would not equal ADDRESS in the preview request.
  const { withdraw, setup } = setUp({ pasteText: async () => `\u202a${ADDRESS}\u202c\u200b` });
  withdraw.focus(null);
  await settle();
  withdraw.editAmount('5');
  withdraw.toAddress();
  await withdraw.paste();
  await settle();
  expect(withdraw.get().phase).toBe('review');
  const paid = expect.objectContaining({ destinationAddress: ADDRESS });
  expect(setup.previewAggWithdrawal).toHaveBeenCalledWith(paid);
});

test('a pasted address is reviewed by itself once it fits, and a typed one waits', async () => {
  const { withdraw } = setUp();
  withdraw.focus(null);
  await settle();
  withdraw.editAmount('5');
  withdraw.toAddress();
  // The second argument marks the text as pasted. The form starts on chain 137, which this address
  // doesn't fit, so no review begins.
  withdraw.editAddress(SOLANA, true);
  expect(withdraw.get()).toMatchObject({ phase: 'address', busy: false });
  withdraw.toForm();
  // With the fitting chain picked, going back to the address is enough: the pasted text was kept
  // and is now reviewed without another call.
  withdraw.pickChain('5');
  withdraw.toAddress();
  await settle();
  expect(withdraw.get().phase).toBe('review');

  // A pasted fragment doesn't fit, and completing it by hand makes it a typed address, which waits
  // for the button even though it is now valid.
  withdraw.editAddress(SOLANA.slice(20), true);
  withdraw.editAddress(SOLANA);
  await settle();
  expect(withdraw.get()).toMatchObject({ phase: 'address', busy: false });
});

test('what an earlier claim or order held back is no longer paused once that has ended', async () => {
  const { withdraw, setup } = await reviewed();
  const pending = new ApiError(409, 'AGG_OPERATION_PENDING', OPERATION_PENDING_MESSAGE);
  // One rejection is for the requote, which reports in quoteError, the other for the review, which
  // reports in error. Settled money has to clear the message in both places.
  setup.previewAggWithdrawal.mockRejectedValueOnce(pending).mockRejectedValueOnce(pending);
  await withdraw.requote(true);
  expect(withdraw.get().quoteError).toBe(OPERATION_PENDING_MESSAGE);
  withdraw.moneySettled();
  expect(withdraw.get().quoteError).toBeNull();
  withdraw.editAddress(ADDRESS);
  await withdraw.review();
  expect(withdraw.get().error).toBe(OPERATION_PENDING_MESSAGE);
  withdraw.moneySettled();
  expect(withdraw.get().error).toBeNull();
});

test('a quote that got worse waits to be looked at, and then for a moment', async () => {
  const { withdraw, world, setup } = await reviewed();
  // Sets the answer for the next preview alone; later ones fall back to the 4900000 of setUp. The
  // shared counter keeps the preview ids distinct.
  const answer = (receiveAmountAtomic: string) =>
    setup.previewAggWithdrawal.mockImplementationOnce(async ({ amountAtomic }) => ({
      previewId: `p${++world.previews}`,
      amountAtomic,
      pricingStatus: 'quoted',
      receiveAmountAtomic,
      feeAtomic: '100000',
      debitAtomic: amountAtomic,
      expiresAt: iso(world.now + 60_000),
    }));
  const changed = () => {
    const state = withdraw.get();
    return state.review && reviewFlags(state.review, state).quoteChanged;
  };
  // Half a percent less is taken silently.
  answer('4875500');
  await withdraw.requote();
  expect(changed()).toBe(false);
  // 4851000 is 49000, or 1 percent, below the 4900000 first reviewed, where the quote before it
  // was 24500, or half a percent, below.
  answer('4851000');
  await withdraw.requote();
  expect(changed()).toBe(true);
  // Time alone doesn't count as having looked: 5 s pass, and the submit after them still sends
  // nothing. Neither does the one right after acknowledge.
  world.now += 5_000;
  await withdraw.submit();
  withdraw.acknowledge();
  await withdraw.submit();
  expect(setup.submitWithdrawal).not.toHaveBeenCalled();
  // The wait runs from the acknowledgement, and 1.5 s is enough to let the submit through.
  world.now += 1_500;
  await withdraw.submit();
  expect(setup.submitWithdrawal).toHaveBeenCalledTimes(1);
});

test('nothing is sent on a quote that ended, on open money, or for somebody else', async () => {
  const expired = await reviewed();
  // Quotes here last 60 s, so this one is over. The submit then fetches p2 and stays on the
  // review, leaving the new figures to be confirmed by another press.
  expired.world.now += 61_000;
  await expired.withdraw.submit();
  expect(expired.withdraw.get()).toMatchObject({ phase: 'review', error: null });
  expect(expired.withdraw.get().review?.quote.previewId).toBe('p2');

  const open = await reviewed({
    openMoneyBeforeSend: async () => [{ kind: 'claim', id: 'c', unclear: false, readAt: START }],
  });
  await open.withdraw.submit();
  expect(open.withdraw.get()).toMatchObject({ phase: 'review', lockShown: true });

  const other = await reviewed();
  // The user changes after the review, so this passes only if submit asks again who the account
  // belongs to.
  other.setup.getMe = async () => ({ userId: 'did:privy:bob' });
  await other.withdraw.submit();
  expect(other.withdraw.get()).toMatchObject({
    phase: 'review',
    error: 'Your withdrawal account changed. Return to the form to refresh.',
  });
  for (const { setup } of [expired, open, other]) {
    expect(setup.submitWithdrawal).not.toHaveBeenCalled();
  }
});

describe('when an earlier withdrawal was still saved', () => {
  test('and has ended, the form tells of it, and nothing is celebrated', async () => {
    const { withdraw, setup } = await reviewed({
      // The third argument is how submitWithdrawal says that its answer belongs to the request
      // saved earlier, not to the one handed in.
      submitWithdrawal: async (_withdrawal, _live, onEarlier) => {
        onEarlier?.();
        return row('terminal');
      },
    });
    await withdraw.submit();
    // The amount is cleared and no success is signalled, since the withdrawal just reviewed was
    // not the one that was sent.
    expect(withdraw.get()).toMatchObject({ phase: 'form', amountText: '', pending: null });
    expect(withdraw.get().endedEntry).toMatchObject({ row: { idempotencyKey: 'earlier' } });
    expect(setup.haptics.success).not.toHaveBeenCalled();
  });

  // Two ways to learn of an earlier request: the callback, or an error that says it is being
  // confirmed while the store holds a key other than 'fresh'.
  test.each<[string, WithdrawSetup['submitWithdrawal']]>([
    [
      'goes on',
      async (_withdrawal, _live, onEarlier) => {
        onEarlier?.();
        return row('pending');
      },
    ],
    [
      'is being confirmed',
      async () => {
        throw Object.assign(new Error(), { withdrawalConfirming: true });
      },
    ],
  ])('and %s, it is the one that is followed', async (_, submitWithdrawal) => {
    const { withdraw, world } = await reviewed({ submitWithdrawal });
    // Set after the review on purpose: had it been saved before, focus would have opened the
    // status and not the form.
    world.saved = savedBefore;
    await withdraw.submit();
    expect(withdraw.get()).toMatchObject({ phase: 'status', resumed: true, pending: savedBefore });
  });
});

// The flag on the error decides where the screen goes. Confirming and refused keep the request and
// show its status, because it may still be settled by the server; not sent drops the request and
// returns to the form with the message. The last case also reads the account again, which must not
// wipe that message.
test.each<[string, Error, object]>([
  [
    'a lost answer keeps the request in sight without a word',
    Object.assign(new Error('confirming'), { withdrawalConfirming: true }),
    { phase: 'status', error: null, refusal: null, pending: { idempotencyKey: 'fresh' } },
  ],
  [
    'a refusal is told while the server settles the request',
    Object.assign(new ApiError(409, 'X', 'Too much.'), { withdrawalRefused: true }),
    { phase: 'status', refusal: 'Too much.', pending: { idempotencyKey: 'fresh' } },
  ],
  [
    'a request that surely wasn’t sent leads back to the form',
    Object.assign(new Error('Not sent.'), { withdrawalNotSent: true, code: 'VALIDATION_FAILED' }),
    { phase: 'form', error: 'Not sent.', pending: null },
  ],
  [
    'and its words stay when the account has to be read anew',
    Object.assign(new Error('Changed.'), {
      withdrawalNotSent: true,
      code: 'LEGACY_FUNDING_DISABLED',
    }),
    { phase: 'form', error: 'Changed.', pending: null, loading: false },
  ],
])('%s', async (_, error, shown) => {
  const made = await reviewed({
    submitWithdrawal: async (withdrawal) => {
      // Does what the store would do: the request remains saved unless it surely wasn't sent.
      if (!('withdrawalNotSent' in error)) made.world.saved = withdrawal;
      throw error;
    },
  });
  await made.withdraw.submit();
  expect(made.withdraw.get()).toMatchObject(shown);
});

/**
 * For AGG_OPERATION_PENDING this sentence takes the place of the server's own words. It has no
 * second sentence to cut off, so the same text is expected while pending and after the end.
 */
const EARLIER_OPEN =
  'An earlier claim, order or withdrawal was still open, so this one was refused.';

test.each([
  ['AGG_INSUFFICIENT_FUNDS', 'Too much.', 'Too much. Try less.'],
  ['AGG_OPERATION_PENDING', EARLIER_OPEN, EARLIER_OPEN],
])('%s: the reason of a refusal stays, its advice waits for the end', async (code, reason, all) => {
  const refusal = new ApiError(409, code, 'Too much. Try less.');
  const { withdraw, world } = await reviewed({
    submitWithdrawal: async (withdrawal) => {
      world.saved = withdrawal;
      throw Object.assign(refusal, { withdrawalRefused: true });
    },
    recoverWithdrawal: jest
      .fn(async () => row('terminal', { reasonCode: 'AGG_NOT_SENT' }))
      .mockRejectedValueOnce(new TypeError('Lost.')),
  });
  const told = () => statusPage(withdraw.get(), null);
  await withdraw.submit();
  expect(told()).toMatchObject({ title: 'Checking your withdrawal', error: reason });
  // This check fails with "Lost.", which must not push the reason for the refusal out of sight.
  await withdraw.check();
  // News of money clears the messages about a pause, but a refusal belongs to this request and has
  // to outlast both calls.
  withdraw.moneyUnlocked();
  withdraw.moneySettled();
  expect(told()).toMatchObject({ title: 'Checking your withdrawal', error: reason });
  // The store is empty and the second recovery answers that nothing was sent. With the outcome
  // settled, the advice to try less may be shown too.
  world.saved = null;
  await withdraw.check();
  expect(told()).toMatchObject({ title: 'Withdrawal didn’t go through', error: all });
});

test('a saved request that the server refuses for good frees the form on its next check', async () => {
  const { withdraw, world } = setUp({
    getBalance: async () => legacyBalance,
    recoverWithdrawal: async () => {
      world.saved = null;
      throw Object.assign(new Error('No withdrawal was sent.'), {
        withdrawalNotSent: true,
        code: 'INSUFFICIENT_BALANCE',
      });
    },
  });
  // For a legacy request without a record checkPlan gives no timers, so the check below is one
  // made by hand.
  world.saved = { ...savedBefore, source: 'legacy' } as PendingWithdrawal;
  withdraw.focus(null);
  await settle();
  expect(withdraw.get()).toMatchObject({ phase: 'status', resumed: true });
  await withdraw.check(true);
  expect(withdraw.get()).toMatchObject({
    phase: 'form',
    pending: null,
    error: 'No withdrawal was sent.',
  });
});

test('an answer that comes after the screen was left changes nothing, and the next visit finds it', async () => {
  const { withdraw, world, setup } = await reviewed();
  // Holds the answer back, so that the screen can be left while the request is under way.
  let answer = (_: WithdrawalEntry) => {};
  setup.submitWithdrawal.mockImplementationOnce((withdrawal) => {
    world.saved = withdrawal;
    return new Promise((resolve) => {
      answer = resolve;
    });
  });
  const sending = withdraw.submit();
  // submit asks about the account and open money before it sends, so the call to submitWithdrawal
  // exists only after this wait.
  await settle();
  withdraw.blur();
  // The second argument of the first call tells the sender whether to carry on. It must stay true
  // after blur: leaving the screen doesn't call off a withdrawal that was confirmed.
  const [[, mayGoOn]] = setup.submitWithdrawal.mock.calls as unknown as [[unknown, () => boolean]];
  expect(mayGoOn()).toBe(true);
  answer(row('terminal'));
  await sending;
  expect(setup.haptics.success).not.toHaveBeenCalled();
  expect(withdraw.get().record).toBeNull();
  // The late answer was dropped, but the request is still in the store, and a new visit picks it
  // up from there as a resumed one.
  withdraw.focus(null);
  await settle();
  expect(withdraw.get()).toMatchObject({
    phase: 'status',
    resumed: true,
    pending: { idempotencyKey: 'fresh' },
  });
});

test('a link opens its withdrawal, which stays in sight when it ends', async () => {
  const { withdraw, setup } = setUp();
  withdraw.focus({ id: 'w1', source: 'agg' });
  await settle();
  // Opened on request and not found in the store, so it isn't resumed.
  expect(withdraw.get()).toMatchObject({ phase: 'status', resumed: false, record: row('pending') });
  setup.readWithdrawal = async () => row('terminal');
  await withdraw.check(true);
  // Unlike an earlier withdrawal that ends during a submit, one that was opened by its link keeps
  // the status page, and its success is signalled once.
  expect(withdraw.get()).toMatchObject({ phase: 'status', record: row('terminal') });
  expect(setup.haptics.success).toHaveBeenCalledTimes(1);
});

test('another network keeps the coin that was picked by hand, and no other', async () => {
  const chain = (chainId: number, symbols: string[]) => ({
    chainId,
    name: `Chain ${chainId}`,
    withdrawalSupported: true,
    tokens: symbols.map((symbol) => ({ symbol, address: '0x1' })),
  });
  const supportedChains = [chain(137, ['USDC']), chain(56, ['USDT']), chain(1, ['USDT', 'USDC'])];
  const { withdraw } = setUp({
    getAggDepositAddresses: async () => ({
      ready: true,
      evmAddress: null,
      svmAddress: null,
      supportedChains,
    }),
  });
  withdraw.focus(null);
  await settle();
  const keyOn = (chainKey: string) => {
    withdraw.pickChain(chainKey);
    return withdraw.get().selectedKey;
  };
  // Chain 56 offers nothing but USDT, so having been there is no choice of coin. Chain 1 then
  // falls back to USDC, although it lists USDT first.
  expect(['56', '1'].map(keyOn)).toEqual(['56:USDT', '1:USDC']);
  withdraw.pickNetwork('1:USDT');
  // A pick by hand is remembered across a chain that lacks the coin: 137 has to use USDC, and back
  // on chain 1 USDT returns.
  expect(['137', '1'].map(keyOn)).toEqual(['137:USDC', '1:USDT']);
});

test('Max sends the exact amount that its rounded figure stands for', async () => {
  const { withdraw, setup } = setUp({ getBalance: async () => aggBalance(START, 12.3456) });
  withdraw.focus(null);
  await settle();
  withdraw.pickPercent(100);
  // 12.3456 is cut to 12.34 for display. Sending the displayed figure would ask for 12340000 and
  // leave 5600 atomic behind, so the exact 12345600 has to reach the preview, marked as max.
  expect(withdraw.get().amountText).toBe('12.34');
  withdraw.toAddress();
  withdraw.editAddress(ADDRESS, true);
  await settle();
  expect(setup.previewAggWithdrawal).toHaveBeenCalledWith(
    expect.objectContaining({ amountAtomic: '12345600', max: true }),
  );
});
