/*
 * Checks which figures a balance record yields, both the strict ones to count on and the ones for
 * display with their age. One builder makes managed money observed a given time before a fixed
 * now, the other bare legacy money, and each case changes only what it is about.
 */
import type { AggAccount } from '../money/evidence';
import {
  aggBalanceResponse,
  type BalanceRecord,
  balanceDisplayView,
  balanceView,
  type LegacyBalanceRecord,
} from './balance';

const NOW = Date.parse('2026-05-01T12:00:00Z');
const readAgo = (ms: number, change: Partial<AggAccount> = {}): BalanceRecord => {
  const at = new Date(NOW - ms).toISOString();
  return aggBalanceResponse('u1', {
    source: 'agg',
    authority: 'agg',
    ready: true,
    reason: null,
    executionReady: true,
    managedFunds: {
      basis: 'agg_managed_v1',
      observedAt: at,
      cashAsOf: at,
      totalUsd: 20,
      availableUsd: 15,
      unclassifiedGroups: 0,
      issues: [],
    },
    ...change,
  });
};
const legacy = (change: Partial<LegacyBalanceRecord>): BalanceRecord => ({
  source: 'legacy',
  userId: 'u1',
  fundingAuthority: 'legacy',
  ...change,
});
const none = { totalUsd: null, availableUsd: null };

// Each row holds a name, a change to the legacy record and the expected fields. Fields that a row
// leaves out are not checked.
test.each<[string, Partial<LegacyBalanceRecord>, object]>([
  ['the written total', { usdTotal: '12.50' }, { availableUsd: 12.5, totalUsd: 12.5 }],
  ['plus the venue wallet', { usdTotal: '12.5', venueWalletUsd: 3 }, { totalUsd: 15.5 }],
  ['nothing written', { usdTotal: '   ' }, none],
  ['a negative figure', { availableUsd: -1 }, none],
  ['being verified', { fundingAuthority: 'verifying', availableUsd: 5 }, none],
])('legacy money: %s', (_case, change, view) => {
  expect(balanceView(legacy(change), NOW)).toMatchObject(view);
});

test('managed money is counted on for a minute and shown for ten', () => {
  expect(balanceView(readAgo(0), NOW)).toMatchObject({ totalUsd: 20, availableUsd: 15 });
  // At 90 seconds the strict view has given up its figures while the display still shows 15. At
  // 601 seconds the display has none either.
  expect(balanceView(readAgo(90_000), NOW)).toMatchObject(none);
  const shown = balanceDisplayView(readAgo(90_000), NOW);
  expect(shown).toMatchObject({ availableUsd: 15, asOf: NOW - 90_000, expired: false });
  expect(balanceDisplayView(readAgo(601_000), NOW)).toMatchObject({ ...none, expired: true });
});

test('an account that isn’t ready, or not owned, lends no figures', () => {
  const paused = readAgo(0, { executionReady: false });
  expect(balanceView(paused, NOW)).toMatchObject({ totalUsd: 20, availableUsd: null });
  expect(balanceDisplayView(paused, NOW)).toMatchObject({ totalUsd: 20, availableUsd: null });
  // Funds that agg doesn't own become null instead of being left out, so the record still goes the
  // managed way and ends without figures.
  const moving = readAgo(0, { authority: 'verifying' });
  expect(moving).toMatchObject({ managedFunds: null, executionReady: false, verified: false });
  expect(balanceDisplayView(moving, NOW)).toMatchObject({ ...none, expired: false });
  // Malformed funds yield no figure at all, even though the last one carries a numeric
  // availableUsd of 15.
  for (const managedFunds of [null, 'all', { totalUsd: '20', availableUsd: 15 }]) {
    const odd = readAgo(0, { managedFunds });
    expect([balanceView(odd, NOW), balanceDisplayView(odd, NOW)]).toMatchObject([none, none]);
  }
});
