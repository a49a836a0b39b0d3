/*
 * Keeps the claims and withdrawals that are still open for one identity at a time, and tells
 * listeners when they change. `readOpenMoney` binds the identity, then joins the read under way or
 * starts `poll`, after which `schedule` sets a timer while something is left to watch. `poll`
 * gathers candidates from known rows, saved requests and sometimes the server's listings, and
 * reads them one by one. All state sits in the object in `bound`; a new identity gets a new
 * object, and work holding the old one stops at its next check.
 */
import { abortError } from '../lib/abort';
import { createListeners } from '../lib/listeners';
import { fieldsOf, isRecord } from '../lib/record';
import { within } from '../lib/within';
import { isOperationPending } from '../money/operationState';
import type { PendingRedemption } from '../money/redemptions';
import type { PendingWithdrawal } from '../money/withdrawals';
import { isAppActive } from '../platform/appState';
import {
  getAggRedemption,
  getAggRedemptions,
  getAggWithdrawal,
  getAggWithdrawals,
} from '../server/endpoints/trading';
import { hintLeft } from '../server/readRetry';
import type { GetMe } from './owner';
import { readPendingRedemption } from './redemptions';
import { type MoneyEnd, moneySettled, sharedMe } from './tradingAccount';
import { readPendingWithdrawal } from './withdrawals';

export type MoneyKind = 'claim' | 'withdrawal';
export type OpenMoneyRow = { kind: MoneyKind; id: string; unclear: boolean; readAt: number };
export type OpenMoneyReason = 'focus' | 'foreground' | 'timer' | 'refusal' | 'send';

/**
 * `open` holds rows that the server has confirmed as open at least once, and `done` the keys that
 * must not become candidates again. `readServerAt` and `listedAt` are the times at which requests
 * began, so failed ones count too. `tries` is the step in `BACKOFF_MS`, moved on by timer reads
 * alone.
 */
export type MoneyStatus = {
  identity: string;
  userId: string | null;
  open: readonly OpenMoneyRow[];
  closed: MoneyKind | null;
  done: Set<string>;
  flight: Promise<void> | null;
  readServerAt: number | null;
  listedAt: number | null;
  pausedUntil: number;
  again: boolean;
  tries: number;
  timer: ReturnType<typeof setTimeout> | null;
};

/**
 * Throws when the identity has changed, which keeps a request of the old one from going out.
 */
type ReadOptions = { beforeDispatch: () => void };

type Setup = {
  now: () => number;
  isAppActive: () => boolean;
  getMe: GetMe;
  readPendingRedemption: (userId: string) => Promise<PendingRedemption | null>;
  readPendingWithdrawal: (userId: string) => Promise<PendingWithdrawal | null>;
  getAggRedemption: (id: string, options: ReadOptions) => Promise<unknown>;
  getAggRedemptions: (options: ReadOptions) => Promise<unknown>;
  getAggWithdrawal: (id: string, options: ReadOptions) => Promise<unknown>;
  getAggWithdrawals: (options: ReadOptions) => Promise<unknown>;
  moneySettled: (end: MoneyEnd) => void;
};

/**
 * Waits between timer reads, by `tries`; past the end the longest one stays in force.
 */
const BACKOFF_MS = [15_000, 30_000, 60_000, 120_000, 300_000];
const LONGEST_BACKOFF_MS = 300_000;
const LEAST_GAP_MS: Record<OpenMoneyReason, number> = {
  focus: 15_000,
  foreground: 15_000,
  timer: 15_000,
  refusal: 5_000,
  send: 5_000,
};
const LIST_GAP_MS = 60_000;
const ROWS_PER_POLL = 5;
/**
 * Used when a 429 doesn't say how long to wait.
 */
const RATE_LIMIT_PAUSE_MS = 60_000;
const SEND_WAIT_MS = 2_500;
const BLOCKING_AGE_MS = 5_000;

const freshStatus = (identity: string): MoneyStatus => ({
  identity,
  userId: null,
  open: [],
  closed: null,
  done: new Set(),
  flight: null,
  readServerAt: null,
  listedAt: null,
  pausedUntil: 0,
  again: false,
  tries: 0,
  timer: null,
});
/**
 * Shared by all callers that ask about an identity that isn't bound, so it must not be written to.
 */
const NO_STATUS = freshStatus('');

const keyOf = ({ kind, id }: { kind: MoneyKind; id: string }): MoneyEnd => `${kind}:${id}`;

/** A clock set back tells nothing about the time that passed, so it counts as long ago. */
const isWithin = (time: number | null, now: number, windowMs: number): boolean =>
  time !== null && now >= time && now - time < windowMs;

/**
 * A `created` row isn't open, but `poll` doesn't count it as closed either.
 */
const isOpen = ({ terminal, state }: Record<string, unknown>): boolean =>
  terminal !== true && state !== 'terminal' && state !== 'created';

export function createOpenMoney(setup: Setup) {
  const { now } = setup;
  const changed = createListeners<boolean>();
  let bound: MoneyStatus | null = null;

  const pauseLeft = ({ pausedUntil }: MoneyStatus): number => hintLeft(pausedUntil, now());

  function stopTimer(status: MoneyStatus): void {
    if (status.timer !== null) clearTimeout(status.timer);
    status.timer = null;
  }

  // The same identity keeps its state, so this can be called before each read. Another one gets a
  // fresh object instead of a reset, because a poll under way recognises the change by `status !==
  // bound`.
  function setMoneyStatusIdentity(identity: string | null = null): void {
    if ((bound?.identity ?? null) === identity) return;
    if (bound) stopTimer(bound);
    bound = identity === null ? null : freshStatus(identity);
    changed.emit(false);
  }

  function schedule(status: MoneyStatus): void {
    stopTimer(status);
    if (status !== bound) return;
    if (!status.again) {
      status.tries = 0;
      return;
    }
    // The longer of the two wins: at `tries` 1 with 90 s of pause left, the wait is 90 s, not 30
    // s.
    const wait = Math.max(BACKOFF_MS[status.tries] ?? LONGEST_BACKOFF_MS, pauseLeft(status));
    status.timer = setTimeout(() => {
      status.timer = null;
      // In the background the chain ends here, and it takes another call of `readOpenMoney` to set
      // it going again.
      if (setup.isAppActive()) void readOpenMoney(status.identity, 'timer');
    }, wait);
  }

  async function readOpenMoney(identity: string, reason: OpenMoneyReason): Promise<void> {
    setMoneyStatusIdentity(identity);
    const status = bound;
    if (!status) return;
    if (reason === 'refusal') status.closed = null;
    if (reason === 'refusal' || reason === 'foreground') status.tries = 0;
    if (status.flight) {
      await status.flight;
      // The read just awaited may have begun before the refusal and without a listing, so a
      // refusal asks again.
      if (reason === 'refusal' && status === bound) await readOpenMoney(identity, reason);
      return;
    }
    // Reading known rows doesn't answer a refusal, so only an earlier listing can make this one
    // too soon.
    const since = reason === 'refusal' ? status.listedAt : status.readServerAt;
    if (pauseLeft(status) > 0 || isWithin(since, now(), LEAST_GAP_MS[reason])) {
      // A timer that fired is spent: without a new one nothing would ever look again.
      if (status.timer === null) schedule(status);
      return;
    }
    // The failure is swallowed, so callers who share the flight never see it reject and the next
    // timer is still considered.
    const flight = poll(status, reason === 'refusal')
      .catch(() => {})
      .then(() => {
        if (status.flight === flight) status.flight = null;
        if (reason === 'timer') status.tries++;
        schedule(status);
      });
    // Nothing is awaited between the check of `flight` and this line, so two callers can't both
    // start a poll.
    status.flight = flight;
    await flight;
  }

  async function poll(status: MoneyStatus, forceListing: boolean): Promise<void> {
    const live = () => status === bound;
    const options: ReadOptions = {
      beforeDispatch: () => {
        if (!live()) throw abortError('Account changed.');
      },
    };
    if (status.userId === null) {
      const me = await setup.getMe(options);
      if (!live() || !me.userId) return;
      status.userId = me.userId;
    }
    const { userId } = status;

    // Settled separately, so that one unreadable store doesn't hide what the other has saved.
    const [claim, savedWithdrawal] = await Promise.allSettled([
      setup.readPendingRedemption(userId),
      setup.readPendingWithdrawal(userId),
    ]);
    if (!live()) return;
    const savedClaimId = claim.status === 'fulfilled' ? claim.value?.redemptionId : undefined;
    const withdrawal =
      savedWithdrawal.status === 'fulfilled' && savedWithdrawal.value?.source === 'agg'
        ? savedWithdrawal.value
        : null;

    // A map keeps its order: known rows come first, then saved ones, then listed ones. That
    // decides who gets a place among the five that are read.
    const candidates = new Map(status.open.map((row) => [keyOf(row), row]));
    const want = (kind: MoneyKind, id: string | undefined) => {
      if (!id) return;
      const key = keyOf({ kind, id });
      if (!status.done.has(key) && !candidates.has(key)) {
        candidates.set(key, { kind, id, unclear: false, readAt: 0 });
      }
    };
    want('claim', savedClaimId);
    want('withdrawal', withdrawal?.withdrawalId);

    // True when something may be open that can't be asked for by id: a store that failed, or a
    // saved request without its server id.
    const unnamed =
      claim.status === 'rejected' ||
      savedWithdrawal.status === 'rejected' ||
      (claim.value !== null && !savedClaimId) ||
      (withdrawal !== null && !withdrawal.withdrawalId);
    if (forceListing || (unnamed && !isWithin(status.listedAt, now(), LIST_GAP_MS))) {
      // Set before the requests, so a listing that fails also has to wait for its gap.
      status.listedAt = now();
      status.readServerAt = status.listedAt;
      const [claims, withdrawals] = await Promise.allSettled([
        setup.getAggRedemptions(options),
        setup.getAggWithdrawals(options),
      ]);
      if (!live()) return;
      for (const id of openIds(claims, 'redemptions', userId)) want('claim', id);
      for (const id of openIds(withdrawals, 'withdrawals', userId)) want('withdrawal', id);
    }

    const open: OpenMoneyRow[] = [];
    let unsettled = false;
    const closed: OpenMoneyRow[] = [];
    // For rows that gave no usable answer. One seen open before stays, with its old `readAt`; a
    // new one isn't shown, but `unsettled` has the timer look again.
    const hold = (row: OpenMoneyRow) => {
      unsettled = true;
      if (row.readAt > 0) open.push(row);
    };
    for (const row of [...candidates.values()].slice(0, ROWS_PER_POLL)) {
      // A 429 on one row spares the rest: they are held without a request.
      if (pauseLeft(status) > 0) {
        hold(row);
        continue;
      }
      status.readServerAt = now();
      let read: unknown;
      try {
        read = await readRow(row, options);
        if (!live()) return;
      } catch (error) {
        if (!live()) return;
        const { status: code, retryAfterMs } = fieldsOf(error);
        // The server doesn't know this row, so it goes without being reported as settled.
        if (code === 404) {
          status.done.add(keyOf(row));
          continue;
        }
        if (code === 429) {
          const pause = typeof retryAfterMs === 'number' ? retryAfterMs : RATE_LIMIT_PAUSE_MS;
          status.pausedUntil = now() + pause;
        }
        hold(row);
        continue;
      }
      // An answer about another id or user proves neither open nor closed.
      if (!isRecord(read) || read.id !== row.id || read.userId !== userId) hold(row);
      else if (isOpen(read)) {
        open.push({ ...row, unclear: read.state === 'uncertain', readAt: now() });
      } else if (read.state !== 'created') {
        status.done.add(keyOf(row));
        closed.push(row);
      }
    }

    // Leaves out `readAt`, so a read that merely confirms the rows doesn't wake the listeners.
    const shown = (rows: readonly OpenMoneyRow[]) =>
      rows.map((row) => `${keyOf(row)}:${row.unclear}`).join('\n');
    const differs = shown(open) !== shown(status.open);
    // The new state is in place before anyone is told, so a listener that asks for the status gets
    // the new rows.
    status.open = open;
    status.again = open.length > 0 || unsettled;
    const last = closed.at(-1);
    if (last) status.closed = last.kind;
    for (const row of closed) setup.moneySettled(keyOf(row));
    if (differs || last) changed.emit(last !== undefined);
  }

  async function readRow({ kind, id }: OpenMoneyRow, options: ReadOptions): Promise<unknown> {
    const claim = kind === 'claim';
    const reply = await (claim ? setup.getAggRedemption : setup.getAggWithdrawal)(id, options);
    return isRecord(reply) ? reply[claim ? 'redemption' : 'withdrawal'] : undefined;
  }

  // Another identity gets the empty status, so the rows of one account never show for the next.
  const moneyStatus = (identity: string | null): MoneyStatus =>
    bound && bound.identity === identity ? bound : NO_STATUS;

  /** The rows that stand against sending money now; none when the read is slow, as the server decides. */
  async function openMoneyBeforeSend(identity: string): Promise<OpenMoneyRow[]> {
    await within(readOpenMoney(identity, 'send'), SEND_WAIT_MS);
    const at = now();
    // Rows count up to 5 s after they were read. An older one, or one dated ahead of the clock,
    // doesn't block.
    return moneyStatus(identity).open.filter(
      ({ readAt }) => at >= readAt && at - readAt <= BLOCKING_AGE_MS,
    );
  }

  /** What the server means when it refuses a send because another operation is open; none for any other failure. */
  async function openMoneyBehind(
    identity: string,
    refusal: unknown,
  ): Promise<readonly OpenMoneyRow[]> {
    if (!isOperationPending(refusal)) return [];
    await readOpenMoney(identity, 'refusal');
    return moneyStatus(identity).open;
  }

  return {
    setMoneyStatusIdentity,
    moneyStatus,
    subscribeMoneyStatus: changed.add,
    readOpenMoney,
    openMoneyBeforeSend,
    openMoneyBehind,
  };
}

/**
 * A failed or oddly shaped listing gives no ids, as do rows of another user.
 */
function openIds(listing: PromiseSettledResult<unknown>, field: string, userId: string): string[] {
  const reply = listing.status === 'fulfilled' ? listing.value : null;
  const rows = isRecord(reply) ? reply[field] : null;
  if (!Array.isArray(rows)) return [];
  return rows.flatMap((row) =>
    isRecord(row) && row.userId === userId && typeof row.id === 'string' && isOpen(row)
      ? [row.id]
      : [],
  );
}

/**
 * The order of the checks sets the rank: unclear withdrawal, withdrawal, claim. Whether a claim is
 * unclear makes no difference.
 */
export function moneyLockCopy(rows: readonly OpenMoneyRow[]): string | null {
  const withdrawals = rows.filter(({ kind }) => kind === 'withdrawal');
  if (withdrawals.some(({ unclear }) => unclear)) {
    return 'We couldn’t confirm your withdrawal. New trades, claims and withdrawals stay paused until it’s confirmed.';
  }
  if (withdrawals.length > 0) {
    return 'Your withdrawal is still processing. New trades, claims and withdrawals are paused until it finishes. It’s in Wallet history.';
  }
  return rows.length > 0
    ? 'Your claim is still processing. New trades, claims and withdrawals are paused until it finishes. It’s in Portfolio.'
    : null;
}

export const moneyClosedCopy = (kind: MoneyKind): string =>
  `Your earlier ${kind} is no longer pending. Swipe to clear the paused trade, then get a new quote.`;

export const {
  setMoneyStatusIdentity,
  moneyStatus,
  subscribeMoneyStatus,
  readOpenMoney,
  openMoneyBeforeSend,
  openMoneyBehind,
} = createOpenMoney({
  now: () => Date.now(),
  isAppActive,
  getMe: sharedMe,
  readPendingRedemption,
  readPendingWithdrawal,
  getAggRedemption,
  getAggRedemptions,
  getAggWithdrawal,
  getAggWithdrawals,
  moneySettled,
});
