/*
 * Checks the clock estimate against a device clock that the tests set by hand. Samples are given
 * as offset ranges, so the expected offset is the middle of what the ranges share.
 */
import { createServerClock } from './serverClock';

const DAY_MS = 86_400_000;
const NOW = Date.UTC(2026, 0, 1);

function setUp() {
  const device = { now: NOW };
  return { device, ...createServerClock({ now: () => device.now }) };
}

test('narrows agreeing samples and starts over after a clock change', () => {
  const { device, ...clock } = setUp();
  expect([clock.serverClockOffsetMs(), clock.serverNow()]).toEqual([null, NOW]);
  const sample = (low: number, high: number) => clock.noteServerTime(NOW + low, NOW - (high - low));
  sample(100, 900);
  sample(500, 1500);
  // The ranges 100 to 900 and 500 to 1500 share 500 to 900, whose middle is 700. The next sample
  // shares nothing with that and replaces it.
  expect(clock.serverClockOffsetMs()).toBe(700);
  sample(5000, 5400);
  expect(clock.serverNow()).toBe(NOW + 5200);
  clock.resetServerClock();
  device.now = NOW + 400;
  clock.noteHttpDate(new Headers({ Date: new Date(NOW).toUTCString() }), NOW);
  // A stamp in whole seconds allows -400 to 1000 here, which includes zero.
  expect(clock.serverClockOffsetMs()).toBe(0);
});

test('ignores what says nothing about the present', () => {
  const clock = setUp();
  const later = new Date(NOW + 60_000);
  clock.noteHttpDate(new Headers({ Date: later.toUTCString(), Age: '5' }), NOW);
  clock.noteHttpDate(new Headers({ Date: later.toISOString() }), NOW);
  clock.noteHttpDate(null, NOW);
  clock.noteServerTime(0, NOW);
  clock.noteServerTime(NOW, NOW + 1);
  clock.noteServerTime(NOW + 366 * DAY_MS, NOW);
  expect(clock.serverClockOffsetMs()).toBeNull();
});
