/*
 * Checks which answers of the server count as a minimum build, which download addresses are taken,
 * and how a stored block behaves while the server is away and after it answers. The gate under
 * test gets its storage, activity and policy request as plain functions, so it needs neither a
 * device nor a network.
 */
import { createUpdateGate } from './updateGateStore';
import {
  DEFAULT_DOWNLOAD_URL,
  encodeStoredPolicy,
  mustUpdate,
  parseUpdatePolicy,
} from './updatePolicy';

const policyOf = (minBuild: unknown, downloadUrl: unknown = 'https://murn.example/get') =>
  parseUpdatePolicy({ android: { minBuild, latestBuild: null, downloadUrl } }, 'android');

test.each([
  [42, true],
  [' 42 ', true],
  [41, false],
  [-1, false],
  [42.5, false],
  ['42.5', false],
  ['1234567890', false],
  [undefined, false],
])('build 41 against a minimum of %p: blocked %p', (minimum, blocked) => {
  // Only a minimum above the installed build blocks: 42 does, 41 doesn't. A value that can't be
  // read as a build number doesn't block either.
  expect(mustUpdate(41, policyOf(minimum))).toBe(blocked);
});

test('only a secure address without blanks is offered', () => {
  expect(policyOf(1, ' https://x.test/a ')?.downloadUrl).toBe('https://x.test/a');
  for (const address of ['http://x.test', 'https://x.test/a b', '', 7]) {
    expect(policyOf(1, address)?.downloadUrl).toBe(DEFAULT_DOWNLOAD_URL);
  }
});

function gateWith(stored: string | null, fetchPolicy: () => Promise<unknown>) {
  // An object rather than a bare string, so the test sees what the gate writes later.
  const kept = { text: stored };
  const wake: ((active: boolean) => void)[] = [];
  const gate = createUpdateGate({
    platform: 'android',
    installed: 41,
    storage: {
      get: async () => kept.text,
      set: async (_key, text) => {
        kept.text = text;
      },
    },
    fetchPolicy,
    isActive: () => true,
    onActive: (listener) => {
      wake.push(listener);
      return () => undefined;
    },
  });
  // Plays the app coming to the front for the first listener, and does nothing if there is none.
  return { gate, kept, wake: () => wake[0]?.(true) };
}
/**
 * A timer fires only after the promise callbacks already queued, which lets the gate's reads and
 * requests finish.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 0));

test('a stored block holds while the server is away, and its next answer lifts it', async () => {
  // Null plays the server being away; a number becomes its answer.
  let minimum: number | null = null;
  const { gate, kept, wake } = gateWith(
    encodeStoredPolicy('android', {
      minBuild: 42,
      latestBuild: null,
      downloadUrl: 'https://a.test/b',
    }),
    async () => {
      if (minimum === null) throw new TypeError('offline');
      return { android: { minBuild: minimum } };
    },
  );
  const stop = gate.start();
  await settled();
  expect(gate.get()).toEqual({ ready: true, blocked: true, downloadUrl: 'https://a.test/b' });
  minimum = 41;
  wake();
  await settled();
  expect(gate.get().blocked).toBe(false);
  // The answer also replaces the stored policy, so the old minimum of 42 is gone from storage.
  expect(kept.text).toContain('"minBuild":41');
  stop();
});
