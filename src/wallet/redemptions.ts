/*
 * Claims payouts so that a request whose answer was lost can be found again: the claim is saved
 * before it is sent, and later resolved by its key or by the id of its row. Submitting and
 * resolving share one flight per user, which a second caller joins, waits out or is refused by.
 * Replies for the saved claim end in accept, which checks them, updates the record and announces
 * or follows the result. Errors marked redemptionNotSent tell the caller that this claim didn't go
 * out.
 */
import { fieldsOf, isRecord } from '../lib/record';
import { isOperationPending } from '../money/operationState';
import {
  type AggRedemption,
  isPendingRedemption,
  type PendingRedemption,
  REDEMPTION_OTHER_CLAIM_MESSAGE,
  REDEMPTION_PAUSED_MESSAGE,
  redemptionMatches,
  redemptionOutcome,
  redemptionRefusalCopy,
  sameOutcomes,
} from '../money/redemptions';
import { secureStore } from '../platform/secureStore';
import { getMe } from '../server/endpoints/accounts';
import {
  createAggRedemption,
  getAggRedemption,
  resolveAggRedemptionIntent,
} from '../server/endpoints/trading';
import { lookout } from './lookout';
import { always, createOwnerProof, type GetMe, type LastCheck, type Live } from './owner';
import { createSavedRecords, inWords, type SecretStorage } from './savedRecords';
import { type MoneyEnd, moneySettled } from './tradingAccount';

type Submission = (
  outcomeIds: string[],
  idempotencyKey: string,
  check: LastCheck,
) => Promise<unknown>;

type Setup = {
  storage: SecretStorage;
  getMe: GetMe;
  createAggRedemption: Submission;
  resolveAggRedemptionIntent: Submission;
  getAggRedemption: (id: string, check?: LastCheck) => Promise<unknown>;
  moneySettled: (end: MoneyEnd) => void;
  follow: typeof lookout.follow;
};

/**
 * outcomes is known before row, so a second claim can be compared without waiting for the server.
 * It is null if no saved claim could be read.
 */
type Flight = { outcomes: Promise<string[] | null>; row: Promise<AggRedemption> };

export function createRedemptions(setup: Setup) {
  const saved = createSavedRecords({
    storage: inWords(setup.storage),
    prefix: 'murn.agg.redemption.',
    isValid: isPendingRedemption,
    recoveryMessage: 'Your saved payout needs recovery. Check Activity before claiming again.',
  });
  const proveOwner = createOwnerProof(
    setup.getMe,
    'Sign in to the account that requested this payout.',
  );
  const flights = new Map<string, Flight>();

  async function accept(claim: PendingRedemption, reply: unknown): Promise<AggRedemption> {
    const row = rowOf(reply);
    // Comes before anything is written, so a row of another claim leaves the saved one as it was.
    if (!redemptionMatches(row, claim)) {
      throw new Error('Payout identity could not be verified. Your saved request has been kept.');
    }
    const isOver = redemptionOutcome(row) !== 'pending';
    // With the row's id saved, a later resume can fetch the row itself. This step comes before the
    // announcements, so a failure here announces nothing.
    await saved.settle({ ...claim, redemptionId: row.id }, isOver);
    const what: MoneyEnd = `claim:${row.id}`;
    if (isOver) setup.moneySettled(what);
    else {
      // From now on the position is no longer offered for a payout.
      if (claim.redemptionId === undefined) setup.moneySettled(`${what}:taken`);
      // What is saved is left to the screen that may show it.
      setup.follow(what, async () => {
        const next = rowOf(await setup.getAggRedemption(row.id));
        // A row that doesn't match counts as pending: it must not end the claim.
        const isPending = !redemptionMatches(next, claim) || redemptionOutcome(next) === 'pending';
        if (!isPending) setup.moneySettled(what);
        return !isPending;
      });
    }
    return row;
  }

  async function settle(claim: PendingRedemption, live: Live): Promise<AggRedemption> {
    const check = await proveOwner(claim.userId, live);
    const { venueMarketOutcomeIds, idempotencyKey } = claim;
    return accept(
      claim,
      await setup.resolveAggRedemptionIntent(venueMarketOutcomeIds, idempotencyKey, check),
    );
  }

  async function resume(claim: PendingRedemption, live: Live): Promise<AggRedemption> {
    // Without a row id the claim's outcomes and key are all there is to ask with.
    if (claim.redemptionId === undefined) return settle(claim, live);
    const check = await proveOwner(claim.userId, live);
    return accept(claim, await setup.getAggRedemption(claim.redemptionId, check));
  }

  /** A refusal is final only once the server says that nothing was sent under this key. */
  async function refused(claim: PendingRedemption, error: unknown, live: Live) {
    const message = isOperationPending(error)
      ? REDEMPTION_PAUSED_MESSAGE
      : redemptionRefusalCopy(error)?.message;
    // An error that is no known refusal is thrown on at once, and the saved claim stays for a
    // later check.
    if (message === undefined) throw error;
    const { status, code } = fieldsOf(error);
    // If the server can't be asked, row is null and the first error is thrown, since it is then
    // unknown whether anything was sent.
    const row = await settle(claim, live).catch(() => null);
    const outcome = row ? redemptionOutcome(row) : 'pending';
    if (outcome === 'not_sent') throw notSent(message, { status, code });
    if (row === null || outcome === 'pending') throw error;
    // The request was refused, but its key turns out to have a final result, so the caller gets
    // that row and no error.
    return row;
  }

  async function submit(claim: PendingRedemption, live: Live): Promise<AggRedemption> {
    await proveOwner(claim.userId, live);
    const earlier = await beforeSend(saved.read(claim.userId));
    // An earlier claim for the same outcomes is carried on under its own key, and the new key is
    // dropped; sending both could claim twice.
    if (earlier) {
      if (!sameOutcomes(earlier.venueMarketOutcomeIds, claim.venueMarketOutcomeIds))
        throw otherClaim();
      return resume(earlier, live);
    }
    // Must come before the request. If the app stops right after sending, the key is still on the
    // device.
    await beforeSend(saved.save(claim));
    // Proven a second time because reading and saving took a while; the check from this proof goes
    // with the request.
    const check = await proveOwner(claim.userId, live);
    const { venueMarketOutcomeIds, idempotencyKey } = claim;
    let reply: unknown;
    try {
      // Just this call is guarded. An error from accept isn't a refusal and passes straight to the
      // caller.
      reply = await setup.createAggRedemption(venueMarketOutcomeIds, idempotencyKey, check);
    } catch (error) {
      return refused(claim, error, live);
    }
    return accept(claim, reply);
  }

  // The flight is in the map before this returns, so a call right after it finds it. The entry is
  // deleted when the run ends, also by an error, and before those who await row go on.
  function start(userId: string, outcomes: Flight['outcomes'], run: () => Promise<AggRedemption>) {
    const row = run().finally(() => flights.delete(userId));
    flights.set(userId, { outcomes, row });
    return row;
  }

  async function submitRedemption(
    claim: PendingRedemption,
    live: Live = always,
  ): Promise<AggRedemption> {
    if (!isPendingRedemption(claim, claim.userId)) throw new Error('Payout request is invalid.');
    const running = flights.get(claim.userId);
    if (!running) {
      const outcomes = Promise.resolve(claim.venueMarketOutcomeIds);
      return start(claim.userId, outcomes, () => submit(claim, live));
    }
    const outcomes = await running.outcomes;
    // The running flight is a check with no claim to compare. Its end is awaited, its error left
    // to its own caller, and then everything is looked at afresh, as another claim may have
    // started meanwhile.
    if (!outcomes) {
      await running.row.catch(() => {});
      return submitRedemption(claim, live);
    }
    if (!sameOutcomes(outcomes, claim.venueMarketOutcomeIds)) throw otherClaim();
    return running.row;
  }

  async function resolvePendingRedemption(
    userId: string,
    live: Live = always,
  ): Promise<AggRedemption> {
    const running = flights.get(userId);
    // Joins whatever runs for this user, a submission included; the live passed here then plays no
    // part.
    if (running) return running.row;
    const reading = saved.read(userId);
    // A failed read becomes null here so that outcomes doesn't reject. The error itself still
    // surfaces through the run below, which awaits the same read.
    const outcomes = reading.then(
      (claim) => claim?.venueMarketOutcomeIds ?? null,
      () => null,
    );
    return start(userId, outcomes, async () => {
      const claim = await reading;
      if (!claim) throw new Error('No saved payout request.');
      return resume(claim, live);
    });
  }

  async function readRedemption(
    userId: string,
    id: string,
    live: Live = always,
  ): Promise<AggRedemption> {
    const check = await proveOwner(userId, live);
    const reply = await setup.getAggRedemption(id, check);
    const row = rowOf(reply);
    if (!isOwnRow(row, userId, id)) throw new Error('Payout identity could not be verified.');
    // A saved record that can't be read doesn't spoil the answer about this row.
    const claim = await saved.read(userId).catch(() => null);
    // The row of the saved claim also updates that record; another row is simply returned.
    return claim?.redemptionId === id ? accept(claim, reply) : row;
  }

  return {
    readPendingRedemption: saved.read,
    submitRedemption,
    resolvePendingRedemption,
    readRedemption,
  };
}

const rowOf = (reply: unknown): unknown => (isRecord(reply) ? reply.redemption : undefined);

const isOwnRow = (row: unknown, userId: string, id: string): row is AggRedemption =>
  isRecord(row) && row.userId === userId && row.id === id && row.kind === 'redemption';

const notSent = (message: string, fields: { status?: unknown; code?: unknown }): Error =>
  Object.assign(new Error(message), fields, { redemptionNotSent: true });

/** What fails before the claim leaves says so in its own words. */
const beforeSend = <T>(step: Promise<T>): Promise<T> =>
  step.catch((error: object) => {
    // The error keeps its own message and code, and gains the mark.
    throw Object.assign(error, { redemptionNotSent: true });
  });

const otherClaim = (): Error =>
  notSent(REDEMPTION_OTHER_CLAIM_MESSAGE, { code: 'MURN_OTHER_CLAIM_OPEN' });

export const { readPendingRedemption, submitRedemption, resolvePendingRedemption, readRedemption } =
  createRedemptions({
    storage: secureStore,
    getMe,
    createAggRedemption,
    resolveAggRedemptionIntent,
    getAggRedemption,
    moneySettled,
    follow: lookout.follow,
  });
