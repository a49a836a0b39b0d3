/*
 * Chooses the cash figures to show for a snapshot and tells when they expire. keep remembers the
 * last snapshot with a usable total for one owner; shown prefers a newer account balance, then the
 * snapshot's own figures, and turns to the remembered ones last, through standIn. Two moments
 * limit what may stand in: when cash last moved, and when the memory was last dropped. What is
 * dated at or before the later of them stays out.
 */
import {
  CLOCK_SLACK_MS,
  DISPLAY_CASH_MAX_AGE_MS,
  staleOnlyManagedCash,
  timeOf,
} from '../money/evidence';
import type { InsightsManagedCash, InsightsSnapshot } from '../server/records/insights';
import { LAST_KNOWN_BALANCE_MAX_AGE_MS, type LastKnownBalance } from '../wallet/lastKnownBalance';
import { agedAt, type CashView, insightsCashView, managedFundsOf } from './cashView';

export type ShownCash = CashView & { cashStale: boolean; expiresAt: number | null };

type Setup = {
  now: () => number;
  cashMovedAt: () => number;
  lastKnown: () => LastKnownBalance | null;
};

const isStaleOnly = (managed: InsightsManagedCash) => staleOnlyManagedCash(managedFundsOf(managed));
/**
 * An age equal to the limit still passes, so the first expired millisecond is one later.
 */
const endOf = (managed: InsightsManagedCash) =>
  timeOf(managed.observedAt) + DISPLAY_CASH_MAX_AGE_MS + 1;

/** The last cash that could be shown, for reads that only say that theirs is old. */
export function createOwnedCash({ now, cashMovedAt, lastKnown }: Setup) {
  let owner: string | null = null;
  let held: InsightsSnapshot | null = null;
  // Negative infinity means that nothing has been invalidated, so it never wins the maximum in
  // standIn.
  let invalidatedAt = Number.NEGATIVE_INFINITY;

  function drop(userId = owner): void {
    owner = userId;
    held = null;
    invalidatedAt = now();
  }

  /** Whether an older figure may stand in for what this snapshot doesn't tell. */
  function mayStandIn(snapshot: InsightsSnapshot, managed: InsightsManagedCash): boolean {
    const readAt = timeOf(managed.observedAt);
    if (managed.unclassifiedGroups !== 0 || Number.isNaN(timeOf(managed.cashAsOf))) return false;
    if (readAt - now() > CLOCK_SLACK_MS) return false;
    // With both amounts null and age as the sole complaint, an older figure contradicts nothing
    // that the snapshot says.
    const isUntold = managed.totalAtomic === null && managed.availableAtomic === null;
    if (isUntold && isStaleOnly(managed)) return true;
    const hasExpired = now() - readAt > DISPLAY_CASH_MAX_AGE_MS;
    // Judged at its own read time, the snapshot must have had a total; then age alone has taken it
    // away, and not some other defect.
    return hasExpired && insightsCashView(snapshot, readAt).cashTotalUsd !== null;
  }

  function standIn(userId: string): ShownCash | null {
    const floor = Math.max(cashMovedAt(), invalidatedAt);
    const managed = held?.managedCash;
    if (held && managed && owner === userId && timeOf(managed.cashAsOf) > floor) {
      // The held snapshot is judged again at the present time, as it may have expired since it was
      // kept. If so, the account's balance is tried with the same floor.
      const view = insightsCashView(held, now());
      const cashAgedAt = timeOf(managed.cashAsOf);
      if (view.cashTotalUsd !== null) {
        return { ...view, cashStale: true, cashAgedAt, expiresAt: endOf(managed) };
      }
    }
    const last = balanceSince(floor, userId);
    return last && { ...last, cashStale: true };
  }

  /** The account's balance, if that was read after `floor`. */
  function balanceSince(floor: number, userId: string): ShownCash | null {
    const last = lastKnown();
    if (last?.source !== 'agg' || last.murnUserId !== userId || !(last.asOf > floor)) return null;
    const age = now() - last.asOf;
    // A balance dated slightly ahead is put down to clock differences; beyond the slack it is
    // refused.
    if (age < -CLOCK_SLACK_MS || age > LAST_KNOWN_BALANCE_MAX_AGE_MS) return null;
    // The available amount goes stale at the display limit, while the total may stay until the
    // longer last-known limit. The expiry follows whichever limit applies to what is returned.
    const availableUsd = age <= DISPLAY_CASH_MAX_AGE_MS ? last.availableUsd : null;
    const lasts = availableUsd === null ? LAST_KNOWN_BALANCE_MAX_AGE_MS : DISPLAY_CASH_MAX_AGE_MS;
    return {
      cashBasis: 'agg_managed_v1',
      cashTotalUsd: last.totalUsd,
      availableUsd,
      cashStale: false,
      cashAgedAt: last.asOf,
      expiresAt: last.asOf + lasts + 1,
    };
  }

  return {
    drop,

    keep(userId: string, snapshot: InsightsSnapshot): void {
      if (owner !== userId) {
        owner = userId;
        held = null;
      }
      const { managedCash } = snapshot;
      const isOld = managedCash ? isStaleOnly(managedCash) : false;
      // A snapshot that is merely old leaves the memory as it is, since that is the case the
      // memory is there for.
      if (isOld) return;
      if (managedCash && insightsCashView(snapshot, now()).cashTotalUsd !== null) {
        held = snapshot;
        invalidatedAt = Number.NEGATIVE_INFINITY;
      } else {
        // A snapshot without a usable total also raises the floor to now, so that figures from
        // before it can't return.
        drop();
      }
    },

    shown(snapshot: InsightsSnapshot): ShownCash {
      const view = { ...insightsCashView(snapshot, now()), cashStale: false };
      const { managedCash: managed } = snapshot;
      if (!managed) return { ...view, expiresAt: null };
      const cashAsOf = timeOf(managed.cashAsOf);
      const isOutdated = cashAsOf <= cashMovedAt();
      // Money that came in since then already stands at the top of the screen.
      const since = Math.max(cashAsOf, cashMovedAt(), now() - DISPLAY_CASH_MAX_AGE_MS);
      const newer = balanceSince(since, snapshot.userId);
      // Without a newer balance the first comparison is undefined against a number or null, hence
      // true, and the second is not reached with null. An unknown available amount doesn't count
      // as a difference.
      const differs =
        newer?.cashTotalUsd !== view.cashTotalUsd ||
        (newer.availableUsd !== null && newer.availableUsd !== view.availableUsd);
      // A balance that merely repeats the snapshot's figures is passed over, unless cash has moved
      // since the snapshot.
      if (newer && (isOutdated || differs)) {
        return { ...newer, cashAgedAt: agedAt(newer.cashAgedAt, now()) };
      }
      // A trade since then has made it wrong, whatever its age.
      if (isOutdated) {
        const unknown = { cashTotalUsd: null, availableUsd: null, cashAgedAt: null };
        return { ...view, ...unknown, expiresAt: null };
      }
      const isKnown = view.cashTotalUsd !== null || view.availableUsd !== null;
      const plain = { ...view, expiresAt: isKnown ? endOf(managed) : null };
      if (view.cashTotalUsd !== null || !mayStandIn(snapshot, managed)) return plain;
      return standIn(snapshot.userId) ?? { ...view, expiresAt: null };
    },
  };
}
