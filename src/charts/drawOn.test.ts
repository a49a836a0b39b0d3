/*
 * Runs a table of before and after snapshots through the decision whether a line or dot is drawn
 * on, then repeats each row as a live chart and with reduced motion, where the answer must be
 * null.
 */
import { drawOnDash, drawOnFor, drawSnapshot } from './drawOn';

const HOUR = 3_600_000;
const history = (fromHour: number, toHour: number) =>
  Array.from({ length: toHour - fromHour + 1 }, (_, i) => ({
    atMs: (fromHour + i) * HOUR,
    pct: 50,
  }));
const shows = (fromHour: number, toHour: number, color = '#000', view = '1D') =>
  drawSnapshot(
    history(fromHour, toHour),
    color,
    { startMs: fromHour * HOUR, endMs: toHour * HOUR },
    null,
    view,
  );
const dot = drawSnapshot([], '#000', null, 40);
const calm = { live: false, reduceMotion: false };

// The first line spans ten hours, so a shift of three is within the allowed half and one of six is
// not. The last row shifts by one hour, which would pass as a slide if the view had not changed.
test.each([
  ['a first line', null, shows(0, 10), 'line'],
  ['a first dot', null, dot, 'dot'],
  ['the same dot again', dot, dot, null],
  ['a line after a dot', dot, shows(0, 10), 'line'],
  ['another colour', shows(0, 10), shows(0, 10, '#fff'), 'line'],
  ['more points in the same window', shows(0, 10), { ...shows(0, 10), count: 30 }, null],
  ['a window that slid on', shows(0, 10), shows(3, 13), null],
  ['a window that slid far', shows(0, 10), shows(6, 16), 'line'],
  ['an older start', shows(5, 10), shows(0, 10), 'line'],
  ['another view', shows(0, 10), shows(1, 11, '#000', '1W'), 'line'],
])('%s', (_name, before, next, expected) => {
  expect(drawOnFor(before, next, calm)).toBe(expected);
  expect(drawOnFor(before, next, { live: true, reduceMotion: false })).toBeNull();
  expect(drawOnFor(before, next, { live: false, reduceMotion: true })).toBeNull();
});

test('a dash outruns its line', () => {
  expect([drawOnDash(100), drawOnDash(-5)]).toEqual([104, 2]);
});
