/*
 * Turns the state of a withdrawal into the words, tone and next action that its status page shows.
 * statusPage settles the outcome first and derives the texts, notes, tone and button from it, so
 * that they agree with each other. checkPlan feeds both the page's promise to update by itself and
 * the timers in useWithdraw, so a change there moves both. endedNote stands apart: it needs one
 * entry and no screen state, and gives a line for the form. Nothing here changes state or asks the
 * server.
 */
import { capitalised } from '../lib/capitalised';
import { atomicLabel } from '../money/format';
import {
  type WithdrawalEntry,
  type WithdrawalOutcome,
  withdrawalCompletedAtomic,
  withdrawalOutcome,
} from '../money/withdrawals';
import type { OrbTone } from '../ui/steps/Orb';
import type { StepsView } from '../ui/steps/steps';
import { units } from './quoteRules';
import type { WithdrawState } from './state';
import { withdrawalSteps } from './withdrawalSteps';

type Shown = Pick<
  WithdrawState,
  | 'record'
  | 'pending'
  | 'resumed'
  | 'networks'
  | 'error'
  | 'refusal'
  | 'lockShown'
  | 'checkFailed'
  | 'busy'
>;

/**
 * leave and check come up while the outcome is pending, done and retry once it has ended.
 */
export type StatusAction = 'done' | 'leave' | 'check' | 'retry';

export type StatusPage = {
  outcome: WithdrawalOutcome;
  tone: OrbTone;
  title: string;
  subtitle: string;
  steps: StepsView;
  notes: string[];
  showsBalance: boolean;
  error: string | null;
  /** Whether the page keeps asking the server by itself. */
  updatesItself: boolean;
  /** leave: done waiting, while the withdrawal goes on. */
  action: StatusAction;
};

/**
 * With nothing saved this is false, so a withdrawal that is known from its record alone still gets
 * checked. A missing or empty id makes it true.
 */
const isUnnamed = (pending: WithdrawState['pending']): boolean =>
  pending !== null && !pending.withdrawalId;

/** When to look again: soon for a withdrawal that the server has named, a little later otherwise. */
export function checkPlan({
  record,
  pending,
}: Pick<WithdrawState, 'record' | 'pending'>): { firstMs: number; everyMs: number } | null {
  if (record) {
    // A pending record beside a saved request that has no id yet gets no plan, so the page offers
    // a check by hand instead of timers.
    const open = withdrawalOutcome(record) === 'pending' && !isUnnamed(pending);
    return open ? { firstMs: 4_000, everyMs: 4_000 } : null;
  }
  // Without a record, a legacy request or no request at all gives no plan either.
  if (pending?.source !== 'agg') return null;
  // A request with an id is looked up at once, as there is nothing to show yet; one without an id
  // is first left alone for 5 s.
  return pending.withdrawalId ? { firstMs: 0, everyMs: 4_000 } : { firstMs: 5_000, everyMs: 5_000 };
}

/**
 * Null covers several cases: no record, a legacy record, an outcome other than failed, or a
 * failure with no refusal in its snapshot. Callers read null on a failed withdrawal as a failure
 * after it was accepted.
 */
const refusalOf = (record: WithdrawalEntry | null): string | null =>
  record?.source === 'agg' && withdrawalOutcome(record) === 'failed'
    ? (record.row.snapshot?.refusal ?? null)
    : null;

/** What was asked for, from the server's record or, before there is one, from the saved request. */
function requested({ record, pending, networks }: Shown) {
  // The record wins over the saved request when both are there. With neither, the source is
  // undefined and the code falls through to the default of USDC without an amount.
  if ((record ?? pending)?.source === 'legacy') {
    const request = record?.source === 'legacy' ? record.row : pending?.request;
    const chain = request && 'chain' in request ? request.chain : '';
    return { token: 'USDC', amount: request?.amountAtomic, network: capitalised(chain) || null };
  }
  const request = record?.source === 'agg' ? record.row.request : pending?.request;
  if (!request || !('destinationChainId' in request)) {
    return { token: 'USDC', amount: undefined, network: null };
  }
  const { tokenSymbol: token, amountAtomic: amount, destinationChainId: chainId } = request;
  const network = networks.find((option) => option.chainId === chainId);
  // A chain that isn't among the loaded networks still gets a label, such as "Network 137".
  return { token, amount, network: network?.label ?? `Network ${chainId}` };
}

/**
 * Outcomes left out here become 'stopped' in statusPage, which also puts 'unsure' above these
 * tones.
 */
const TONES: Partial<Record<WithdrawalOutcome, OrbTone>> = {
  confirmed: 'received',
  pending: 'sending',
};

/**
 * The Exclude makes the compiler ask for a title when a new ended outcome is added. Pending has
 * none here because its title depends on more than the outcome.
 */
const TITLES: Record<Exclude<WithdrawalOutcome, 'pending'>, string> = {
  confirmed: 'Withdrawal sent',
  partial: 'Partially sent',
  failed: 'Withdrawal failed',
  refunded: 'Withdrawal didn’t go through',
  not_sent: 'Withdrawal didn’t go through',
};

function endedSubtitle(
  outcome: Exclude<WithdrawalOutcome, 'pending'>,
  token: string,
  refusal: string | null,
): string {
  switch (outcome) {
    case 'confirmed':
      return `Your ${token} arrived in your wallet.`;
    case 'partial':
      return 'Only the received amount is confirmed. Check your balance before starting another withdrawal.';
    case 'refunded':
      return 'The amount is back in your available balance.';
    case 'not_sent':
      return 'No money was sent. You can start a new withdrawal.';
    case 'failed':
      // A region refusal gets its own words without advice to try again, to match actionFor, which
      // offers no retry for it.
      if (refusal === 'region') {
        return 'Withdrawals aren’t available in your region, so this one wasn’t sent and no money moved.';
      }
      return refusal
        ? 'This withdrawal wasn’t accepted, and no money moved. You can try again.'
        : 'The provider confirmed this withdrawal failed. Check your balance before trying again.';
  }
}

function pendingTexts(shown: Shown, token: string, updatesItself: boolean) {
  const { record, resumed, refusal } = shown;
  const found = record ? 'Your withdrawal is on its way' : 'Checking your withdrawal';
  const first = resumed ? 'You can start a new withdrawal once it arrives. ' : '';
  const then = updatesItself
    ? 'This page updates by itself.'
    : 'Your request is saved. Checking its status will not send a second withdrawal.';
  // A resumed or refused withdrawal must not read as if it were being sent now. A refused request
  // without a record is therefore titled "Checking your withdrawal" and not "Sending your USDC".
  return { title: resumed || refusal ? found : `Sending your ${token}`, subtitle: first + then };
}

/** The first sentence of a refusal says why, the others what to do next. */
const withoutAdvice = (refusal: string | null) => refusal?.replace(/\. .*/, '.') ?? null;

export function statusPage(shown: Shown, lockText: string | null): StatusPage {
  const { record, pending, checkFailed } = shown;
  // No record means that the server's answer isn't known yet, which is treated as pending and
  // never as failed.
  const outcome = record ? withdrawalOutcome(record) : 'pending';
  const { token, amount, network } = requested(shown);
  const steps = withdrawalSteps({ record, pending, network, token });
  // One warning among the steps is enough to replace tone, title and subtitle below, while the
  // outcome itself stays pending, and with it the action.
  const unsure = outcome === 'pending' && steps.steps.some(({ kind }) => kind === 'warn');
  const updatesItself = checkPlan(shown) !== null;
  const refusal = refusalOf(record);

  const texts =
    outcome === 'pending'
      ? pendingTexts(shown, token, updatesItself)
      : { title: TITLES[outcome], subtitle: endedSubtitle(outcome, token, refusal) };
  const notes: string[] = [];
  if (outcome === 'pending' && checkFailed) {
    notes.push(`Couldn’t check just now${updatesItself ? ' · pull down to try again' : ''}`);
  }
  if (!record && pending?.source === 'agg' && !pending.withdrawalId) {
    notes.push(
      'We’re confirming whether it was sent. Don’t start another withdrawal. This takes up to about a minute and a half.',
    );
  }
  const arrived = record?.source === 'agg' ? units(withdrawalCompletedAtomic(record.row)) : null;
  // If the requested amount is unknown, the arrived amount is compared with itself and no note
  // appears. With 3000000 requested, 3010000 arrived gives the note and 3000000 doesn't.
  if (arrived !== null && arrived > (units(amount) ?? arrived)) {
    notes.push(
      'Bridged withdrawals can arrive slightly above the requested amount when fees come in lower.',
    );
  }

  // The error field takes the first text there is: the plain error, unless a refusal exists, then
  // the lock text, then the refusal. While pending, "Too much. Try less." is cut to "Too much.";
  // once the withdrawal has ended, it is shown whole.
  return {
    outcome,
    tone: unsure ? 'unsure' : (TONES[outcome] ?? 'stopped'),
    title: unsure ? 'Not confirmed yet' : texts.title,
    subtitle: unsure
      ? 'We couldn’t confirm this withdrawal. The money may still be on its way, or it may come back to your balance.'
      : texts.subtitle,
    steps,
    notes,
    showsBalance: outcome === 'confirmed' || outcome === 'partial',
    // A check that failed has its own note, and takes no reason out of sight.
    error:
      (shown.refusal === null ? shown.error : null) ??
      (shown.lockShown ? lockText : null) ??
      // Nobody is to try again while this one may still be sent.
      (outcome === 'pending' ? withoutAdvice(shown.refusal) : shown.refusal),
    updatesItself,
    action: actionFor(outcome, updatesItself, refusal),
  };
}

function actionFor(
  outcome: WithdrawalOutcome,
  updatesItself: boolean,
  refusal: string | null,
): StatusAction {
  if (outcome === 'pending') return updatesItself ? 'leave' : 'check';
  // Partial isn't in this list: some of the money did go out, so the page ends with done and not
  // with an offer to repeat the withdrawal.
  const again = outcome === 'refunded' || outcome === 'not_sent' || outcome === 'failed';
  return again && refusal !== 'region' ? 'retry' : 'done';
}

/** Tells on the form what became of a withdrawal that ended while nobody watched. */
export function endedNote(entry: WithdrawalEntry): string | null {
  const outcome = withdrawalOutcome(entry);
  if (outcome === 'pending') return null;
  // An agg row keeps the amount and token inside its request, a legacy row on the row itself.
  const [amount, asset] =
    entry.source === 'agg'
      ? [entry.row.request.amountAtomic, entry.row.request.tokenSymbol]
      : [entry.row.amountAtomic, entry.row.asset];
  // With || an empty token name also becomes USDC, which ?? would let through.
  const token = asset || 'USDC';
  const yours = `Your withdrawal of ${atomicLabel(amount)} ${token}`;
  switch (outcome) {
    case 'confirmed':
      return `${yours} was sent.`;
    case 'partial': {
      const sent = entry.source === 'agg' ? withdrawalCompletedAtomic(entry.row) : null;
      return `Your withdrawal was only partly sent (${atomicLabel(sent)} ${token}). Check your balance before starting another.`;
    }
    case 'refunded':
      return `${yours} didn’t go through. The amount is back in your available balance.`;
    case 'not_sent':
      return `${yours} didn’t go through. No money was sent.`;
    case 'failed': {
      // For a legacy entry this is null, so its failure takes the last wording, which asks for a
      // look at the balance.
      const refusal = refusalOf(entry);
      if (refusal === 'region') {
        return `${yours} wasn’t sent: withdrawals aren’t available in your region. No money moved.`;
      }
      return refusal
        ? `${yours} wasn’t accepted, and no money moved.`
        : `${yours} failed. Check your balance before trying again.`;
    }
  }
}
