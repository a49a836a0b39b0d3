/*
 * Checks which stretch of time a chart shows and when its days are named, with and without a given
 * window.
 */
import { historyViewport } from './historyViewport';

/**
 * Months count from 1 here, and days begin at local midnight.
 */
const day = (month: number, date: number, year = 2026) => new Date(year, month - 1, date).getTime();
const line = (...times: number[]) => ({ points: times.map((atMs) => ({ atMs })) });

const window = { startMs: day(2, 15), endMs: day(3, 15) };

test('a chart spans what is known of the window and names its days', () => {
  // The points are out of order on purpose. March 15 is the window's end and so outside it,
  // February 1 lies before its start, and NaN is skipped, which leaves March 3 to 9.
  const lines = [line(day(3, 9), day(3, 3)), line(day(3, 15), Number.NaN, day(2, 1))];
  const domain = { startMs: day(3, 3), endMs: day(3, 9) };
  expect(historyViewport(lines, window)).toEqual({ domain, rangeLabel: 'Mar 3 – Mar 9' });
  expect(historyViewport(lines, window, true)).toEqual({ domain: window });
  // One millisecond apart is enough for a line, and a day that is both start and end is named
  // once.
  expect(historyViewport([line(day(3, 3), day(3, 3) + 1)], window).rangeLabel).toBe('Mar 3');

  const winter = { startMs: day(12, 20, 2025), endMs: day(1, 20) };
  expect(historyViewport([line(day(12, 28, 2025), day(1, 4))], winter).rangeLabel).toBe(
    'Dec 28, 2025 – Jan 4, 2026',
  );
});

test('without two times in one line the window stands', () => {
  // Two points at the same time make no line, nor do single points of different lines.
  const lone = [line(day(3, 3), day(3, 3)), line(day(3, 9))];
  expect(historyViewport(lone, window)).toEqual({ domain: window });
  expect(historyViewport(lone)).toEqual({});
});

test('all of a history is shown without naming its days', () => {
  const domain = { startMs: day(3, 3), endMs: day(3, 9) };
  expect(historyViewport([line(domain.startMs, domain.endMs)])).toEqual({ domain });
});
