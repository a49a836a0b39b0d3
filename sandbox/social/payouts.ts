/*
 * Pays out rewards in steps: the caller asks for an offer, claims it under a request key, and the
 * claim then moves from reserved to pending to paid without further calls. Resolving instead
 * records the offer as not_sent, which ends it. Claims and resolutions both pass through claimOnce
 * and are kept in the account's payouts, the list that later checks and the history routes read.
 * Cash reaches the wallet only at the step to paid.
 */
import { createHash, randomBytes, randomUUID } from 'node:crypto';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { bodyOf, callerOf, limitOf, textOf } from '../access';
import { accountById } from '../accounts/accounts';
import type { Account } from '../accounts/world';
import { isoTime, micros } from '../money/amounts';
import { hasEnded } from '../money/ending';
import { keyOf } from '../money/keys';
import { tradingWallet, walletFor } from '../money/wallet';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { notFound } from './input';
import { rewardAccount, rewardsLeft } from './rewards';
import type { Payout } from './world';

const OFFER_LIFE_MS = 120_000;
const SENT_AFTER_MS = 1000;
const PAID_AFTER_MS = 4000;
const LEAST = micros(0.01);
const BASE58 = '123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz';

export function payoutEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  sandbox.every(250, () => movePayoutsOn(sandbox));
  // The timer alone could leave a payout up to a tick behind, so stages are also brought up to
  // date before a request is handled.
  app.addHook('preHandler', async () => movePayoutsOn(sandbox));

  app.post('/api/users/:userId/rewards/payout-admission/offers', (request) => {
    const { userId, wallets } = callerOf(request);
    tradingWallet(sandbox, request);
    const account = rewardAccount(sandbox, userId);
    refuseWhileOneIsOpen(account.payouts);
    const amount = rewardsLeft(sandbox, userId);
    if (amount < LEAST) throw new Refusal(409, 'REWARD_PAYOUT_NOTHING_TO_PAY');
    // An offer sets nothing aside. It only fixes an amount and a deadline, and both are checked
    // when it is claimed.
    const offer = { id: randomUUID(), amount, expiresAtMs: sandbox.now() + OFFER_LIFE_MS };
    // The newest 100 offers are kept. Claiming one that has dropped out gives a 404.
    account.offers = [...account.offers.slice(-99), offer];
    sandbox.changed();
    return {
      version: 2,
      offerId: offer.id,
      userId,
      amountAtomic: String(amount),
      receiveAtomic: String(amount),
      feeAtomic: '0',
      recipient: wallets.solana,
      expiresAt: isoTime(offer.expiresAtMs),
    };
  });

  // Both paths make the same claim with the same checks, so a key used on one is recognised on the
  // other.
  for (const path of ['payout-admission', 'payouts']) {
    app.post(`/api/users/:userId/rewards/${path}`, (request) =>
      claimOnce(sandbox, request, (account, offerId) => {
        const { offers, payouts } = rewardAccount(sandbox, account.userId);
        refuseWhileOneIsOpen(payouts);
        const offer = offers.find(({ id }) => id === offerId);
        if (!offer) throw notFound();
        // The same key was already dealt with in claimOnce, so a match here means that the offer
        // was used under a different key.
        if (payouts.some((payout) => payout.offerId === offerId)) throw conflict();
        if (offer.expiresAtMs <= sandbox.now()) throw new Refusal(409, 'REWARD_OFFER_EXPIRED');
        // What is left is worked out again, since it may have shrunk after the offer was made. If
        // it has grown, the claim still pays the offered amount.
        if (offer.amount > rewardsLeft(sandbox, account.userId)) {
          throw new Refusal(409, 'REWARD_OFFER_CHANGED');
        }
        return 'reserved';
      }),
    );
  }

  // Closes an offer without the checks of a claim, so an expired one can be closed too. A later
  // claim with the same key gets the not_sent record back, and one with another key meets a
  // conflict.
  app.post('/api/users/:userId/rewards/payout-intents/resolve', (request) =>
    claimOnce(sandbox, request, () => 'not_sent'),
  );

  app.get<{ Querystring: { limit?: string; cursor?: string } }>(
    '/api/users/:userId/rewards/payouts',
    (request) => {
      const account = callerOf(request);
      const { payouts } = rewardAccount(sandbox, account.userId);
      const limit = limitOf(request.query.limit, 100);
      // The cursor is a position counted from the newest payout; a missing or non-numeric one
      // starts at 0. With 250 payouts and a limit of 100, the cursors handed out are 100, then
      // 200, then null.
      const from = Number(request.query.cursor ?? 0) || 0;
      // Searched in the whole list, so the open claim is reported even when it is not on the
      // requested page.
      const active = payouts.find(isActive);
      return {
        userId: account.userId,
        version: 1,
        claims: payouts
          .toReversed()
          .slice(from, from + limit)
          .map((payout) => claimRecord(account, payout)),
        nextCursor: from + limit < payouts.length ? String(from + limit) : null,
        activeClaim: active ? claimRecord(account, active) : null,
      };
    },
  );

  app.get<{ Params: { claimId: string } }>(
    '/api/users/:userId/rewards/payouts/:claimId',
    (request) => {
      const account = callerOf(request);
      const { payouts } = rewardAccount(sandbox, account.userId);
      const payout = payouts.find(({ id }) => id === request.params.claimId);
      if (!payout) throw notFound();
      return claimRecord(account, payout);
    },
  );
}

/** The key is looked up before anything else is judged: one key, one cash-out, whatever it became. */
function claimOnce(
  sandbox: Sandbox,
  request: FastifyRequest,
  judge: (account: Account, offerId: string) => Payout['stage'],
) {
  const account = callerOf(request);
  const key = keyOf(request);
  const offerId = textOf(bodyOf(request).offerId) ?? '';
  const { offers, payouts } = rewardAccount(sandbox, account.userId);
  // A repeated request gets the payout it made before, in its present stage, even if the offer has
  // expired since. Nothing is awaited between this lookup and the push below, so two requests with
  // one key cannot both add a payout.
  const made = payouts.find((payout) => payout.key === key);
  if (made) {
    if (made.offerId !== offerId) throw conflict();
    return claimRecord(account, made);
  }
  // The judge either names the first stage or throws, and a throw leaves nothing stored, so the
  // same key can be tried again.
  const stage = judge(account, offerId);
  // An offer that nobody made can never be paid, so there is nothing to close.
  const offer = offers.find(({ id }) => id === offerId);
  if (!offer) throw notFound();
  const now = sandbox.now();
  const payout: Payout = {
    id: randomUUID(),
    offerId,
    key,
    amount: offer.amount,
    createdAtMs: now,
    updatedAtMs: now,
    stage,
    signature: null,
  };
  payouts.push(payout);
  sandbox.changed();
  return claimRecord(account, payout);
}

const conflict = () => new Refusal(409, 'REWARD_PAYOUT_CONFLICT');

/**
 * The stages not_sent and paid are final: a payout in one of them no longer blocks a new offer or
 * claim, and movePayoutsOn passes it over.
 */
export const isActive = ({ stage }: Payout): boolean => stage === 'reserved' || stage === 'pending';

function refuseWhileOneIsOpen(payouts: Payout[]) {
  if (payouts.some(isActive)) throw new Refusal(409, 'REWARD_PAYOUT_PENDING');
}

/** Cash-outs are sent and paid by themselves, unless operations wait to be told. */
function movePayoutsOn(sandbox: Sandbox) {
  const { social } = sandbox.world;
  const now = sandbox.now();
  for (const [userId, { payouts }] of Object.entries(social.rewards)) {
    for (const payout of payouts.filter(isActive)) {
      // Both waits count from the creation of the payout, and the stage is read again below. A
      // pass that comes late can therefore carry a payout from reserved to paid at once, with the
      // signature set on the way.
      if (payout.stage === 'reserved' && hasEnded(sandbox, payout.createdAtMs, SENT_AFTER_MS)) {
        Object.assign(payout, { stage: 'pending', signature: newSignature(), updatedAtMs: now });
        sandbox.changed();
      }
      const isPaid = hasEnded(sandbox, payout.createdAtMs, PAID_AFTER_MS);
      // While the account cannot be found the payout stays pending. The stage and the cash change
      // together, and paid payouts are not picked up again, so the amount is credited once.
      if (payout.stage === 'pending' && isPaid && accountById(sandbox, userId)) {
        Object.assign(payout, { stage: 'paid', updatedAtMs: now });
        walletFor(sandbox, userId).cash += payout.amount;
        sandbox.changed();
      }
    }
  }
}

/**
 * Makes up 87 characters, each chosen by a random byte's remainder by 58: byte 60 leaves 2 and
 * gives the character 3.
 */
const newSignature = (): string =>
  [...randomBytes(87)].map((byte) => BASE58[byte % BASE58.length]).join('');

const PHASES = { reserved: 0, not_sent: 0, pending: 2, paid: 3 };

/**
 * Spreads the one stored stage over several fields. A pending payout reads as lifecycleState
 * prepared, dispatchState pending, revision 3 and phase 2; a not_sent one has not_sent as its
 * lifecycleState, a null dispatchState, revision 2 and phase 0.
 */
function claimRecord({ userId, wallets }: Account, payout: Payout) {
  const { stage } = payout;
  const profileHash = createHash('sha256').update(userId).digest('hex');
  const dispatchPhase = PHASES[stage];
  return {
    version: 1,
    claimId: payout.id,
    userId,
    requestKey: payout.key,
    offerId: payout.offerId,
    amountAtomic: String(payout.amount),
    receiveAtomic: String(payout.amount),
    feeAtomic: '0',
    recipient: wallets.solana,
    bindingFingerprint: createHash('sha256').update(wallets.solana).digest('hex'),
    profileId: 'reward-payout-v1',
    profileHash,
    lifecycleState: dispatchPhase === 0 ? stage : 'prepared',
    dispatchState: dispatchPhase === 0 ? null : stage,
    status: stage,
    publicVersion: {
      lifecycleRevision: stage === 'reserved' ? 1 : stage === 'not_sent' ? 2 : 3,
      dispatchPhase,
    },
    reasonCode: null,
    signature: payout.signature,
    createdAt: isoTime(payout.createdAtMs),
    updatedAt: isoTime(payout.updatedAtMs),
  };
}
