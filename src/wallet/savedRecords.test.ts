import { isPendingRedemption } from '../money/redemptions';
import { createSavedRecords } from './savedRecords';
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
    for (let step = 0; step < steps; step++) await null;
    await Promise.all([finished, saved.settle(known, false)]);
    expect(storage.entries.size).toBe(0);
  },
);

test('a store that fails is told in words for people', async () => {
  const fails = () => Promise.reject(new Error("Calling the 'getValueWithKeyAsync' function"));
  const saved = createSavedRecords({
    storage: { get: fails, set: fails, remove: fails },
    prefix: 'claim.',
    isValid: isPendingRedemption,
    recoveryMessage: '',
  });
  await expect(saved.read('u1')).rejects.toThrow(/^Your phone couldn’t check/);
  await expect(saved.save(claim)).rejects.toThrow(/nothing was sent/);
  await expect(saved.remove('u1')).rejects.toThrow(/^Your request was answered/);
});
