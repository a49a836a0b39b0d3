/*
 * Sends withdrawals and traces them to an outcome, with a saved record to resume from when a reply
 * is lost. A new request is saved under its user before it is sent, and a later submit or recovery
 * picks up that record instead of starting another. Rows that answer for a saved request pass
 * through `accept`, which checks them, settles the record and reports or follows the outcome. The
 * two sources differ when no id is known yet: an agg request is resolved or looked for in the
 * list, while a legacy one is sent again under its old key.
 */
import { isRecord, own } from '../lib/record';
import { keyedFlight } from '../lib/singleFlight';
import { CLOCK_SLACK_MS, timeOf } from '../money/evidence';
import {
  type AggWithdrawal,
  aggRowMatches,
  entryId,
  isPendingEntry,
  isPendingWithdrawal,
  type LegacyWithdrawal,
  legacyRowMatches,
  type PendingAggWithdrawal,
  type PendingLegacyWithdrawal,
  type PendingWithdrawal,
  resolveDue,
  type WithdrawalEntry,
  withdrawalOutcome,
} from '../money/withdrawals';
import { secureStore } from '../platform/secureStore';
import { ApiError } from '../server/apiError';
import { getMe } from '../server/endpoints/accounts';
import {
  createAggWithdrawal,
  createWithdrawal,
  getAggWithdrawal,
  getAggWithdrawals,
  getWithdrawals,
  resolveAggWithdrawalIntent,
} from '../server/endpoints/trading';
import { serverNow } from '../server/serverClock';
import { lookout } from './lookout';
import { always, createOwnerProof, type GetMe, type LastCheck, type Live } from './owner';
import { createSavedRecords, inWords, type SecretStorage } from './savedRecords';
import { type MoneyEnd, moneySettled } from './tradingAccount';

/**
 * Creating and resolving share this shape, since preview id and idempotency key name the same
 * request in both.
 */
type AggSubmission = (
  previewId: string,
  idempotencyKey: string,
  check: LastCheck,
) => Promise<unknown>;

type Setup = {
  storage: SecretStorage;
  /**
   * The device clock. `earlierSend` needs it beside `serverNow` to move a saved device time onto
   * the server's clock.
   */
  now: () => number;
  serverNow: () => number;
  getMe: GetMe;
  createAggWithdrawal: AggSubmission;
  resolveAggWithdrawalIntent: AggSubmission;
  /**
   * The check is optional because the lookout and the history refresh read without an owner proof;
   * they compare the row's user id instead.
   */
  getAggWithdrawal: (id: string, check?: LastCheck) => Promise<unknown>;
  getAggWithdrawals: (check: LastCheck) => Promise<unknown>;
  createWithdrawal: (
    userId: string,
    request: PendingLegacyWithdrawal['request'],
    idempotencyKey: string,
    check: LastCheck,
  ) => Promise<unknown>;
  getWithdrawals: (userId: string, limit: number, check: LastCheck) => Promise<unknown>;
  moneySettled: (end: MoneyEnd) => void;
  follow: typeof lookout.follow;
};

/** The answer about the withdrawal that was saved under this key. */
type Answer = { idempotencyKey: string; entry: WithdrawalEntry };

/**
 * A saved id that isn't among the listed rows makes `resume` report the status as unavailable and
 * keep the record.
 */
const LEGACY_LIST_LIMIT = 100;

/**
 * Code and status must both match an entry. INSUFFICIENT_BALANCE with status 400 counts as a
 * refusal; the same code with status 500 doesn't, and the saved withdrawal stays.
 */
const LEGACY_REFUSALS: Record<string, { status: number; message: string }> = {
  LEGACY_FUNDING_DISABLED: {
    status: 409,
    message: 'Your funding account changed. Refresh your balance before withdrawing.',
  },
  INSUFFICIENT_BALANCE: {
    status: 400,
    message: 'No withdrawal was sent. Check your available balance and try a smaller amount.',
  },
  VALIDATION_FAILED: {
    status: 400,
    message: 'No withdrawal was sent. Check the amount and use a valid external wallet address.',
  },
};

function createWithdrawals(setup: Setup) {
  // Records are read by user id, and `submit` saves a new one only when that read finds none.
  const saved = createSavedRecords({
    storage: inWords(setup.storage),
    prefix: 'murn.withdrawal.',
    isValid: isPendingWithdrawal,
    recoveryMessage: 'Saved withdrawal needs recovery. Check activity before withdrawing again.',
  });
  const proveOwner = createOwnerProof(
    setup.getMe,
    'Return to the account that requested this withdrawal.',
  );
  // Keyed by user id. The answer carries its own idempotency key because the run may be about an
  // earlier withdrawal than the one the caller passed in.
  const oneAtATime = keyedFlight<string, Answer>();

  // Takes a server row as the answer to a saved withdrawal. A row that doesn't match throws before
  // anything is written, so the record stays as it was. The id is stored before the outcome is
  // reported or followed; once a record has an id, `resume` looks the withdrawal up and no longer
  // sends it.
  async function accept(withdrawal: PendingWithdrawal, row: unknown): Promise<WithdrawalEntry> {
    const entry = matchedEntry(withdrawal, row);
    const withdrawalId = entryId(entry);
    const isOver = withdrawalOutcome(entry) !== 'pending';
    await saved.settle({ ...withdrawal, withdrawalId }, isOver);
    const what: MoneyEnd = `withdrawal:${withdrawalId}`;
    if (isOver) setup.moneySettled(what);
    else if (entry.source === 'agg') {
      // What is saved is left to the screen that may show it.
      setup.follow(what, async () => {
        const row = fieldOf(await setup.getAggWithdrawal(withdrawalId), 'withdrawal');
        const isOwn = isOwnAggRow(row, withdrawal.userId, withdrawalId);
        // A row of another user or with another id counts as still pending, so such a reply
        // doesn't report the money as settled. The callback gives true once the withdrawal is
        // over.
        const isPending = !isOwn || withdrawalOutcome({ source: 'agg', row }) === 'pending';
        if (!isPending) setup.moneySettled(what);
        return !isPending;
      });
    }
    return entry;
  }

  async function sendAgg(
    withdrawal: PendingAggWithdrawal,
    check: LastCheck,
  ): Promise<WithdrawalEntry> {
    const { previewId, idempotencyKey } = withdrawal;
    let reply: unknown;
    try {
      reply = await setup.createAggWithdrawal(previewId, idempotencyKey, check);
    } catch (error) {
      // After a timeout or a 503 the server may still have acted, so the caller hears that it is
      // being confirmed. A 400 is passed on, marked as refused. Either way the saved record is
      // left in place here.
      if (!isRefusal(error)) throw confirming();
      throw Object.assign(error, { withdrawalRefused: true });
    }
    return accept(withdrawal, fieldOf(reply, 'withdrawal'));
  }

  /** Deletes a withdrawal that surely wasn't sent; false where that can't be done, or another took its place. */
  async function dropUnsent({ userId, idempotencyKey }: PendingWithdrawal): Promise<boolean> {
    try {
      // The record is read again because it may have changed while the request was under way. It
      // goes only if it still has the same key and no withdrawal id, since an id shows that the
      // server knows this withdrawal.
      const kept = await saved.read(userId);
      if (kept?.idempotencyKey !== idempotencyKey || kept.withdrawalId) return false;
      await saved.remove(userId);
      return true;
    } catch {
      return false;
    }
  }

  async function legacyRows(userId: string, check: LastCheck): Promise<unknown[]> {
    const reply = await setup.getWithdrawals(userId, LEGACY_LIST_LIMIT, check);
    const rows = fieldOf(reply, 'withdrawals');
    // A reply without a list must not pass for an empty one: `earlierSend` would find no row, and
    // `sendLegacy` would then delete the record as unsent.
    if (!Array.isArray(rows)) throw statusUnavailable();
    return rows;
  }

  /** The row of an earlier send that did the work although its reply was lost. */
  async function earlierSend(
    withdrawal: PendingLegacyWithdrawal,
    check: LastCheck,
  ): Promise<unknown> {
    // A failed listing proves nothing about the earlier send. Throwing here keeps `sendLegacy`
    // from reaching `dropUnsent`.
    const rows = await legacyRows(withdrawal.userId, check).catch(() => {
      throw statusUnavailable();
    });
    const { createdAt } = withdrawal;
    // Shifts the saved device time to server time. With the device at 1,000,000 and the server at
    // 1,060,000 the offset is 60,000, so a withdrawal created at 900,000 is looked for from
    // 960,000 on, less the slack.
    const clockOffset = setup.serverNow() - setup.now();
    const since = createdAt + clockOffset - CLOCK_SLACK_MS;
    // Where the times tell nothing, a like row is taken for it: better than sending twice.
    const clockSetBack = createdAt > setup.now();
    // The comparison is negated so that a time that comes out as NaN doesn't rule a row out: NaN
    // is not less than `since`.
    return rows.find(
      (row) =>
        legacyRowMatches(row, withdrawal) && (clockSetBack || !(timeOf(row.createdAt) < since)),
    );
  }

  // `again` marks the resend of a saved withdrawal. Only there can a refusal be the result of an
  // earlier send, for instance when that send already took the balance. A first send skips the
  // search, so that a like withdrawal from before isn't taken for this one.
  async function sendLegacy(
    withdrawal: PendingLegacyWithdrawal,
    check: LastCheck,
    again: boolean,
  ): Promise<WithdrawalEntry> {
    const { userId, request, idempotencyKey } = withdrawal;
    let row: unknown;
    try {
      row = await setup.createWithdrawal(userId, request, idempotencyKey, check);
    } catch (error) {
      if (!isLegacyRefusal(error)) throw error;
      row = again ? await earlierSend(withdrawal, check) : undefined;
      // The user is told that nothing was sent only once the record is gone. If it can't be
      // removed, the plain error goes out, because the next check would send the saved request
      // after all.
      if (!row) throw (await dropUnsent(withdrawal)) ? notSent(error) : error;
    }
    return accept(withdrawal, row);
  }

  /** A saved legacy withdrawal is sent by its next check, so one that never left must not stay. */
  async function sendFirstLegacy(
    withdrawal: PendingLegacyWithdrawal,
    live: Live,
  ): Promise<WithdrawalEntry> {
    // True while the request surely hasn't left: during the owner proof, and again if
    // `beforeDispatch` throws. Once that check has passed it is false, so a later failure such as
    // a timeout keeps the record.
    let heldBack = true;
    try {
      const { beforeDispatch } = await proveOwner(withdrawal.userId, live);
      heldBack = false;
      const check = () => {
        heldBack = true;
        beforeDispatch();
        heldBack = false;
      };
      return await sendLegacy(withdrawal, { beforeDispatch: check }, false);
    } catch (error) {
      if (heldBack) await dropUnsent(withdrawal);
      throw error;
    }
  }

  // Chooses how to trace a saved withdrawal by its source and by whether its id is known. The
  // owner is proved first, and the same check goes along with the requests that follow.
  async function resume(withdrawal: PendingWithdrawal, live: Live): Promise<WithdrawalEntry> {
    const { userId, idempotencyKey, withdrawalId } = withdrawal;
    const check = await proveOwner(userId, live);
    if (withdrawal.source === 'legacy') {
      // Without an id nobody knows whether the first send arrived. The old idempotency key goes
      // along, and `again` lets a refusal be checked against the listed rows.
      if (!withdrawalId) return sendLegacy(withdrawal, check, true);
      const row = (await legacyRows(userId, check)).find(
        (listed) => fieldOf(listed, 'withdrawalId') === withdrawalId,
      );
      if (!row) throw statusUnavailable();
      return accept(withdrawal, row);
    }
    if (withdrawalId) {
      const reply = await setup.getAggWithdrawal(withdrawalId, check);
      return accept(withdrawal, fieldOf(reply, 'withdrawal'));
    }
    const { previewId } = withdrawal;
    if (resolveDue(withdrawal, { deviceNow: setup.now(), serverNow: setup.serverNow() })) {
      const reply = await setup
        .resolveAggWithdrawalIntent(previewId, idempotencyKey, check)
        .catch((error) => {
          // Turned into the same error that `sendAgg` throws for an unclear send, so callers meet
          // one form of it. Other errors pass unchanged.
          throw fieldOf(error, 'code') === 'AGG_WITHDRAWAL_CONFIRMING' ? confirming() : error;
        });
      return accept(withdrawal, fieldOf(reply, 'withdrawal'));
    }
    const rows = fieldOf(await setup.getAggWithdrawals(check), 'withdrawals');
    // A row still in state `created` isn't taken as the answer, even with the right key and
    // preview. With no fitting row, or a reply that holds no list, the withdrawal stays saved and
    // is reported as being confirmed.
    const row = (Array.isArray(rows) ? rows : []).find(
      (listed) =>
        fieldOf(listed, 'idempotencyKey') === idempotencyKey &&
        fieldOf(fieldOf(listed, 'request'), 'previewId') === previewId &&
        fieldOf(listed, 'state') !== 'created',
    );
    if (!row) throw confirming();
    return accept(withdrawal, row);
  }

  async function resumeSaved(withdrawal: PendingWithdrawal, live: Live): Promise<Answer> {
    const { idempotencyKey } = withdrawal;
    return { idempotencyKey, entry: await resume(withdrawal, live) };
  }

  // The order matters: the owner is proved before the store is read, an earlier record is resumed
  // before a new one is saved, and saving comes before sending, so that an interrupted send leaves
  // something to resume.
  async function submit(withdrawal: PendingWithdrawal, live: Live): Promise<Answer> {
    const { userId, idempotencyKey } = withdrawal;
    // A withdrawal that already has an id isn't a new request and must not be sent as one.
    if (!isPendingWithdrawal(withdrawal, userId) || withdrawal.withdrawalId) {
      throw new Error('Check the withdrawal amount and destination.');
    }
    await proveOwner(userId, live);
    // An unreadable record may stand for a withdrawal under way, so nothing new is sent and the
    // error says so.
    const earlier = await saved.read(userId).catch((error) => {
      throw Object.assign(error, { withdrawalNotSent: true });
    });
    if (earlier) return resumeSaved(earlier, live);
    await saved.save(withdrawal);
    // The account may have changed while the store was read and written, so the owner is proved
    // once more before sending. For legacy, `sendFirstLegacy` does this and drops the record if
    // the proof fails.
    const entry =
      withdrawal.source === 'agg'
        ? await sendAgg(withdrawal, await proveOwner(userId, live))
        : await sendFirstLegacy(withdrawal, live);
    return { idempotencyKey, entry };
  }

  /** `onEarlier` hears first that the answer is about one still saved: then this one wasn't sent. */
  async function submitWithdrawal(
    withdrawal: PendingWithdrawal,
    live: Live = always,
    onEarlier?: () => void,
  ): Promise<WithdrawalEntry> {
    const { userId, idempotencyKey } = withdrawal;
    const answer = await oneAtATime(userId, () => submit(withdrawal, live));
    if (answer.idempotencyKey !== idempotencyKey) onEarlier?.();
    return answer.entry;
  }

  async function recoverWithdrawal(userId: string, live: Live = always): Promise<WithdrawalEntry> {
    const answer = await oneAtATime(userId, async () => {
      const withdrawal = await saved.read(userId);
      if (!withdrawal) throw new Error('No saved withdrawal.');
      return resumeSaved(withdrawal, live);
    });
    return answer.entry;
  }

  async function readWithdrawal(
    userId: string,
    id: string,
    source: WithdrawalEntry['source'],
    live: Live = always,
  ): Promise<WithdrawalEntry> {
    const check = await proveOwner(userId, live);
    // A store that can't be read costs only the way through `resume`; the status is then read
    // straight from the server.
    const withdrawal = await saved.read(userId).catch(() => null);
    // Going through `resume` also settles the saved record. For other withdrawals the row is just
    // read, and nothing is stored.
    if (id && withdrawal?.withdrawalId === id) return resume(withdrawal, live);
    if (source === 'agg') {
      const row = fieldOf(await setup.getAggWithdrawal(id, check), 'withdrawal');
      if (isOwnAggRow(row, userId, id)) return { source, row };
      throw new Error('Withdrawal identity could not be verified.');
    }
    const row = (await legacyRows(userId, check)).find((listed): listed is LegacyWithdrawal =>
      isLegacyRow(listed, id),
    );
    if (!row) throw new Error('Withdrawal status unavailable.');
    return { source, row };
  }

  // Legacy and finished entries come back without a request. A failed or foreign reply gives the
  // old entry back, so one bad read doesn't fail the whole history.
  async function refreshEntry(userId: string, entry: WithdrawalEntry): Promise<WithdrawalEntry> {
    if (entry.source !== 'agg' || !isPendingEntry(entry)) return entry;
    const reply = await setup.getAggWithdrawal(entry.row.id).catch(() => null);
    const row = fieldOf(reply, 'withdrawal');
    return isOwnAggRow(row, userId, entry.row.id) ? { source: 'agg', row } : entry;
  }

  return {
    readPendingWithdrawal: saved.read,
    submitWithdrawal,
    recoverWithdrawal,
    readWithdrawal,
    refreshWithdrawalHistory: (userId: string, entries: readonly WithdrawalEntry[]) =>
      Promise.all(entries.map((entry) => refreshEntry(userId, entry))),
  };
}

function matchedEntry(withdrawal: PendingWithdrawal, row: unknown): WithdrawalEntry {
  if (withdrawal.source === 'agg') {
    if (aggRowMatches(row, withdrawal)) return { source: 'agg', row };
  } else if (legacyRowMatches(row, withdrawal)) {
    return { source: 'legacy', row };
  }
  throw new Error('Withdrawal details could not be verified. Your saved request has been kept.');
}

/**
 * Anything `isRecord` turns down reads as undefined, so nested reads of a malformed reply end in
 * the "not found" branches instead of a TypeError.
 */
const fieldOf = (value: unknown, field: string): unknown =>
  isRecord(value) ? value[field] : undefined;

/**
 * Proves only the owner, and the id where one is given; the type claims the other fields without
 * checking them.
 */
export const isOwnAggRow = (row: unknown, userId: string, id?: string): row is AggWithdrawal =>
  isRecord(row) && row.userId === userId && (id === undefined || row.id === id);

const isLegacyRow = (row: unknown, id: string): row is LegacyWithdrawal =>
  fieldOf(row, 'withdrawalId') === id;

/** The server took the request and said no; after anything else the money may be on its way. */
const isRefusal = (error: unknown): error is ApiError =>
  error instanceof ApiError &&
  error.code !== 'REQUEST_TIMEOUT' &&
  error.status !== 0 &&
  error.status < 500;

const isLegacyRefusal = (error: unknown): error is ApiError =>
  error instanceof ApiError && own(LEGACY_REFUSALS, error.code)?.status === error.status;

/**
 * Expects an error that `isLegacyRefusal` has accepted, so the code has its message in the table.
 */
const notSent = ({ code }: ApiError): Error =>
  Object.assign(new Error(LEGACY_REFUSALS[code]?.message), { withdrawalNotSent: true, code });

const confirming = (): Error =>
  Object.assign(new Error('We’re confirming whether this withdrawal was sent.'), {
    withdrawalConfirming: true,
  });

const statusUnavailable = (): Error =>
  new Error('Withdrawal status is unavailable. Your request has been kept.');

export const {
  readPendingWithdrawal,
  submitWithdrawal,
  recoverWithdrawal,
  readWithdrawal,
  refreshWithdrawalHistory,
} = createWithdrawals({
  storage: secureStore,
  // Wrapped so that `Date.now` is looked up at each call and a replaced clock takes effect.
  now: () => Date.now(),
  serverNow,
  getMe,
  createAggWithdrawal,
  resolveAggWithdrawalIntent,
  getAggWithdrawal,
  getAggWithdrawals,
  createWithdrawal,
  getWithdrawals,
  moneySettled,
  follow: lookout.follow,
});
