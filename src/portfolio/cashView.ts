/*
 * Decides which cash figures may be shown, where they come from and whether their age must be
 * told. A managed record takes precedence over the independent one, and amounts that can't be
 * relied on become null and not zero. The same rules then tell when the view will next change
 * through the passing of time, so both functions must be given the same `now` to agree.
 */
import { isAtomicAmount, recordedAtomicUsd } from '../money/atomic';
import {
  DISPLAY_CASH_MAX_AGE_MS,
  type ManagedFunds,
  managedDisplayCash,
  timeOf,
} from '../money/evidence';
import type { InsightsManagedCash, InsightsSnapshot } from '../server/records/insights';
import { serverNow } from '../server/serverClock';

export type CashView = {
  /**
   * Null when there is no verified independent cash and no managed record of a known basis.
   */
  cashBasis: 'independent' | 'agg_managed_v1' | null;
  cashTotalUsd: number | null;
  availableUsd: number | null;
  /** The time of cash that is shown although it isn't quite fresh. */
  cashAgedAt: number | null;
};

const AGED_MS = 120_000;

/** The time of a figure whose age has to be told. */
export const agedAt = (asOf: number | null, now: number): number | null =>
  asOf !== null && now - asOf > AGED_MS ? asOf : null;

const noCash = (cashBasis: CashView['cashBasis']): CashView => ({
  cashBasis,
  cashTotalUsd: null,
  availableUsd: null,
  cashAgedAt: null,
});

/** Null when the amounts contradict each other. */
export function managedFundsOf(managed: InsightsManagedCash): ManagedFunds | null {
  const { totalAtomic: total, availableAtomic: available } = managed;
  const areAmounts = [total, available].every((each) => each === null || isAtomicAmount(each));
  if (!areAmounts) return null;
  // An available amount needs a total that is at least as large. Comparing as `BigInt` keeps large
  // amounts exact; as strings, "9" would come after "10".
  if (available !== null && (total === null || BigInt(available) > BigInt(total))) return null;
  return {
    ...managed,
    totalUsd: recordedAtomicUsd(total),
    availableUsd: recordedAtomicUsd(available),
  };
}

export function insightsCashView(
  { cash, managedCash }: Pick<InsightsSnapshot, 'cash' | 'managedCash'>,
  now = serverNow(),
): CashView {
  if (!managedCash) {
    const { verified, totalUsd, availableUsd } = cash;
    return verified
      ? { ...noCash('independent'), cashTotalUsd: totalUsd, availableUsd }
      : noCash(null);
  }
  // An unknown basis shows no cash at all and doesn't fall back to the independent figures.
  if (managedCash.basis !== 'agg_managed_v1') return noCash(null);
  const shown = managedDisplayCash(managedFundsOf(managedCash), true, now);
  if (!shown) return noCash('agg_managed_v1');
  const { totalUsd, availableUsd, asOfMs } = shown;
  return {
    cashBasis: 'agg_managed_v1',
    cashTotalUsd: totalUsd,
    availableUsd,
    cashAgedAt: agedAt(asOfMs, now),
  };
}

/**
 * Null when no change is due, because nothing is shown, the cash isn't managed or the times have
 * passed.
 */
export function insightsCashChangesAt(
  snapshot: Pick<InsightsSnapshot, 'cash' | 'managedCash'>,
  now = serverNow(),
): number | null {
  const { managedCash } = snapshot;
  const view = insightsCashView(snapshot, now);
  if (managedCash?.basis !== 'agg_managed_v1') return null;
  if (view.cashTotalUsd === null && view.availableUsd === null) return null;
  const ends = timeOf(managedCash.observedAt) + DISPLAY_CASH_MAX_AGE_MS + 1;
  // `agedAt` needs more than the limit, hence the extra millisecond: cash as of 1,000,000 is first
  // aged at 1,120,001. Once it is aged, the end of its display is the one change left.
  const ages = view.cashAgedAt === null ? timeOf(managedCash.cashAsOf) + AGED_MS + 1 : ends;
  const coming = [ends, ages].filter((time) => time > now);
  return coming.length > 0 ? Math.min(...coming) : null;
}
