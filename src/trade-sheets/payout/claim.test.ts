/*
 * Runs a payout claim against a made-up server, store and wallet, and checks what the sheet would
 * say after each turn of events. `openClaim` builds the claim, brings it into focus and waits for
 * the first read. Tests then swap single answers, act as a swipe would, or let the wallet send
 * news. The main rules are that one claim is sent at most once, and that a claim known to be paid
 * is not lost from sight by a later failure.
 */
import type { PendingRedemption } from '../../money/redemptions';
import type { AggPosition, InsightsOrder, InsightsSnapshot } from '../../server/records/insights';
import type { OpenMoneyRow } from '../../wallet/openMoney';
import { createClaim, parseIds } from './claim';
import { claimRows, claimView, recordRows } from './claimView';

const IDS = JSON.stringify(['a']);
/**
 * A position that can be claimed: won, settled, eligible, with 40 shares at one venue whose
 * outcome id is the one in `IDS`.
 */
const won = (change: Partial<AggPosition> = {}) =>
  ({
    id: 'position',
    winner: true,
    payoutEligible: true,
    settled: true,
    venues: [{ venue: 'kalshi', venueMarketId: 'm', venueMarketOutcomeId: 'a', size: 40 }],
    ...change,
  }) as AggPosition;

const saved = (id: string): PendingRedemption => ({
  userId: 'user',
  venueMarketOutcomeIds: [id],
  idempotencyKey: 'redeem-1',
  createdAt: 1,
});

/**
 * The snapshot says confirmed even while the state is pending, so a view that trusted the snapshot
 * alone would call the payout confirmed too early.
 */
const record = (state: 'pending' | 'terminal') => ({
  id: 'claim',
  userId: 'user',
  kind: 'redemption' as const,
  idempotencyKey: 'redeem-1',
  state,
  terminal: state === 'terminal',
  request: { kind: 'redemption' as const, requestedOutcomeIds: ['a'] },
  snapshot: { status: 'confirmed', totalPayoutRaw: '40000000' },
});

type Case = {
  pending?: PendingRedemption | null;
  positions?: AggPosition[];
  open?: OpenMoneyRow[];
};

async function openClaim({ pending = null, positions = [won()], open = [] }: Case = {}) {
  // Two kinds of wallet news are kept apart: status listeners are told whether something closed,
  // and settled hearers are told nothing more.
  const listeners = new Set<(closed: boolean) => void>();
  const hearers = new Set<() => void>();
  // The setup reads `money.open` anew at every call, so a test can end a withdrawal by assigning a
  // new list.
  const money = { open };
  const setup = {
    now: () => 1,
    randomUuid: () => 'uuid',
    getMe: async () => ({ userId: 'user' }),
    getAggInsights: jest.fn(
      async () =>
        ({
          userId: 'user',
          coverage: { positions: { complete: true } },
          positions,
          orders: [] as object[],
        }) as unknown as InsightsSnapshot,
    ),
    getAggRedemptions: jest.fn(async () => ({ redemptions: [] as unknown[] })),
    readPendingRedemption: jest.fn(async () => pending),
    readRedemption: jest.fn(async () => record('terminal')),
    resolvePendingRedemption: jest.fn(async () => record('terminal')),
    submitRedemption: jest.fn(async () => record('pending')),
    openMoneyBeforeSend: async () => money.open,
    openMoneyBehind: async () => [],
    readOpenMoney: jest.fn(async () => {}),
    followOrder: jest.fn(),
    openRows: () => money.open,
    subscribeMoneyStatus: (listener: (closed: boolean) => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    subscribeMoneySettled: (hearer: () => void) => {
      hearers.add(hearer);
      return () => hearers.delete(hearer);
    },
  };
  const claim = createClaim({ identity: 'me', outcomeIds: IDS }, setup);
  const leave = claim.focus();
  // A timer runs after the promise callbacks already queued, and the fakes answer without delay,
  // so one turn lets a whole read finish.
  const settle = () => new Promise((resolve) => setTimeout(resolve, 0));
  await settle();
  // Passes the data held at this moment, as a swipe on the current screen does; one test passes
  // older data on purpose.
  const act = () => claim.act(claim.get().data);
  const tell = (closed = false) => {
    for (const hear of listeners) hear(closed);
  };
  const moneySettles = () => {
    for (const hear of hearers) hear();
    return settle();
  };
  return { claim, setup, money, act, leave, settle, tell, moneySettles };
}

// The saved claim may already have reached the server, so acting must resolve that one. Sending
// again would risk a second claim for the same outcome.
test('a saved claim is taken up again, never sent anew', async () => {
  const { claim, setup, act } = await openClaim({ pending: saved('a') });
  expect(claimView(claim.get()).title).toBe('Payout status');
  await act();
  expect(setup.resolvePendingRedemption).toHaveBeenCalledTimes(1);
  expect(setup.submitRedemption).not.toHaveBeenCalled();
  expect(claimView(claim.get()).title).toBe('Payout confirmed');
});

test('a paid claim stays confirmed when the wallet hears of it too', async () => {
  const { claim, setup, act, settle, tell } = await openClaim();
  await act();
  // The first act sends the claim and gets a pending record; the second follows it to its end.
  await act();
  expect(claimView(claim.get()).title).toBe('Payout confirmed');
  // A paid position can no longer be claimed, so reading the insights fails from here on. That
  // error must not replace the confirmed payout.
  setup.getAggInsights.mockRejectedValue(new Error('Nothing is left to claim'));
  tell(true);
  await settle();
  expect(claimView(claim.get()).title).toBe('Payout confirmed');
});

test('a payout that is watched stays in sight until its end is known', async () => {
  const { claim, setup, act, moneySettles } = await openClaim();
  await act();
  const outcomes: unknown[] = [];
  claim.subscribe(() => outcomes.push(claimView(claim.get()).outcome));
  // The reads fail once, then say pending, then fall back to the terminal record of the setup.
  setup.readRedemption
    .mockRejectedValueOnce(new Error('Lost.'))
    .mockResolvedValueOnce(record('pending'));
  for (let news = 0; news < 4; news++) await moneySettles();
  // Four rounds of news give just two notices, and neither the lost read nor the last round shows
  // a gap or repeats the end.
  expect(outcomes).toEqual(['pending', 'confirmed']);
});

// News of the settlement arrives while the read that caused it is still running. By then the saved
// claim is gone and the insights fail, so only the record being read can tell that it was paid.
test('a claim that ends while it is read is told as paid', async () => {
  const { claim, setup, moneySettles } = await openClaim({ pending: saved('a') });
  setup.readPendingRedemption.mockResolvedValue({ ...saved('a'), redemptionId: 'claim' });
  setup.getAggInsights.mockRejectedValue(new Error('Nothing is left to claim'));
  setup.readRedemption.mockImplementationOnce(async () => {
    // Reading it settles it, and says so at once.
    setup.readPendingRedemption.mockResolvedValue(null);
    void moneySettles();
    return record('terminal');
  });
  await moneySettles();
  expect(claimView(claim.get()).title).toBe('Payout confirmed');
});

test('a claim that was paid behind another screen is told as paid', async () => {
  const { claim, setup, act, leave, settle } = await openClaim();
  setup.getAggInsights.mockRejectedValue(new Error('Nothing is left to claim'));
  setup.submitRedemption.mockResolvedValue(record('terminal'));
  const sent = act();
  // The sheet loses focus before the answer to the submission is in. Coming back has to find the
  // finished claim, though the insights no longer offer the position.
  leave();
  await sent;
  claim.focus();
  await settle();
  expect(claimView(claim.get()).title).toBe('Payout confirmed');
});

test('a payout that was claimed on another phone is told as paid', async () => {
  const { claim, setup } = await openClaim({ positions: [won({ payoutEligible: false })] });
  expect(claim.get().error).toMatch(/^Your payout could not be verified/);
  // Neither of these may be taken for the payout: one is for outcome b, the other has the state
  // created and no end. The third asks for outcome a and is terminal.
  const other = { ...record('terminal'), request: { requestedOutcomeIds: ['b'] }, id: 'other' };
  const unsent = { ...record('pending'), state: 'created', id: 'unsent' };
  setup.getAggRedemptions.mockResolvedValue({ redemptions: [other, unsent, record('terminal')] });
  await claim.refresh();
  expect(claimView(claim.get()).title).toBe('Payout confirmed');
  expect(claim.get().data?.record?.id).toBe('claim');
});

// An empty list from an incomplete read does not prove that the position is gone, so the earlier
// terminal claim must not be shown as its payout.
test('positions that were read in part say nothing of an earlier claim', async () => {
  const { claim, setup } = await openClaim();
  const whole = await setup.getAggInsights();
  const coverage = { ...whole.coverage, positions: { complete: false } };
  setup.getAggInsights.mockResolvedValueOnce({ ...whole, coverage, positions: [] });
  setup.getAggRedemptions.mockResolvedValue({ redemptions: [record('terminal')] });
  await claim.refresh();
  expect(claim.get().error).toMatch(/^Your payout could not be verified/);
  await claim.refresh();
  // The second read is whole and still has the position open to claim, so a new claim is offered
  // and the old record is left out.
  expect(claim.get()).toMatchObject({ error: null, data: { record: null } });
});

test('a swipe sends once, and only what it was shown for', async () => {
  const { claim, setup, act } = await openClaim();
  const shown = claim.get().data;
  // Both calls get the same data before either has finished, as with a double swipe, and only one
  // submission may go out.
  await Promise.all([act(), act()]);
  expect(setup.submitRedemption).toHaveBeenCalledTimes(1);
  // `shown` is older than what the claim holds now, so acting on it does nothing.
  await claim.act(shown);
  expect(setup.submitRedemption).toHaveBeenCalledTimes(1);
});

test('an open withdrawal holds a new claim back until it is through', async () => {
  const withdrawal = { kind: 'withdrawal', id: 'w', unclear: false, readAt: 1 } as const;
  const opened = await openClaim({ open: [withdrawal] });
  const { claim, setup, money, act, settle, tell, moneySettles } = opened;
  await act();
  // News alone does not lift the hold while the withdrawal is still in the open list.
  await moneySettles();
  expect(claim.get().error).toMatch(/^Your withdrawal is still processing\./);
  expect(setup.submitRedemption).not.toHaveBeenCalled();
  // Once the list is empty, a status notice is enough to clear the error and allow a claim again.
  money.open = [];
  tell();
  await settle();
  expect(claim.get()).toMatchObject({ error: null, loading: false });
});

test('an order that holds a claim back does so until it has ended', async () => {
  const { claim, setup, act, moneySettles } = await openClaim();
  // The server states that nothing was sent, so the claim may be tried again later. Its own
  // message is shown until more is known.
  const refusal = { redemptionNotSent: true, status: 409, code: 'AGG_OPERATION_PENDING' };
  setup.submitRedemption.mockRejectedValueOnce(Object.assign(new Error('Paused.'), refusal));
  await act();
  expect(claim.get().error).toBe('Paused.');
  const snapshot = await setup.getAggInsights();
  const order = { positionId: 'position', status: 'open', journalOrderId: 'order' };
  // The insights now show an open order on the same position. It explains the hold, and it is
  // followed by its journal id so that its end is noticed.
  setup.getAggInsights.mockResolvedValueOnce({ ...snapshot, orders: [order as InsightsOrder] });
  await moneySettles();
  expect(claim.get().error).toMatch(/^No payout was sent\. Payouts are paused/);
  expect(setup.followOrder).toHaveBeenCalledWith('order');
  // Partly filled counts as ended here: the order no longer holds the claim back, and the error
  // goes.
  const ended = { ...order, status: 'partially_filled' } as InsightsOrder;
  setup.getAggInsights.mockResolvedValueOnce({ ...snapshot, orders: [ended] });
  await moneySettles();
  expect(claim.get().error).toBeNull();
});

// In each case it is unclear what would be claimed or for which position, so the sheet gives a
// reason and a swipe sends nothing.
test.each([
  ['another claim is open', { pending: saved('b') }, /^You have another payout waiting/],
  ['nobody holds the outcome', { positions: [] }, /^Your payout could not be verified/],
  ['two positions pay for it', { positions: [won(), won()] }, /^Your payout could not be verified/],
  [
    'a venue of it can’t be read',
    { positions: [won({ venues: [...won().venues, null] as never })] },
    /^Your payout could not be verified/,
  ],
])('nothing can be claimed while %s', async (_case, state, error) => {
  const { claim, setup, act } = await openClaim(state);
  expect(claim.get().error).toMatch(error);
  await act();
  expect(setup.submitRedemption).not.toHaveBeenCalled();
});

// Unlike the hold above, this refusal is final: neither a refresh nor another swipe leads to a
// second submission, though the position still looks open to claim.
test('a refusal for good is kept, and ends what the sheet can do', async () => {
  const { claim, setup, act } = await openClaim();
  const refusal = { status: 429, redemptionNotSent: true };
  setup.submitRedemption.mockRejectedValue(Object.assign(new Error('No'), refusal));
  await act();
  await claim.refresh();
  await act();
  expect(setup.submitRedemption).toHaveBeenCalledTimes(1);
  expect(claimView(claim.get()).title).toBe('No claim was sent');
});

// A win pays a dollar a share, so 40 shares give $40.00; settled at 0.6 they give 40 × 0.6 =
// $24.00. With two venues no figure is promised, and a lost position gets a dash.
test('a part of a dollar is told only where one venue pays it', () => {
  const leg = won().venues[0];
  const settled = { priceSource: 'settled', currentPrice: 0.6 };
  const two = leg ? [leg, { ...leg, venue: 'limitless', venueMarketOutcomeId: 'b' }] : [];
  const paid = (position: AggPosition) => claimRows(position, ['a'])[0]?.value;
  expect(paid(won())).toBe('$40.00');
  expect(paid(won(settled))).toBe('$24.00');
  expect(paid(won({ ...settled, venues: two }))).toBe('Confirmed after claim');
  expect(paid(won({ winner: false }))).toBe('—');
});

// The second row holds the payout. A failed claim paid nothing unless its refusal says that money
// is on the way or was paid before.
test.each([
  [null, 'None'],
  ['in_progress', 'Awaiting confirmation'],
  ['already_paid', 'Already paid'],
])('the payout of a claim that failed with the refusal %s', (refusal, payout) => {
  const failed = { ...record('terminal'), snapshot: { status: 'failed', refusal } };
  expect(recordRows(failed, 'failed')[1]?.value).toBe(payout);
});

test('outcome ids from an address are a short list of different texts, or none', () => {
  // In turn: empty, not JSON, not a list, an empty list, a repeated id, a number in place of text,
  // and a list of 21.
  const bad = ['', 'a', '{}', '[]', '["a","a"]', '[1]', JSON.stringify(Array(21).fill('a'))];
  expect(bad.map(parseIds)).toEqual(bad.map(() => null));
});
