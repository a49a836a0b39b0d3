/*
 * Gathers a user's payout activity: the claim saved on this device and, if asked for, the history
 * from the server. The user is fetched first, because both the saved claim and the check of the
 * rows need the userId. The two reads then run side by side, and a failure of one becomes a
 * message without hiding what the other found. Below that, outcomes are turned into labels and a
 * one-line count.
 */
import { isOpaqueId } from '../lib/opaqueId';
import { isRecord, own } from '../lib/record';
import { isOperationState } from '../money/operationState';
import {
  type AggRedemption,
  type PendingRedemption,
  type RedemptionOutcome,
  redemptionOutcome,
} from '../money/redemptions';
import { getMe } from '../server/endpoints/accounts';
import { getAggRedemptions } from '../server/endpoints/trading';
import { createReading } from '../ui/reading';
import { readPendingRedemption, readRedemption } from '../wallet/redemptions';

export type PayoutActivity = {
  /** The claim saved on this device, whose end isn't known yet. */
  pending: PendingRedemption | null;
  /**
   * Empty also where the history wasn't asked for or couldn't be used, so read it together with
   * error.
   */
  redemptions: AggRedemption[];
  error: string | null;
};

const UNREADABLE =
  'Your saved payout could not be read. Check payout history before claiming again.';
const UNVERIFIED = 'Payout history could not be verified. Refresh to try again.';
const UNAVAILABLE = 'Payout history is unavailable. Your saved request is still recoverable.';

/**
 * Checks owner, kind, id, snapshot and state before a row from the server is treated as a
 * redemption.
 */
const isOwnRow = (row: unknown, userId: string): row is AggRedemption =>
  isRecord(row) &&
  row.userId === userId &&
  row.kind === 'redemption' &&
  isOpaqueId(row.id) &&
  isRecord(row.snapshot) &&
  isOperationState(row);

/** All rows, or none: one that belongs to somebody else spoils the list. */
export function ownRedemptions(reply: unknown, userId: string): AggRedemption[] | null {
  // A reply that isn't a record ends as null here and fails the array check below.
  const rows: unknown = isRecord(reply) ? reply.redemptions : null;
  if (!Array.isArray(rows) || !rows.every((row) => isOwnRow(row, userId))) return null;
  // Two rows with one id would be counted twice in the summary, so they spoil the list too.
  return new Set(rows.map(({ id }) => id)).size === rows.length ? rows : null;
}

/** The saved claim, unless it has ended by now: reading it settles it. */
async function openClaim(userId: string, live: () => boolean): Promise<PendingRedemption | null> {
  const claim = await readPendingRedemption(userId);
  // Without a redemptionId there is nothing to look up, so the claim, or null, is returned as it
  // was read.
  if (!claim?.redemptionId) return claim;
  // A failed lookup is ignored on purpose: the claim is still on the device, and the read below
  // tells whether it is open.
  await readRedemption(userId, claim.redemptionId, live).catch(() => {});
  return readPendingRedemption(userId);
}

export const payoutActivity = createReading(
  'payout activity',
  async ({ showHistory }: { showHistory: boolean }, signal): Promise<PayoutActivity> => {
    const { userId } = await getMe({ signal });
    // With Promise.all a failed history request would also lose the saved claim. Here both results
    // are kept.
    const [saved, listed] = await Promise.allSettled([
      openClaim(userId, () => !signal.aborted),
      showHistory ? getAggRedemptions({ signal }) : { redemptions: [] },
    ]);
    // A failed request gives an empty list, not null, so null is left to mean that a reply came
    // but didn't pass the check.
    const redemptions = listed.status === 'fulfilled' ? ownRedemptions(listed.value, userId) : [];
    // There is room for one message. A problem with the history replaces one with the saved claim,
    // since it is set later.
    let error = saved.status === 'rejected' ? UNREADABLE : null;
    if (listed.status === 'rejected') error = UNAVAILABLE;
    else if (!redemptions) error = UNVERIFIED;
    return {
      pending: saved.status === 'fulfilled' ? saved.value : null,
      redemptions: redemptions ?? [],
      error,
    };
  },
  { keptMs: 60_000, ofMoney: true },
);

const LABELS: Record<RedemptionOutcome, string> = {
  confirmed: 'Confirmed',
  partial: 'Partially completed',
  not_sent: 'Not sent',
  failed: 'Not completed',
  pending: 'Confirmation pending',
};

/**
 * An outcome without a label is told as pending, which claims neither success nor failure.
 */
export const payoutStatus = (outcome: RedemptionOutcome): string =>
  own(LABELS, outcome) ?? LABELS.pending;

/**
 * Sets the order in the summary. Pending is absent, so rows still under way aren't counted.
 */
const ENDED = ['confirmed', 'partial', 'not_sent', 'failed'] as const;

/** Two confirmed rows and one not sent: "2 confirmed · 1 not sent". */
export function payoutSummary(rows: readonly AggRedemption[]): string {
  const outcomes = rows.map(redemptionOutcome);
  // Endings with no rows are dropped further down, so a list with nothing ended gives an empty
  // text.
  return ENDED.map((ending) => ({
    count: outcomes.filter((outcome) => outcome === ending).length,
    label: LABELS[ending].toLowerCase(),
  }))
    .filter(({ count }) => count > 0)
    .map(({ count, label }) => `${count} ${label}`)
    .join(' · ');
}
