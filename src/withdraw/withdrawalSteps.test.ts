/*
 * Checks the headline and current step that withdrawalSteps gives for both sources of withdrawals,
 * and when a transaction gets a link. The two builders make a plain record, and each case
 * overrides just the fields it is about. The table covers the wording; the last test covers links
 * and copies.
 */
import type { WithdrawalEntry } from '../money/withdrawals';
import { withdrawalSteps } from './withdrawalSteps';

const AT = '2026-04-01T10:00:00Z';
const SINCE = Date.parse(AT);
/**
 * 32 bytes in hex, the length of a real transaction hash, so the explorer accepts it.
 */
const HASH = `0x${'ab'.repeat(32)}`;
const ADDRESS = `0x${'cd'.repeat(20)}`;

/**
 * The pending entry is passed along with a record too, though only the case without a record draws
 * on it.
 */
const stepsOf = (record: WithdrawalEntry | null) =>
  withdrawalSteps({ record, pending: { createdAt: SINCE }, network: 'Base', token: 'USDC' });

/**
 * The overrides are spread last, so a case can replace the state. The amount has six decimals:
 * 5000000 reads as 5.00 USDC.
 */
const legacy = (more: object): WithdrawalEntry => ({
  source: 'legacy',
  row: {
    withdrawalId: 'w1',
    amountAtomic: '5000000',
    asset: 'USDC',
    chain: 'base',
    address: ADDRESS,
    state: 'sent',
    createdAt: AT,
    updatedAt: AT,
    ...more,
  },
});
/**
 * The terminal flag follows from the state, so the two can't disagree, while snapshot and further
 * fields vary by case.
 */
const agg = (
  state: 'created' | 'pending' | 'uncertain' | 'terminal',
  snapshot: object,
  more = {},
) =>
  ({
    source: 'agg',
    row: {
      id: 'w1',
      userId: 'ann',
      kind: 'withdrawal',
      idempotencyKey: 'k',
      state,
      terminal: state === 'terminal',
      createdAt: AT,
      updatedAt: AT,
      request: {
        previewId: 'p',
        amountAtomic: '5000000',
        tokenSymbol: 'USDC',
        destinationChainId: 137,
        destinationAddress: ADDRESS,
      },
      snapshot,
      ...more,
    },
  }) satisfies WithdrawalEntry;
const legs = [{ txHash: HASH }];
/**
 * Turns a step that would be under way into a warning, as the two stalled cases show with and
 * without a transaction.
 */
const stalled = { reasonCode: 'AGG_SETTLEMENT_PROOF_PENDING' };

// Each row holds a name, the record, the headline and the detail of the current step; undefined
// means that this step has no detail.
test.each<[string, WithdrawalEntry | null, string, string | undefined]>([
  ['no record', null, 'Step 1 of 4', 'Checking that it was sent'],
  ['legacy, on its way', legacy({}), 'Step 3 of 4', 'Moving your USDC to Base'],
  ['legacy, on chain', legacy({ txHash: HASH }), 'Step 4 of 4', 'Waiting for confirmation'],
  [
    'legacy, failed',
    legacy({ state: 'failed' }),
    'Step 2 of 4 · not confirmed',
    'Couldn’t confirm it was sent',
  ],
  [
    'legacy, refunded',
    legacy({ state: 'refunded' }),
    'Stopped at step 2 of 4',
    'Didn’t go through',
  ],
  ['legacy, done', legacy({ state: 'confirmed' }), 'Step 4 of 4 · all done', '5.00 USDC'],
  ['taken', agg('created', {}), 'Step 2 of 4', undefined],
  ['moving', agg('pending', {}), 'Step 3 of 4', 'Moving your USDC to Base'],
  ['stalled', agg('pending', {}, stalled), 'Step 3 of 4 · not confirmed', 'No transaction yet'],
  [
    'stalled on chain',
    agg('pending', { legs }, stalled),
    'Step 4 of 4 · not confirmed',
    'Not confirmed',
  ],
  [
    'ended without an amount',
    agg('terminal', { status: 'completed', legs }),
    'Step 4 of 4 · not confirmed',
    'Not confirmed',
  ],
  [
    'not sent',
    agg('terminal', {}, { reasonCode: 'AGG_NOT_SENT' }),
    'Stopped at step 2 of 4',
    'Not sent · no money moved',
  ],
  [
    'refused by region',
    agg('terminal', { status: 'failed', refusal: 'region' }),
    'Stopped at step 2 of 4',
    'Not available in your region · no money moved',
  ],
  [
    'partial',
    agg('terminal', { status: 'partial', completedAmountAtomic: '2500000' }),
    'Step 4 of 4 · partly confirmed',
    '2.5 USDC confirmed',
  ],
])('%s', (_, record, headline, detail) => {
  const view = stepsOf(record);
  expect(view.headline).toBe(headline);
  expect(view.steps[view.current]?.detail).toBe(detail);
});

// Steps count from 0: 2 is the blockchain, 3 the arrival. A hash that the explorer doesn't take
// gets no link but can still be copied.
test('a transaction can be looked up only where it is known to be one', () => {
  const confirmed = stepsOf(legacy({ state: 'confirmed', txHash: HASH }));
  expect(confirmed.steps[3]?.link?.url).toContain(HASH);
  expect(confirmed.steps[2]?.copies).toEqual([{ label: 'Transaction', value: HASH }]);
  const odd = stepsOf(legacy({ state: 'confirmed', txHash: 'odd' }));
  expect(odd.steps[3]?.link).toBeUndefined();
  expect(odd.steps[2]?.copies).toHaveLength(1);
});
