/*
 * Turns what is known about a withdrawal into four steps with a headline. Without a record the
 * first step is still being checked; with one, it is done, and the source decides which function
 * works out the other three. Those return untitled steps by position, and titled adds the titles
 * at the end. A warning marks what isn't certain, a failure what has stopped.
 */
import { isRecord } from '../lib/record';
import { atomicLabel } from '../money/format';
import { explorer } from '../money/history/chains';
import { polygonWithdrawalReceipts } from '../money/history/withdrawals';
import {
  type AggWithdrawal,
  type LegacyWithdrawal,
  type WithdrawalEntry,
  withdrawalCompletedAtomic,
  withdrawalOutcome,
} from '../money/withdrawals';
import { type StatusStep, type StepsView, stampOf, stepsView } from '../ui/steps/steps';

/**
 * pending is read only while there is no record, to date the check that is under way.
 */
type Input = {
  record: WithdrawalEntry | null;
  pending: { createdAt: number } | null;
  network: string | null;
  token: string;
};
type Step = Omit<StatusStep, 'title'>;

const TITLES = [
  'Request received',
  'Sent for processing',
  'On the blockchain',
  'Arrived in your wallet',
] as const;

const DONE: Step = { kind: 'done' };
const WAITING: Step = { kind: 'todo' };
const SKIPPED: Step = { kind: 'skip', detail: 'Not reached' };
const NOT_CONFIRMED_SENT = 'Couldn’t confirm it was sent';

/**
 * Titles go by place, so the four steps must stay in the order of TITLES. An undefined at or since
 * is left out altogether, not passed on as a key without a value.
 */
const titled = (steps: readonly [Step, Step, Step, Step]): StatusStep[] =>
  steps.map(({ at, since, ...step }, place) => ({
    ...step,
    title: TITLES[place] ?? '',
    ...(at !== undefined && { at }),
    ...(since !== undefined && { since }),
  }));

/** The way of a withdrawal, from what the app knows about it. */
export function withdrawalSteps({ record, pending, network, token }: Input): StepsView {
  if (!record) {
    const checking: Step = {
      kind: 'active',
      detail: 'Checking that it was sent',
      since: pending?.createdAt,
    };
    return stepsView(titled([checking, WAITING, WAITING, WAITING]));
  }
  // Reads "Moving your USDC to Base", or just "Moving your USDC" when the network isn't known.
  const moving = `Moving your ${token}${network ? ` to ${network}` : ''}`;
  const received: Step = { kind: 'done', at: stampOf(record.row.createdAt) };
  const rest =
    record.source === 'legacy'
      ? legacySteps(record.row, token, moving)
      : aggSteps(record.row, token, moving);
  // A partial withdrawal ends in a warning, which the headline would otherwise call "not
  // confirmed"; the note makes it "partly confirmed".
  const partly = withdrawalOutcome(record) === 'partial';
  return stepsView(titled([received, ...rest]), partly ? { warnNote: 'partly confirmed' } : {});
}

type Rest = [Step, Step, Step];

/**
 * The failure sits at the second place, so the headline reads "Stopped at step 2 of 4" and the
 * later steps count as not reached.
 */
const stopped = (detail: string): Rest => [{ kind: 'fail', detail }, SKIPPED, SKIPPED];

/** On the blockchain, with the transactions to look up there. */
const onChain = (hashes: readonly string[]): Step => ({
  ...DONE,
  ...(hashes.length > 0 && {
    copies: hashes.map((value, place) => ({
      label: hashes.length === 1 ? 'Transaction' : `Transaction ${place + 1}`,
      value,
    })),
  }),
});

/**
 * Without an address it gives an empty object, so spreading it adds no link at all.
 */
const viewTransaction = (url: string | undefined): Partial<Step> =>
  url ? { link: { label: 'View transaction', url } } : {};

function legacySteps(row: LegacyWithdrawal, token: string, moving: string): Rest {
  const since = stampOf(row.createdAt);
  const { state, txHash } = row;
  const hashes = txHash ? [txHash] : [];
  switch (state) {
    case 'confirmed': {
      const arrived: Step = {
        kind: 'done',
        at: stampOf(row.updatedAt),
        detail: `${atomicLabel(row.amountAtomic)} ${row.asset || token}`,
        ...viewTransaction(explorer(row.chain, txHash)),
      };
      return [DONE, onChain(hashes), arrived];
    }
    case 'refunded':
      return stopped('Didn’t go through');
    // A failed state is shown as a warning, like an uncertain one: it says that the sending
    // couldn't be confirmed, not that no money moved.
    case 'failed':
    case 'parked_uncertain':
      return [{ kind: 'warn', detail: NOT_CONFIRMED_SENT, since }, WAITING, WAITING];
    case 'sent':
      // The hash decides how far it has come: with one it is on the blockchain and waits at step
      // 4, without one it is still moving at step 3.
      return txHash
        ? [DONE, onChain(hashes), { kind: 'active', detail: 'Waiting for confirmation', since }]
        : [DONE, { kind: 'active', detail: moving, since }, WAITING];
    default:
      return [{ kind: 'active', since }, WAITING, WAITING];
  }
}

/**
 * Only a refusal lets the text promise that no money moved. Without one it says no more than that
 * the withdrawal didn't complete.
 */
function failure(refusal: string | null | undefined): string {
  if (!refusal) return 'Didn’t complete';
  return refusal === 'region'
    ? 'Not available in your region · no money moved'
    : 'Not accepted · no money moved';
}

/**
 * The outcome is judged before the state, so the checks further down see only withdrawals that
 * have no settled outcome yet.
 */
function aggSteps(row: AggWithdrawal, token: string, moving: string): Rest {
  const since = stampOf(row.createdAt);
  const legs = legHashes(row);
  const outcome = withdrawalOutcome({ source: 'agg', row });
  if (outcome === 'not_sent') return stopped('Not sent · no money moved');
  if (outcome === 'failed') return stopped(failure(row.snapshot?.refusal));
  if (outcome === 'confirmed' || outcome === 'partial') {
    const partly = outcome === 'partial';
    const amount = `${atomicLabel(withdrawalCompletedAtomic(row))} ${token}`;
    // Takes the first receipt for which the explorer has an address; hashes without one fall out
    // in flatMap, and with none left the step has no link.
    const [link] = polygonWithdrawalReceipts(row).flatMap(
      (hash) => explorer('polygon', hash) ?? [],
    );
    const arrived: Step = {
      kind: partly ? 'warn' : 'done',
      at: stampOf(row.updatedAt),
      detail: partly ? `${amount} confirmed` : amount,
      ...viewTransaction(link),
    };
    return [DONE, onChain(legs), arrived];
  }
  if (row.state === 'created' || row.state === 'submitting') {
    return [{ kind: 'active', since }, WAITING, WAITING];
  }
  if (row.state === 'uncertain') {
    return [{ kind: 'warn', detail: NOT_CONFIRMED_SENT, since }, WAITING, WAITING];
  }
  // A terminal row gets this far only if no outcome could be drawn from it. One that is completed
  // with a transaction but no amount thus ends as "Step 4 of 4 · not confirmed".
  const stalled = row.reasonCode === 'AGG_SETTLEMENT_PROOF_PENDING' || row.state === 'terminal';
  if (legs.length > 0) {
    const last: Step = stalled
      ? { kind: 'warn', detail: 'Not confirmed', since }
      : { kind: 'active', detail: 'Waiting for confirmation', since };
    return [DONE, onChain(legs), last];
  }
  return stalled
    ? [
        DONE,
        { kind: 'warn', detail: 'No transaction yet', since },
        { ...WAITING, detail: 'Not confirmed' },
      ]
    : [DONE, { kind: 'active', detail: moving, since }, WAITING];
}

/**
 * The legs are treated as unknown data and checked one by one. Of a leg with a hash, one with an
 * empty hash and one with a number, only the first is kept; anything but an array gives an empty
 * list.
 */
function legHashes({ snapshot }: AggWithdrawal): string[] {
  const legs: unknown = snapshot?.legs;
  if (!Array.isArray(legs)) return [];
  return legs.flatMap((leg) =>
    isRecord(leg) && typeof leg.txHash === 'string' && leg.txHash !== '' ? [leg.txHash] : [],
  );
}
