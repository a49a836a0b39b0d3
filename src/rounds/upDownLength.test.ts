/*
 * Checks how the remembered round length behaves when the store answers, answers late or fails,
 * with a fresh memory for every test.
 */
import { createUpDownLength } from './upDownLength';

const lengthsOver = (get: () => Promise<string | null>) =>
  createUpDownLength({ store: { get, set: jest.fn(async () => {}) } });

test.each([
  ['4h', '4h'],
  ['1h', '5m'],
  [null, '5m'],
])('a stored %s shows %s', async (stored, length) => {
  const lengths = lengthsOver(async () => stored);
  expect(lengths.rememberedUpDownLength()).toBeNull();
  expect(await lengths.readUpDownLength()).toBe(length);
  expect(lengths.rememberedUpDownLength()).toBe(length);
});

test('a choice made while the store is read stands', async () => {
  // The store's promise is held open through `answer`, so the save falls between the start of the
  // read and its reply. The late '4h' must then lose to '15m'.
  let answer = (_: string) => {};
  const lengths = lengthsOver(() => new Promise((resolve) => (answer = resolve)));
  const reading = lengths.readUpDownLength();
  await lengths.saveUpDownLength('15m');
  answer('4h');
  expect(await reading).toBe('15m');
});

test('a store that fails costs nothing but the memory', async () => {
  const lengths = lengthsOver(() => Promise.reject(new Error('locked')));
  expect(await lengths.readUpDownLength()).toBe('5m');
});
