/*
 * Exercises the balance store with in-memory storage and a clock the tests move by hand. The cases
 * cover restoring at a cold start, refusing stored figures that break a rule, the order between
 * saves and restores, and forgetting at sign-out. Reads answer from memory at once while storage
 * work is queued, so tests wait for the restore or for a setImmediate turn before looking at
 * storage.
 */
import { createLastKnownBalances, lastKnownLabel } from './lastKnownBalance';
import { createTestStorage } from './testStorage';

const NOW = 2_000_000_000_000;
const KEY = 'murn.balance.last.000061000062';
const HOUR = 3_600_000;

const balance = {
  murnUserId: 'u1',
  source: 'agg' as const,
  fundingAuthority: 'agg' as const,
  totalUsd: 20,
  availableUsd: 15,
  asOf: NOW - 600_000,
};
/**
 * A valid stored record for 'ab', ten minutes old at NOW; each case overrides just the field it
 * wants to break.
 */
const stored = (change = {}) => JSON.stringify({ ...balance, v: 1, privyId: 'ab', ...change });

function setUp(text?: string) {
  const storage = createTestStorage(text === undefined ? {} : { [KEY]: text });
  // An object, so that a test can move the time after the store has been created.
  const clock = { now: NOW };
  const store = createLastKnownBalances({ storage, now: () => clock.now });
  const heard = jest.fn();
  store.subscribeLastKnownBalance(heard);
  return { storage, clock, store, heard };
}

test('a cold start brings the figure back, for a day', async () => {
  const { store, clock, heard, storage } = setUp(stored());
  store.setLastKnownBalanceIdentity('ab');
  // Storage has not answered yet, so there is nothing to show.
  expect(store.lastKnownBalance('ab')).toBeNull();
  await store.lastKnownBalanceRestored('ab');
  expect(store.lastKnownBalance('ab')).toMatchObject(balance);
  expect(heard).toHaveBeenCalledTimes(1);
  // The figure was already ten minutes old, so it is now 24 h 10 min old and past the limit.
  // Reading hides it but leaves the stored copy.
  clock.now += 24 * HOUR;
  expect(store.lastKnownBalance('ab')).toBeNull();
  expect(storage.entries.has(KEY)).toBe(true);
});

// The future case is 61 seconds ahead, one second beyond the tolerated minute. The torn case is
// cut to 20 characters and no longer parses.
test.each([
  ['a day old', stored({ asOf: NOW - 25 * HOUR })],
  ['from the future', stored({ asOf: NOW + 61_000 })],
  ['someone else’s', stored({ privyId: 'cd' })],
  ['of two minds', stored({ fundingAuthority: 'legacy' })],
  ['torn', stored().slice(0, 20)],
])('a stored figure that is %s is deleted', async (_case, text) => {
  const { store, storage } = setUp(text);
  store.setLastKnownBalanceIdentity('ab');
  await store.lastKnownBalanceRestored('ab');
  expect(store.lastKnownBalance('ab')).toBeNull();
  expect(storage.entries.size).toBe(0);
});

test('a save wins over a restore and over older figures', async () => {
  const { store, storage } = setUp(stored());
  store.setLastKnownBalanceIdentity('ab');
  // Saved while the restore is still waiting for storage, so the restore must drop what it read. A
  // legacy figure loses its available amount.
  store.saveLastKnownBalance('ab', { ...balance, source: 'legacy', fundingAuthority: 'legacy' });
  await store.lastKnownBalanceRestored('ab');
  expect(store.lastKnownBalance('ab')).toMatchObject({ source: 'legacy', availableUsd: null });
  // One millisecond older than the held figure is enough to be ignored.
  store.saveLastKnownBalance('ab', { ...balance, asOf: balance.asOf - 1, totalUsd: 1 });
  expect(store.lastKnownBalance('ab')?.totalUsd).toBe(20);
  // An invalid new figure does not leave the old one standing: both the held and the stored copy
  // go.
  store.saveLastKnownBalance('ab', { ...balance, totalUsd: -1 });
  expect(store.lastKnownBalance('ab')).toBeNull();
  await new Promise(setImmediate);
  expect(storage.entries.size).toBe(0);
});

test('a figure dated by a clock since set back is neither shown nor kept over a new one', () => {
  const { store, clock } = setUp();
  store.setLastKnownBalanceIdentity('ab');
  store.saveLastKnownBalance('ab', { ...balance, asOf: NOW });
  // The held figure now lies an hour ahead, so its age is unknown and it may not outrank the new
  // one, although its time is later.
  clock.now -= HOUR;
  expect(store.lastKnownBalance('ab')).toBeNull();
  store.saveLastKnownBalance('ab', { ...balance, asOf: clock.now, totalUsd: 30 });
  expect(store.lastKnownBalance('ab')?.totalUsd).toBe(30);
});

test('nothing of a person outlives the sign-out', async () => {
  const { store, storage } = setUp();
  store.setLastKnownBalanceIdentity('ab');
  store.saveLastKnownBalance('ab', balance);
  store.forgetLastKnownBalance(null);
  store.setLastKnownBalanceIdentity(null);
  // Puts a record back behind the store's back, to show that a later sign-in deletes it instead of
  // restoring it.
  await storage.set(KEY, stored());
  store.setLastKnownBalanceIdentity('ab');
  await new Promise(setImmediate);
  expect(store.lastKnownBalance('ab')).toBeNull();
  expect(storage.entries.size).toBe(0);
});

test.each([
  [-5, 'Updated just now'],
  [59, 'Updated just now'],
  [60, 'Updated 1 min ago'],
  [3599, 'Updated 59 min ago'],
  [25 * 3600, 'Updated 25 h ago'],
])('%d s ago: %s', (seconds, label) => {
  // Minutes and hours round down: 3599 seconds is 59 minutes. A time five seconds ahead counts as
  // just now.
  expect(lastKnownLabel(NOW - seconds * 1000, NOW)).toBe(label);
});
