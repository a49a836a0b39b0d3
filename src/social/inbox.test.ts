/*
 * Checks how notifications are sorted, dated and filtered, with a fixed `now` wherever days or
 * ages count.
 */
import { categoryOf, dayOf, inboxDays, notificationRows } from './inbox';

test('a notification is sorted by what its type speaks of', () => {
  // 'copy_trade' fits the patterns of both Trade and Social; Trade is asked first.
  const types = ['copy_trade', 'POST_LIKE', 'new_follower', 'deposit', ''];
  expect(types.map(categoryOf)).toEqual(['Trade', 'Social', 'Social', 'Platform', 'Platform']);
});

test('days are counted by the calendar, also across the day on which clocks go forward', () => {
  // Months count from 0, so 2 is March. The parts are local time, as are the midnights that
  // `dayOf` compares.
  const local = (day: number, hour = 12) => new Date(2026, 2, day, hour).toISOString();
  const now = new Date(2026, 2, 30, 9).getTime();
  expect(dayOf(local(31), now)).toBe('Today');
  expect(dayOf(local(30, 0), now)).toBe('Today');
  // Where the clocks went forward on the 29th, it had 23 hours.
  expect(dayOf(local(29, 23), now)).toBe('Yesterday');
  // Two midnights back: 47 or 48 hours, which both round to 2 days, so the date itself is given.
  expect(dayOf(local(28, 23), now)).toMatch(/28/);
  expect(dayOf('soon', now)).toBe('Earlier');
});

test('a filter leaves the days that have something of it', () => {
  // Times without a zone are read as local, so these share one day wherever the test runs.
  const now = Date.parse('2026-06-03T12:00:00');
  const sent = [
    { type: 'post_like', title: 'New like', createdAt: '2026-06-03T11:59:50', readAt: null },
    { type: 'order_filled', createdAt: '2026-06-03T11:00:00', readAt: '2026-06-03T11:30:00' },
  ];
  const rows = notificationRows(sent, now);
  expect(rows).toMatchObject([
    { title: 'New like', body: '', age: '1m ago', unread: true },
    { title: 'order_filled', category: 'Trade', unread: false },
  ]);
  expect([...inboxDays(rows, 'trade')]).toEqual([['Today', [rows[1]]]]);
  expect(inboxDays(rows, 'platform').size).toBe(0);
});
