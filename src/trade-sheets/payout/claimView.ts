/*
 * Turns claim state and positions into the words and rows that a payout sheet shows, without
 * reading or changing anything itself. `claimView` derives outcome, title, retry ids and note in
 * that order, because the note depends on the others. `claimRows` estimates a payout before a
 * claim, while `recordRows` tells what a record confirms, so an estimate never stands in for a
 * confirmed amount.
 */
import { recordedAtomicUsd } from '../../money/atomic';
import { displayMoney } from '../../money/format';
import {
  type AggRedemption,
  type RedemptionOutcome,
  redemptionFailureCopy,
  redemptionRetryIds,
  validOutcomeIds,
} from '../../money/redemptions';
import { venueName } from '../../money/venueNames';
import type { AggPosition } from '../../server/records/insights';
import { payoutStatus } from '../../trading/payoutActivity';
import type { FactoidRow } from '../FactoidList';
import { type ClaimState, claimOutcome } from './claim';

/** Dollars for each share; null where the settlement doesn't tell it for every venue. */
export function claimPayoutPerShare(position: AggPosition): number | null {
  const { priceSource, currentPrice, settled, venues } = position;
  // A price outside 0 to 1, or exactly 0, is not taken as a payout per share.
  const isPrice = typeof currentPrice === 'number' && currentPrice > 0 && currentPrice <= 1;
  let price = settled === true ? 1 : null;
  // A settlement price replaces the default of 1: 0.5 gives 0.5, while 1.2 gives null even if the
  // position is settled.
  if (priceSource === 'settled') price = isPrice ? currentPrice : null;
  if (price === null || price === 1) return price;
  // A price below 1 counts only when a single venue holds shares. At 0.5 with two such venues the
  // result is null, with one it is 0.5.
  return venues.filter(({ size }) => size > 0).length > 1 ? null : price;
}

/** What a position would pay at each venue. */
export function claimRows(position: AggPosition, ids: readonly string[]): FactoidRow[] {
  const { winner, payoutEligible, venues } = position;
  // Both flags have to be true, otherwise each row shows a dash whatever the price says.
  const isWon = winner === true && payoutEligible === true;
  const perShare = claimPayoutPerShare(position);
  return venues
    .filter(({ venueMarketOutcomeId: id }) => id !== null && ids.includes(id))
    .map(({ venue, size }) => {
      // 20 shares at 0.5 come to 10 dollars. An unknown price stays null, so the row promises no
      // figure.
      const payout = perShare === null ? null : size * perShare;
      const told = payout === null ? 'Confirmed after claim' : displayMoney(payout);
      return { label: venueName(venue), value: isWon && size >= 0 ? told : '—', tone: 'up' };
    });
}

export const confirmedAmount = ({ snapshot }: AggRedemption): string =>
  displayMoney(recordedAtomicUsd(snapshot?.totalPayoutRaw));

/**
 * The order of the checks decides. A failed claim refused for 'region' reads 'None' even with
 * `unconfirmed` set, because that check comes first; other unconfirmed claims read 'Not confirmed'
 * before a pending one can read 'Awaiting confirmation'.
 */
function confirmedPayout(record: AggRedemption, outcome: RedemptionOutcome): string {
  const { refusal, unconfirmed } = record.snapshot ?? {};
  if (outcome === 'confirmed' || outcome === 'partial') return confirmedAmount(record);
  if (outcome === 'failed' && (refusal === 'region' || refusal === 'other')) return 'None';
  if (unconfirmed === true) return 'Not confirmed';
  if (outcome === 'pending' || refusal === 'in_progress') return 'Awaiting confirmation';
  return refusal === 'already_paid' ? 'Already paid' : 'None';
}

export const recordRows = (record: AggRedemption, outcome: RedemptionOutcome): FactoidRow[] => [
  { label: 'Status', value: payoutStatus(outcome) },
  { label: 'Confirmed payout', value: confirmedPayout(record, outcome) },
  { label: 'Fees', value: '—' },
];

export type ClaimNote = { text: string; tone: 'mid' | 'error' };

export type ClaimView = {
  title: string;
  outcome: RedemptionOutcome | null;
  /** It is about a claim that was made before, not a new one. */
  following: boolean;
  /** What may be claimed again. */
  retryIds: string[] | null;
  note: ClaimNote | null;
};

/**
 * Has no entry for 'pending' or 'failed': the first keeps the general title and the second takes
 * its title from the failure copy, so `claimView` rules both out before looking here.
 */
const TITLES = {
  confirmed: 'Payout confirmed',
  partial: 'Payout partially completed',
  not_sent: 'No claim was sent',
} as const;

function noteOf(record: AggRedemption | null, view: Omit<ClaimView, 'note'>): ClaimNote {
  const mid = (text: string): ClaimNote => ({ text, tone: 'mid' });
  const closed = 'Your saved request was safely closed before it was sent.';
  switch (view.outcome) {
    case 'confirmed':
      return mid(
        'The payout was confirmed. Available cash is verified separately when your balance refreshes.',
      );
    case 'partial':
      return mid(
        'This amount was confirmed. Some outcomes were not claimed. Refresh your positions before reviewing another claim.',
      );
    case 'not_sent':
      // Retry ids mean that the same outcomes can be claimed from here; without them the text
      // sends the person back to the position.
      return mid(
        view.retryIds
          ? `${closed} No money moved, so you can claim this payout now.`
          : `${closed} Return to your position to review a new claim.`,
      );
    case 'failed':
      return { text: record ? redemptionFailureCopy(record).note : '', tone: 'error' };
    default:
  }
  // Reached for a pending outcome or none at all; an uncertain record gets its own words before
  // the general ones.
  if (record?.state === 'uncertain')
    return mid(
      'We didn’t get a clear answer, so we’re checking whether this claim went through. It won’t be paid twice.',
    );
  return mid(
    view.following
      ? 'Your request is saved. Checking its status does not submit another payout.'
      : 'Redeem your resolved winning position. The final payout appears after settlement is confirmed.',
  );
}

export function claimView({ data, refusal }: ClaimState): ClaimView {
  const record = data?.record ?? null;
  const outcome = claimOutcome(data);
  // A saved claim counts even before it has a record, so the sheet speaks of its status instead of
  // offering a new claim.
  const following = record !== null || Boolean(data?.pending);
  const isUnpaid = outcome === 'not_sent' || outcome === 'failed';
  const left = record && isUnpaid ? redemptionRetryIds(record) : null;
  // Ids that don't pass validation are dropped whole, so a retry is never offered on part of a
  // list.
  const retryIds = validOutcomeIds(left) ? left : null;

  let title = following ? 'Payout status' : 'Claim payout';
  // A refusal outranks any outcome in the title, and below it leaves the note null, as its message
  // is already in the state's `error`.
  if (refusal) title = refusal.title;
  else if (record && outcome === 'failed') title = redemptionFailureCopy(record).title;
  else if (outcome && outcome !== 'pending' && outcome !== 'failed') title = TITLES[outcome];
  const view = { title, outcome, following, retryIds };
  return { ...view, note: refusal ? null : noteOf(record, view) };
}
