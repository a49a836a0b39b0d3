/*
 * Runs budgets on a fixed clock to check the request window, the holds and what a change of
 * account clears.
 */
import { createQuoteBudget } from './quoteBudget';

test('tells when the next request fits into the window', () => {
  const budget = createQuoteBudget(() => 30_000);
  for (const at of [10_000, 0, 20_000]) budget.note(at);
  // The third newest request, at 0, leaves the window at 60,000; with a limit of four there is
  // room at once. At 60,000 the request at 0 no longer counts, leaving two.
  expect([budget.freeAt(3), budget.freeAt(4), budget.recent(60_000)]).toEqual([60_000, 30_000, 2]);
  for (let more = 0; more < 70; more++) budget.note();
  expect(budget.recent()).toBe(64);
});

test('a new account keeps only what the provider and the server impose', () => {
  const budget = createQuoteBudget(() => 1000);
  budget.account('a', 0);
  budget.note(0);
  budget.hold(5000, 'provider');
  budget.hold(9000);
  budget.hold(100);
  budget.hold(Number.NaN);
  budget.holdCompare(9000);
  budget.markCompareUnsupported();
  // Nine keys exceed the eight kept, so '0' is dropped.
  for (let key = 0; key < 9; key++) budget.remember(`${key}`, key);
  budget.start('market', 'kalshi', 500);
  expect([budget.holdUntil(), budget.remembered('0'), budget.remembered('1')]).toEqual([
    9000,
    null,
    1,
  ]);
  // The same account again clears nothing but moves its start to 10, so the switch to 'b' drops
  // the request at 0 and keeps the one at 20.
  budget.account('a', 10);
  budget.note(20);
  budget.account('b');
  expect([budget.holdUntil(), budget.compareHoldUntil(), budget.recent()]).toEqual([5000, 0, 1]);
  expect([budget.remembered('1'), budget.started('market', 'kalshi')]).toEqual([null, null]);
  expect(budget.compareUnsupported()).toBe(true);
});
