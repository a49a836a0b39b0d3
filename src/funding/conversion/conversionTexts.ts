/*
 * Chooses the heading and the explanation for the conversion screen from the phase and, if there
 * is one, the recorded migration. A review has its own text, otherwise the record's state decides,
 * and the phase is used only when no record exists. The texts are plain tables typed by state and
 * phase, so a name added to either type without a text fails the type check.
 */
import type { MigrationStateName, MigrationStatus } from '../../money/migration';
import type { MigrationPhase } from '../../wallet/fundingMigration';

type Wording = { title: string; detail: string };

const OF_STATE: Record<MigrationStateName, Wording> = {
  preview: {
    title: 'Confirmation not received',
    detail: 'This review has not started a conversion. Cancel it to safely start again.',
  },
  prepared: {
    title: 'Conversion prepared',
    detail: 'Your request is saved. Check its status before starting another conversion.',
  },
  sending: {
    title: 'Sending conversion',
    detail: 'Your conversion is being sent. You can leave this screen and check its status later.',
  },
  submitted: {
    title: 'Conversion submitted',
    detail: 'Waiting for the Polygon transaction to be confirmed.',
  },
  conversion_confirmed: {
    title: 'Conversion confirmed',
    detail:
      'Your funds have moved. Your trading account is still being verified before the balance becomes available.',
  },
  completed: {
    title: 'Your balance is ready',
    detail: 'The conversion and deposit activation are confirmed.',
  },
  cancelled: {
    title: 'Conversion cancelled',
    detail: 'This request can no longer move funds. You can review a new conversion.',
  },
  failed: {
    title: 'Conversion did not complete',
    detail: 'Check the recorded status before reviewing another conversion.',
  },
  uncertain: {
    title: 'Checking your conversion',
    detail:
      'The transaction result is not confirmed yet. Check its status without sending another conversion.',
  },
};
/**
 * Takes the place of the general 'failed' text, which leaves open what became of the funds.
 */
const EXPIRED: Wording = {
  title: 'Conversion expired',
  detail:
    'This request expired without moving funds. Your original balance is still in your wallet.',
};

/**
 * Apart from the review's, these titles are seen only while there is no record.
 */
const TITLES: Record<MigrationPhase, string> = {
  loading: 'Checking your conversion…',
  ready: 'Move your existing balance',
  review: 'Review your conversion',
  status: 'Checking your conversion',
  unavailable: 'Move your existing balance',
};

export function conversionWording(
  phase: MigrationPhase,
  migration: MigrationStatus | null,
): Wording {
  // Comes first because a record of an earlier attempt may still be there: after a cancelled
  // request, a new review must not be headed 'Conversion cancelled'.
  if (phase === 'review') {
    return {
      title: TITLES.review,
      detail:
        'Convert your existing trading balance and move it to your Murn trading wallet on Polygon. Both wallets belong to you. Confirming also activates deposits after the funds are verified.',
    };
  }
  // From here on the record outranks the phase: a cancelled migration reads 'Conversion cancelled'
  // in the ready phase too.
  if (migration) {
    // Both the state and the reason have to match. The same reason with any other state keeps that
    // state's own text.
    const { state, reason } = migration;
    return state === 'failed' && reason === 'AGG_MIGRATION_EXPIRED_UNUSED'
      ? EXPIRED
      : OF_STATE[state];
  }
  // Without a record, the status phase means that the outcome of a request is unknown, so its text
  // warns against starting another. The remaining phases share the neutral sentence.
  return {
    title: TITLES[phase],
    detail:
      phase === 'status'
        ? 'Your request may still be processing. Check its status before starting another conversion.'
        : 'Review the amount and receiving wallet before any funds move.',
  };
}
