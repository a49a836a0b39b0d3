/*
 * Checks how an order record becomes the texts of a receipt, and the smaller rules that this rests
 * on. Most cases change a few fields of one filled test order, build a receipt from it and compare
 * only the fields they name. The others call the helpers for fees, savings, sale results, rereads,
 * merged readings and the way back directly. Nothing here waits or asks a server: times are passed
 * in as numbers, so each result follows from its arguments alone.
 */
import type { InsightsSnapshot } from '../../server/records/insights';
import type { AggOrder } from '../../server/records/trading';
import { micros, testFill, testOrder } from '../../trading/testOrder';
import { TEST_MARKET } from '../../trading/testQuote';
import type { QuotedSaving } from '../../trading/venueReviewTypes';
import { backTarget } from './backTarget';
import { bridgeAmount, collectionStatus } from './fees';
import { PNL_RECHECK_REASONS, salePnl } from './pnl';
import { buildReceipt, fittingSaving, type ReceiptSource } from './receipt';
import { nextReread, settledOver } from './rereads';
import { receiptMessage } from './shownReceipt';

/**
 * `change` alters single fields of the order, while `source` replaces whole entries of the source.
 * A case that passes its own `params` therefore loses the side 'Yes' given here.
 */
const receiptOf = (change: Partial<AggOrder>, source: Partial<ReceiptSource> = {}) =>
  buildReceipt({
    order: testOrder(change),
    isAgg: true,
    read: 1,
    params: { side: 'Yes' },
    naming: null,
    saving: null,
    position: null,
    ...source,
  });

const told = ({ rows }: { rows: { label: string; value: string }[] }) =>
  rows.map(({ label, value }) => `${label}: ${value}`);

test('a filled buy tells its cost, its price and what it may pay', () => {
  // Atomic amounts are millionths of a dollar, so '10000' has to come out as +$0.01.
  const receipt = receiptOf({ cashback: { state: 'earned', earnedAtomic: '10000' } });
  expect(receipt).toMatchObject({ heading: 'Trade filled', status: 'success', note: undefined });
  expect(told(receipt)).toEqual([
    'Side: Yes',
    'Amount: $6.50',
    'Shares: 10.00',
    'Avg fill price: $0.64',
    'Payout if Yes wins: $10.00',
    'Cashback reward: +$0.01',
  ]);
  expect(receiptMessage(receipt)).toBe(
    'Murn · Trade filled\nWill it rain?\nSide: Yes\nAmount: $6.50\nShares: 10.00\nAvg fill price: $0.64\nPayout if Yes wins: $10.00\nVia Kalshi',
  );
});

/**
 * Nothing was filled, so the stateReason decides between 'not sent' and the other headings. Cases
 * spread this and override the reason where they need another.
 */
const UNEXECUTED = { state: 'failed', filledSizeAtomic: '0', stateReason: 'AGG_NOT_SENT' };
/**
 * Both the fee and the total are taken away, which leaves feeState and feeCompletenessReason to
 * decide what the notes say.
 */
const NO_FEE = { feeAtomic: null, totalCostAtomic: null };
type Told = Partial<ReturnType<typeof buildReceipt>>;
// Each case holds its name, the change to the order, the part of the receipt it must produce and,
// if needed, a change to the source.
test.each<[string, Partial<AggOrder>, Told, Partial<ReceiptSource>?]>([
  [
    'never sent',
    UNEXECUTED,
    {
      heading: 'Trade not sent',
      status: 'warning',
      note: 'This trade was not executed. No funds were spent.',
    },
  ],
  [
    'not allowed where the person is',
    UNEXECUTED,
    {
      note: 'This trade isn’t available in your region, so it wasn’t placed. No funds were spent.',
    },
    { params: { refusal: 'region' } },
  ],
  [
    'refused as its market had closed',
    {
      ...UNEXECUTED,
      stateReason: 'AGG_PROVIDER_CONFIRMED_NOT_EXECUTED',
      submissionFailure: { kind: 'refused', region: true, overdue: false, marketClosed: true },
    },
    { heading: 'Market closed' },
  ],
  [
    'waiting for its fees',
    { ...NO_FEE, feeState: 'pending' },
    {
      note: 'Final fees are pending. See trade details.',
      detailsNote: 'Final fees are pending. Total cost is unavailable.',
      financialCheckAvailable: true,
    },
  ],
  [
    'without a total from its venue',
    { ...NO_FEE, feeState: 'unavailable', feeCompletenessReason: 'final_total_unreported' },
    {
      note: 'Final totals unavailable. See trade details.',
      detailsNote: 'Murn doesn’t add up fees and total cost for this venue yet.',
    },
  ],
  [
    'missing one venue’s fee',
    {
      ...NO_FEE,
      feeState: 'unavailable',
      feeCompletenessReason: 'breakdown_incomplete',
      feeDetails: { venueFees: [{ venue: 'kalshi', amountAtomic: null }], tradeFees: [] },
    },
    {
      detailsNote:
        'The provider hasn’t reported the final Kalshi venue fee. Total cost is unavailable.',
    },
  ],
  [
    'failed at the provider',
    { state: 'failed', filledSizeAtomic: '0', stateReason: 'AGG_PROVIDER_REPORTED_ERROR' },
    { heading: 'Trade failed', status: 'error' },
  ],
])('an order %s says so', (_case, change, expected, ...[source]) => {
  // Only the region case brings a source. For the others it is undefined here, so the default `{}`
  // of receiptOf steps in.
  expect(receiptOf(change, source)).toMatchObject(expected);
});

test('fee texts of the provider are read as they stand or not at all', () => {
  // Only the plain decimal is read. A leading zero, an exponent and an empty text give null
  // instead of a guessed amount, and so does 9007199255, although it is written plainly.
  expect(['0.5', '01', '1e3', '', '9007199255'].map(bridgeAmount)).toEqual([
    0.5,
    null,
    null,
    null,
    null,
  ]);
  // 'constructor' exists on every plain object through its prototype, so a careless lookup by key
  // would return a function here instead of the fallback text.
  expect(['skipped_zero', 'constructor'].map(collectionStatus)).toEqual([
    'Skipped: zero fee',
    'Not reported',
  ]);
  // With no operations at all, a missing relay fee counts as $0.00. A fee of 0.5 beside zero
  // operations contradicts the counts, so no figure is told.
  const bridge = { operationCount: 0, pricedOperationCount: 0, originGasCostUsd: null };
  const fees = (relayFeeUsd: string | null) =>
    receiptOf({ feeDetails: { tradeFees: [{ bridge: { ...bridge, relayFeeUsd } }] } }).details.at(
      -1,
    );
  expect(fees(null)?.value).toBe('$0.00');
  expect(fees('0.5')?.value).toBe('Not reported');
});

/**
 * Fits the default test order: 10 shares for $6.50 against 9 shares at the other venue. The market
 * id is put in upper case with its 0x kept, so the match must not hang on the case of letters.
 */
const SAVING: QuotedSaving = {
  venue: 'polymarket',
  name: 'Polymarket',
  extraShares: 1,
  routeShares: 10,
  aloneShares: 9,
  aloneCostUsd: 7,
  routeCostUsd: 6.5,
  savedUsd: 0.5,
  budgetUsd: 6.5,
  routeVenue: 'kalshi',
  conditionId: TEST_MARKET.toUpperCase().replace('0X', '0x'),
  outcomeIndex: 0,
  amountAtomic: micros(6.5),
};
test('a saving stands only on the order that was quoted with it', () => {
  // The same object has to come back, not a copy.
  expect(fittingSaving(testOrder(), SAVING)).toBe(SAVING);
  // Each entry breaks one condition: $0.004 is under the least saving of $0.005, 10 filled shares
  // are not more than 10, and then the venue, the amount and the outcome differ from the order.
  const others: Partial<QuotedSaving>[] = [
    { savedUsd: 0.004 },
    { aloneShares: 10 },
    { routeVenue: 'limitless' },
    { amountAtomic: micros(7) },
    { outcomeIndex: 1 },
  ];
  for (const other of others) {
    expect(fittingSaving(testOrder(), { ...SAVING, ...other })).toBeNull();
  }
});

describe('what a sale earned', () => {
  // A sale of $6.40 without net proceeds or a total, so the record can only be compared with its
  // cost.
  const sale = (change: Partial<AggOrder> = {}) =>
    testOrder({
      side: 'sell',
      costAtomic: micros(6.4),
      netProceedsAtomic: null,
      totalCostAtomic: null,
      ...change,
    });
  // Agrees with the sale above in order id, side, venue, shares and dollars. Each case then
  // changes what it wants to see disagree.
  const row = {
    id: 'kalshi-order',
    journalOrderId: 'order',
    side: 'sell',
    venue: 'kalshi',
    status: 'filled',
    sharesRaw: micros(10),
    costRaw: micros(6.4),
    realizedPnlUsd: 1.2,
  };
  // Puts the one row into a snapshot with complete order coverage. The cast is needed because only
  // part of an InsightsSnapshot is given.
  const pnlOf = (change: object, order = sale()) =>
    salePnl(
      order,
      {
        source: 'agg',
        userId: 'user',
        timeframe: 'lifetime',
        coverage: { orders: { complete: true } },
        orders: [{ ...row, ...change }],
      } as unknown as InsightsSnapshot,
      'user',
    );

  test('is told where the records agree', () => {
    expect(pnlOf({})).toMatchObject({
      row: { label: 'Realized P&L', value: '+$1.20', tone: 'up' },
      summary: true,
      note: '',
    });
    // A loss below one cent is told as '>-$0.01' and keeps its downward tone, since rounding it to
    // $0.00 would hide that it was a loss.
    expect(pnlOf({ realizedPnlUsd: -0.004 })?.row).toMatchObject({
      value: '>-$0.01',
      tone: 'down',
    });
    expect(pnlOf({ realizedPnlUsd: 0 })?.row).toMatchObject({ value: '$0.00', tone: 'high' });
    // No row belongs to this order and no result is known, so there is nothing to show, not even a
    // dash.
    expect(pnlOf({ realizedPnlUsd: undefined, journalOrderId: 'other' })).toBeNull();
  });

  test.each([
    ['a buy', { side: 'buy' }],
    ['other shares', { sharesRaw: micros(9) }],
    ['other dollars', { costRaw: micros(6) }],
  ])('is left open where the record names %s', (_case, change) => {
    // A result is known (1.2), but the record names another side, 9 shares instead of 10, or $6.00
    // instead of $6.40. The figure is held back and stays open for another check.
    expect(pnlOf(change)).toMatchObject({
      row: { value: '—' },
      check: true,
      note: 'The receipt and recorded trade details do not yet match.',
    });
  });

  test('may still come where the history is behind', () => {
    // A missing result stays open only with a reason from this list. Without one it counts as
    // final, and the note says that the costs are unavailable.
    const [pnlReason] = PNL_RECHECK_REASONS;
    expect(pnlOf({ realizedPnlUsd: null, pnlReason })?.check).toBe(true);
    expect(pnlOf({ realizedPnlUsd: null })).toMatchObject({
      check: false,
      note: 'Complete purchase costs are unavailable for this sale.',
    });
  });

  test('counts with every fee once they are final', () => {
    // The numbers fit together: $6.40 less the $0.10 fee leaves $6.30, which is also 10 shares at
    // $0.63.
    const fees = { venueFees: [{ venue: 'kalshi', amountAtomic: micros(0.1) }], tradeFees: [] };
    const settled = sale({
      feeState: 'final',
      netProceedsAtomic: micros(6.3),
      feeDetails: fees,
      fills: [testFill('kalshi', 10, 0.63)],
    });
    expect(pnlOf({ costRaw: micros(6.3) }, settled)?.summary).toBe(true);
    // The row still names $6.40, the amount before the fee, so it no longer agrees with the final
    // proceeds and stays out of the summary.
    expect(pnlOf({}, settled)?.summary).toBe(false);
  });
});

test('an order is read again only while a figure may still come', () => {
  const pending = testOrder({ ...NO_FEE, feeState: 'pending' });
  const created = Date.parse(pending.createdAt ?? '');
  // `elapsed` is the time since the visit began and `ageMs` the age of the order, two minutes
  // unless a case says otherwise. The two limits are separate.
  const at = (order: AggOrder, elapsed: number, ageMs = 120_000) =>
    nextReread(order, true, elapsed, created + ageMs);
  // The waits lead to the marks 4, 10, 20 and 60 seconds: after 5 seconds the next mark is 10,
  // which leaves 5. At 60 seconds no later mark remains.
  expect([0, 5_000, 30_000, 60_000].map((elapsed) => at(pending, elapsed))).toEqual([
    4_000,
    5_000,
    30_000,
    null,
  ]);
  // Eleven minutes is past the window of ten, however short the visit.
  expect(at(pending, 0, 660_000)).toBeNull();
  const cashback = { cashback: { state: 'pending' } };
  // With the fees settled only the cashback is open, and its first mark is at 20 seconds.
  expect(at(testOrder(cashback), 0)).toBe(20_000);
  expect(at(testOrder(), 0)).toBeNull();
  expect(at({ ...pending, orderType: 'limit' }, 0)).toBeNull();
});

test('a later reading takes nothing back', () => {
  const known = testOrder({ cashback: { state: 'earned', earnedAtomic: '5' } });
  const lost = { ...known, ...UNEXECUTED };
  // A filled order can't become an unfilled failure, so the earlier reading itself is returned.
  expect(settledOver(known, lost)).toBe(known);
  const behind = { ...known, ...NO_FEE, feeState: 'pending', cashback: { state: 'pending' } };
  // The newer reading knows less about both fees and cashback, so those fields come from the
  // earlier one. Turned around, the newer one wins with what it knows.
  expect(settledOver(known, behind)).toEqual(known);
  expect(settledOver(behind, known)).toEqual(known);
});

test('a receipt leads back to where the trade began', () => {
  const trade = { name: 'trade' };
  const tabs = { name: '(tabs)' };
  const market = { name: 'market/[id]', params: { id: '0x1', chart: 'odds' } };
  // The market right beneath the trade is returned to with all its parameters, so the chosen chart
  // survives.
  expect(backTarget([tabs, market, trade], '0x2')).toEqual({
    pathname: '/market/[id]',
    params: { id: '0x1', chart: 'odds' },
  });
  // With the tabs between them, the older market page doesn't count, and the id that was passed in
  // is used instead.
  expect(backTarget([market, tabs, trade], '0x2')).toMatchObject({ params: { id: '0x2' } });
  expect(backTarget([tabs, trade], null)).toBeNull();
});
