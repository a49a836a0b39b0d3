/*
 * Runs the invite store against one string in memory and a clock that moves only through pass.
 * Handing the stored text to a second setup stands for a restart, since nothing held in memory
 * goes along.
 */
import { createPendingGuildInvite } from './pendingGuildInvite';

const HOUR = 3_600_000;

function setup(text: string | null = null) {
  let stored = text;
  let now = 1_000 * HOUR;
  const storage = {
    get: async () => stored,
    set: async (next: string) => {
      stored = next;
    },
    remove: async () => {
      stored = null;
    },
  };
  return {
    invites: createPendingGuildInvite(storage, () => now),
    stored: () => stored,
    pass: (ms: number) => {
      now += ms;
    },
  };
}
const saved = (over: object) =>
  JSON.stringify({ v: 1, code: 'XY', savedAt: 1_000 * HOUR, ...over });

test('an invite lives for a day, through a restart', async () => {
  const first = setup();
  expect(first.invites.remember('XY')).toBe(true);
  await first.invites.read();
  const second = setup(first.stored());
  // One millisecond short of 24 hours the invite is still valid; the next pass brings its age to
  // exactly the limit, which already counts as expired.
  second.pass(24 * HOUR - 1);
  expect(await second.invites.read()).toBe('XY');
  second.pass(1);
  expect(await second.invites.read()).toBeNull();
  await second.invites.clear();
  expect(second.stored()).toBeNull();
});

// The record dated 360,000 ms ahead exceeds the 300,000 ms allowed for clock differences.
test.each([
  saved({ v: 2 }),
  saved({ code: 'x'.repeat(201) }),
  saved({ code: 'a\nb' }),
  saved({ savedAt: '1' }),
  saved({ savedAt: 1_000 * HOUR + 360_000 }),
  'no json',
])('a record that can not be trusted is deleted: %s', async (text) => {
  const { invites, stored } = setup(text);
  expect(await invites.read()).toBeNull();
  expect(stored()).toBeNull();
});

test('clearing another code keeps the invite; remember then clear ends empty', async () => {
  const { invites, stored } = setup();
  invites.remember('XY');
  await invites.clear('ZZ');
  expect(await invites.read()).toBe('XY');
  invites.remember('AB');
  // The write queued by remember must finish before the removal, or the record would survive.
  await invites.clear('AB');
  expect([await invites.read(), stored()]).toEqual([null, null]);
});
