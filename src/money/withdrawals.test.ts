/*
 * Tests the rules for withdrawals through both money systems: when a preview is usable, what is
 * debited, what arrived, how it ended and which listed row belongs to a saved withdrawal. One
 * request for 10000000 millionths runs through many of the cases. Limits are tried on both sides,
 * and clock times are passed in instead of read.
 */
import {
  type AggWithdrawal,
  aggRowMatches,
  isPendingWithdrawal,
  legacyRowMatches,
  type PendingLegacyWithdrawal,
  resolveDue,
  validWithdrawalPreview,
  type WithdrawalPreview,
  withdrawalCompletedAtomic,
  withdrawalDebitAtomic,
  withdrawalOutcome,
} from './withdrawals';

/**
 * Forty hexadecimal digits in mixed case, the form that 0x addresses take.
 */
const ADDRESS = `0x${'aB'.repeat(20)}`;
const request = {
  amountAtomic: '10000000',
  tokenSymbol: 'USDC',
  destinationChainId: 137,
  destinationAddress: ADDRESS,
};
/**
 * Rows are terminal unless changed, so the snapshot and reason code decide the outcome in the
 * cases below.
 */
const row = (
  snapshot: AggWithdrawal['snapshot'],
  decimals = 6,
  change: Partial<AggWithdrawal> = {},
): AggWithdrawal => ({
  id: 'w1',
  userId: 'u1',
  kind: 'withdrawal',
  idempotencyKey: 'k1',
  state: 'terminal',
  terminal: true,
  request: { ...request, previewId: 'p1', decimals },
  snapshot,
  ...change,
});

test('a preview can be used while it is priced, fresh and plausible', () => {
  const preview: WithdrawalPreview = {
    previewId: 'p1',
    amountAtomic: '10000000',
    pricingStatus: 'quoted',
    receiveAmountAtomic: '9900000',
    feeAtomic: '100000',
    expiresAt: '2026-05-01T12:00:00Z',
  };
  // One millisecond before the preview expires; adding 1 reaches the expiry itself, where it is
  // refused.
  const now = Date.parse(preview.expiresAt) - 1;
  const valid = (change: Partial<WithdrawalPreview>, asked = request, at = now) =>
    validWithdrawalPreview({ ...preview, ...change }, asked, at);
  expect(valid({})).toBe(true);
  expect(valid({}, request, now + 1)).toBe(false);
  expect(valid({}, { ...request, amountAtomic: '9' })).toBe(false);
  // With max set, the asked amount of 9 is ignored and the preview's own amount counts.
  expect(valid({}, { ...request, amountAtomic: '9', ...{ max: true } })).toBe(true);
  // A debit may reach twice the amount, here 20000000, and this is one unit more.
  expect(valid({ debitAtomic: '20000001' })).toBe(false);
  // Both debits are plausible by themselves, but the maximum lies below the debit.
  expect(valid({ debitAtomic: '10000002', maxDebitAtomic: '10000001' })).toBe(false);
  expect(validWithdrawalPreview(null, request, now)).toBe(false);

  // Here the full amount arrives and the fee comes on top, so 10000000 + 100000 is debited. In the
  // plain preview the 9900000 received and the fee add up to the amount itself.
  const bridged = { ...preview, receiveAmountAtomic: '10000000' };
  expect(withdrawalDebitAtomic(bridged, '10000000')).toBe('10100000');
  expect(withdrawalDebitAtomic(preview, '10000000')).toBe('10000000');
  expect(withdrawalDebitAtomic({ ...preview, debitAtomic: '7' }, '10000000')).toBe('7');
  expect(withdrawalDebitAtomic(null, '10000000')).toBeNull();
});

test('what arrived, in dollars’ decimals', () => {
  const raw = (completedAmountRaw: string, decimals: number) =>
    withdrawalCompletedAtomic(row({ completedAmountRaw }, decimals));
  // 199 units of eight decimals are 1.99 millionths, cut to 1. In the next case 7 units of two
  // decimals are 0.07, or 70000 millionths.
  expect(raw('199', 8)).toBe('1');
  expect(raw('7', 2)).toBe('70000');
  // 78 decimals is one more than is accepted.
  expect(raw('7', 78)).toBeNull();
  const both = { completedAmountAtomic: '5', completedAmountRaw: '7' };
  expect(withdrawalCompletedAtomic(row(both))).toBe('5');
});

test('how a withdrawal ended', () => {
  const agg = (snapshot: AggWithdrawal['snapshot'], change: Partial<AggWithdrawal> = {}) =>
    withdrawalOutcome({ source: 'agg', row: row(snapshot, 6, change) });
  expect(agg({ status: 'completed', completedAmountAtomic: '5' })).toBe('confirmed');
  // A completed status with nothing received is not taken as confirmed.
  expect(agg({ status: 'completed', completedAmountAtomic: '0' })).toBe('pending');
  expect(agg({ status: 'failed' })).toBe('failed');
  expect(agg(undefined)).toBe('pending');
  expect(agg(undefined, { reasonCode: 'AGG_NOT_SENT' })).toBe('not_sent');
  const legacy = {
    withdrawalId: 'w',
    amountAtomic: '1',
    asset: 'USDC',
    chain: 'base',
    address: 'a',
  };
  const ended = (state: string) =>
    withdrawalOutcome({ source: 'legacy', row: { ...legacy, state } });
  // A legacy "failed" stays pending, unlike the same word in an agg snapshot.
  expect(['confirmed', 'refunded', 'failed'].map(ended)).toEqual([
    'confirmed',
    'refunded',
    'pending',
  ]);
});

test('a saved withdrawal is trusted only when whole', () => {
  const base = { userId: 'u1', idempotencyKey: 'k1', createdAt: 1 };
  const agg = { ...base, source: 'agg' as const, previewId: 'p1', request };
  expect(isPendingWithdrawal(agg, 'u1')).toBe(true);
  expect(isPendingWithdrawal(agg, 'u2')).toBe(false);
  expect(isPendingWithdrawal({ ...agg, expiresAt: 'soon' }, 'u1')).toBe(false);
  expect(isPendingWithdrawal({ ...agg, request: { ...request, amountAtomic: '0' } }, 'u1')).toBe(
    false,
  );
  expect(isPendingWithdrawal({ ...agg, source: 'bank' }, 'u1')).toBe(false);

  // The preview ends at 120000, and 30 seconds of grace make 150000 the first server time that is
  // due.
  const expiresAt = new Date(120_000).toISOString();
  const due = (deviceNow: number, serverNow = deviceNow) =>
    resolveDue({ ...agg, createdAt: 0, expiresAt }, { deviceNow, serverNow });
  expect([-1, 149_999, 150_000].map((now) => due(now))).toEqual([false, false, true]);
  // The first device clock is an hour behind, which counts as old. The other two sit on either
  // side of the 90-second limit while the server's time is far past its own.
  expect([due(-3_600_000, 150_000), due(90_000, 10_900_000), due(89_999, 10_900_000)]).toEqual([
    true,
    true,
    false,
  ]);
});

// Letter case may differ for a 0x address, but in other addresses it is part of the value.
test.each([
  ['0xAbC', true],
  ['AbC', false],
])('a row that writes %s in other letters is the saved one’s: %s', (address, isSame) => {
  const base = { userId: 'u1', idempotencyKey: 'k1', createdAt: 1 };
  const listed = address.toLowerCase();
  const legacy: PendingLegacyWithdrawal = {
    ...base,
    source: 'legacy',
    request: { asset: 'USDC', amountAtomic: '1', chain: 'base', address },
  };
  const legacyRow = { withdrawalId: 'w', state: 'sent', ...legacy.request, address: listed };
  expect(legacyRowMatches(legacyRow, legacy)).toBe(isSame);
  const agg = {
    ...base,
    source: 'agg' as const,
    previewId: 'p1',
    request: { ...request, destinationAddress: address },
  };
  const told = { ...request, previewId: 'p1', destinationAddress: listed };
  expect(aggRowMatches({ ...row({}), request: told }, agg)).toBe(isSame);
});
