/*
 * Feeds server-shaped records through the reader and the view builder, and checks the strings,
 * order, sides and colours that reach the screen. Most cases start from one yes/no record and
 * override a few of its fields, so a case shows just what matters to it. The later tests take the
 * helpers around the view by themselves: ladder names, chip labels, the samples, and what a press
 * on a row buys. Records pass through `readMarketDetail` first, so a change in the reader can move
 * these results too.
 */
import { toRailCard } from '../markets/railCard';
import { readMarketDetail } from '../server/records/markets';
import { colors } from '../ui/theme';
import { ladderSideNames, liveToMarket, pageViewOf } from './pageView';
import { relatedChipLabel } from './relatedCards';
import { rowPurchase } from './rowPurchase';
import { MARKETS } from './samples';

/**
 * An id of the length of a condition id: "0x" and 64 times the same digit. With such an id an
 * outcome can count as a market of its own.
 */
const rung = (digit: string) => `0x${digit.repeat(64)}`;

/**
 * The id falls back to the name, which is no condition id, so the outcome stays a plain outcome of
 * its market unless a test passes a `rung`.
 */
const outcome = (
  name: string,
  probability: number | null,
  priceCents: number | null,
  id = name,
) => ({
  id,
  name,
  probability,
  priceCents,
});

/**
 * `change` is spread last and replaces whole fields, the outcomes included. "No" stands first and
 * is behind, so the order of the record and the order of the page differ.
 */
const viewOf = (change: object) =>
  liveToMarket(
    readMarketDetail(rung('A'))({
      question: 'Will it rain?',
      kind: 'binary',
      status: 'open',
      outcomes: [outcome('No', 0.477, 48), outcome('Yes', 0.523, 52)],
      ...change,
    }),
  );

// "Yes" leads with 0.523 and comes first, yet keeps index 1 from the record. Its side follows from
// its name and not from its place, and its "No" price is the 48¢ that the other outcome has
// itself.
test('a yes/no market has a price and a colour for each side', () => {
  const { outcomes, statements, category, volume, rules } = viewOf({ volumeUsd: 12_000 });
  expect(outcomes).toMatchObject([
    {
      name: 'Yes',
      outcomeIndex: 1,
      buySide: 'yes',
      percent: '52.3%',
      yesPrice: '~52¢',
      noPrice: '~48¢',
    },
    {
      name: 'No',
      outcomeIndex: 0,
      buySide: 'no',
      percent: '47.7%',
      yesPrice: '~48¢',
      noPrice: '~52¢',
    },
  ]);
  // The id of a line is put in lower case as a whole: `rung('A')` and "Yes" become `rung('a')` and
  // "yes".
  expect(statements).toMatchObject([
    { id: `${rung('a')}:yes`, color: colors.success },
    { label: 'No', color: colors.red400 },
  ]);
  expect([category, volume]).toEqual(['Markets', 'Vol $12k']);
  expect(rules.paragraphs).toEqual([expect.stringContaining('has not published')]);

  // Names other than yes and no leave the side to the place: Lakers at 0 is "yes", Celtics at 1 is
  // "no", although Celtics lead. A chance of 0.6 without a price in cents still shows a dash for
  // the price.
  const named = viewOf({ outcomes: [outcome('Lakers', 0.4, null), outcome('Celtics', 0.6, null)] });
  expect(named.outcomes).toMatchObject([
    { name: 'Celtics', buySide: 'no', yesPrice: '—' },
    { name: 'Lakers', buySide: 'yes' },
  ]);
});

test('a side with a name of its own has one colour on cards and on the page, whoever is ahead', () => {
  // Cards and the page may use different shades of blue; both count as the same hue here.
  const hueOf = (color: string | undefined) =>
    color === colors.blue500 || color === colors.blue400 ? 'blue' : color;
  // Each side leads once, so a colour that depended on rank would fail one of the two rounds.
  for (const [lakers, celtics] of [
    [0.4, 0.6],
    [0.7, 0.3],
  ] as const) {
    const outcomes = [outcome('Lakers', lakers, null), outcome('Celtics', celtics, null)];
    const market = readMarketDetail(rung('A'))({ question: 'Who?', kind: 'binary', outcomes });
    const page = pageViewOf(market).statements;
    const drawn = [
      toRailCard(market).outcomes.map(({ name, color }) => [name, hueOf(color)]),
      page.map(({ label, color }) => [label, hueOf(color)]),
    ].map(Object.fromEntries);
    // Turned into objects, the rows are compared by name and their order falls away. The first
    // entry is the card and the second is the page, and both must match the same colours.
    expect(drawn).toEqual(Array(2).fill({ Celtics: 'blue', Lakers: colors.red400 }));
  }
});

// The second outcome has a condition id of its own and becomes a market with two named sides; its
// "No" price is 100 - 52 = 48. "Draw" has neither id nor chance, so it sorts as 0 and comes last.
// Chances have no decimal here, as this is no two-way market.
test('the rungs of a ladder are markets of their own', () => {
  const view = viewOf({
    kind: 'multi',
    event: { id: 'e', title: 'Rain', marketCount: 2 },
    volume24hUsd: 500,
    outcomes: [
      outcome('Draw', null, null),
      { ...outcome('2.5', 0.523, 52, rung('B')), sides: ['O 2.5', 'u. 2.5'], closesAtMs: 7 },
    ],
  });
  // The volume of one day doesn't stand in for the missing total.
  expect(view.volume).toBe('Vol —');
  expect(view.outcomes).toMatchObject([
    {
      id: rung('B'),
      percent: '52%',
      yesPrice: '~52¢',
      noPrice: '~48¢',
      sideNames: { yes: 'Over 2.5', no: 'Under 2.5' },
      closesAtMs: 7,
    },
    { id: undefined, percent: '—', yesPrice: '—', noPrice: '—' },
  ]);
  expect(view.statements).toMatchObject([{ conditionId: rung('B') }, { neutral: true }]);
});

// The away team comes first in the key, so "nba-gsw-lal-2026-01-01" gives "GSW vs LAL". The
// related line with the same key is dropped, and the one of another game stays.
test('a game has teams when its key names them, and no other line of its own beside it', () => {
  const line = (conditionId: string, gameKey: string) => ({
    conditionId,
    outcomes: [],
    sports: { gameKey },
  });
  const game = viewOf({
    kind: 'game',
    sports: { gameKey: 'nba-gsw-lal-2026-01-01' },
    related: [line('0x1', 'nba-gsw-lal-2026-01-01'), line('0x2', 'nba-bos-nyk-2026-01-01')],
  });
  expect(game).toMatchObject({ kind: 'sport', sport: { title: 'GSW vs LAL' } });
  expect(game.related.map(({ key }) => key)).toEqual(['0x2']);
  // Nothing follows the two teams in this key, so it gives no header. Without any key, a game is
  // drawn as a two-way market.
  expect(viewOf({ kind: 'game', sports: { gameKey: 'nba-gsw-lal' } }).sport).toBeUndefined();
  expect(viewOf({ kind: 'game' }).kind).toBe('binary');
});

test('rules, facts and a dispute', () => {
  // Months count from 0, so 10 is November. Noon in local time keeps well away from the edges of
  // the day.
  const resolvesAtMs = new Date(2026, 10, 3, 12).getTime();
  const rules = { resolvesAtMs, source: 'AP', text: 'By {source}.', disputed: true };
  const view = viewOf({ rules });
  expect(view.facts.map(({ value }) => value)).toEqual(['—', 'Nov 3, 2026', 'AP']);
  expect(view.disputed).toBe(true);
  expect(view.rules.paragraphs).toEqual([expect.stringContaining('disputed'), 'By {source}.']);
  // 1e300 lies beyond what a `Date` can hold, and must end as a dash and not as "Invalid Date".
  expect(viewOf({ rules: { ...rules, resolvesAtMs: 1e300 } }).facts[1]?.value).toBe('—');
});

// The numbers must be equal and "Over" must come first. 2.50 and 2.5 are equal, and both sides
// then take the spelling of the first.
test.each([
  [['O 2.5', 'U 3.5'], undefined],
  [['U 2.5', 'O 2.5'], undefined],
  [['Over 2.50', 'Under 2.5'], { yes: 'Over 2.50', no: 'Under 2.50' }],
  [['Yes', 'No'], undefined],
  [null, undefined],
])('the sides %p', (sides, names) => expect(ladderSideNames(sides)).toEqual(names));

test.each([
  [0, null, '$0 Liquidity'],
  [0.004, null, '<$0.01 Liquidity'],
  [0.5, null, '$0.50 Liquidity'],
  [12_000, null, '$12k Liquidity'],
  [null, 1200, '$1k Vol'],
  [null, 0.5, ''],
])('the chip for liquidity %p and volume %p', (liquidityUsd, volumeUsd, text) =>
  expect(relatedChipLabel({ liquidityUsd, volumeUsd, volume24hUsd: null })).toBe(text),
);

test('every sample is found under its own key', () => {
  for (const [key, view] of Object.entries(MARKETS)) expect(view.key).toBe(key);
});

test('a row buys what it names, or nothing', () => {
  const event = { id: 'e', marketCount: 2 };
  /** What "Yes" and "No" of each row buy, or a row's one button. */
  const boughtOn = (kind: string, names: string[], change: object = {}) => {
    const ids = 'ids' in change;
    // The chances rise with the place: 0, 0.1, 0.2. The page sorts them downwards, which turns the
    // listed order around.
    const outcomes = names.map((name, at) =>
      outcome(name, at / 10, 10, ids ? rung(`${at}`) : name),
    );
    const view = viewOf({ kind, ...change, outcomes });
    // A row with a side has one button; a row without one is pressed on "yes" and on "no".
    const rows = view.outcomes.map((row) =>
      (row.buySide ? [row.buySide] : (['yes', 'no'] as const))
        .map((pressed) => {
          // "-" stands for a press that buys nothing. A market of its own is told by the last
          // digit of its id, which is its place in the list, and a plain outcome by its name.
          const { row: bought, side } = rowPurchase(view, row, pressed) ?? {};
          return bought ? `${bought.id?.at(-1) ?? bought.name} ${side}` : '-';
        })
        .join(', '),
    );
    // Back in the order in which the names were given.
    return rows.reverse();
  };
  const teams = ['Ajax', 'PSV'];
  const nothing = ['-, -', '-, -'];
  expect(boughtOn('binary', teams)).toEqual(['Ajax yes', 'PSV no']);
  expect(boughtOn('scalar', teams)).toEqual(['Ajax yes', 'PSV no']);
  // With two outcomes and no event, "No" on Ajax buys the other team, and the reverse. A third
  // outcome leaves no single opposite, so nothing is bought.
  expect(boughtOn('multi', teams)).toEqual(['Ajax yes, PSV no', 'PSV no, Ajax yes']);
  expect(boughtOn('multi', [...teams, 'Draw'])).toEqual([...nothing, '-, -']);
  expect(boughtOn('multi', teams, { event })).toEqual(nothing);
  expect(boughtOn('multi', ['No', 'Yes'], { event })).toEqual(['No no', 'Yes yes']);
  expect(boughtOn('binary', ['Yes'])).toEqual(['Yes yes, Yes no']);
  // Rows with ids of their own buy both of their sides, whatever the kind of the record and with
  // or without an event.
  for (const kind of ['multi', 'scalar', 'binary', 'game']) {
    for (const change of [{ ids: true }, { ids: true, event }]) {
      expect(boughtOn(kind, teams, change)).toEqual(['0 yes, 0 no', '1 yes, 1 no']);
    }
  }
  // One name is "Yes" and the other isn't "No", so the pair buys nothing.
  expect(boughtOn('binary', ['Ajax', 'Yes'])).toEqual(['-', '-']);
  // A prop's sides in the wrong order, or in an order of its own.
  const sports = { marketGroup: 'player_props' };
  expect(boughtOn('binary', ['Under 2.5', 'Over 2.5'], { sports })).toEqual(['-', '-']);
  expect(boughtOn('binary', ['No', 'Yes'], { sports })).toEqual(['No no', 'Yes yes']);
});
