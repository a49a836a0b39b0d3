/*
 * Checks the store of pending conversions against a storage kept in memory, whose entries the
 * tests inspect directly. One test covers saving and clearing for a single owner, the other
 * entries that can't be accepted.
 */
import { validateMigrationPreview } from '../money/migration';
import { testOffer } from '../money/testMigration';
import { createPendingMigrations, type PendingMigration } from './pendingMigration';
import { createTestStorage } from './testStorage';

const pending: PendingMigration = {
  version: 1,
  owner: 'a😀',
  preview: validateMigrationPreview(testOffer(), false),
  idempotencyKey: 'first',
  migrationId: null,
};
/**
 * The key expected for `pending.owner`; the second test plants its texts under it.
 */
const KEY = 'murn.funding-migration.00006101f600';

it('keeps one request an owner, and never puts another in its place', async () => {
  const storage = createTestStorage();
  const saved = createPendingMigrations(storage);
  const known = { ...pending, migrationId: pending.preview.previewId };
  const other = { ...pending, idempotencyKey: 'second' };
  // All three start together. The second has another idempotency key and is refused; the third
  // repeats the first with its `migrationId` filled in, and replaces it.
  const answers = await Promise.allSettled([pending, other, known].map(saved.savePendingMigration));
  expect(answers.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
  expect([...storage.entries.keys()]).toEqual([KEY]);
  expect(await saved.readPendingMigration(pending.owner)).toEqual(known);

  // Clearing needs the matching idempotency key, so a late clear for another request removes
  // nothing.
  await saved.clearPendingMigration(pending.owner, 'second');
  expect(storage.entries.size).toBe(1);
  await saved.clearPendingMigration(pending.owner, 'first');
  expect(await saved.readPendingMigration(pending.owner)).toBeNull();
});

// The padding adds only spaces, which JSON allows, so length is the sole objection there. Reading,
// saving and clearing must all fail and leave the text unchanged.
it.each([
  ['is no JSON', '{'],
  ['is too long', JSON.stringify(pending).padEnd(8193)],
  ['belongs to another', JSON.stringify({ ...pending, owner: 'b' })],
  ['names another conversion', JSON.stringify({ ...pending, migrationId: 'other' })],
])('leaves an entry that %s where it is', async (_case, text) => {
  const storage = createTestStorage({ [KEY]: text });
  const saved = createPendingMigrations(storage);
  const recovery = 'Saved conversion needs recovery.';
  await expect(saved.readPendingMigration(pending.owner)).rejects.toThrow(recovery);
  await expect(saved.savePendingMigration(pending)).rejects.toThrow(recovery);
  await expect(saved.clearPendingMigration(pending.owner, 'first')).rejects.toThrow(recovery);
  expect(storage.entries.get(KEY)).toBe(text);
});
