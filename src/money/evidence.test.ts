/*
 * Checks when an account's money figures may be traded on, when they may only be shown, and when
 * they count for nothing. The accounts come mainly in two shapes, one with `managedFunds` and an
 * older one with `funds`. Ages are measured from one fixed clock, so a window can be tested at its
 * last valid millisecond and at the next.
 */
import {
  type AggAccount,
  accountEvidenceExpiresAt,
  buyableBalance,
  displayCash,
  executionReady,
  fresh,
  heldDisplayCash,
  isStaleCash,
  type ManagedFunds,
  managedBalanceView,
  managedCashView,
  managedDisplayCash,
  spendableAvailableUsd,
  spendableBalance,
  staleOnlyManagedCash,
  tradingReadinessMessage,
} from './evidence';

const NOW = Date.parse('2026-05-01T12:00:00Z');
const ago = (ms: number) => new Date(NOW - ms).toISOString();

/**
 * A valid record read at `NOW`. The change is typed loosely so that a test can put in values that
 * `ManagedFunds` forbids.
 */
const funds = (change: Record<string, unknown> = {}): ManagedFunds => ({
  basis: 'agg_managed_v1',
  observedAt: ago(0),
  cashAsOf: ago(0),
  totalUsd: 20,
  availableUsd: 15,
  unclassifiedGroups: 0,
  issues: [],
  ...change,
});
/**
 * `ready` is false and the account may still trade: with `managedFunds` present, `executionReady`
 * is the flag that counts.
 */
const managed = (change: Record<string, unknown> = {}): AggAccount => ({
  source: 'agg',
  authority: 'agg',
  ready: false,
  reason: null,
  managedFunds: funds(change),
  executionReady: true,
});
/**
 * The key `managedFunds` is absent altogether, which sends the account down the path of `funds`
 * and `ready`.
 */
const older = (verifiedAt: string, change: Partial<AggAccount> = {}): AggAccount => ({
  source: 'agg',
  authority: 'agg',
  ready: true,
  reason: null,
  funds: { verified: true, verifiedAt, totalUsd: 9, availableUsd: 7 },
  ...change,
});

test('a time counts up to its window and a little ahead of the clock', () => {
  // A negative age lies ahead of `NOW`: 5,000 ms is within the clock slack, 5,001 ms is not.
  const at = [-5001, -5000, 60_000, 60_001].map((age) => fresh(ago(age), NOW));
  expect(at).toEqual([false, true, true, false]);
  expect(fresh('soon', NOW)).toBe(false);
  expect(fresh(ago(0), Number.NaN)).toBe(false);
  expect(fresh(new Date().toISOString())).toBe(true);
});

test.each([
  ['whole', {}, true],
  ['observed 60 s ago', { observedAt: ago(60_000) }, true],
  ['observed earlier', { observedAt: ago(60_001) }, false],
  ['figures without a cash time', { cashAsOf: null }, false],
  ['no figures without a cash time', { cashAsOf: null, totalUsd: null, availableUsd: null }, true],
  ['unclassified groups with figures', { unclassifiedGroups: 1 }, false],
  ['more available than there is', { availableUsd: 21 }, false],
  ['a missing figure', { totalUsd: undefined }, false],
  ['an unknown issue', { issues: ['weather'] }, false],
  ['nine issues', { issues: Array(9).fill('stale_cash') }, false],
  ['another basis', { basis: 'agg_managed_v2' }, false],
])('managed cash: %s', (_case, change, valid) => {
  expect(managedCashView(funds(change), NOW) !== null).toBe(valid);
});

test('who may trade, and until when', () => {
  expect(executionReady(managed({ issues: ['stale_cash', 'cash_unavailable'] }), NOW)).toBe(true);
  expect(executionReady(managed({ issues: ['metadata_mismatch'] }), NOW)).toBe(false);
  // Null is not undefined, so this account is still judged as a managed one and `ready: true`
  // can't rescue it.
  expect(executionReady({ ...managed(), managedFunds: null, ready: true }, NOW)).toBe(false);
  expect(executionReady({ ...managed(), authority: 'verifying' }, NOW)).toBe(false);
  expect(executionReady(older(ago(120_000)), NOW)).toBe(true);
  expect(executionReady(older(ago(120_001)), NOW)).toBe(false);
  // The earlier end wins: cash of 10 s ago runs out at `NOW` + 50 s, the read itself only at `NOW`
  // + 60 s.
  expect(accountEvidenceExpiresAt(managed({ cashAsOf: ago(10_000) }))).toBe(NOW + 50_000);
  expect(accountEvidenceExpiresAt(older(ago(0)))).toBe(NOW + 120_000);
  expect(accountEvidenceExpiresAt(null)).toBeNull();
});

test.each<[string, AggAccount]>([
  ['nothing else', {}],
  ['funds that are no record', { ready: true, funds: 'all' }],
  ['funds of odd figures', { ready: true, funds: { verified: 1, verifiedAt: 5, totalUsd: '7' } }],
  ['managed funds that are no record', { executionReady: true, managedFunds: [20] }],
  ['managed funds without a time', { executionReady: true, managedFunds: { totalUsd: 20 } }],
  ['a reason that is no text', { ready: true, reason: { code: 'HALTED' } }],
])('an account that tells %s lends no money', (_case, odd) => {
  // Fields arrive unchecked from the server, so a wrong type has to end in a refusal and not in a
  // thrown error.
  const account = { source: 'agg', authority: 'agg', ...odd };
  expect(executionReady(account, NOW)).toBe(false);
  expect([spendableBalance, displayCash].map((cash) => cash(account, NOW))).toEqual([null, null]);
  expect([buyableBalance(account), accountEvidenceExpiresAt(account)]).toEqual([null, null]);
  expect(isStaleCash(account)).toBe(false);
  expect(tradingReadinessMessage(account)).toMatch(/could not be verified/);
});

test('cash counts only while fresh, and is shown for longer', () => {
  // The cash was already 90 s old when it was read (390 − 300), past the 60 s window, so it is
  // stale even as of the read.
  const read = funds({ observedAt: ago(300_000), cashAsOf: ago(390_000) });
  expect(managedBalanceView(read, NOW)).toEqual({ totalUsd: null, availableUsd: null });
  expect(managedDisplayCash(read, true, NOW)).toMatchObject({ availableUsd: 15, stale: true });
  // Without readiness the total may still be shown, but not the part available.
  expect(managedDisplayCash(read, false, NOW)).toMatchObject({ totalUsd: 20, availableUsd: null });
  // The read is now 600,001 ms old, one past the limit for display.
  expect(managedDisplayCash(read, true, NOW + 300_001)).toBeNull();
  expect(managedDisplayCash(funds({ issues: ['cash_unavailable'] }), true, NOW)).toBeNull();

  // This issue costs only the available figure; the total stays good.
  const unavailable = funds({ issues: ['availability_unavailable'] });
  expect(managedBalanceView(unavailable, NOW)).toEqual({ totalUsd: 20, availableUsd: null });
  expect(staleOnlyManagedCash(funds({ issues: ['stale_cash'] }))).toBe(true);
  expect(staleOnlyManagedCash(funds({ issues: ['stale_cash', 'unclassified_cash'] }))).toBe(false);
});

test('an account’s cash', () => {
  // Read 90 s ago, so too old to spend. Cash and read have the same time, though, so the figure
  // shown isn't marked stale.
  const readEarlier = managed({ observedAt: ago(90_000), cashAsOf: ago(90_000) });
  expect(spendableBalance(readEarlier, NOW)).toBeNull();
  const shown = displayCash(readEarlier, NOW);
  expect(shown).toMatchObject({ availableUsd: 15, stale: false });
  expect(heldDisplayCash(shown, NOW)).toMatchObject({ availableUsd: 15, stale: true });
  // The age runs from the read, not from when the figure was first shown: 90 s + 600 s is past the
  // limit.
  expect(heldDisplayCash(shown, NOW + 600_000)).toBeNull();

  expect(displayCash(older(ago(5_000)), NOW)).toEqual({
    totalUsd: 9,
    availableUsd: 7,
    asOfMs: NOW - 5_000,
    readAtMs: NOW - 5_000,
    stale: false,
  });
  // The older kind has no grace for display: what can't be spent isn't shown.
  expect(displayCash(older(ago(5_000), { ready: false }), NOW)).toBeNull();

  expect(buyableBalance(managed({ buyableUsd: 12 }))).toBe(12);
  // 16 is more than the 15 available, so the figure is refused here and not capped.
  expect(buyableBalance(managed({ buyableUsd: 16 }))).toBeNull();
  expect(spendableAvailableUsd(funds({ buyableUsd: 12 }), 15)).toBe(12);
  expect(spendableAvailableUsd(funds(), 15)).toBe(15);
});

// The first reason also contains `DISABLED`, a word of the paused list, so this row fails if setup
// is no longer asked about first.
test.each([
  ['EXECUTION_DISABLED', /finishes setup/],
  ['MONEY_HALTED', /temporarily paused/],
  ['AGG_FUNDING_UNVERIFIED', /^Verify your existing balance/],
  ['LEGACY_WORK_PENDING', /finish processing/],
  [null, /could not be verified/],
])('why trading isn’t ready: %s', (reason, text) => {
  expect(tradingReadinessMessage({ ...managed(), reason })).toMatch(text);
});
