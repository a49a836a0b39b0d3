/*
 * Feeds the history builders one good record of each kind, then the same record with small
 * changes, and looks at the row or the error that comes out. Errors are recognised by their class
 * or by a piece of their message. Helpers and sample records are plain data that the tests copy
 * with a spread, so no test changes what another one sees.
 */
import { HistoryOwnerError } from './checks';
import { aggDeposit, depositItem } from './deposits';
import { amount, headline } from './item';
import { cashback, payout } from './rewards';
import { aggWithdrawal, legacyWithdrawal } from './withdrawals';

/**
 * 64 hex digits in mixed case: this fits the EVM pattern and shows where a hash is lower-cased and
 * where it is kept.
 */
const HASH = `0x${'Ab'.repeat(32)}`;
const ADDRESS = `0x${'cD'.repeat(20)}`;
const AT = '2026-04-01T10:00:00Z';

const labels = (item: { details: { label: string }[] } | null) =>
  item?.details.map(({ label }) => label);

// '1' at 6 decimals is padded to '0000001' and split into '0' and '000001'. '7' at 0 decimals has
// no fraction, which is then filled up to '00'.
test.each([
  ['1500000', 6, '1.50 USDC', '+$1.50'],
  ['0', 6, '0.00 USDC', '+$0.00'],
  ['1', 6, '0.000001 USDC', '+$0.000001'],
  ['123456789000000', 6, '123,456,789.00 USDC', '+$123,456,789.00'],
  ['7', 0, '7.00 USDC', '+$7.00'],
])('%s at %i decimals is %s', (atomic, decimals, text, head) => {
  expect(amount(atomic, 'USDC', decimals)).toBe(text);
  expect(headline(text, '+')).toBe(head);
});

describe('deposits', () => {
  // Names no owner, which the older system's records may do. It has no addresses either, so those
  // details are left out of the row.
  const legacy = {
    chain: 'polygon',
    txHash: HASH,
    logIndex: 2,
    amountAtomic: '1500000',
    symbol: 'USDC',
    status: 'confirmed',
    seenAt: AT,
  };
  // With decimals null the precision has to come from the chain, here 137.
  const agg = {
    userId: 'ann',
    type: 'deposit',
    id: 'd1',
    amountRaw: '1500000',
    tokenSymbol: 'USDC',
    decimals: null,
    chainId: '137',
    status: 'pending',
    source: 'external_wallet',
    fromAddress: ADDRESS,
    txHash: HASH,
    createdAt: AT,
    updatedAt: AT,
  };

  test('of the older system, with a payout that came back left out', () => {
    // The id holds the hash in lower case, while the link keeps it as it came.
    expect(depositItem(legacy, 'ann')).toMatchObject({
      id: `deposit:legacy:polygon:${HASH.toLowerCase()}:2`,
      title: 'From Polygon wallet',
      amount: '+$1.50',
      status: 'Confirmed',
      pending: false,
      explorerUrl: expect.stringContaining(HASH),
    });
    // A status outside the known three is still a valid record and reads as pending.
    expect(depositItem({ ...legacy, status: 'odd' }, 'ann')).toMatchObject({ pending: true });
    expect(depositItem({ ...legacy, redemption: true }, 'ann')).toBeNull();
    expect(() => depositItem({ ...legacy, redemption: 'yes' }, 'ann')).toThrow('verified');
    // An owner of null is not the same as no owner: the key is there, so it has to match.
    expect(() => depositItem({ ...legacy, userId: null }, 'ann')).toThrow(HistoryOwnerError);
  });

  test('of the current system, whose precision may be unknown', () => {
    expect(aggDeposit(agg, 'ann')).toMatchObject({ amount: '+$1.50', pending: true });
    // USDC on chain 56 is not taken to have six decimals, so the amount stays unread and the raw
    // digits appear instead.
    expect(aggDeposit({ ...agg, chainId: '56' }, 'ann')).toMatchObject({
      amount: 'Amount unavailable',
      details: expect.arrayContaining([
        { label: 'Raw amount', value: '1500000 atomic units (USDC)' },
      ]),
    });
    // The receipt brings its own decimals here. The chain is not in the table, so it goes by its
    // number and has no link.
    const elsewhere = aggDeposit({ ...agg, chainId: '43114', decimals: 6 }, 'ann');
    expect(elsewhere).toMatchObject({ title: 'From Chain 43114 wallet' });
    expect(elsewhere.explorerUrl).toBeUndefined();
  });
});

describe('withdrawals of the current system', () => {
  // The recipient is the requested address in lower case, so the two differ in letter case alone.
  const proof = {
    chainId: 137,
    chainNamespace: 'eip155:137',
    txHash: HASH,
    recipient: ADDRESS.toLowerCase(),
    tokenAddress: ADDRESS,
    amountRaw: '5',
    blockRef: `60:${HASH}`,
  };
  // The first two arguments are merged into the request and the snapshot, overriding single
  // fields; the third replaces whole fields of the row itself.
  const row = (snapshot: object, request: object = {}, more: object = {}) => ({
    userId: 'ann',
    kind: 'withdrawal',
    id: 'w1',
    state: 'terminal',
    terminal: true,
    createdAt: AT,
    request: {
      amountAtomic: '5000000',
      tokenSymbol: 'USDC',
      destinationChainId: 137,
      destinationAddress: ADDRESS,
      ...request,
    },
    snapshot: { status: 'completed', ...snapshot },
    ...more,
  });

  test('show what arrived, with proven receipts listed once', () => {
    // Two equal proofs and a third whose chain id contradicts its own namespace must leave one
    // link. The amount shown is the 4.98 that arrived, not the 5.00 that was requested.
    const item = aggWithdrawal(
      row({ completedAmountAtomic: '4980000', proofs: [proof, proof, { ...proof, chainId: 1 }] }),
      'ann',
    );
    expect(item).toMatchObject({ amount: '−$4.98', status: 'Confirmed', tone: 'success' });
    expect(item.explorerUrls).toHaveLength(1);
    expect(labels(item)).toContain('Received transaction ID');
    // 101 copies of a proof that gives a link in the case above are expected to give none.
    const many = row({ completedAmountAtomic: '1', proofs: Array(101).fill(proof) });
    expect(aggWithdrawal(many, 'ann').explorerUrl).toBeUndefined();
  });

  // 'completed' is not enough to be confirmed: with no arrived amount, or an amount of 0, the row
  // still has to read as confirming.
  test.each<[object, string]>([
    [{}, 'Confirming'],
    [{ completedAmountAtomic: '0' }, 'Confirming'],
    [{ status: 'partial', completedAmountAtomic: '1' }, 'Partially received'],
    [{ status: 'failed' }, 'Failed'],
  ])('with %j read %s', (snapshot, status) => {
    expect(aggWithdrawal(row(snapshot), 'ann')).toMatchObject({
      status,
      pending: status === 'Confirming',
    });
  });

  // Going from 18 decimals to 6 drops twelve digits: 999123456789012345 becomes 999123 with a
  // remainder. The remainder is cut off, so 999124 does not agree.
  test.each([
    ['1000000000000000000', '1000000', true],
    ['1000000000000000000', '1000001', false],
    // A bridge pays out to the last digit of a finer token.
    ['999123456789012345', '999123', true],
    ['999123456789012345', '999124', false],
  ])('of %s finest units agree with %s: %s', (raw, atomic, agree) => {
    // Wrapped in a function because toThrow has to make the call itself.
    const read = () =>
      aggWithdrawal(
        row({ completedAmountRaw: raw, completedAmountAtomic: atomic }, { decimals: 18 }),
        'ann',
      );
    if (agree) expect(read().status).toBe('Confirmed');
    else expect(read).toThrow('verified');
  });

  test('name the legs by their place, and a withdrawal that came back', () => {
    // The first leg has no hash, yet the second is still called 'Transaction 2': the number is the
    // place in the list. The third argument holds lower-case hashes of money that came back, and
    // the mixed-case leg must be found in it.
    const item = aggWithdrawal(
      row({ legs: [{}, { txHash: HASH }], status: 'pending' }),
      'ann',
      new Set([HASH.toLowerCase()]),
    );
    expect(labels(item)).toContain('Transaction 2');
    expect(item.title).toBe('Returned to your Murn wallet');
    expect(() => aggWithdrawal({ ...row({}), userId: undefined }, 'ann')).toThrow(
      HistoryOwnerError,
    );
  });
});

// In this system 'failed' is expected to stay pending, whereas the table for the current system
// expects a failed withdrawal to be final.
test('a withdrawal of the older system that failed waits for its refund', () => {
  const row = {
    withdrawalId: 'w1',
    amountAtomic: '5000000',
    asset: 'USDC',
    chain: 'base',
    address: ADDRESS,
    state: 'failed',
    createdAt: AT,
  };
  expect(legacyWithdrawal(row, 'ann')).toMatchObject({ status: 'Refund pending', pending: true });
});

test('only earned cashback is cashback', () => {
  // 62500 at six decimals is 0.0625, which keeps its four digits instead of being rounded to
  // cents.
  const entry = {
    idempotencyKey: 'earned-fee:1',
    refId: 'r1',
    refType: 'reward',
    amountAtomic: '62500',
    at: AT,
  };
  expect(cashback(entry, 'ann')).toMatchObject({ amount: '+$0.0625', status: 'Earned' });
  // Each change breaks one condition: the sign, the key prefix or the type. The entry stays well
  // formed, so the answer is null and not an error.
  for (const other of [
    { amountAtomic: '-5' },
    { idempotencyKey: 'bonus:1' },
    { refType: 'trade' },
  ]) {
    expect(cashback({ ...entry, ...other }, 'ann')).toBeNull();
  }
});

describe('a cash-out', () => {
  // A consistent paid claim: the fee is 0, so the amount sent equals the amount received, and a
  // signature is present. The cases below each upset one part of it.
  const claim = {
    version: 1,
    claimId: '11111111-1111-4111-8111-111111111111',
    userId: 'ann',
    requestKey: 'k',
    offerId: 'o',
    amountAtomic: '2000000',
    receiveAtomic: '2000000',
    feeAtomic: '0',
    recipient: '4'.repeat(40),
    bindingFingerprint: 'f',
    profileId: 'p',
    profileHash: 'h',
    lifecycleState: 'prepared',
    dispatchState: 'paid',
    status: 'paid',
    publicVersion: { lifecycleRevision: 3, dispatchPhase: 3 },
    reasonCode: null,
    signature: '5'.repeat(88),
    createdAt: AT,
    updatedAt: AT,
  };

  test('that is paid links to its transaction', () => {
    expect(payout(claim, 'ann')).toMatchObject({ status: 'Paid', amount: '−$2.00' });
  });

  // A wrong owner must be reported as such and not as an invalid claim. An unexpected extra field
  // is refused too, and so is a paid claim without a signature or with a status that contradicts
  // its dispatch state.
  test.each<[object, string | RegExp]>([
    [{ userId: undefined }, 'different account'],
    [{ feeAtomic: '1' }, 'response is invalid'],
    [{ more: 1 }, 'response is invalid'],
    [{ publicVersion: { lifecycleRevision: 0, dispatchPhase: 3 } }, 'version is invalid'],
    [{ publicVersion: null }, 'version is invalid'],
    [{ signature: null }, 'inconsistent'],
    [{ status: 'pending' }, 'inconsistent'],
  ])('with %j is refused', (change, message) => {
    expect(() => payout({ ...claim, ...change }, 'ann')).toThrow(message);
  });
});
