/*
 * Checks the path from raw server records to the card: records are read into deposits, split into
 * this wait's own and earlier ones, and turned into steps. Times are counted back from a fixed
 * NOW, so that limits can be hit to the millisecond.
 */
import { depositSteps } from './depositSteps';
import { aggIncoming, type IncomingDeposit, legacyIncoming, splitIncoming } from './incoming';

const NOW = Date.parse('2026-05-01T12:00:00Z');
const iso = (msAgo: number) => new Date(NOW - msAgo).toISOString();
const deposit = (id: string, msAgo: number, change: Partial<IncomingDeposit> = {}) => ({
  id,
  amount: '+$25.00',
  network: 'Polygon',
  from: null,
  at: iso(msAgo),
  confirmed: false,
  ...change,
});
const confirmed = { confirmed: true, confirmedAt: iso(0) };

test('a record that does not hold up, or is no deposit, is left out', () => {
  const agg = {
    userId: 'u1',
    type: 'deposit',
    id: 'd1',
    amountRaw: '25000000',
    tokenSymbol: 'USDC',
    decimals: 6,
    chainId: '137',
    status: 'confirmed',
    source: 'external_wallet',
    fromAddress: '0xabc',
    txHash: `0x${'1'.repeat(64)}`,
    createdAt: iso(9000),
    updatedAt: iso(1000),
  };
  // Without decimals the amount can't be worked out, yet the record stays, marked as
  // amountUnavailable. It is the newest, so it comes first though it was passed last.
  const strange = { ...agg, id: 'd4', tokenSymbol: 'ODD', decimals: null, createdAt: iso(1) };
  // Here d2 falls out for an amount that is no number, d3 for belonging to another user.
  const rows = aggIncoming(
    [agg, { ...agg, id: 'd2', amountRaw: 'x' }, { ...agg, id: 'd3', userId: 'u2' }, strange],
    'u1',
  );
  expect(rows).toMatchObject([
    { id: 'deposit:agg:d4', amountUnavailable: true },
    { id: 'deposit:agg:d1', amount: '+$25.00', network: 'Polygon', confirmedAt: iso(1000) },
  ]);

  const legacy = {
    chain: 'polygon',
    txHash: agg.txHash,
    logIndex: 0,
    amountAtomic: '25000000',
    symbol: 'USDC',
    status: 'expired',
    seenAt: iso(0),
  };
  // The second record differs only by its redemption flag, which is enough to drop it.
  expect(legacyIncoming([legacy, { ...legacy, redemption: true }], 'u1')).toMatchObject([
    { expired: true, confirmed: false },
  ]);
});

test('a wait has its own deposits, and shows older ones that are still open', () => {
  // The wait began 300,000 ms ago and a minute of grace is added, so 360,000 ms ago still counts
  // as its own and 360,001 doesn't.
  const since = NOW - 300_000;
  const found = splitIncoming(
    [
      deposit('new', 1000),
      deposit('just sent', 360_000),
      deposit('too early', 360_001),
      deposit('known', 1000),
      deposit('old and done', 500_000, confirmed),
      deposit('forgotten', 86_400_001),
      deposit('no time', 0, { at: 'soon' }),
    ],
    { since, known: new Set(['known']), now: NOW },
  );
  expect(found.rows.map(({ id }) => id)).toEqual(['new', 'just sent']);
  // 'known' is recent enough but was there before, so it lands here because it is open. The done
  // one isn't followed, the forgotten one is a millisecond past a day, and 'soon' gives NaN, which
  // fails both time checks.
  expect(found.earlier.map(({ id }) => id)).toEqual(['too early', 'known']);
});

const base = deposit('b', 2000, { network: 'Base' });
const expired = deposit('c', 3000, { network: 'Base', expired: true });

test('a deposit that could not be converted stops where it was sent back', () => {
  const input = { rows: [], failed: false, openedAt: NOW, status: 'Checked', balance: null };
  const { steps, current, headline } = depositSteps({ ...input, refund: 'Refunded' });
  expect(headline).toBe('Stopped at step 3 of 4');
  expect(steps[current]).toMatchObject({ title: 'Converting to USDC', detail: 'Refunded' });
});

test.each([
  ['nothing yet', [], false, 'Step 1 of 4', ['Watching for your transfer', 'Checked']],
  [
    'one on its way',
    [deposit('a', 1000), expired],
    false,
    'Step 3 of 4',
    ['Confirming on Polygon', 'Waiting for the network'],
  ],
  [
    'a failed look',
    [deposit('a', 1000), base],
    true,
    'Step 3 of 4 · not confirmed',
    ['Confirming on the network', 'Couldn’t check just now'],
  ],
  [
    'all there',
    [deposit('a', 1000, confirmed), expired],
    false,
    'Step 4 of 4 · all done',
    ['Added to your balance', 'Murn balance $25.00'],
  ],
  [
    'expired',
    [expired],
    false,
    'Stopped at step 3 of 4',
    ['Confirming on Base', 'Not confirmed in time'],
  ],
])('the way of a deposit: %s', (_, rows, failed, headline, [title, detail]) => {
  // The balance is passed in each case, but only the received card shows it.
  const input = { rows, failed, openedAt: NOW, status: 'Checked', balance: '$25.00' };
  const { steps, current, ...view } = depositSteps(input);
  expect(view.headline).toBe(headline);
  expect(steps[current]).toMatchObject({ title, detail });
});
