/*
 * Puts the state of a wait, and the age of what is shown, into words. The caller brings the
 * current time, so a sentence ages only when it is asked for again. Singular or plural follows the
 * number of deposits passed in, whatever state each one is in.
 */
import { dateText } from '../../lib/dateText';
import type { OrbTone } from '../../ui/steps/Orb';
import { shortId, stampOf } from '../../ui/steps/steps';
import { type IncomingDeposit, type IncomingPhase, isOpen } from './incoming';

/** A deposit that has to be converted first may come back to its sender instead. */
export type ShownPhase = IncomingPhase | 'refunded';

type Watched = {
  phase: ShownPhase;
  rows: readonly IncomingDeposit[];
  checkedAt: number | null;
  failed: boolean;
};

type Destination = { network: string; currency: string; address: string; note?: string };

/**
 * A failure wins over the age of the last good read; null stands for no good read yet.
 */
export function checkLine({ checkedAt, failed }: Watched, now: number): string {
  if (failed) return 'Couldn’t check just now';
  if (checkedAt === null) return 'Checking…';
  // Seconds are rounded before they are compared: 14.4 s still read as "a few seconds", 14.6 s
  // become 15 and read as "under a minute". 125 s give 2.08 minutes, cut to "2 min ago".
  const seconds = secondsSince(checkedAt, now);
  if (seconds < 15) return 'Checked a few seconds ago';
  return seconds < 60
    ? 'Checked under a minute ago'
    : `Checked ${Math.floor(seconds / 60)} min ago`;
}

/**
 * The screen's clock moves in steps of 5 s, so a read can have ended after its now; the clamp
 * turns -2 s into 0.
 */
const secondsSince = (time: number, now: number) => Math.max(0, Math.round((now - time) / 1000));

export function incomingText(
  { phase, rows, failed }: Watched,
  { network, currency, address, note }: Destination,
): { tone: OrbTone; title: string; text: string } {
  const many = rows.length > 1;
  const deposits = many ? 'deposits' : 'deposit';
  const added = many ? 'They’re added' : 'It’s added';
  const onceConfirmed = `${added} to your balance once the network confirms ${many ? 'them' : 'it'}.`;
  switch (phase) {
    case 'waiting':
      return {
        tone: 'waiting',
        title: `Watching for your ${currency}`,
        text: `${note ?? `${network} · to ${shortId(address)}`}\nThis page updates by itself.`,
      };
    case 'detected':
      // A failed read changes the text of this phase alone; while waiting, the failure shows only
      // in checkLine.
      return failed
        ? {
            tone: 'unsure',
            title: 'Not confirmed yet',
            text: `We couldn’t confirm ${many ? 'these' : 'this'} ${deposits} yet. ${onceConfirmed}`,
          }
        : {
            tone: 'waiting',
            title: `Confirming your ${deposits}`,
            text: `We spotted your transfer${many ? 's' : ''}. ${onceConfirmed}`,
          };
    case 'received':
      return {
        tone: 'received',
        title: many ? 'Deposits received' : 'Deposit received',
        text: 'It’s in your Murn balance and ready to trade.',
      };
    case 'refunded':
      return {
        tone: 'stopped',
        title: 'Deposit refunded',
        text: `Your ${currency} couldn’t be converted and was refunded to your wallet. Go back to start a new deposit.`,
      };
    case 'expired':
      return {
        tone: 'stopped',
        title: many ? 'Deposits expired' : 'Deposit expired',
        text: many
          ? 'The network didn’t confirm these transfers in time, so they weren’t added to your balance.'
          : 'The network didn’t confirm this transfer in time, so it wasn’t added to your balance.',
      };
  }
}

/** What to say of deposits that were sent before the awaited one. */
export function earlierText(deposits: readonly IncomingDeposit[]): string {
  const many = deposits.length > 1;
  // An empty list passes this check too and gets the sentence for one deposit.
  if (deposits.every(isOpen)) {
    return many
      ? 'Sent before this one and still confirming. They’re added to your balance once the network confirms them.'
      : 'Sent before this one and still confirming. It’s added to your balance once the network confirms it.';
  }
  if (deposits.every(({ confirmed }) => confirmed)) {
    return `Sent before this one. ${many ? 'They’re' : 'It’s'} in your Murn balance.`;
  }
  // A single deposit that gets here is neither open nor confirmed, so it has expired.
  return many
    ? 'Sent before this one. Each is added to your balance once the network confirms it.'
    : 'Sent before this one. The network didn’t confirm it in time, so it wasn’t added to your balance.';
}

export function depositAge(at: string, now: number): string {
  // A time that can't be read counts as now, which gives "just now".
  const time = stampOf(at) ?? now;
  const seconds = secondsSince(time, now);
  if (seconds < 60) return 'just now';
  // 3,599 s give "59 min ago"; from 3,600 s on, dateText takes over.
  if (seconds < 3600) return `${Math.floor(seconds / 60)} min ago`;
  return dateText(time, '3:05 PM');
}
