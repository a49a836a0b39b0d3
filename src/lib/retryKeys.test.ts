/*
 * Drives the keys with a counter and a clock set by hand, so each expected key tells whether it
 * was made anew or kept from a failure.
 */
import { createRetryKeys } from './retryKeys';

test('a key lasts until its deed is done, and belongs to that deed alone', async () => {
  let made = 0;
  let time = 0;
  const underKey = createRetryKeys({ newKey: () => `k${++made}`, now: () => time });
  const done = (what: string) => underKey(what, async (key) => key);
  // Fails with the key as its error, then catches it, so the caller learns which key was sent.
  const lost = (what: string) =>
    underKey(what, (key) => Promise.reject(key)).catch((key: unknown) => key);

  expect(await lost('hello')).toBe('k1');
  expect(await lost('hello')).toBe('k1');
  expect(await done('hello!')).toBe('k2');
  expect(await done('hello')).toBe('k1');
  expect(await done('hello')).toBe('k3');

  // Said twice on purpose, while the first is still on its way.
  expect(await Promise.all([lost('gm'), lost('gm')])).toEqual(['k4', 'k5']);
  expect([await done('gm'), await done('gm')]).toEqual(['k4', 'k5']);

  // This takes k6; a day later it is past the hour for which failures are kept, hence k7.
  await lost('old');
  time += 24 * 60 * 60_000;
  expect(await done('old')).toBe('k7');
});
