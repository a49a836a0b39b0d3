/*
 * Reads rewards and starts or settles their payouts. Payout calls that name an offer, claim or key
 * first pass their ids through checkInput, and those that create or resolve a payout send their
 * request key through movingMoney. The caller gets an offer, then uses its id with a request key
 * of its own; nothing is stored here between the two.
 */
import { isOpaqueId } from '../../lib/opaqueId';
import { asSent } from '../../lib/reader';
import { isRewardId } from '../../money/rewardClaim';
import { ApiError } from '../apiError';
import { get, movingMoney, post } from '../calls';
import { path } from '../path';
import type { RequestOptions } from '../request';

type PageOptions = RequestOptions & { limit?: number; cursor?: string | null };

/**
 * Throws before any request is built. The functions calling it aren't async, so a bad id throws at
 * the call itself and not through the returned promise. An omitted rewardIds list passes.
 */
function checkInput(keys: unknown[], rewardIds: unknown[] = []): void {
  if (keys.every(isOpaqueId) && rewardIds.every(isRewardId)) return;
  throw new ApiError(400, 'REWARD_INVALID_INPUT', 'Reward payout input is invalid.');
}

export const getRewards = (userId: string, { limit, ...options }: PageOptions = {}) =>
  get(path`/api/users/${userId}/rewards${{ limit }}`, asSent, options);
export const getRewardPayoutHistory = (
  userId: string,
  { limit = 100, cursor, ...options }: PageOptions = {},
) =>
  get(path`/api/users/${userId}/rewards/payouts${{ version: 1, limit, cursor }}`, asSent, options);

export function getRewardPayout(userId: string, claimId: string) {
  checkInput([userId], [claimId]);
  return get(path`/api/users/${userId}/rewards/payouts/${claimId}${{ version: 1 }}`, asSent);
}

export function getRewardPayoutOffer(userId: string) {
  checkInput([userId]);
  return post(path`/api/users/${userId}/rewards/payout-admission/offers`, asSent, { version: 2 });
}

/**
 * Differs from createRewardPayout in its address, its version number and the beforeDispatch hook,
 * which is handed to movingMoney along with the key.
 */
export function createRewardPayoutV2(
  userId: string,
  offerId: string,
  requestKey: string,
  beforeDispatch?: () => void,
) {
  checkInput([userId, requestKey], [offerId]);
  return post(
    path`/api/users/${userId}/rewards/payout-admission`,
    asSent,
    { version: 2, offerId },
    movingMoney(requestKey, { beforeDispatch }),
  );
}

export function createRewardPayout(userId: string, offerId: string, requestKey: string) {
  checkInput([userId, requestKey], [offerId]);
  return post(
    path`/api/users/${userId}/rewards/payouts`,
    asSent,
    { version: 1, offerId },
    movingMoney(requestKey),
  );
}

/**
 * Takes the same offer and request key as createRewardPayout, so a caller must keep both to be
 * able to ask about that payout later.
 */
export function resolveRewardPayoutIntent(userId: string, offerId: string, requestKey: string) {
  checkInput([userId, requestKey], [offerId]);
  return post(
    path`/api/users/${userId}/rewards/payout-intents/resolve`,
    asSent,
    { version: 1, offerId },
    movingMoney(requestKey),
  );
}
