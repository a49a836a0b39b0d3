/*
 * Turns the deposits of one wait into the four steps of the status card. The phase, worked out
 * from the rows, decides which steps are done, running, failed or skipped, and stepsView makes the
 * final view. Several deposits share the one card, so the helpers below boil their amounts,
 * networks and times down to a single value each.
 */
import { type StatusStep, type StepsView, stampOf, stepsView } from '../../ui/steps/steps';
import { type IncomingDeposit, incomingPhase } from './incoming';

type Input = {
  rows: readonly IncomingDeposit[];
  openedAt: number;
  /** The last look at the deposits failed. */
  failed: boolean;
  status: string;
  balance?: string | null;
  /** Says that the money went back to its sender. */
  refund?: string;
};

const WATCHING = 'Watching for your transfer';
const SPOTTED = 'Transfer spotted';
const ADDED = 'Added to your balance';

/** The way of a crypto deposit from the sender's wallet into the balance. */
export function depositSteps({
  rows,
  openedAt,
  failed,
  status,
  balance,
  refund,
}: Input): StepsView {
  const phase = incomingPhase(rows);
  // Waiting means that there are no rows, so the spotted step of a refund has neither time nor
  // amount to show.
  if (refund && phase === 'waiting') {
    return stepsView([
      { kind: 'done', title: WATCHING, at: openedAt },
      { kind: 'done', title: SPOTTED },
      { kind: 'fail', title: 'Converting to USDC', detail: refund },
      { kind: 'skip', title: ADDED, detail: 'Not added' },
    ]);
  }
  if (phase === 'waiting') {
    return stepsView([
      { kind: 'active', title: WATCHING, detail: status, since: openedAt },
      { kind: 'todo', title: SPOTTED },
      { kind: 'todo', title: 'Confirming on the network' },
      { kind: 'todo', title: ADDED },
    ]);
  }

  // Expired rows count only when nothing else is there. With one open on Polygon and one expired
  // on Base, the steps speak of Polygon alone, not of "the network".
  const considered = phase === 'expired' ? rows : rows.filter(({ expired }) => !expired);
  const network = sharedNetwork(considered);
  const begun: StatusStep[] = [
    { kind: 'done', title: WATCHING, at: openedAt },
    spotted(considered),
  ];
  switch (phase) {
    case 'expired':
      return stepsView([
        ...begun,
        { kind: 'fail', title: `Confirming on ${network}`, detail: 'Not confirmed in time' },
        { kind: 'skip', title: ADDED, detail: 'Not added' },
      ]);
    case 'received':
      return stepsView([
        ...begun,
        { kind: 'done', title: `Confirmed on ${network}` },
        {
          kind: 'done',
          title: ADDED,
          ...(balance && { detail: `Murn balance ${balance}` }),
          at: latest(considered.map(({ confirmedAt }) => confirmedAt)),
        },
      ]);
    // The time runs from the oldest transfer that is still unconfirmed; those already confirmed
    // don't count.
    case 'detected':
      return stepsView([
        ...begun,
        {
          kind: failed ? 'warn' : 'active',
          title: `Confirming on ${network}`,
          detail: failed ? 'Couldn’t check just now' : 'Waiting for the network',
          since: earliest(considered.filter(({ confirmed }) => !confirmed).map(({ at }) => at)),
        },
        { kind: 'todo', title: ADDED },
      ]);
  }
}

function spotted(deposits: readonly IncomingDeposit[]): StatusStep {
  const [first, ...others] = deposits;
  const only = others.length === 0 ? first : undefined;
  return {
    kind: 'done',
    title: SPOTTED,
    detail: only ? only.amount : `${deposits.length} transfers`,
    ...(only?.explorerUrl && { link: { label: 'View transaction', url: only.explorerUrl } }),
    at: earliest(deposits.map(({ at }) => at)),
  };
}

/**
 * Two rows on Base give "Base"; one on Polygon and one on Base give "the network", as no single
 * name fits.
 */
function sharedNetwork(deposits: readonly IncomingDeposit[]): string {
  const [name, ...others] = new Set(deposits.map(({ network }) => network));
  return others.length === 0 && name ? name : 'the network';
}

const chosenStamp =
  (choose: (...times: number[]) => number) =>
  (times: readonly (string | undefined)[]): number | undefined => {
    const known = times.flatMap((time) => stampOf(time) ?? []);
    // Without this check Math.min of nothing would give Infinity, and Math.max -Infinity, where
    // there is simply no time.
    return known.length > 0 ? choose(...known) : undefined;
  };
const earliest = chosenStamp(Math.min);
const latest = chosenStamp(Math.max);
