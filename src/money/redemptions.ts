/*
 * Follows a payout claim from its saved record to the text shown about it. A claim is stored with
 * its own key before sending, and the server's row is accepted for it only when user, key, ids and
 * outcomes agree. From a row the outcome, the outcomes left to claim and the failure text are
 * derived, and these lean towards "pending" or "null" when the row is unclear. Errors of the
 * request itself take a separate path to their own texts. The functions keep no state.
 */
import { isOpaqueId } from '../lib/opaqueId';
import { list, orElse, record, text } from '../lib/reader';
import { fieldsOf, isRecord, own } from '../lib/record';
import { isPositiveAtomic } from './atomic';
import { isOperationState, type OperationState } from './operationState';

/** A claim as it is saved on the device before it is sent. */
export type PendingRedemption = {
  userId: string;
  venueMarketOutcomeIds: string[];
  /**
   * Together with the user, this ties the claim to its row while the row's id is still unknown.
   */
  idempotencyKey: string;
  createdAt: number;
  /**
   * Absent until the row's id is known; from then on a row with another id does not match.
   */
  redemptionId?: string;
};

/** The server's row of a claim. */
export type AggRedemption = {
  id: string;
  userId: string;
  kind: 'redemption';
  idempotencyKey: string;
  state: OperationState;
  terminal: boolean;
  reasonCode?: string | null;
  createdAt?: string;
  /**
   * The outcomes come in either of two forms, so read them with `requestedIds`.
   */
  request: {
    kind: 'redemption';
    requestedOutcomeIds?: string[];
    legs?: { venueMarketOutcomeId: string }[];
  };
  snapshot?: {
    status?: string;
    totalPayoutRaw?: string;
    /** To be read with `redemptionLegs`. */
    legs?: unknown;
    unconfirmed?: boolean;
    refusal?: string | null;
  } | null;
};

export type RedemptionOutcome = 'pending' | 'not_sent' | 'confirmed' | 'partial' | 'failed';

export const REDEMPTION_OTHER_CLAIM_MESSAGE =
  'You have another payout waiting to be checked. Check it in Portfolio first, then claim this one. Nothing was sent.';
export const REDEMPTION_PAUSED_MESSAGE =
  'No payout was sent. Payouts are paused while an earlier claim, order or withdrawal finishes.';

const MAX_OUTCOMES = 20;

/**
 * Accepts 1 to 20 distinct ids. The set shrinks when an id repeats, so ['a', 'a'] has size 1
 * against length 2 and fails.
 */
export function validOutcomeIds(ids: unknown): ids is string[] {
  return (
    Array.isArray(ids) &&
    ids.length > 0 &&
    ids.length <= MAX_OUTCOMES &&
    ids.every(isOpaqueId) &&
    new Set(ids).size === ids.length
  );
}

/**
 * Compares as sets, so order and repeats do not count. Equal sizes are needed as well as
 * membership: ['a', 'b'] and ['a'] would otherwise agree.
 */
export function sameOutcomes(a: readonly unknown[], b: readonly unknown[]): boolean {
  const ids = new Set(a);
  return ids.size === new Set(b).size && b.every((id) => ids.has(id));
}

/**
 * Checks a stored value before it is used as a claim, including that it belongs to the given user.
 * The key may hold letters, digits and _ . : - and must have 8 to 128 characters.
 */
export function isPendingRedemption(value: unknown, userId: string): value is PendingRedemption {
  return (
    isRecord(value) &&
    typeof value.userId === 'string' &&
    value.userId === userId &&
    validOutcomeIds(value.venueMarketOutcomeIds) &&
    typeof value.idempotencyKey === 'string' &&
    /^[\w.:-]{8,128}$/.test(value.idempotencyKey) &&
    typeof value.createdAt === 'number' &&
    Number.isSafeInteger(value.createdAt) &&
    value.createdAt >= 0 &&
    (value.redemptionId === undefined || isOpaqueId(value.redemptionId))
  );
}

/**
 * Narrows the row as well as matching it, so code behind it may read the fields of AggRedemption.
 * The row's id is compared just when the claim already knows one.
 */
export function redemptionMatches(row: unknown, claim: PendingRedemption): row is AggRedemption {
  if (!isRecord(row) || !isRecord(row.request)) return false;
  if (row.kind !== 'redemption' || row.request.kind !== 'redemption') return false;
  if (row.userId !== claim.userId || row.idempotencyKey !== claim.idempotencyKey) return false;
  if (!isOpaqueId(row.id) || (claim.redemptionId !== undefined && row.id !== claim.redemptionId))
    return false;
  const ids = requestedIds(row.request);
  // sameOutcomes overlooks repeats, so validOutcomeIds has to rule them out in the row first.
  return (
    validOutcomeIds(ids) && sameOutcomes(ids, claim.venueMarketOutcomeIds) && isOperationState(row)
  );
}

export function requestedIds(request: unknown): unknown[] {
  const { requestedOutcomeIds, legs } = fieldsOf(request);
  // The plain list wins when both forms are present, even if it is empty; legs are then not
  // consulted.
  if (Array.isArray(requestedOutcomeIds)) return requestedOutcomeIds;
  // A malformed leg becomes null and is not skipped, so the list fails validOutcomeIds where it
  // would otherwise look complete with an outcome missing.
  return Array.isArray(legs)
    ? legs.map((leg) => (isRecord(leg) ? leg.venueMarketOutcomeId : null))
    : [];
}

/**
 * Tells whether the saved claim is the one being looked at. The strongest evidence at hand
 * decides: row id against row id, then the key, and the outcomes just when no row id is given.
 */
export function redemptionScope(
  claim: PendingRedemption | null,
  outcomeIds?: readonly string[] | null,
  redemptionId?: string | null,
  idempotencyKey?: string | null,
): 'none' | 'own' | 'other' {
  if (!claim) return 'none';
  if (redemptionId == null) {
    // With neither a row id nor outcomes there is nothing to contradict the claim, so it counts as
    // own.
    return !outcomeIds || sameOutcomes(outcomeIds, claim.venueMarketOutcomeIds) ? 'own' : 'other';
  }
  if (claim.redemptionId != null) return claim.redemptionId === redemptionId ? 'own' : 'other';
  // The claim has no row id to compare yet. A missing key differs from the claim's key, so the
  // answer is then other.
  return idempotencyKey === claim.idempotencyKey ? 'own' : 'other';
}

export function redemptionOutcome(row: AggRedemption): RedemptionOutcome {
  // Both marks of the end must agree; otherwise a reason or status on the row is not yet final.
  if (row.terminal !== true || row.state !== 'terminal') return 'pending';
  if (row.reasonCode === 'AGG_NOT_SENT') return 'not_sent';
  // A paid status without a positive amount is not reported as paid. Confirmed with 5 gives
  // confirmed, but partial with 0 gives pending.
  const paid = isPositiveAtomic(row.snapshot?.totalPayoutRaw);
  switch (row.snapshot?.status) {
    case 'confirmed':
    case 'completed':
      return paid ? 'confirmed' : 'pending';
    case 'partial':
      return paid ? 'partial' : 'pending';
    case 'failed':
    case 'rejected':
    case 'ineligible':
      return 'failed';
    // A row that ended with an unknown or missing status stays pending, so it is not announced as
    // failed.
    default:
      return 'pending';
  }
}

/**
 * A field that cannot be read as text becomes undefined and does not spoil its leg; legs that
 * cannot be read as a list become an empty one.
 */
const said = orElse(text, undefined);
const readLegs = orElse(
  list(record({ venueMarketOutcomeId: said, status: said, venue: said, txHash: said })),
  [],
);
export const redemptionLegs = ({ snapshot }: AggRedemption) => readLegs(snapshot?.legs);

const PAID_LEGS = ['confirmed', 'completed'];

/**
 * Names what is still unpaid, for a row that was not sent or not confirmed; a plain failure gives
 * null. If a and b were requested and a is paid, the result is ['b'].
 */
export function redemptionRetryIds(row: AggRedemption): string[] | null {
  if (row.reasonCode !== 'AGG_NOT_SENT' && row.snapshot?.unconfirmed !== true) return null;
  // A leg without an id may leave undefined in this list. That is harmless, since the ids compared
  // with it below are opaque ids.
  const paid = redemptionLegs(row)
    .filter((leg) => PAID_LEGS.includes(leg.status ?? ''))
    .map((leg) => leg.venueMarketOutcomeId);
  const left = requestedIds(row.request).filter(
    (id): id is string => isOpaqueId(id) && !paid.includes(id),
  );
  // Null stands for "nothing to retry", so callers can test the result directly; an empty array
  // would count as true.
  return left.length > 0 ? left : null;
}

export function redemptionFailureCopy(row: AggRedemption): { title: string; note: string } {
  // Comes before the refusal, because an unconfirmed claim must not be described as one that
  // surely failed. Trying again is offered just while some outcome is left.
  if (row.snapshot?.unconfirmed === true) {
    return {
      title: 'Claim not confirmed',
      note: redemptionRetryIds(row)
        ? 'We couldn’t confirm your claim. Try again.'
        : 'We couldn’t confirm your claim. Refresh your position to see where it stands.',
    };
  }
  // A missing, null or empty refusal all arrive at the null case. An unknown one goes to the
  // default, so a new value still gets a text.
  switch (row.snapshot?.refusal || null) {
    case 'already_paid':
      return { title: 'Payout already claimed', note: 'Your claim was already paid.' };
    case 'in_progress':
      return { title: 'Claim still processing', note: 'Your claim is still processing.' };
    case 'region':
      return {
        title: 'Payout was not completed',
        note: 'Claims aren’t available in your region, so this request wasn’t sent. Your position may still pay out automatically.',
      };
    case null:
      return {
        title: 'Payout was not completed',
        note: 'The provider confirmed this request did not complete. Return to your position and refresh before reviewing another claim.',
      };
    default:
      return {
        title: 'Payout was not completed',
        note: 'This claim wasn’t accepted, and nothing was sent. Refresh your position before trying again.',
      };
  }
}

export type RedemptionRefusal = { title: string; message: string; next: 'done' | 'retry' };

const NOT_SENT = 'No claim was sent';

/**
 * Kept apart from the table because it is chosen by status alone, whatever code the error carries.
 */
const RATE_LIMITED: RedemptionRefusal = {
  title: NOT_SENT,
  message: 'Too many requests right now. Nothing was sent. Wait a minute, then try again.',
  next: 'done',
};

/**
 * Keyed by the error's code. Just the two entries that ask for a fresh look at positions offer a
 * retry; the others end with done.
 */
const REFUSALS: Record<string, RedemptionRefusal> = {
  AGG_REDEMPTION_CUSTODY_UNSUPPORTED: {
    title: NOT_SENT,
    message: 'This position can’t be paid out through Murn yet. Nothing was sent.',
    next: 'done',
  },
  AGG_REDEMPTION_CHAIN_UNAVAILABLE: {
    title: NOT_SENT,
    message:
      'Payouts for this position aren’t available right now. Nothing was sent. Try again later.',
    next: 'done',
  },
  AGG_REDEMPTION_INELIGIBLE: {
    title: NOT_SENT,
    message:
      'This position isn’t ready to claim, so nothing was sent. If the market just settled, it may pay out automatically.',
    next: 'done',
  },
  AGG_REDEMPTION_ALREADY_PAID: {
    title: 'Payout already claimed',
    message: 'This payout was already claimed.',
    next: 'done',
  },
  AGG_REDEMPTION_IN_PROGRESS: {
    title: 'Claim still processing',
    message: 'Your claim is still processing. Check again in a few minutes.',
    next: 'done',
  },
  AGG_POSITION_CHANGED: {
    title: NOT_SENT,
    message: 'Your position changed just now, so nothing was sent. Refresh and try again.',
    next: 'retry',
  },
  AGG_POSITION_CENSUS_INCOMPLETE: {
    title: NOT_SENT,
    message: 'We couldn’t check your positions in time. Nothing was sent. Try again.',
    next: 'retry',
  },
};

/**
 * Returns null for an error it has no text for, which leaves the wording to the caller.
 */
export function redemptionRefusalCopy(error: unknown): RedemptionRefusal | null {
  const { status, code } = fieldsOf(error);
  if (status === 429) return RATE_LIMITED;
  // The table speaks for status 409 alone. The same code with another status gives null, so its
  // claim that nothing was sent is not made there.
  return (status === 409 && own(REFUSALS, code)) || null;
}
