import type { AggAccount } from '../money/evidence';

/** An account as the server has just read it; without a figure, its cash is out of date. */
export function accountWith(cashUsd: number | null): AggAccount {
  const at = new Date().toISOString();
  return {
    source: 'agg',
    authority: 'agg',
    ready: true,
    reason: null,
    executionReady: true,
    managedFunds: {
      basis: 'agg_managed_v1',
      observedAt: at,
      cashAsOf: cashUsd === null ? null : at,
      totalUsd: cashUsd,
      availableUsd: cashUsd,
      unclassifiedGroups: 0,
      issues: cashUsd === null ? ['stale_cash'] : [],
    },
  };
}
