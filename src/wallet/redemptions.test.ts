/*
 * Runs createRedemptions on test storage with a stubbed server that answers with a pending row
 * unless a test replaces a call. The tests cover claims that overlap, replies that don't settle a
 * claim, and failures before anything is sent. What counts in most of them is whether create was
 * called and which claim is still saved afterwards.
 */
import type { AggRedemption, PendingRedemption } from '../money/redemptions';
import { createRedemptions } from './redemptions';
import { createTestStorage } from './testStorage';

/**
 * The key follows the order of the outcomes: "a", "b" gives redeem-a.b and "b", "a" gives
 * redeem-b.a, so two claims for the same outcomes can differ in their keys.
 */
const claimOf = (...outcomes: string[]): PendingRedemption => ({
  userId: 'u1',
  venueMarketOutcomeIds: outcomes,
  idempotencyKey: `redeem-${outcomes.join('.')}`,
  createdAt: 1,
});
/**
 * Shapes a server reply that matches claimOf for the same ids and key; change overrides fields of
 * the row.
 */
const rowOf = (ids: string[], key: string, change: Partial<AggRedemption> = {}) => ({
  redemption: {
    id: `row-${key}`,
    userId: 'u1',
    kind: 'redemption',
    idempotencyKey: key,
    state: 'pending',
    terminal: false,
    request: { kind: 'redemption', requestedOutcomeIds: ids },
    ...change,
  },
});

function setUp(change: Partial<Parameters<typeof createRedemptions>[0]> = {}) {
  const storage = createTestStorage();
  const create = jest.fn(async (ids: string[], key: string): Promise<unknown> => rowOf(ids, key));
  const claims = createRedemptions({
    storage,
    getMe: async () => ({ userId: 'u1' }),
    createAggRedemption: create,
    resolveAggRedemptionIntent: async (ids, key) => rowOf(ids, key),
    // Cuts off "row-" to get the key back, so "row-redeem-a" answers for "redeem-a". The outcomes
    // are fixed to "a".
    getAggRedemption: async (id) => rowOf(['a'], id.slice(4)),
    moneySettled: () => {},
    follow: () => {},
    ...change,
  });
  return { storage, create, claims };
}

test('a second claim joins the first only for the same outcomes', async () => {
  const { claims, create } = setUp();
  // Not awaited, so that this claim is still under way when the next two arrive.
  const first = claims.submitRedemption(claimOf('a', 'b'));
  const same = claims.submitRedemption(claimOf('b', 'a'));
  await expect(claims.submitRedemption(claimOf('c'))).rejects.toMatchObject({
    code: 'MURN_OTHER_CLAIM_OPEN',
    redemptionNotSent: true,
  });
  // The very same row object, not an equal one: the second caller shares the first one's answer.
  expect(await same).toBe(await first);
  expect(create).toHaveBeenCalledTimes(1);
});

test('a claim made while an empty check runs is sent after it', async () => {
  const { claims, create } = setUp();
  // Starts first and finds nothing saved. The claim must neither join it nor fail with it.
  const check = claims.resolvePendingRedemption('u1');
  const sent = claims.submitRedemption(claimOf('a'));
  await expect(check).rejects.toThrow('No saved payout request.');
  expect((await sent).state).toBe('pending');
  expect(create).toHaveBeenCalledTimes(1);
});

test('a final row without details keeps the claim, as does a row of another claim', async () => {
  const ended = { state: 'terminal', terminal: true } as const;
  // The row says terminal but gives no result, so the claim stays saved, now with the row's id.
  const silent = setUp({ createAggRedemption: async (ids, key) => rowOf(ids, key, ended) });
  expect((await silent.claims.submitRedemption(claimOf('a'))).terminal).toBe(true);
  expect(await silent.claims.readPendingRedemption('u1')).toMatchObject({
    redemptionId: 'row-redeem-a',
  });

  // The key is right but the outcome is "z", so the row isn't taken for this claim and no
  // redemptionId is added.
  const strange = setUp({ createAggRedemption: async () => rowOf(['z'], 'redeem-a') });
  await expect(strange.claims.submitRedemption(claimOf('a'))).rejects.toThrow('has been kept');
  expect(await strange.claims.readPendingRedemption('u1')).toEqual(claimOf('a'));
});

test('nothing is sent for someone else, or over a record that can’t be read', async () => {
  const other = setUp({ getMe: async () => ({ userId: 'u2' }) });
  await expect(other.claims.submitRedemption(claimOf('a'))).rejects.toThrow(
    'Sign in to the account',
  );
  // The owner is proven before the claim is saved, so nothing is left behind.
  expect(other.storage.entries.size).toBe(0);

  const { claims, create, storage } = setUp();
  // Cut off in the middle, so it can't be parsed. It must block a new claim and stay in place.
  await storage.set('murn.agg.redemption.000075000031', '{"userId":"u1"');
  await expect(claims.submitRedemption(claimOf('a'))).rejects.toThrow('needs recovery');
  expect(create).not.toHaveBeenCalled();
  expect(storage.entries.size).toBe(1);
});

test.each(['get', 'set'] as const)(
  'a store that can’t %s keeps the claim, and says so',
  async (step) => {
    const { storage, create, claims } = setUp();
    // "get" fails at the look for an earlier claim and "set" at the saving of the new one; both
    // come before the request.
    Object.assign(storage, { [step]: () => Promise.reject(new Error('Locked')) });
    await expect(claims.submitRedemption(claimOf('a'))).rejects.toMatchObject({
      message: expect.stringMatching(/^Your phone couldn’t/),
      redemptionNotSent: true,
    });
    expect(create).not.toHaveBeenCalled();
  },
);

test('a slow read of an old claim leaves a newer saved one alone', async () => {
  const { claims, storage } = setUp({
    // Puts a newer claim in place while the old one's row is still being fetched.
    getAggRedemption: async (id) => {
      await storage.set('murn.agg.redemption.000075000031', JSON.stringify(claimOf('b')));
      return rowOf(['a'], id.slice(4));
    },
  });
  // The redemptionId makes the check fetch the row by id, and so reach the stub above.
  const old = { ...claimOf('a'), redemptionId: 'row-redeem-a' };
  await storage.set('murn.agg.redemption.000075000031', JSON.stringify(old));
  await claims.resolvePendingRedemption('u1');
  expect(await claims.readPendingRedemption('u1')).toEqual(claimOf('b'));
});
