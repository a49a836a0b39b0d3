/*
 * Remembers the last balance of the signed-in user, in memory and in secure storage, so that a
 * cold start can show a figure up to a day old. Reads answer from memory; storage is read only
 * when an identity is set, and written or cleared in the background. Storage work passes through a
 * gate of one, and a revision number tells a restore whether something newer happened while it
 * waited. The identity has to be set before a save counts, and once a user has left or been
 * forgotten this store restores nothing more.
 */
import { createGate } from '../lib/gate';
import { userIdHex } from '../lib/hexId';
import { createListeners } from '../lib/listeners';
import { isRecord, parseJson } from '../lib/record';
import { isUsd } from '../money/evidence';
import { secureStore } from '../platform/secureStore';
import { serverNow } from '../server/serverClock';
import type { SecretStorage } from './savedRecords';

export type LastKnownBalance = {
  v: 1;
  privyId: string;
  murnUserId: string;
  source: 'legacy' | 'agg';
  fundingAuthority: 'legacy' | 'agg';
  totalUsd: number;
  /**
   * Null when the available amount is unknown, which is not the same as zero.
   */
  availableUsd: number | null;
  asOf: number;
};

/**
 * 24 hours.
 */
export const LAST_KNOWN_BALANCE_MAX_AGE_MS = 86_400_000;
const CLOCK_AHEAD_MS = 60_000;

const keyOf = (identity: string) => `murn.balance.last.${userIdHex(identity)}`;

/** A time well ahead was written by a clock that was set back since: its age is unknown. */
const isOfLastDay = (asOf: number, now: number): boolean =>
  asOf - now <= CLOCK_AHEAD_MS && now - asOf <= LAST_KNOWN_BALANCE_MAX_AGE_MS;

/**
 * Checks stored and newly saved figures alike, so nothing is held that a later restore would
 * refuse for its form. Returns a fresh object with only the known fields.
 */
function readRecord(value: unknown, identity: string, now: number): LastKnownBalance | null {
  // The identity is compared inside the record too, so a record under the right key but made for
  // someone else is refused.
  if (!isRecord(value) || value.v !== 1 || value.privyId !== identity) return null;
  const { murnUserId, source, fundingAuthority, totalUsd, availableUsd, asOf } = value;
  if (typeof murnUserId !== 'string' || murnUserId === '') return null;
  if ((source !== 'legacy' && source !== 'agg') || fundingAuthority !== source) return null;
  if (!isUsd(totalUsd) || typeof asOf !== 'number' || !isOfLastDay(asOf, now)) return null;
  // A doubtful available amount costs only itself: 25 available of 20 total becomes null, while
  // the total is kept.
  const known = source === 'agg' && isUsd(availableUsd) && availableUsd <= totalUsd;
  return {
    v: 1,
    privyId: identity,
    murnUserId,
    source,
    fundingAuthority: source,
    totalUsd,
    availableUsd: known ? availableUsd : null,
    asOf,
  };
}

export function createLastKnownBalances({
  storage,
  now,
}: {
  storage: SecretStorage;
  now: () => number;
}) {
  const changed = createListeners();
  let current: string | null = null;
  let held: LastKnownBalance | null = null;
  // Goes up with every change of the held figure, including clearing it.
  let revision = 0;
  // Only a cold start may bring a figure back: after a sign-out nothing of that user returns.
  let restoreAllowed = true;
  let restoring: { identity: string; done: Promise<void> } | null = null;
  const inTurn = createGate(1);

  // Storage failures are swallowed: the stored copy is a convenience, and the figure in memory
  // does not depend on it.
  const enqueue = (work: () => Promise<void>) => inTurn(work).catch(() => {});
  const forgetStored = (identity: string) => void enqueue(() => storage.remove(keyOf(identity)));

  function hold(record: LastKnownBalance | null): void {
    held = record;
    revision++;
  }

  async function restore(identity: string, since: number): Promise<void> {
    const text = await storage.get(keyOf(identity));
    // If the user or the held figure changed during the read, the text is ignored and not deleted,
    // since the record may belong to a newer save.
    if (!text || current !== identity || revision !== since) return;
    const record = readRecord(parseJson(text), identity, now());
    if (!record) return storage.remove(keyOf(identity));
    hold(record);
    changed.emit();
  }

  function setLastKnownBalanceIdentity(identity: string | null = null): void {
    // Setting the same identity again must not clear the figure or start a second restore.
    if (identity === current) return;
    const left = current;
    current = identity;
    hold(null);
    restoring = null;
    if (left !== null) {
      restoreAllowed = false;
      forgetStored(left);
    }
    if (identity === null) return;
    // Taken after hold(null) has raised the revision; an earlier value would make every restore
    // look outdated.
    const since = revision;
    if (restoreAllowed) restoring = { identity, done: enqueue(() => restore(identity, since)) };
    else forgetStored(identity);
  }

  // Drops a figure found to be invalid, without ending the session: later saves for the same user
  // still count.
  function discardLastKnownBalance(identity: string | null): void {
    if (identity === null || identity !== current) return;
    hold(null);
    forgetStored(identity);
    changed.emit();
  }

  function saveLastKnownBalance(
    identity: string,
    balance: Omit<LastKnownBalance, 'v' | 'privyId'>,
  ): void {
    if (identity !== current) return;
    // A later figure wins, unless its time lies too far ahead or it is over a day old. Equal times
    // let the new one replace it.
    if (held && held.asOf > balance.asOf && isOfLastDay(held.asOf, now())) return;
    const record = readRecord({ ...balance, v: 1, privyId: identity }, identity, now());
    if (!record) {
      discardLastKnownBalance(identity);
      return;
    }
    hold(record);
    // Not awaited: the caller and the listeners see the new figure before it is stored.
    void enqueue(() => storage.set(keyOf(identity), JSON.stringify(record)));
    changed.emit();
  }

  function forgetLastKnownBalance(identity: string | null = null): void {
    restoreAllowed = false;
    // The set keeps one user from being removed twice when both names are the same. The current
    // identity stays set, so saves are accepted until it is changed.
    for (const left of new Set([identity, current])) if (left !== null) forgetStored(left);
    hold(null);
    changed.emit();
  }

  return {
    setLastKnownBalanceIdentity,
    // Resolves at once when no restore was started for this identity, and does not reject when
    // storage fails.
    lastKnownBalanceRestored: (identity: string): Promise<void> =>
      restoring && restoring.identity === identity ? restoring.done : Promise.resolve(),
    // Age is tested at each read, so a held figure stops showing once it passes a day, without any
    // timer.
    lastKnownBalance: (identity: string | null, at = now()): LastKnownBalance | null =>
      identity !== null && identity === current && held && isOfLastDay(held.asOf, at) ? held : null,
    saveLastKnownBalance,
    discardLastKnownBalance,
    forgetLastKnownBalance,
    subscribeLastKnownBalance: changed.add,
  };
}

/**
 * Time differences below zero count as zero. 90 minutes gives '1 h ago', and hours are not turned
 * into days.
 */
export function lastKnownLabel(time: number, now = Date.now()): string {
  const minutes = Math.max(0, Math.floor((now - time) / 60_000));
  if (minutes < 1) return 'Updated just now';
  return minutes < 60 ? `Updated ${minutes} min ago` : `Updated ${Math.floor(minutes / 60)} h ago`;
}

export type LastKnownBalances = ReturnType<typeof createLastKnownBalances>;
export const lastKnownBalances = createLastKnownBalances({
  storage: secureStore,
  now: serverNow,
});
/**
 * The functions work on closure variables rather than on this, so they can be taken off the shared
 * store and called alone.
 */
export const {
  setLastKnownBalanceIdentity,
  lastKnownBalanceRestored,
  lastKnownBalance,
  saveLastKnownBalance,
  discardLastKnownBalance,
  forgetLastKnownBalance,
  subscribeLastKnownBalance,
} = lastKnownBalances;
