/*
 * Covers what can be done with a held position: the actions that a row or a line offers, where
 * buying and selling lead, whether a sale is still possible, and who won a held market. The tests
 * share a binary market, a ladder of two rungs, and a yes and a no position that both belong to
 * the first rung. Where a case needs something else, it spreads these into a changed copy. Several
 * ids differ from their counterparts only in letter case, so matching has to ignore case.
 */
import { testHolding } from '../../markets/testHolding';
import { readMarketDetail } from '../../server/records/markets';
import type { ActionDialogModel } from '../../ui/ActionDialog';
import { bothSidesCard, sideBuyRoute } from '../bothSidesCard';
import { marketResolution } from '../marketResolution';
import { liveToMarket } from '../pageView';
import { sportsCardResolution } from '../sports/lineResolution';
import { testBoard, testLine } from '../sports/testBoard';
import { buyQuoteDestination, rowBuyRoute, sellRoute } from '../tradeRoutes';
import { canSell } from './canSell';
import { winnerFor } from './heldResults';
import { heldOnLine, heldRowsFirst, rowState } from './heldSides';

/**
 * The digit is repeated 64 times after 0x. id('b') and id('B') must therefore be treated as the
 * same market.
 */
const id = (digit: string) => `0x${digit.repeat(64)}`;
const outcome = (name: string, priceCents: number, outcomeId = name) => ({
  id: outcomeId,
  name,
  probability: priceCents / 100,
  priceCents,
});

const detail = readMarketDetail(id('a'))({
  question: 'Rain?',
  kind: 'binary',
  status: 'open',
  outcomes: [outcome('Yes', 52), outcome('No', 48)],
});
const view = liveToMarket(detail);
/**
 * Only the first rung has side names and a closing time of its own. Its sides are given as "O 2.5"
 * and "U 2.5" but appear as "Over 2.5" and "Under 2.5" in the expectations below.
 */
const ladder = liveToMarket(
  readMarketDetail(id('e'))({
    question: 'How much rain?',
    kind: 'multi',
    status: 'open',
    outcomes: [
      { ...outcome('2.5', 60, id('b')), sides: ['O 2.5', 'U 2.5'], closesAtMs: 99 },
      outcome('3.5', 30, id('c')),
    ],
  }),
);
const [rung, otherRung] = ladder.outcomes;
// Narrows both rungs for the type checker, and stops the whole suite early if the reader returned
// fewer than two.
if (!rung || !otherRung) throw new Error('No rungs.');

/**
 * Collects opened dialogs in asked, so that a test can press their buttons by index, and mocks
 * sell and buy to see what those presses reach. A fresh context is needed wherever calls are
 * counted.
 */
function rowContext(holdings: ReturnType<typeof testHolding>[]) {
  const asked: ActionDialogModel[] = [];
  const sell = jest.fn();
  const buy = jest.fn();
  const ask = (dialog: ActionDialogModel) => void asked.push(dialog);
  const reasonText = () => '';
  return { holdings, sell, buy, ask, reasonText, priceUnavailable: false, asked };
}

const yes = testHolding({ kalshi: 10 }, { conditionId: id('B'), outcome: 'Yes' });
/**
 * The missing value is what leaves "Under 2.5" without an amount in the sale dialog.
 */
const no = testHolding(
  { kalshi: 5 },
  { conditionId: id('b'), outcome: 'No', currentValueUsd: null },
);

test('who holds both sides of a row is asked which to sell and which to buy', () => {
  const context = rowContext([yes, no]);
  const row = rowState(rung, context);
  // The order of these two calls decides which dialog comes first in asked: the sale, then the
  // purchase.
  row.onSell?.();
  row.onBuyMore?.();
  const [sale, purchase] = context.asked;
  expect(sale?.message).toBe('You hold Over 2.5 and Under 2.5 on 2.5.');
  expect(sale?.actions.map(({ label }) => label)).toEqual([
    'Over 2.5 · $5.00',
    'Under 2.5',
    'Cancel',
  ]);
  expect(purchase?.actions.map(({ label }) => label)).toEqual([
    'Over 2.5 ~60¢',
    'Under 2.5 ~40¢',
    'Cancel',
  ]);
  // Index 1 is the no side in the sale, index 0 the yes side in the purchase, so this also proves
  // that the buttons aren't swapped.
  sale?.actions[1]?.onPress?.();
  purchase?.actions[0]?.onPress?.();
  expect(context.sell).toHaveBeenCalledWith(no);
  expect(context.buy).toHaveBeenCalledWith(rung, 'yes');
  expect(row).toMatchObject({ owned: true, bubble: { bets: 2 } });
});

test('a held No side buys more at its own price; two positions of one side are no clear state', () => {
  // The side is recognised both by the plain word and by the rung's own name for it. The rung's
  // yes costs 60, so the held no side must show about 40 in the first price.
  for (const held of [no, { ...no, outcome: 'Under 2.5' }]) {
    expect(rowState(rung, rowContext([held]))).toMatchObject({
      owned: true,
      buySide: 'no',
      yesPrice: '~40¢',
    });
  }
  // Two yes positions make no pair and no single holding, so the row falls back to its unheld
  // state with the yes price.
  expect(rowState(rung, rowContext([yes, yes]))).toMatchObject({ owned: false, yesPrice: '~60¢' });
  expect(rowState(otherRung, rowContext([yes])).owned).toBe(false);
  expect(heldRowsFirst(ladder.outcomes, [{ ...yes, conditionId: id('C') }])).toEqual([
    otherRung,
    rung,
  ]);
});

// The listed id stands first in the row's listing and so names its yes side. The position's own
// outcome id equals it in the first case and differs in the second; in the third there is no
// listing at all.
test.each([
  ['its first side', 'Ajax', 'kalshi-outcome', 'yes'],
  ['its second', 'PSV', 'kalshi-other', 'no'],
  ['a side that nobody can tell', 'PSV', null, undefined],
])('on a rung with sides of its own, %s buys more of itself', (_, name, listed, side) => {
  const listing = { venue: 'kalshi', venueMarketId: 'kalshi-market' };
  const matches = {
    ...outcome('Cup', 50, id('b')),
    matchStatus: 'verified',
    matchedMarkets: [{ ...listing, venueMarketOutcomeIds: [listed ?? ''] }],
  };
  // Without side names, "Ajax" or "PSV" says nothing about yes or no, so only the listing can
  // decide.
  const row = { ...rung, sideNames: undefined, matches: listed ? matches : undefined };
  const context = rowContext([{ ...yes, outcome: name }]);
  const state = rowState(row, context);
  // In the third case onBuy is undefined and nothing is called, which is why the expected list of
  // calls is empty.
  state.onBuy?.(state.buySide ?? 'yes');
  expect(context.buy.mock.calls).toEqual(side ? [[row, side]] : []);
});

test('of two rungs of one name, the held one is told by its market', () => {
  // Both rungs keep their own market ids, so the shared name must not make the second one look
  // held.
  const smiths = [rung, otherRung].map((row) => ({ ...row, name: 'Smith' }));
  const states = smiths.map((row) => rowState(row, rowContext([yes])).owned);
  expect(states).toEqual([true, false]);
});

test('a line is held on the side that its position names', () => {
  const context = rowContext([]);
  // This choice has no buy function, hence no onBuyMore further down, even with both sides held.
  const side = { name: 'x', price: '1¢' };
  const line = { id: id('b'), yesLabel: 'YES', yes: side, no: side };
  expect(heldOnLine(line, [yes], context)?.side).toBe('yes');
  const both = heldOnLine(line, [yes, no], context);
  expect(both?.side).toBe('both');
  expect(both?.onBuyMore).toBeUndefined();
  expect(heldOnLine(line, [yes, yes], context)).toBeUndefined();
  // The position says "Yes", which matches neither "Lakers" nor the default "No", so its side
  // stays unknown.
  expect(heldOnLine({ ...line, yesLabel: 'Lakers' }, [yes], context)).toBeUndefined();
});

test('where a buy leads', () => {
  expect(rowBuyRoute(ladder, rung, 'no')?.params).toEqual({
    market: id('b'),
    outcome: '2.5',
    side: 'no',
    title: 'How much rain?',
    resolvesAtMs: '99',
    yesLabel: 'Over 2.5',
    noLabel: 'Under 2.5',
  });
  // The end of the round is worked out from the slug: 1700000100 seconds plus 5 minutes is
  // 1700000400, given in milliseconds. The 99 passed as closing time doesn't appear in the result.
  const round = { key: 'k', title: 't', slug: 'BTC-updown-5m-1700000100' };
  expect(buyQuoteDestination(round, { name: 'Up' }, 'yes', 99).params).toEqual({
    market: 'k',
    outcome: 'Up',
    side: 'yes',
    title: 't',
    onlyVenue: 'polymarket',
    roundEndMs: '1700000400000',
  });
});

test('the card for both sides shows no price for a side that can’t be bought', () => {
  // The last argument tells which names can be bought. The held side is found although the
  // position writes "no" in lower case, and that spelling is kept in held.
  const card = bothSidesCard(view, { ...yes, outcome: 'no' }, (name) => name === 'Yes');
  expect(card).toMatchObject({
    yes: { name: 'Yes', price: '~52¢', available: true },
    no: { name: 'No', price: '—', available: false },
    held: { side: 'no', name: 'no' },
  });
  // Buying the no side still names the first outcome, "Yes", and lets side tell the difference.
  expect(card && sideBuyRoute(view, card, 'no').params).toMatchObject({
    outcome: 'Yes',
    side: 'no',
    noLabel: 'No',
  });
});

test('the side named first is bought as such, however likely the other is', () => {
  const outcomes = [outcome('Above', 20), outcome('Below', 80)];
  const card = bothSidesCard(liveToMarket({ ...detail, outcomes }), null, () => true);
  expect([card?.yes.name, card?.no.name]).toEqual(['Above', 'Below']);
});

describe('where a sale leads', () => {
  const sale = { view, detail };
  // The start of the game is passed along in all sales made through this helper, and comes out as
  // text like the other parameters.
  const sold = (venues: Record<string, number>, change = {}) =>
    sellRoute(testHolding(venues, change), { ...sale, gameStartMs: 7 })?.params;

  test('a position of the market’s own venue is sold by its outcome', () => {
    expect(
      sold({ polymarket: 3 }, { positionId: 'p', conditionId: id('A'), outcome: 'No' }),
    ).toEqual({
      market: id('A'),
      outcome: 'No',
      outcomeIndex: '1',
      title: 'Rain?',
      shares: '3',
      gameStartMs: '7',
    });
  });

  test('a player’s prop is sold by its side, whatever its place in the list', () => {
    // Place and index are set against each other: "Under 9.5" stands at place 0 but has
    // outcomeIndex 1, which is what the route must carry.
    const outcomes = ['Under 9.5', 'Over 9.5'].map((name, at) => ({
      ...outcome(name, 50),
      outcomeIndex: 1 - at,
    }));
    const prop = { ...detail, sports: { marketGroup: 'player_props' }, outcomes };
    const holding = { positionId: 'p', conditionId: id('A'), outcome: 'Under 9.5' };
    const route = sellRoute(testHolding({ polymarket: 3 }, holding), { view, detail: prop });
    expect(route?.params.outcomeIndex).toBe('1');
  });

  test('others by what their venues hold, at most eight of them', () => {
    // The 0.001 share at the second venue is too little to count, so one venue is left and the
    // route can name it.
    expect(sold({ kalshi: 3, myriad: 0.001 })).toMatchObject({ venue: 'kalshi', shares: '3' });
    // With two venues none is named. The sum has to read "0.3", although adding 0.1 and 0.2 in
    // floating point gives slightly more.
    const two = sold({ kalshi: 0.1, myriad: 0.2 });
    expect(two).toMatchObject({ venueMarketOutcomeId: 'myriad-outcome', shares: '0.3' });
    expect(two?.venue).toBeUndefined();
    const all =
      'polymarket kalshi limitless opinion predict probable myriad hyperliquid novig prophetx';
    // The ten venues hold 1 to 10 shares, 55 together. Keeping the eight largest drops 1 and 2,
    // which leaves the 52 expected below.
    const ten = sold(Object.fromEntries(all.split(' ').map((venue, at) => [venue, at + 1])));
    expect(JSON.parse(ten?.legs ?? '')).toHaveLength(8);
    expect(ten?.shares).toBe('52');
    // A position this small on its own gives no route at all.
    expect(sold({ kalshi: 0.009 })).toBeUndefined();
  });
});

test('nothing is sold on a market or a line that has ended', () => {
  const board = testBoard({
    other: [
      testLine({ id: 'open', question: '' }),
      testLine({ id: 'over', question: '', pendingResult: { winner: 'Yes' } }),
    ],
  });
  const canSellOn = (conditionId: string, live: string | null = null) => {
    // The second argument is a winner heard live for the page's market; null means that none is
    // known yet.
    const page = { view, resolution: marketResolution(view, live, 0) };
    return canSell({ ...yes, conditionId }, page, {
      board,
      resolutionOf: (market) => sportsCardResolution(market, page, () => null),
    });
  };
  expect([canSellOn(view.key), canSellOn('open'), canSellOn('over')]).toEqual([true, true, false]);
  // A winner on the page's own market stops its sale, but the other line is judged by its own card
  // and can still be sold.
  expect([canSellOn(view.key, 'Yes'), canSellOn('open', 'Yes')]).toEqual([false, true]);
});

test('a held market’s winner, from whoever knows it first', () => {
  const line = testLine({ id: id('d'), question: 'Who wins?', sides: ['Lakers', 'Warriors'] });
  const board = testBoard({ moneyline: [line] });
  // The first rung has lost and the second is undecided, so false must be told apart from null:
  // "No" for one, no winner for the other.
  const ladderEnd = { ...marketResolution(ladder, null, 0), results: [false, null] };
  const nobody = () => null;
  const winnerOf = (
    conditionId: string,
    change: Partial<Parameters<typeof winnerFor>[1]> = {},
    decidedWinner: (id: string) => string | null = nobody,
  ) => {
    const resolution = marketResolution(change.view ?? view, null, 0);
    // The spread comes last, so a case can replace any of these; the resolution above already
    // follows a changed view.
    const known = { view, resolution, board: null, results: new Map(), ...change };
    return winnerFor(testHolding({ kalshi: 1 }, { conditionId }), known, decidedWinner);
  };
  expect(winnerOf(id('a'))).toBeNull();
  expect(winnerOf(id('a'), { resolution: marketResolution(view, 'No', 0) })).toBe('No');
  // The position has the id in upper case while the map's key is in lower case, so this passes
  // only if the lookup converts it.
  expect(winnerOf(id('B'), { results: new Map([[id('b'), 'Yes']]) })).toBe('Yes');
  expect(winnerOf(id('b'), { view: ladder, resolution: ladderEnd })).toBe('No');
  expect(winnerOf(id('c'), { view: ladder, resolution: ladderEnd })).toBeNull();
  expect(winnerOf(id('d'), { board })).toBeNull();
  // The line itself has no result, as the case before shows, so the name can only come from the
  // callback.
  expect(winnerOf(id('d'), { board }, () => 'Lakers')).toBe('Lakers');
});
