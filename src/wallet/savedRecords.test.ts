/*
 * Checks that a record settled as final is not written back by an older answer, and that platform
 * storage errors reach people as readable sentences. The first test runs the record keeper over an
 * in-memory map, the second wraps three calls that fail.
 */
import { isPendingRedemption } from '../money/redemptions';
import { createSavedRecords, inWords } from './savedRecords';
import { createTestStorage } from './testStorage';

const claim = {
  userId: 'u1',
  venueMarketOutcomeIds: ['a'],
  idempotencyKey: 'redeem-1',
  createdAt: 1,
};

test.each([0, 1, 2, 3, 4])(
  'a finished record stays gone when an older answer comes %d steps later',
  async (steps) => {
    const storage = createTestStorage();
    const saved = createSavedRecords({
      storage,
      prefix: 'claim.',
      isValid: isPendingRedemption,
      recoveryMessage: '',
    });
    await saved.save(claim);
    const known = { ...claim, redemptionId: 'r1' };
    const finished = saved.settle(known, true);
    // Awaiting null gives up one microtask turn, so 0 to 4 steps let the older answer arrive at
    // different points within the final settle, between its storage reads and writes.
    for (let step = 0; step < steps; step++) await null;
    await Promise.all([finished, saved.settle(known, false)]);
    expect(storage.entries.size).toBe(0);
  },
);

test('a store that fails is told in words for people, where they get to read it', async () => {
  const fails = () => Promise.reject(new Error("Calling the 'getValueWithKeyAsync' function"));
  const storage = inWords({ get: fails, set: fails, remove: fails });
  await expect(storage.get('key')).rejects.toThrow(/^Your phone couldn’t check/);
  await expect(storage.set('key', '')).rejects.toThrow(/nothing was sent/);
  await expect(storage.remove('key')).rejects.toThrow(/^Your request was answered/);
});
