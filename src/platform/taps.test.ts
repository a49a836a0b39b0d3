/*
 * Drives `createTaps` with made-up touches and a clock set by hand, then reads `isMeant` to see
 * which taps count. Each test makes its own instance, as the last tap is kept between calls and
 * would otherwise reach the next test.
 */
import { createTaps } from './taps';

const SPOT = { pageX: 200, pageY: 600 };

// The first tap is released at 100, so 300 comes 200 ms later, while 501 comes 401 ms later, one
// past the limit. A `pageX` of 222 is 22 away, and the distance must be below 22.
test.each([
  ['a quick one, on what has come there', { thing: 'Confirm', timestamp: 300 }, false],
  ['a quick one, on the same thing', { thing: 'Like', timestamp: 300 }, true],
  ['a slow one', { thing: 'Confirm', timestamp: 501 }, true],
  ['a quick one on the control beside it', { thing: 'Confirm', timestamp: 300, pageX: 222 }, true],
])('a second tap: %s', (_name, { thing, ...touch }, isMeant) => {
  const taps = createTaps(() => 0);
  taps.begin('Like', { ...SPOT, timestamp: 0 }).end({ timestamp: 100 });
  expect(taps.begin(thing, { ...SPOT, ...touch }).isMeant).toBe(isMeant);
});

test('a tap on what does nothing yet keeps no later one from it, but goes on with one before', () => {
  const taps = createTaps(() => 0);
  taps.begin('', { ...SPOT, timestamp: 0 });
  expect(taps.begin('Confirm', { ...SPOT, timestamp: 200 }).isMeant).toBe(true);
  taps.begin('Review', { ...SPOT, timestamp: 1000 }).end({ timestamp: 1050 });
  // This comes 250 ms after the release at 1050, so it is a second tap: it keeps 'Review' and
  // moves the time on to 1300. The tap at 1600 is then 300 ms later, not 550.
  taps.begin('', { ...SPOT, timestamp: 1300 });
  expect(taps.begin('Withdraw', { ...SPOT, timestamp: 1600 }).isMeant).toBe(false);
});

test('a third tap is for the first thing too, and a touch that became no press is for nothing', () => {
  const taps = createTaps(() => 0);
  taps.begin('Manage', { ...SPOT, timestamp: 0 }).end({ timestamp: 80 });
  taps.begin('Make admin', { ...SPOT, timestamp: 300 }).end({ timestamp: 380 });
  // The second tap ended under the name of the first, so this one, 320 ms after 380, is still for
  // 'Manage'.
  expect(taps.begin('Remove', { ...SPOT, timestamp: 700 }).isMeant).toBe(false);
  taps.begin('Row', { ...SPOT, timestamp: 2000 });
  // The touch at 2000 was never ended, so nothing was kept of it.
  expect(taps.begin('Next row', { ...SPOT, timestamp: 2100 }).isMeant).toBe(true);
});

test('a tap on something busy counts, though it ends in no press', () => {
  const taps = createTaps(() => 0);
  taps.begin('Withdraw', { ...SPOT, timestamp: 0 }).end({ timestamp: 50 });
  taps.begin('Withdraw', { ...SPOT, timestamp: 300 });
  expect(taps.begin('Done', { ...SPOT, timestamp: 600 }).isMeant).toBe(false);
});

test('a second tap on a window of the system’s isn’t for what it covered', () => {
  let now = 5000;
  const taps = createTaps(() => now);
  expect(taps.begin('Row', { ...SPOT, timestamp: 1 }).isMeant).toBe(true);
  // With no last touch to compare, the clock decides: 300 ms later even 'Row' itself is refused.
  // That refused tap is kept with its timestamp of 2, so the one at 900 is judged by touch times
  // again.
  taps.endInSystemWindow();
  now += 300;
  expect(taps.begin('Row', { ...SPOT, timestamp: 2 }).isMeant).toBe(false);
  now += 500;
  expect(taps.begin('Row', { ...SPOT, timestamp: 900 }).isMeant).toBe(true);
});
