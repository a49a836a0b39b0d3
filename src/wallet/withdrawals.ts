import { isRecord } from '../lib/record';
import { keyedFlight } from '../lib/singleFlight';
import { CLOCK_SLACK_MS, timeOf } from '../money/evidence';
import { isOpaqueId } from '../money/opaqueId';
import {
  type AggWithdrawal,
  aggRowMatches,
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
import { always, createOwnerProof, type GetMe, type Live } from './owner';
import { createSavedRecords, type SecretStorage } from './savedRecords';

type Setup = {
  storage: SecretStorage;
  now: () => number;
  serverNow: () => number;
  getMe: GetMe;
  createAggWithdrawal: (previewId: string, idempotencyKey: string) => Promise<unknown>;
  resolveAggWithdrawalIntent: (previewId: string, idempotencyKey: string) => Promise<unknown>;
  getAggWithdrawal: (id: string) => Promise<unknown>;
  getAggWithdrawals: () => Promise<unknown>;
  createWithdrawal: (
    userId: string,
    request: PendingLegacyWithdrawal['request'],
    idempotencyKey: string,
  ) => Promise<unknown>;
  getWithdrawals: (userId: string, limit: number) => Promise<unknown>;
};

const LEGACY_LIST_LIMIT = 100;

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

export function createWithdrawals(setup: Setup) {
  const saved = createSavedRecords({
    storage: setup.storage,
    prefix: 'murn.withdrawal.',
    isValid: isPendingWithdrawal,
    recoveryMessage: 'Saved withdrawal needs recovery. Check activity before withdrawing again.',
  });
  const proveOwner = createOwnerProof(
    setup.getMe,
    'Return to the account that requested this withdrawal.',
  );
  const oneAtATime = keyedFlight<string, WithdrawalEntry>();

  async function accept(withdrawal: PendingWithdrawal, row: unknown): Promise<WithdrawalEntry> {
    const entry = matchedEntry(withdrawal, row);
    // A slow reply must not write over a withdrawal that was saved meanwhile.
    const { userId, idempotencyKey } = withdrawal;
    if ((await saved.read(userId))?.idempotencyKey !== idempotencyKey) return entry;
    const withdrawalId = entry.source === 'agg' ? entry.row.id : entry.row.withdrawalId;
    await saved.save({ ...withdrawal, withdrawalId });
    if (withdrawalOutcome(entry) !== 'pending') {
      const kept = await saved.read(userId);
      if (kept?.idempotencyKey === idempotencyKey && kept.withdrawalId === withdrawalId) {
        await saved.remove(userId);
      }
    }
    return entry;
  }

  async function sendAgg(withdrawal: PendingAggWithdrawal): Promise<WithdrawalEntry> {
    let reply: unknown;
    try {
      reply = await setup.createAggWithdrawal(withdrawal.previewId, withdrawal.idempotencyKey);
    } catch (error) {
      if (!(error instanceof ApiError) || error.status === 0 || error.status >= 500) {
        throw confirming();
      }
      throw Object.assign(error, { withdrawalRefused: true });
    }
    return accept(withdrawal, fieldOf(reply, 'withdrawal'));
  }

  const callLegacy = ({ userId, request, idempotencyKey }: PendingLegacyWithdrawal) =>
    setup.createWithdrawal(userId, request, idempotencyKey);

  /** Deletes the withdrawal that the server refused, unless the saved one is not the refused one. */
  async function dropRefused(withdrawal: PendingWithdrawal, error: ApiError): Promise<never> {
    const kept = await saved.read(withdrawal.userId);
    if (kept?.idempotencyKey !== withdrawal.idempotencyKey || kept.withdrawalId) throw error;
    await saved.remove(withdrawal.userId);
    throw Object.assign(new Error(LEGACY_REFUSALS[error.code]?.message), {
      withdrawalNotSent: true,
      code: error.code,
    });
  }

  async function sendLegacy(withdrawal: PendingLegacyWithdrawal): Promise<WithdrawalEntry> {
    let row: unknown;
    try {
      row = await callLegacy(withdrawal);
    } catch (error) {
      if (isLegacyRefusal(error)) return dropRefused(withdrawal, error);
      throw error;
    }
    return accept(withdrawal, row);
  }

  async function legacyRows(userId: string): Promise<unknown[]> {
    const rows = fieldOf(await setup.getWithdrawals(userId, LEGACY_LIST_LIMIT), 'withdrawals');
    if (!Array.isArray(rows)) throw statusUnavailable();
    return rows;
  }

  /** An earlier send may have done the work although its reply was lost and this one is refused. */
  async function resendLegacy(withdrawal: PendingLegacyWithdrawal): Promise<WithdrawalEntry> {
    let row: unknown;
    try {
      row = await callLegacy(withdrawal);
    } catch (error) {
      if (!isLegacyRefusal(error)) throw error;
      const rows = await legacyRows(withdrawal.userId).catch(() => {
        throw statusUnavailable();
      });
      const clockOffset = setup.serverNow() - setup.now();
      const since = withdrawal.createdAt + clockOffset - CLOCK_SLACK_MS;
      const [first] = rows
        .filter((listed): listed is LegacyWithdrawal => legacyRowMatches(listed, withdrawal))
        .filter((listed) => timeOf(listed.createdAt) >= since)
        .sort((a, b) => timeOf(a.createdAt) - timeOf(b.createdAt));
      if (!first) return dropRefused(withdrawal, error);
      row = first;
    }
    return accept(withdrawal, row);
  }

  async function resume(withdrawal: PendingWithdrawal, live: Live): Promise<WithdrawalEntry> {
    const { userId, idempotencyKey, withdrawalId } = withdrawal;
    await proveOwner(userId, live);
    if (withdrawal.source === 'legacy') {
      if (!withdrawalId) return resendLegacy(withdrawal);
      const row = (await legacyRows(userId)).find(
        (listed) => fieldOf(listed, 'withdrawalId') === withdrawalId,
      );
      if (!row) throw statusUnavailable();
      return accept(withdrawal, row);
    }
    if (withdrawalId) {
      return accept(withdrawal, fieldOf(await setup.getAggWithdrawal(withdrawalId), 'withdrawal'));
    }
    const { previewId } = withdrawal;
    if (resolveDue(withdrawal, setup.now())) {
      const reply = await setup
        .resolveAggWithdrawalIntent(previewId, idempotencyKey)
        .catch((error) => {
          throw fieldOf(error, 'code') === 'AGG_WITHDRAWAL_CONFIRMING' ? confirming() : error;
        });
      return accept(withdrawal, fieldOf(reply, 'withdrawal'));
    }
    const rows = fieldOf(await setup.getAggWithdrawals(), 'withdrawals');
    const row = (Array.isArray(rows) ? rows : []).find(
      (listed) =>
        fieldOf(listed, 'idempotencyKey') === idempotencyKey &&
        fieldOf(fieldOf(listed, 'request'), 'previewId') === previewId &&
        fieldOf(listed, 'state') !== 'created',
    );
    if (!row) throw confirming();
    return accept(withdrawal, row);
  }

  async function submit(withdrawal: PendingWithdrawal, live: Live): Promise<WithdrawalEntry> {
    if (!isPendingWithdrawal(withdrawal, withdrawal.userId) || withdrawal.withdrawalId) {
      throw new Error('Check the withdrawal amount and destination.');
    }
    await proveOwner(withdrawal.userId, live);
    const earlier = await saved.read(withdrawal.userId);
    if (earlier) return resume(earlier, live);
    await saved.save(withdrawal);
    await proveOwner(withdrawal.userId, live);
    return withdrawal.source === 'agg' ? sendAgg(withdrawal) : sendLegacy(withdrawal);
  }

  async function recover(userId: string, live: Live): Promise<WithdrawalEntry> {
    const withdrawal = await saved.read(userId);
    if (!withdrawal) throw new Error('No saved withdrawal.');
    return resume(withdrawal, live);
  }

  async function readWithdrawal(
    userId: string,
    id: string,
    source: WithdrawalEntry['source'],
    live: Live = always,
  ): Promise<WithdrawalEntry> {
    await proveOwner(userId, live);
    const withdrawal = await saved.read(userId).catch(() => null);
    if (withdrawal?.withdrawalId === id) return resume(withdrawal, live);
    if (source === 'agg') {
      const row = fieldOf(await setup.getAggWithdrawal(id), 'withdrawal');
      if (isOwnAggRow(row, userId, id)) return { source, row };
      throw new Error('Withdrawal identity could not be verified.');
    }
    const row = (await legacyRows(userId)).find((listed): listed is LegacyWithdrawal =>
      isLegacyRow(listed, id),
    );
    if (!row) throw new Error('Withdrawal status unavailable.');
    return { source, row };
  }

  async function refreshEntry(userId: string, entry: WithdrawalEntry): Promise<WithdrawalEntry> {
    if (entry.source !== 'agg' || !isPendingEntry(entry)) return entry;
    const reply = await setup.getAggWithdrawal(entry.row.id).catch(() => null);
    const row = fieldOf(reply, 'withdrawal');
    return isOwnAggRow(row, userId, entry.row.id) ? { source: 'agg', row } : entry;
  }

  return {
    readPendingWithdrawal: saved.read,
    /** Sends the withdrawal, or resumes the one that is still saved and gives that one's entry. */
    submitWithdrawal: (withdrawal: PendingWithdrawal, live: Live = always) =>
      oneAtATime(withdrawal.userId, () => submit(withdrawal, live)),
    recoverWithdrawal: (userId: string, live: Live = always) =>
      oneAtATime(userId, () => recover(userId, live)),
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

const fieldOf = (value: unknown, field: string): unknown =>
  isRecord(value) ? value[field] : undefined;

const isOwnAggRow = (row: unknown, userId: string, id: string): row is AggWithdrawal =>
  isRecord(row) && isRecord(row.request) && row.userId === userId && row.id === id;

const isLegacyRow = (row: unknown, id: string): row is LegacyWithdrawal =>
  isOpaqueId(id) && fieldOf(row, 'withdrawalId') === id;

const isLegacyRefusal = (error: unknown): error is ApiError =>
  error instanceof ApiError &&
  Object.hasOwn(LEGACY_REFUSALS, error.code) &&
  LEGACY_REFUSALS[error.code]?.status === error.status;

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
  now: () => Date.now(),
  serverNow,
  getMe,
  createAggWithdrawal,
  resolveAggWithdrawalIntent,
  getAggWithdrawal,
  getAggWithdrawals,
  createWithdrawal,
  getWithdrawals,
});
