/*
 * Exercises the journal over an in-memory map, with storage calls that can be made to fail. The
 * cases cover overlapping calls, writes whose outcome is unclear, stale callers, unreadable
 * records and the size limit. Most follow one order: restore first, then change, then look at the
 * status or the raw stored values.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { createFakeClock, digest, ORIGIN, settle } from './fakeDevice';
import { createPushJournal } from './journal';
import { PUSH_JOURNAL_KEYS, serializePushValue } from './journalRecords';

// Stands in for the platform module, so that importing the journal does not load the real one.
jest.mock('../platform/notifications', () => ({ DEFAULT_ACTION: 'default' }));

function setUp(readBytes: (count: number) => Uint8Array | Promise<Uint8Array> = randomBytes) {
  const values = new Map<string, string>();
  const storage = {
    get: jest.fn(async (key: string) => values.get(key) ?? null),
    set: jest.fn(async (key: string, text: string) => void values.set(key, text)),
    remove: jest.fn(async (key: string) => void values.delete(key)),
  };
  const { clock } = createFakeClock();
  const journal = createPushJournal({
    origin: ORIGIN,
    platform: 'android',
    storage,
    clock,
    randomUUID,
    randomBytes: readBytes,
    digest: async (text) => digest(text),
  });
  return { values, storage, journal };
}

const { installation } = PUSH_JOURNAL_KEYS;

test('one restore or change at a time, and copies only', async () => {
  const { journal } = setUp();
  const first = journal.restore();
  // Called before the first restore has been awaited, so it overlaps and must be refused without
  // spoiling the first.
  await expect(journal.restore()).rejects.toMatchObject({ code: 'storage_uncertain' });
  expect(await first).toMatchObject({ installation: null, recoveryRequired: false });
  const making = journal.ensureInstallation();
  expect(await making).toMatchObject({ credential: expect.stringMatching(/^[0-9a-f]{64}$/) });
  // Changes the returned object; the snapshot below must still hold the 64-character credential.
  Object.assign(await making, { credential: 'changed' });
  expect(journal.snapshot().installation?.credential).toHaveLength(64);
  expect(await journal.ensureInstallation()).toEqual(journal.snapshot().installation);
});

test('a slow second call keeps the installation that the first one made', async () => {
  const waiting: (() => void)[] = [];
  const { journal } = setUp(
    (count) => new Promise((resolve) => waiting.push(() => resolve(randomBytes(count)))),
  );
  await journal.restore();
  // Both calls find no installation and wait for bytes. Releasing the first lets it write; the
  // second then wakes with bytes of its own and must return the stored record instead of writing
  // another.
  const calls = [journal.ensureInstallation(), journal.ensureInstallation()];
  await settle();
  waiting[0]?.();
  const first = await calls[0];
  waiting[1]?.();
  expect(await calls[1]).toEqual(first);
});

test.each<[string, 'lands' | 'is lost' | 'is garbled', string, boolean]>([
  ['refused write that landed', 'lands', 'push_storage', false],
  ['refused write that did not', 'is lost', 'push_storage', false],
  ['write that reads back as something else', 'is garbled', 'storage_uncertain', true],
])('a %s', async (_case, fate, code, uncertain) => {
  const { journal, storage, values } = setUp();
  await journal.restore();
  // Three outcomes of one write: 'lands' stores the text and still throws, 'is lost' throws with
  // nothing stored, and 'is garbled' stores other text but reports success.
  storage.set.mockImplementationOnce(async (key, text) => {
    if (fate !== 'is lost') values.set(key, fate === 'lands' ? text : '{}');
    if (fate !== 'is garbled') throw new Error('Refused');
  });
  await expect(journal.ensureInstallation()).rejects.toMatchObject({ code });
  expect(journal.status()).toMatchObject({ restored: false, uncertain });
  // After a refused write a new restore finds out what was stored. After a garbled one even
  // restore is refused.
  if (uncertain) {
    await expect(journal.restore()).rejects.toMatchObject({ code: 'storage_uncertain' });
  } else {
    const restored = await journal.restore();
    expect(restored.installation !== null).toBe(fate === 'lands');
  }
});

test('a stale caller writes nothing', async () => {
  const { journal, storage } = setUp();
  await journal.restore();
  const stale = journal.markAuthTransition('anna', randomUUID(), { isCurrent: () => false });
  await expect(stale).rejects.toMatchObject({ code: 'push_stale' });
  expect(storage.set).not.toHaveBeenCalled();
  // Waits until the journal has finished its work, so the status read next is final.
  await journal.idle();
  expect(journal.status().restored).toBe(false);
});

// The samples are wrong types, broken JSON, an object without the needed fields, and one that is
// also over the size limit.
test.each(['null', '[]', '5', '{', '{}', JSON.stringify({ pad: 'x'.repeat(2048) })])(
  'a stored %.20s makes the whole journal unreadable and stays where it is',
  async (text) => {
    const { journal, values } = setUp();
    values.set(installation, text);
    await expect(journal.restore()).rejects.toMatchObject({ code: 'push_storage' });
    expect(values.get(installation)).toBe(text);
  },
);

test('a record holds 2048 bytes, counted as stored', () => {
  // The wrapper takes 8 bytes, which leaves 2040 for the value.
  const room = 2048 - '{"a":""}'.length;
  expect(serializePushValue({ a: 'x'.repeat(room) })).toHaveLength(2048);
  expect(() => serializePushValue({ a: 'x'.repeat(room + 1) })).toThrow('push_size');
  // 2040 / 4 + 1 is 511 emoji, or 2044 bytes, which with the wrapper makes 2052. As a string that
  // is only 1030 units long, so a limit on length would let it pass.
  expect(() => serializePushValue({ a: '😀'.repeat(room / 4 + 1) })).toThrow('push_size');
});
