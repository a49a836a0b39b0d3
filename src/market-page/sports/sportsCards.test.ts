/*
 * Checks the path from a board's markets to what a tab shows: groups of alternate lines, cards,
 * prices, buy routes, results and the names of positions. Markets are made by `testLine`, put on a
 * board by `testBoard` and sorted into tabs before the code under test sees them. Live quotes and
 * decided winners are handed in as plain functions, so each case sets its own.
 */
import { testHolding } from '../../markets/testHolding';
import { type BoardMarket, readMarketDetail } from '../../server/records/markets';
import { marketResolution } from '../marketResolution';
import { liveToMarket } from '../pageView';
import { positionName } from '../positions/positionName';
import { buildGroups, type LinesContext } from './lineGroups';
import {
  lineResolution,
  resultName,
  resultVolume,
  sportsCardResolution,
  sportsResult,
} from './lineResolution';
import type { LiveLines } from './liveLines';
import { groupBuyRoute, groupSides, lineBuyRoute, tabLines } from './sportsCards';
import { buildSportsMarketTabs } from './sportsTabs';
import { testBoard, testLine } from './testBoard';

/**
 * With no quotes, no fresh book and no winner, prices can come only from the market's own record.
 */
const SILENT: LiveLines = {
  quotes: () => undefined,
  freshBookQuotes: () => undefined,
  decidedWinner: () => null,
};

/**
 * The value belongs to the first side, the Lakers; the Warriors get its opposite. `more` is spread
 * last and replaces whole fields, so a case that passes `sports` has to repeat the line's type and
 * value.
 */
const spread = (id: string, value: number, more: object = {}) =>
  testLine({
    id,
    question: `Warriors vs Lakers: Spread Lakers (${value > 0 ? '+' : ''}${value})`,
    sides: ['Lakers', 'Warriors'],
    sports: { lineType: 'spread', lineValue: value },
    ...more,
  });
/**
 * `said` is the number in the question, which can be made to differ from the line's own value.
 */
const total = (id: string, value: number, said = value) =>
  testLine({
    id,
    question: `Warriors vs Lakers: O/U ${said}`,
    sides: ['Over', 'Under'],
    sports: { lineType: 'total', lineValue: value },
  });

/**
 * Works on the first tab that the board yields, or on an empty one when it yields none. Nothing is
 * picked or held unless `change` says so.
 */
const contextOf = (lists: object, change: Partial<LinesContext> = {}): LinesContext => {
  const board = testBoard(lists);
  const tab = buildSportsMarketTabs(board)[0] ?? { label: '', markets: [] };
  return { board, tab, gameKey: board.gameKey, picks: new Map(), held: new Set(), ...change };
};

/**
 * The page's own market is `own`, so lines with other ids are resolved from their own record and
 * the live winner, not from the page.
 */
const view = liveToMarket(readMarketDetail('own')({ outcomes: [] }));
const page = { view, resolution: marketResolution(view, null, 0) };
const resolutionOf = (market: BoardMarket) => lineResolution(market, page, () => null);

test('lines that differ by their number are one group, open on the held line or the middle one unless one is picked', () => {
  const lists = { spreads: [4.5, -3.5, 3.5, -4.5].map((value) => spread(`s${value}`, value)) };
  const [group, ...others] = buildGroups('spread', contextOf(lists));
  expect(others).toEqual([]);
  // Values are ordered by size without their sign, the negative one first. Of the four, the third
  // (-4.5) counts as the middle one.
  expect(group).toMatchObject({
    label: 'Lakers Spreads',
    values: [-3.5, 3.5, -4.5, 4.5],
    selected: -4.5,
    volumeLabel: null,
  });
  const held = new Set(['s3.5']);
  expect(buildGroups('spread', contextOf(lists, { held }))[0]).toMatchObject({
    selected: 3.5,
    heldValues: [3.5],
  });
  // The pick is stored under the key of the group built above, and it beats the held 3.5.
  const picks = new Map([[group?.key ?? '', 4.5]]);
  const [picked] = buildGroups('spread', contextOf(lists, { held, picks }));
  expect(picked?.market.conditionId).toBe('s4.5');
});

test('a total that says another number than its line stands alone', () => {
  // Line `c` has the value 222.5 but its question says O/U 9, so it can't join the other two and
  // takes its label from the question.
  const lists = { totals: [total('a', 220.5), total('b', 221.5), total('c', 222.5, 9)] };
  const groups = buildGroups('total', contextOf(lists));
  expect(groups.map(({ label, values }) => [label, values])).toEqual([
    ['Match Totals', [220.5, 221.5]],
    ['O/U 9', [222.5]],
  ]);
});

test('of two markets with one line the busier shows, with the volume of both', () => {
  const lists = {
    spreads: [spread('a', -3.5, { volume24hUsd: 234 }), spread('b', -3.5, { volume24hUsd: 1000 })],
  };
  const [group] = buildGroups('spread', contextOf(lists));
  // 234 and 1000 make 1234, shown as $1.2k, while the market kept is `b`, the one with 1000.
  expect(group?.volumeLabel).toBe('Vol. $1.2k');
  expect(group?.market.conditionId).toBe('b');
});

test('a group’s sides take the ask of a fresh book, else the latest chance', () => {
  const [group] = buildGroups('spread', contextOf({ spreads: [spread('s', -3.5)] }));
  if (!group) throw new Error('No group.');
  const { left, right } = groupSides(group, {
    ...SILENT,
    // The Warriors have only a quote, so their price is marked as approximate with `~`. The Lakers
    // have an ask in the book, which shows plain. Both names are in another case than the
    // market's, and still match.
    quotes: () => [{ name: 'warriors', price: 0.42 }],
    freshBookQuotes: () => [{ name: 'LAKERS', ask: 0.61 }],
  });
  expect(left).toMatchObject({ label: 'Lakers -3.5', price: '61¢', side: 'yes' });
  expect(right).toMatchObject({ label: 'Warriors +3.5', price: '~42¢', side: 'no' });
  // The route names the outcome without its number; the number is kept in `sideLabel`.
  expect(right && groupBuyRoute(group, right).params).toMatchObject({
    market: 's',
    outcome: 'Warriors',
    side: 'no',
    sideLabel: 'Warriors +3.5',
  });
});

test('what still trades comes first, the rest by volume', () => {
  const line = (id: string, volume24hUsd: number, more: object = {}) =>
    testLine({ id, question: id, sports: { lineType: 'moneyline' }, volume24hUsd, ...more });
  // The closed line has the largest volume, so it would lead if volume were compared before
  // whether a line trades.
  const lists = {
    moneyline: [line('closed', 9, { status: 'closed' }), line('low', 1), line('high', 5)],
  };
  const { cards, groups } = tabLines(contextOf(lists), undefined, resolutionOf);
  expect(groups).toEqual([]);
  expect(cards.map(({ id }) => id)).toEqual(['high', 'low', 'closed']);
  expect(cards[0]).toMatchObject({ context: 'Moneyline', percent: '60%', yesPrice: '~60¢' });
  const [card] = cards;
  const market = contextOf(lists).tab.markets[1];
  expect(card && market && lineBuyRoute(market, card, 'no').params).toMatchObject({
    outcome: 'No',
    side: 'no',
    title: 'high',
  });
});

/**
 * The winner is the second outcome listed, yet the expected result is true: the result follows the
 * yes side, not the place in the list.
 */
const winnerLast = { sides: ['No', 'Yes'] as [string, string], winner: 'Yes' };

// After the name, each row gives the change to the market, the side that the live book has
// decided, whether it can trade, the result's name, the text in place of the volume, and the
// result: true for yes, false for no, null while open or when split.
test.each([
  ['open', {}, null, true, 'Pending', undefined, null],
  ['decided by its book', {}, 'no', false, 'no', 'Settles after the match', false],
  ['won', { winner: 'Yes' }, null, false, 'Yes', undefined, true],
  ['won by what it lists last', winnerLast, null, false, 'Yes', undefined, true],
  [
    'about to be won',
    { pendingResult: { winner: 'No' } },
    null,
    false,
    'No',
    'Settles after the match',
    false,
  ],
  ['split', { split: true }, null, false, 'Not played', '50/50 · each share paid 50¢', null],
  [
    'about to be split',
    { pendingResult: { split: null } },
    'yes',
    false,
    'Not played',
    'Settles 50/50',
    null,
  ],
])('a line that is %s', (_, change, decided, canTrade, name, volume, result) => {
  const [market] = testBoard({ other: [testLine({ id: 'x', question: 'x', ...change })] }).other;
  if (!market) throw new Error('No market.');
  // The third argument stands for the live winner and answers the same for whatever market it is
  // asked about.
  const resolution = sportsCardResolution(market, page, () => decided);
  expect(resolution.canTrade).toBe(canTrade);
  expect(resultName(resolution)).toBe(name);
  expect(resultVolume('', resolution)).toBe(volume);
  expect(sportsResult(resolution)).toBe(result);
});

test('the page hears of the end of its own market first', () => {
  // `OWN` here and `own` on the page are one market, as case doesn't count in ids.
  const [market] = testBoard({ other: [testLine({ id: 'OWN', question: 'x' })] }).other;
  const own = liveToMarket(
    readMarketDetail('own')({
      outcomes: ['Yes', 'No'].map((name, at) => ({ id: `OWN-${at}`, name })),
    }),
  );
  // The result "No" is known to the page alone: the line has no winner and the live callback gives
  // null. So `results` must have come from the page, with false for Yes and true for No.
  const resolution = marketResolution(own, 'No', 0);
  expect(
    market && sportsCardResolution(market, { view: own, resolution }, () => null),
  ).toMatchObject({
    status: 'resolved',
    results: [false, true],
    canTrade: false,
  });
});

test('a prop whose sides can’t be told apart doesn’t trade, nor answers that are markets', () => {
  const line = { id: 'x', question: 'x' };
  // An id of 0x and 64 hex digits has the shape of a market's id, which marks this answer as a
  // market and not a side to buy.
  const answer = { id: `0x${'a'.repeat(64)}`, name: 'Lakers' };
  // Over and over differ only in case, so a name can't tell which side is meant.
  const lines = [
    testLine({ ...line, sides: ['Over', 'over'], sports: { marketGroup: 'player_props' } }),
    { ...testLine(line), outcomes: [answer] },
  ];
  for (const market of testBoard({ props: lines }).props) {
    const resolution = resolutionOf(market);
    expect(resolution).toMatchObject({ canTrade: false, sidesUnavailable: true });
    expect(resultName(resolution)).toBe('Sides unavailable');
  }
});

test('a position is named after its line, its row or the market', () => {
  const board = testBoard({
    moneyline: [
      testLine({
        id: 'm',
        question: 'Who wins?',
        sides: ['Lakers', 'Warriors'],
        sports: { lineType: 'moneyline' },
      }),
    ],
    spreads: [
      spread('h', -3.5, {
        sports: {
          gameKey: 'nba-gsw-lal-2026-01-01',
          lineType: 'spread',
          lineValue: -3.5,
          linePeriod: 'h1',
        },
      }),
    ],
  });
  const tabs = buildSportsMarketTabs(board);
  // The page's market has a row `r`, which is on no tab of the board, so a holding in it can only
  // be named from here.
  const game = {
    title: 'The game',
    outcomes: [{ id: 'r', name: '$100', percent: '', yesPrice: '', noPrice: '' }],
  };
  const nameOf = (conditionId: string, outcome: string) =>
    positionName(testHolding({}, { conditionId, outcome }), game, tabs, board.title);
  // The ids `M` and `R` match in spite of their case. The Warriors are the second side of a -3.5
  // line and so get +3.5. `z` is found neither on the board nor among the rows, so the game's
  // title names it, and its blank outcome reads as Yes.
  expect(nameOf('M', 'lakers')).toEqual({ pill: 'Lakers', name: 'Moneyline' });
  expect(nameOf('h', 'Warriors')).toEqual({ pill: 'Warriors +3.5', name: '1st Half Spread' });
  expect(nameOf('R', 'No')).toEqual({ pill: 'No', name: '$100' });
  expect(nameOf('z', ' ')).toEqual({ pill: 'Yes', name: 'The game' });
});
