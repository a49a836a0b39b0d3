/*
 * Drives a lookout with fake timers and a counted look function, so the number of calls shows when
 * a look took place. A person is set before anything is followed, since `follow` ignores calls
 * without one. Where a chain must have ended, the timer count has to be zero too.
 */
import { abortError } from '../lib/abort';
import { createLookout } from './lookout';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function setUp() {
  const app = { isActive: true };
  const lookout = createLookout({ isAppActive: () => app.isActive });
  const end = lookout.setPerson('ann');
  return { app, lookout, end };
}

test('it looks again and again, rarely in the end, and no more once it is over', async () => {
  const { lookout } = setUp();
  const end = { isThere: false };
  const look = jest.fn(async () => end.isThere);
  lookout.follow('order:1', look);
  // A name that is already followed is left alone; a second chain would make ten calls in 10 s,
  // not five.
  lookout.follow('order:1', look);
  await jest.advanceTimersByTimeAsync(10_000);
  expect(look).toHaveBeenCalledTimes(5);
  // Gaps last 2 s up to look 15 (at 30 s), 5 s up to look 30 (105 s) and 15 s up to look 60 (555
  // s). From then on it is one a minute, hence ten in 600 s.
  await jest.advanceTimersByTimeAsync(3_600_000);
  look.mockClear();
  await jest.advanceTimersByTimeAsync(600_000);
  expect(look).toHaveBeenCalledTimes(10);
  end.isThere = true;
  await jest.advanceTimersByTimeAsync(60_000);
  expect(jest.getTimerCount()).toBe(0);
});

test('a tree that ends after the next one has begun takes nothing from it', async () => {
  const { lookout, end } = setUp();
  const endNext = lookout.setPerson('ann');
  const look = jest.fn(async () => false);
  lookout.follow('order:1', look);
  // This end carries number 1 while the latest is 2, so it leaves the person and the timer alone.
  end();
  await jest.advanceTimersByTimeAsync(2_000);
  expect(look).toHaveBeenCalledTimes(1);
  endNext();
  expect(jest.getTimerCount()).toBe(0);
});

test('it asks nothing in the background, and at once afterwards', async () => {
  const { app, lookout } = setUp();
  const look = jest.fn(async () => false);
  lookout.follow('order:1', look);
  app.isActive = false;
  // The timer fires once at 2 s, finds the app in the background and sets no other. The entry
  // stays for `resume`.
  await jest.advanceTimersByTimeAsync(600_000);
  expect(look).not.toHaveBeenCalled();
  app.isActive = true;
  lookout.resume();
  await jest.advanceTimersByTimeAsync(2_000);
  expect(look).toHaveBeenCalledTimes(1);
});

test('an app that returns during a look doesn’t begin another beside it', async () => {
  const { lookout } = setUp();
  let end = (_: boolean) => {};
  const look = jest.fn(() => new Promise<boolean>((resolve) => (end = resolve)));
  lookout.follow('order:1', look);
  await jest.advanceTimersByTimeAsync(2_000);
  // The open look has no timer, and `resume` sets none; its answer does.
  lookout.resume();
  await jest.advanceTimersByTimeAsync(10_000);
  expect(look).toHaveBeenCalledTimes(1);
  end(false);
  await jest.advanceTimersByTimeAsync(2_000);
  expect(look).toHaveBeenCalledTimes(2);
});

test('a busy server is given time, a refusal ends it, and so does another person', async () => {
  const { lookout } = setUp();
  const look = jest.fn(async () => false);
  look.mockRejectedValueOnce({ status: 429, retryAfterMs: 20_000 });
  lookout.follow('order:1', look);
  // The first look fails at 2 s and asks for 20 s, which outweighs the 2 s gap, so the second is
  // due at 22 s.
  await jest.advanceTimersByTimeAsync(21_000);
  expect(look).toHaveBeenCalledTimes(1);
  look.mockRejectedValueOnce(abortError('Overtaken.'));
  await jest.advanceTimersByTimeAsync(2_000);
  expect(look).toHaveBeenCalledTimes(2);
  // Unlike the 429 and the abort, this drops the entry, so a minute brings just this one look.
  look.mockRejectedValueOnce({ status: 404 });
  await jest.advanceTimersByTimeAsync(60_000);
  expect(look).toHaveBeenCalledTimes(3);

  lookout.follow('order:2', look);
  lookout.setPerson('ben');
  await jest.advanceTimersByTimeAsync(60_000);
  expect(look).toHaveBeenCalledTimes(3);
  expect(jest.getTimerCount()).toBe(0);
});
