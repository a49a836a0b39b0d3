/*
 * Checks a reward cash-out claim that came from the server before other code may treat it as
 * typed. The form of the fields comes first, with the expected user, then the version pair, then
 * whether the fields agree with each other. That order is needed, because the later stages read
 * values whose types the earlier ones have established. A failure throws with a message for its
 * stage; a claim that passes is returned as the same object, not a copy.
 */
import { isOpaqueId } from '../lib/opaqueId';
import { isRecord } from '../lib/record';
import { only, orNull } from '../lib/shape';
import { isPositiveAtomic } from './atomic';
import { isWhole } from './history/checks';

const LIFECYCLE = ['reserved', 'preparing', 'prepared', 'not_sent'] as const;
/** What each phase of the dispatch is called; before it the claim's own life says it. */
const DISPATCHED = [null, 'uncertain', 'pending', 'paid'] as const;
/**
 * The largest signed 32-bit integer, which bounds lifecycleRevision from above.
 */
const MOST_REVISIONS = 2_147_483_647;

type DispatchPhase = 0 | 1 | 2 | 3;

/** A cash-out of rewards, as the server lets its owner see it. */
export type RewardPublicClaim = {
  version: 1;
  claimId: string;
  userId: string;
  requestKey: string;
  offerId: string;
  amountAtomic: string;
  receiveAtomic: string;
  feeAtomic: '0';
  recipient: string;
  bindingFingerprint: string;
  profileId: string;
  profileHash: string;
  lifecycleState: (typeof LIFECYCLE)[number];
  dispatchState: (typeof DISPATCHED)[number];
  status: RewardPublicClaim['lifecycleState'] | 'uncertain' | 'pending' | 'paid';
  publicVersion: { lifecycleRevision: number; dispatchPhase: DispatchPhase };
  reasonCode: string | null;
  signature: string | null;
  createdAt: string;
  updatedAt: string;
};

/**
 * The type test comes first because RegExp.test turns its argument into text, so null would be
 * tried as "null".
 */
const matches = (form: RegExp) => (value: unknown) => typeof value === 'string' && form.test(value);
/**
 * The pattern asks for a full date followed by T, since Date.parse alone also takes looser text
 * such as a bare year.
 */
const isTime = (value: unknown) =>
  typeof value === 'string' && /^\d{4}-\d\d-\d\dT/.test(value) && !Number.isNaN(Date.parse(value));
export const isRewardId = matches(
  /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/,
);

/**
 * The Record type makes the compiler demand a check for each field of the claim. hasForm walks
 * this same table and counts its entries, so a field added to the type changes which responses are
 * accepted.
 */
const FIELDS: Record<keyof RewardPublicClaim, (value: unknown) => boolean> = {
  version: only(1),
  claimId: isRewardId,
  userId: isOpaqueId,
  requestKey: isOpaqueId,
  offerId: isOpaqueId,
  amountAtomic: isPositiveAtomic,
  receiveAtomic: isPositiveAtomic,
  feeAtomic: only('0'),
  recipient: matches(/^[1-9A-HJ-NP-Za-km-z]{32,44}$/),
  bindingFingerprint: isOpaqueId,
  profileId: isOpaqueId,
  profileHash: isOpaqueId,
  lifecycleState: only(...LIFECYCLE),
  dispatchState: only(...DISPATCHED),
  status: only(...LIFECYCLE, ...DISPATCHED.slice(1)),
  // Has a check and a refusal of its own.
  publicVersion: () => true,
  reasonCode: orNull(isOpaqueId),
  signature: orNull(matches(/^[1-9A-HJ-NP-Za-km-z]{64,88}$/)),
  createdAt: isTime,
  updatedAt: isTime,
};

/**
 * Equal key counts plus an own key for each entry of FIELDS rule out extra keys as well as missing
 * ones. The received amount must equal the claimed one, which fits the fixed fee of "0".
 */
function hasForm(claim: unknown): claim is RewardPublicClaim {
  if (!isRecord(claim)) return false;
  const fields = Object.entries(FIELDS);
  return (
    Object.keys(claim).length === fields.length &&
    fields.every(([name, fits]) => Object.hasOwn(claim, name) && fits(claim[name])) &&
    claim.receiveAtomic === claim.amountAtomic
  );
}

function isVersion(version: unknown): boolean {
  if (!isRecord(version)) return false;
  const { lifecycleRevision, dispatchPhase } = version;
  return isWhole(lifecycleRevision, 1, MOST_REVISIONS) && isWhole(dispatchPhase, 0, 3);
}

/**
 * The phase picks the expected dispatch state, and at phase 0 that is null, so status must repeat
 * lifecycleState. Phase 2, for example, needs "pending" in both dispatchState and status, and a
 * signature. Phase 1 needs "uncertain" in both, no signature and the one reason code.
 */
function isConsistent(claim: RewardPublicClaim): boolean {
  const { dispatchPhase } = claim.publicVersion;
  const state = DISPATCHED[dispatchPhase];
  return (
    claim.dispatchState === state &&
    claim.status === (state ?? claim.lifecycleState) &&
    (claim.signature !== null) === dispatchPhase >= 2 &&
    (dispatchPhase !== 1 || claim.reasonCode === 'REWARD_PAYOUT_DISPATCH_UNCERTAIN')
  );
}

export function validateRewardPublicClaim(claim: unknown, userId: string): RewardPublicClaim {
  if (!hasForm(claim) || claim.userId !== userId) {
    throw new Error('Reward payout response is invalid.');
  }
  // hasForm lets publicVersion through unchecked, so this must run before isConsistent uses the
  // phase as an index.
  if (!isVersion(claim.publicVersion)) throw new Error('Reward payout version is invalid.');
  if (!isConsistent(claim)) throw new Error('Reward payout response is inconsistent.');
  return claim;
}
