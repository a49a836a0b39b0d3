/*
 * Tests the history readers from the public entry down, with only the server endpoints mocked, and
 * the month rows on their own. Small builders make records that agree with each other by default,
 * so that a test changes just the field it is about. `serve` sets the answers for a healthy
 * account, and single endpoints are then made to fail or to answer for somebody else. An answer
 * stays until it is replaced, so the order of steps inside a test matters.
 */
import type { WalletHistoryItem } from '../../money/history/item';
import { getAggDeposits, getDeposits } from '../../server/endpoints/funding';
import {
  getAggWithdrawal,
  getAggWithdrawals,
  getLegacyBalance,
  getWithdrawals,
} from '../../server/endpoints/trading';
import { historyRows } from './historyRows';
import { readWalletHistory } from './readWalletHistory';

jest.mock('../../server/endpoints/funding');
jest.mock('../../server/endpoints/trading');

const AT = '2026-04-01T10:00:00Z';
/**
 * Mixed case on purpose of the comparison: the receipts carry the same address in lower case, so
 * matching works only if case is ignored.
 */
const FROM = `0x${'Cd'.repeat(20)}`;
/**
 * Pads with the hex digit `a`, so place 1 gives 63 times `a` and then `1`: a distinct hash of full
 * length for each place.
 */
const hashOf = (place: number) => `0x${String(place).padStart(64, 'a')}`;

/**
 * By default this describes the same transfer as `receipt` with the same place: equal hash, token,
 * sender and amount, with 137 as the chain id on the other side.
 */
const observation = (place: number, more: object = {}) => ({
  chain: 'polygon',
  txHash: hashOf(place),
  logIndex: 0,
  amountAtomic: '1500000',
  symbol: 'USDC',
  status: 'confirmed',
  seenAt: AT,
  from: FROM,
  ...more,
});
const receipt = (place: number) => ({
  userId: 'ann',
  type: 'deposit',
  id: `d${place}`,
  amountRaw: '1500000',
  tokenSymbol: 'USDC',
  decimals: 6,
  chainId: '137',
  status: 'confirmed',
  source: 'external_wallet',
  fromAddress: FROM.toLowerCase(),
  txHash: hashOf(place),
  createdAt: AT,
  updatedAt: AT,
});
/**
 * Open by default, which makes it a candidate for being looked up again.
 */
const withdrawal = (place: number, more: object = {}) => ({
  userId: 'ann',
  kind: 'withdrawal',
  id: `w${place}`,
  idempotencyKey: `k${place}`,
  state: 'pending',
  terminal: false,
  createdAt: AT,
  request: {
    previewId: `p${place}`,
    amountAtomic: '5000000',
    tokenSymbol: 'USDC',
    destinationChainId: 8453,
    destinationAddress: FROM,
  },
  snapshot: {},
  ...more,
});

/**
 * The cast drops the endpoint's own types, so a test can also give replies that are malformed or
 * belong to another user.
 */
const answer = (call: unknown, reply: unknown) =>
  jest.mocked(call as () => Promise<unknown>).mockResolvedValue(reply);
const fail = (call: unknown) =>
  jest.mocked(call as () => Promise<unknown>).mockRejectedValue(new Error('down'));

function serve({
  legacy = [],
  agg = [],
  withdrawals = [],
}: {
  legacy?: object[];
  agg?: object[];
  withdrawals?: object[];
}) {
  answer(getDeposits, { userId: 'ann', deposits: legacy });
  answer(getAggDeposits, {
    userId: 'ann',
    source: 'agg',
    deposits: agg,
    hasMore: false,
    nextCursor: null,
  });
  answer(getAggWithdrawals, { withdrawals });
  answer(getWithdrawals, { userId: 'ann', withdrawals: [] });
}

/**
 * A missing notice becomes an empty string, so the matchers always get text.
 */
const idsOf = async (category: 'deposits' | 'withdrawals') => {
  const { items, notice = '' } = await readWalletHistory(category, 'ann');
  return { ids: items.map(({ id }) => id), notice };
};

// Sends each test through both systems unless it sets another authority itself.
beforeEach(() => answer(getLegacyBalance, { userId: 'ann', fundingAuthority: 'agg' }));

test('a deposit that both systems saw is listed once, and one that can’t be matched as it was first seen', async () => {
  // Place 1 agrees on both sides. Place 2 differs in its sender, so the transfer cannot be matched
  // although hash, token and amount are equal.
  serve({
    legacy: [observation(1), observation(2, { from: hashOf(9) })],
    agg: [receipt(1), receipt(2)],
  });
  const { ids, notice } = await idsOf('deposits');
  // All records have the same time, so the order here comes from comparing the ids.
  expect(ids).toEqual(['deposit:agg:d1', `deposit:legacy:polygon:${hashOf(2)}:0`]);
  expect(notice).toMatch(/could not be matched/);
});

test('a transfer of nothing is no deposit', async () => {
  // The four hashes differ, so nothing is merged and the two zero amounts alone account for the
  // missing entries.
  serve({
    legacy: [observation(1, { amountAtomic: '0' }), observation(2)],
    agg: [receipt(3), { ...receipt(4), amountRaw: '0' }],
  });
  const { ids } = await idsOf('deposits');
  expect(ids).toEqual(['deposit:agg:d3', `deposit:legacy:polygon:${hashOf(2)}:0`]);
});

test('a withdrawal that came back is no deposit', async () => {
  // The leg carries the hash of receipt 1, which marks that receipt as the user's own money coming
  // back.
  const returned = withdrawal(1, { snapshot: { legs: [{ txHash: hashOf(1) }] } });
  serve({ agg: [receipt(1), receipt(2)], withdrawals: [returned] });
  expect((await idsOf('deposits')).ids).toEqual(['deposit:agg:d2']);

  // Once the withdrawals can't be read, the returned one can't be told apart, so both receipts are
  // listed and the notice says so.
  fail(getAggWithdrawals);
  const unchecked = await idsOf('deposits');
  expect(unchecked.ids).toHaveLength(2);
  expect(unchecked.notice).toMatch(/^Your withdrawals could not be checked/);
});

test('a source that is down is named, and one of somebody else ends the read', async () => {
  serve({ agg: [receipt(1)] });
  fail(getDeposits);
  expect(await idsOf('deposits')).toEqual({
    ids: ['deposit:agg:d1'],
    notice: 'Earlier deposit history is currently unavailable. Pull to refresh.',
  });
  answer(getDeposits, { userId: 'bob', deposits: [] });
  await expect(idsOf('deposits')).rejects.toThrow('different account');
  // Both sources fail from here on, which gives an error in place of a notice.
  fail(getDeposits);
  fail(getAggDeposits);
  await expect(idsOf('deposits')).rejects.toThrow('History is currently unavailable.');
  // Both deposit listings are still down. The foreign withdrawal must win over those failures,
  // although it comes from a mere side lookup.
  answer(getAggWithdrawals, { withdrawals: [withdrawal(1, { userId: 'bob' })] });
  await expect(idsOf('deposits')).rejects.toThrow('different account');
});

test('open withdrawals are looked up again, five at most, and only taken when they are the same', async () => {
  // Six open withdrawals, one more than the limit for looking up again.
  serve({ withdrawals: [1, 2, 3, 4, 5, 6].map((place) => withdrawal(place)) });
  jest
    .mocked(getAggWithdrawal as (id: string) => Promise<unknown>)
    .mockImplementation(async (id) => {
      const ended = { state: 'terminal', terminal: true, reasonCode: 'AGG_NOT_SENT' };
      const place = Number(id.slice(1));
      // The answer for w2 carries another id, so it must be refused and the listed state kept. The
      // others that are asked for come back ended.
      return { withdrawal: withdrawal(place, id === 'w2' ? { ...ended, id: 'other' } : ended) };
    });
  const { items, notice } = await readWalletHistory('withdrawals', 'ann');
  // w2 stays pending because its answer was refused, w6 because it was sixth and never asked for.
  expect(items.filter(({ pending }) => pending).map(({ id }) => id)).toEqual([
    'withdrawal:agg:w2',
    'withdrawal:agg:w6',
  ]);
  expect(notice).toMatch(/^Some pending withdrawals could not be updated/);
});

test('an account that never left the older system is read there alone', async () => {
  answer(getLegacyBalance, { userId: 'ann', fundingAuthority: 'legacy' });
  serve({ legacy: [observation(1)] });
  // Clears the recorded calls but keeps the answer set by `serve`, so the later check sees only
  // this test's calls.
  jest.mocked(getAggDeposits).mockClear();
  expect((await idsOf('deposits')).ids).toHaveLength(1);
  expect(getAggDeposits).not.toHaveBeenCalled();
  // Without a funding authority it is unknown which systems to read, and the read must stop rather
  // than take the older one for granted.
  answer(getLegacyBalance, { userId: 'ann' });
  await expect(idsOf('deposits')).rejects.toThrow('could not be verified');
});

test('rows stand under their months, the same month of another year apart', () => {
  // The rows use only `id` and `at`, so the cast spares the other fields.
  const item = (at: string) => ({ id: at, at }) as WalletHistoryItem;
  // Noon UTC on these days falls in the same month in every time zone, so the result does not
  // depend on the machine.
  const rows = historyRows(
    ['2026-04-02', '2026-03-30', '2026-03-20', '2025-03-20'].map((day) => item(`${day}T12:00:00Z`)),
  );
  // Numbers are month counts and pairs are the first and last flags. A single item is both first
  // and last.
  expect(rows.map((row) => (row.kind === 'month' ? row.count : [row.first, row.last]))).toEqual([
    1,
    [true, true],
    2,
    [true, false],
    [false, true],
    1,
    [true, true],
  ]);
});
