/*
 * Pays out won positions on request. A claim is stored under its idempotency key as an open
 * operation with one unpaid leg per outcome, and money moves later, when `finishClaim` ends it.
 * Sending and resolving share the key and the request, so whichever comes first settles what the
 * other one gets to see. The wallet's positions are the common state: they are checked when a
 * claim is made and emptied when it is paid.
 */
import type { FastifyInstance } from 'fastify';
import { bodyOf } from '../access';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { parseVenueOutcomeId, venueOutcomeId } from '../venueOutcome';
import { newHash } from './amounts';
import { keyOf, once } from './keys';
import { markResults } from './results';
import {
  findOperation,
  isOpen,
  notSent,
  operationBase,
  operationRecord,
  operationsOf,
  refuseWhileMoneyIsOpen,
  sameOutcome,
  tradingWallet,
} from './wallet';
import type { Claim, OperationResult, Position, Wallet } from './world';

export function claimEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.post('/api/agg/redemptions', (request) => {
    const wallet = tradingWallet(sandbox, request);
    const key = keyOf(request);
    const { venueMarketOutcomeIds: asked } = bodyOf(request);
    // The function runs for a new key; a repeat gets the stored claim without being checked again.
    // That matters after the payout, when the same checks would refuse it. The ids asked for
    // belong to the request, so other ids under the same key are a conflict.
    const claim = once<Claim>(sandbox, wallet, key, ['redemption', asked], () => {
      const outcomeIds = outcomesAsked(asked);
      refuseWhileMoneyIsOpen(wallet);
      // Has to come before the check below, which reads the results written on the positions.
      markResults(sandbox, wallet);
      for (const id of outcomeIds) refuseUnpayable(wallet, id);
      return newClaim(sandbox, wallet, key, outcomeIds);
    });
    return { redemption: claimRecord(claim) };
  });

  app.post('/api/agg/redemption-intents/resolve', (request) => {
    const wallet = tradingWallet(sandbox, request);
    const key = keyOf(request);
    const { venueMarketOutcomeIds: asked } = bodyOf(request);
    // A key not seen before is stored as a claim that was not sent, so a send that arrives late
    // finds it closed. `notSent` is spread last to override the open state that `newClaim` gives.
    const claim = once<Claim>(sandbox, wallet, key, ['redemption', asked], () => ({
      ...newClaim(sandbox, wallet, key, outcomesAsked(asked)),
      ...notSent,
    }));
    return { redemption: claimRecord(claim) };
  });

  app.get('/api/agg/redemptions', (request) => {
    const wallet = tradingWallet(sandbox, request);
    return {
      userId: wallet.userId,
      redemptions: operationsOf(wallet, 'redemption').map(claimRecord).reverse(),
    };
  });

  app.get<{ Params: { id: string } }>('/api/agg/redemptions/:id', (request) => {
    const wallet = tradingWallet(sandbox, request);
    return { redemption: claimRecord(findOperation(wallet, 'redemption', request.params.id)) };
  });
}

/**
 * Accepts 1 to 20 different strings and nothing else. Comparing with the length given catches both
 * repeats and values that aren't strings: ['a', 'a'] and ['a', 5] each have one distinct id but a
 * length of 2.
 */
function outcomesAsked(given: unknown): string[] {
  const outcomeIds = Array.isArray(given) ? given.filter((id) => typeof id === 'string') : [];
  const distinct = new Set(outcomeIds).size;
  if (distinct === 0 || distinct > 20 || !Array.isArray(given) || distinct !== given.length) {
    throw new Refusal(400, 'VALIDATION_FAILED');
  }
  return outcomeIds;
}

const positionFor = (wallet: Wallet, outcomeId: string): Position | undefined =>
  wallet.positions.find((one) => venueOutcomeId(one) === outcomeId);

function refuseUnpayable(wallet: Wallet, outcomeId: string) {
  const position = positionFor(wallet, outcomeId);
  // Asked first because a paid position has no shares left and would otherwise be called
  // ineligible.
  if (position?.claimed) throw new Refusal(409, 'AGG_REDEMPTION_ALREADY_PAID');
  if (position?.result !== 'won' || position.shares === 0) {
    throw new Refusal(409, 'AGG_REDEMPTION_INELIGIBLE');
  }
  // Shares in an open order could still be sold, and paying them out too would count them twice.
  const trading = operationsOf(wallet, 'order').some(
    (order) => isOpen(order) && order.quote && sameOutcome(order.quote, position),
  );
  if (trading) throw new Refusal(409, 'AGG_OPERATION_PENDING');
}

const newClaim = (sandbox: Sandbox, wallet: Wallet, key: string, outcomeIds: string[]): Claim => ({
  kind: 'redemption',
  ...operationBase(sandbox, wallet, key),
  outcomeIds,
  legs: outcomeIds.map((outcomeId) => ({
    outcomeId,
    venue: parseVenueOutcomeId(outcomeId)?.venue ?? '',
    paid: 0,
    txHash: null,
  })),
});

/** Pays a claim out: a partial one pays every outcome but the last. */
export function finishClaim(
  sandbox: Sandbox,
  wallet: Wallet,
  claim: Claim,
  result: OperationResult,
): void {
  // With a single leg, leaving out the last would pay nothing.
  if (result === 'partial' && claim.legs.length < 2) throw new Refusal(409, 'ONE_OUTCOME_ONLY');
  const paidLegs =
    result === 'completed' ? claim.legs : result === 'partial' ? claim.legs.slice(0, -1) : [];
  for (const leg of paidLegs) {
    const position = positionFor(wallet, leg.outcomeId);
    // Another claim may have paid this position since this one was made; its leg then stays at 0.
    if (!position || position.claimed) continue;
    // A won share pays one dollar and both are counted in millionths, so shares serve as dollars:
    // 40 shares that cost 12 gain 28.
    const gain = position.shares - position.cost;
    // Copies the shares to the leg before the position is emptied below.
    Object.assign(leg, { paid: position.shares, txHash: newHash() });
    wallet.cash += position.shares;
    // The gain is dated to the result, not to the claim, so claiming late doesn't move profit into
    // a later period.
    wallet.gains.push({ at: position.resultAt ?? sandbox.now(), amount: gain });
    Object.assign(position, {
      shares: 0,
      cost: 0,
      claimed: true,
      realized: position.realized + gain,
    });
  }
  Object.assign(claim, { state: 'terminal', result, updatedAt: sandbox.now() });
}

function claimRecord(claim: Claim) {
  const { result } = claim;
  const paid = claim.legs.reduce((sum, leg) => sum + leg.paid, 0);
  return {
    ...operationRecord(claim),
    request: {
      kind: 'redemption',
      requestedOutcomeIds: claim.outcomeIds,
      legs: claim.outcomeIds.map((venueMarketOutcomeId) => ({ venueMarketOutcomeId })),
    },
    snapshot: {
      status: result === 'completed' ? 'confirmed' : (result ?? 'pending'),
      ...(paid > 0 && { totalPayoutRaw: String(paid) }),
      legs: claim.legs.map((leg) => ({
        venueMarketOutcomeId: leg.outcomeId,
        venue: leg.venue,
        status: leg.paid > 0 ? 'confirmed' : isOpen(claim) ? 'pending' : 'failed',
        ...(leg.txHash && { txHash: leg.txHash }),
      })),
      ...claim.extra,
    },
  };
}
