/*
 * Checks how a saved claim is matched with the server's row, what became of it, and what may be
 * claimed again. The claim and the row agree by default, so a case that changes one of them shows
 * which difference counts.
 */
import {
  type AggRedemption,
  isPendingRedemption,
  type PendingRedemption,
  redemptionFailureCopy,
  redemptionMatches,
  redemptionOutcome,
  redemptionRetryIds,
  redemptionScope,
} from './redemptions';

/**
 * Eight characters are the shortest key accepted, and redeem-1 has exactly that many.
 */
const claim: PendingRedemption = {
  userId: 'u1',
  venueMarketOutcomeIds: ['a', 'b'],
  idempotencyKey: 'redeem-1',
  createdAt: 1,
};
/**
 * The ids stand in the opposite order to the claim's, so matching must ignore order.
 */
const row = (change: Partial<AggRedemption> = {}): AggRedemption => ({
  id: 'r1',
  userId: 'u1',
  kind: 'redemption',
  idempotencyKey: 'redeem-1',
  state: 'terminal',
  terminal: true,
  request: { kind: 'redemption', requestedOutcomeIds: ['b', 'a'] },
  ...change,
});

// Being paid takes both a status and an amount above zero; with either missing the claim stays
// pending. The last row carries a reason for failure but is still open, and being open wins.
test.each<[string, Partial<AggRedemption>, string]>([
  ['paid', { snapshot: { status: 'confirmed', totalPayoutRaw: '5' } }, 'confirmed'],
  ['said to be paid, without an amount', { snapshot: { status: 'confirmed' } }, 'pending'],
  ['paid nothing', { snapshot: { status: 'partial', totalPayoutRaw: '0' } }, 'pending'],
  ['never sent', { reasonCode: 'AGG_NOT_SENT' }, 'not_sent'],
  ['ineligible', { snapshot: { status: 'ineligible' } }, 'failed'],
  ['ended without a word', {}, 'pending'],
  ['still open', { state: 'pending', terminal: false, reasonCode: 'AGG_NOT_SENT' }, 'pending'],
])('a claim %s is %3$s', (_case, change, outcome) => {
  expect(redemptionOutcome(row(change))).toBe(outcome);
});

test('a row counts for a claim only when everything agrees', () => {
  expect(redemptionMatches(row(), claim)).toBe(true);
  // The same outcomes may arrive as legs in place of a list of ids.
  const legs = [{ venueMarketOutcomeId: 'a' }, { venueMarketOutcomeId: 'b' }];
  expect(redemptionMatches(row({ request: { kind: 'redemption', legs } }), claim)).toBe(true);
  // The state still says terminal while the flag says otherwise, and such a contradiction is
  // refused.
  expect(redemptionMatches(row({ terminal: false }), claim)).toBe(false);
  expect(redemptionMatches(row({ userId: 'u2' }), claim)).toBe(false);
  expect(redemptionMatches(row(), { ...claim, redemptionId: 'r2' })).toBe(false);
  expect(redemptionMatches(row(), { ...claim, venueMarketOutcomeIds: ['a'] })).toBe(false);
  expect(redemptionMatches(null, claim)).toBe(false);
  // The same outcome twice makes a saved claim invalid, as does a key of five characters.
  expect(isPendingRedemption({ ...claim, venueMarketOutcomeIds: ['a', 'a'] }, 'u1')).toBe(false);
  expect(isPendingRedemption({ ...claim, idempotencyKey: 'short' }, 'u1')).toBe(false);
});

test('whose claim the saved one is', () => {
  const tracked = { ...claim, redemptionId: 'r1' };
  expect(redemptionScope(null, ['a'])).toBe('none');
  expect(redemptionScope(claim, ['b', 'a'])).toBe('own');
  expect(redemptionScope(claim, ['a'])).toBe('other');
  // Once the claim knows its row id, that id decides, and an equal key cannot outweigh a different
  // id.
  expect(redemptionScope(tracked, undefined, 'r2', 'redeem-1')).toBe('other');
  // Without a known row id the key must be given and agree; the row id alone proves nothing.
  expect(redemptionScope(claim, undefined, 'r1')).toBe('other');
  expect(redemptionScope(claim, undefined, 'r1', 'redeem-1')).toBe('own');
});

test('what may be claimed again', () => {
  // Builds a failed but unconfirmed row in which the named outcomes are already paid.
  const unconfirmed = (...paid: string[]) =>
    row({
      snapshot: {
        status: 'failed',
        unconfirmed: true,
        legs: paid.map((id) => ({ venueMarketOutcomeId: id, status: 'confirmed' })),
      },
    });
  expect(redemptionRetryIds(row({ reasonCode: 'AGG_NOT_SENT' }))).toEqual(['b', 'a']);
  expect(redemptionRetryIds(unconfirmed('a'))).toEqual(['b']);
  // With everything paid there is nothing left to claim, which is null and not an empty list. The
  // failure text below turns on the same difference.
  expect(redemptionRetryIds(unconfirmed('a', 'b'))).toBeNull();
  expect(redemptionRetryIds(row({ snapshot: { status: 'failed' } }))).toBeNull();
  // Odd legs must neither throw nor count as paid: one is null, one has a numeric status, one
  // lacks its id and one is plain text.
  const odd = [null, { venueMarketOutcomeId: 'a', status: 3 }, { status: 'confirmed' }, 'b'];
  const oddlyPaid = { status: 'failed', unconfirmed: true, legs: odd };
  expect(redemptionRetryIds(row({ snapshot: oddlyPaid }))).toEqual(['b', 'a']);
  expect(redemptionFailureCopy(unconfirmed('a')).note).toMatch(/Try again/);
  expect(redemptionFailureCopy(unconfirmed('a', 'b')).note).toMatch(/Refresh your position/);
});
