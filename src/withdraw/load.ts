/*
 * Fills the withdrawal state for the signed-in user. A load learns the user id, reads the saved
 * withdrawal and the balance side by side, shows or settles a withdrawal under way, and then works
 * out the account's source and networks. After waiting, the steps ask `live` before they write, so
 * a load that was overtaken drops out silently. What a step throws travels up to `load`, which
 * turns it into `error`.
 */
import { isRecord } from '../lib/record';
import {
  hasPendingHistory,
  type PendingWithdrawal,
  type WithdrawalEntry,
  withdrawalOutcome,
} from '../money/withdrawals';
import type { BalanceRecord } from '../wallet/balance';
import { isOwnAggRow } from '../wallet/withdrawals';
import { tellsMoney } from './account';
import type { Live, WithdrawCore } from './core';
import { reason } from './errors';
import {
  aggNetworks,
  defaultNetwork,
  LEGACY_TOKEN_ADDRESSES,
  LEGACY_WITHDRAW_NETWORKS,
  ownAddressesOf,
  tokenAddressesOf,
} from './networks';

/**
 * The source travels with the id because both are needed to read the withdrawal; null means that
 * nothing was linked.
 */
export type LinkedWithdrawal = { id: string; source: 'agg' | 'legacy' } | null;

export const UNVERIFIED_ACCOUNT = 'We couldn’t verify your withdrawal account. Please try again.';

/** Reads the account, and finds the withdrawal that is still under way. */
export function createLoad(core: WithdrawCore, linked: () => LinkedWithdrawal) {
  const { setup } = core;
  // Each load takes the next number and is live only while that number is the latest. Of two
  // overlapping loads, only the second goes on writing.
  let loads = 0;
  /** Off once a resumed withdrawal has ended or the user has chosen to start over. */
  let mayResume = true;

  async function load(): Promise<void> {
    if (!core.canEdit()) return;
    const begun = ++loads;
    const here = core.capture();
    const live = () => here() && begun === loads;
    // Source, balance and networks are emptied first, so a load that fails halfway leaves nothing
    // of an earlier account to choose from.
    core.set({
      loading: true,
      source: null,
      balance: null,
      error: null,
      halted: false,
      networks: [],
    });
    try {
      await run(live);
    } catch (error) {
      if (live()) core.set({ error: reason(error) });
    }
    // An overtaken load leaves this flag alone, because by then it belongs to the newer load.
    if (live()) core.set({ loading: false });
  }

  async function run(live: Live): Promise<void> {
    const { userId } = await setup.getMe();
    if (!live()) return;
    core.set({ userId });
    const holdBalance = core.beginRead();
    // Settled separately so that a failed balance read can't hide a withdrawal under way: its
    // error is thrown only after the saved or linked one is shown. A failed read of the saved
    // withdrawal stops the load at once, since nobody could then tell whether one is pending.
    const [savedRead, balanceRead] = await Promise.allSettled([
      setup.readPendingWithdrawal(userId),
      setup.getBalance(userId),
    ]);
    if (!live()) return;
    if (savedRead.status === 'rejected') throw savedRead.reason;
    // After `allowResume(false)` both the link and the server's list are passed over, but a saved
    // withdrawal is still shown.
    const link = mayResume ? linked() : null;

    const saved = await resumeSaved(userId, savedRead.value, link, live);
    if (!live()) return;
    if (link) {
      const record = await setup.readWithdrawal(userId, link.id, link.source, live);
      if (!live()) return;
      core.set({ record, phase: 'status' });
    }

    if (balanceRead.status === 'rejected') throw balanceRead.reason;
    const source = accountOf(balanceRead.value, userId);
    core.set({ source });
    // A balance that fails this test isn't held, only counted as a failure. The source taken from
    // it stays, so the networks are read either way.
    if (tellsMoney(balanceRead.value)) holdBalance(balanceRead.value);
    else core.set({ evidenceFailures: core.get().evidenceFailures + 1 });
    await readNetworks(source, live);
    if (!live()) return;
    // The list is the last resort: a saved or a linked withdrawal already fills the status step.
    if (source === 'agg' && mayResume && !saved && !link) await resumeListed(userId, live);
  }

  /** Settles the saved withdrawal if it has ended, and shows it while it hasn't. */
  async function resumeSaved(
    userId: string,
    found: PendingWithdrawal | null,
    link: LinkedWithdrawal,
    live: Live,
  ): Promise<PendingWithdrawal | null> {
    let saved = found;
    // Without a `withdrawalId` there is nothing to recover here, and with a link the linked record
    // is shown instead. A failed recovery gives null, and the saved withdrawal then counts as
    // still under way.
    if (saved?.withdrawalId && !link) {
      const entry = await setup.recoverWithdrawal(userId, live).catch(() => null);
      if (!live()) return null;
      if (entry && withdrawalOutcome(entry) !== 'pending') {
        core.set({ endedEntry: entry, amountText: '', maxPick: null });
        // Storage is asked again instead of being taken as empty. If that read fails, the old
        // value stands and the status step stays.
        saved = await setup.readPendingWithdrawal(userId).catch(() => saved);
        if (!live()) return null;
      } else if (entry) core.set({ record: entry });
    }
    // With nothing saved the phase isn't touched, so a reload doesn't move the user from their
    // step.
    core.set(saved ? { pending: saved, resumed: !link, phase: 'status' } : { pending: null });
    return saved;
  }

  // Throws instead of falling back to a default, because the source decides which networks are
  // offered and whether a quote is needed.
  function accountOf(balance: BalanceRecord, userId: string): 'legacy' | 'agg' {
    if (balance.userId !== userId) throw new Error('Withdrawal account could not be verified.');
    const { fundingAuthority } = balance;
    if (fundingAuthority === 'legacy' || fundingAuthority === 'agg') return fundingAuthority;
    throw new Error(UNVERIFIED_ACCOUNT);
  }

  async function readNetworks(source: 'legacy' | 'agg', live: Live): Promise<void> {
    const answer = source === 'agg' ? await setup.getAggDepositAddresses() : null;
    if (!live()) return;
    const networks = answer ? aggNetworks(answer) : LEGACY_WITHDRAW_NETWORKS;
    core.set({
      networks,
      ownAddresses: answer ? ownAddressesOf(answer) : [],
      tokenAddresses: answer ? tokenAddressesOf(answer) : LEGACY_TOKEN_ADDRESSES,
      selectedKey: defaultNetwork(networks, core.get().selectedKey),
    });
  }

  /** A withdrawal that was sent elsewhere, or whose saved request is gone. */
  async function resumeListed(userId: string, live: Live): Promise<void> {
    const answer = await setup.getAggWithdrawals();
    const listed = isRecord(answer) ? answer.withdrawals : null;
    // An answer without a proper list becomes an empty one, which ends the search without an
    // error.
    const history = (Array.isArray(listed) ? listed : [])
      .filter((row) => isOwnAggRow(row, userId))
      .map((row): WithdrawalEntry => ({ source: 'agg', row }));
    if (!live() || !hasPendingHistory(history)) return;
    // The rows only say what was pending when the list was made. They are refreshed first, and the
    // first entry that is still pending is shown; if there is none, the state stays as it is.
    const entries = await setup.refreshWithdrawalHistory(userId, history);
    const record = entries.find((entry) => withdrawalOutcome(entry) === 'pending');
    if (live() && record) core.set({ resumed: true, record, phase: 'status' });
  }

  return {
    load,
    // A running load reads this flag at two points, so it should be set before the load that has
    // to obey it starts.
    allowResume(allowed: boolean) {
      mayResume = allowed;
    },
  };
}
