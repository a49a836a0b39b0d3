/*
 * Checks which outcome counts as a market's first side and how both sides are labelled. The line
 * helper builds a Lakers and Celtics market whose outcomes, sports fields and other parts each
 * test can replace. The tests go from the order of the sides to the sign of a spread, then to the
 * labels and titles built on both, and end with the side of a past trade.
 */
import type { MarketOutcome, MarketSports } from '../server/records/markets';
import {
  lineOutcomes,
  lineSideLabels,
  marketSideLabel,
  outcomeSideLabel,
  sideLabelTitle,
  signedLineValue,
  tradedOutcomeIndex,
} from './sides';

const outcome = (name: string, more: Partial<MarketOutcome> = {}): MarketOutcome => ({
  id: `id-${name}`,
  name,
  probability: 0.5,
  priceCents: 50,
  ...more,
});

const line = (names: string[], sports?: MarketSports, more: object = {}) => ({
  question: 'Lakers vs. Celtics',
  slug: 'nba-lal-bos',
  outcomes: names.map((name) => outcome(name)),
  ...(sports && { sports }),
  ...more,
});

const sidesOf = (market: Parameters<typeof lineOutcomes>[0]) =>
  lineOutcomes(market).map((side) => side?.name);

test('sides do not follow the order of the list', () => {
  expect(sidesOf(line(['No', 'Yes']))).toEqual(['Yes', 'No']);
  expect(sidesOf(line(['Lakers', 'Celtics']))).toEqual(['Lakers', 'Celtics']);
  expect(sidesOf(line(['Lakers']))).toEqual(['Lakers', undefined]);
  // No outcome here claims the first side, so the list order decides and No stays in front.
  expect(sidesOf(line(['No', 'Lakers']))).toEqual(['No', 'Lakers']);
});

// A prop is stricter than other markets: with a count other than two, a blank or repeated id, or a
// No in first place, it has no sides at all.
test.each<[string, MarketOutcome[], (string | undefined)[]]>([
  ['indexes', [outcome('B', { outcomeIndex: 1 }), outcome('A', { outcomeIndex: 0 })], ['A', 'B']],
  ['names', [outcome('no'), outcome('YES')], ['YES', 'no']],
  ['three outcomes', [outcome('Yes'), outcome('No'), outcome('Push')], []],
  ['a blank id', [outcome('Yes', { id: ' ' }), outcome('No')], []],
  ['one id twice', [outcome('Yes', { id: 'A' }), outcome('No', { id: 'a' })], []],
  ['the wrong way', [outcome('No', { outcomeIndex: 0 }), outcome('A', { outcomeIndex: 1 })], []],
])('the sides of a player prop: %s', (_, outcomes, names) => {
  const market = { ...line([], { marketGroup: 'player_props' }), outcomes };
  expect(sidesOf(market)).toEqual(names.length > 0 ? names : [undefined, undefined]);
});

// The columns are the line value, the question, the first side's name, the slug and the expected
// sign. A positive 3.5 needs a sign from one of the texts, and texts that contradict each other or
// a negative value give null.
test.each<[number, string, string, string, number | null]>([
  [3.5, 'Lakers (-3.5)?', 'Yes', '', -3.5],
  [3.5, 'Lakers (+3.5)?', 'Yes', '', 3.5],
  [3.5, 'Lakers −3.5', 'Lakers +3.5', '', null],
  [-3.5, 'Lakers +3.5', 'Yes', '', null],
  [3.5, 'Lakers', 'Yes', 'nba-lal-bos-spread-home-3pt5', -3.5],
  [3.5, 'Lakers', 'Yes', 'nba-lal-bos-spread-away-3pt5', null],
  [-3.5, 'Lakers', 'Yes', '', -3.5],
  [0, 'Lakers', 'Yes', '', 0],
])(
  'the sign of a spread of %p in "%s", side "%s", "%s"',
  (lineValue, question, name, slug, value) => {
    const sports = { lineType: 'spread', lineSide: 'home', lineValue };
    expect(signedLineValue(line([name, 'No'], sports, { question, slug }))).toBe(value);
  },
);

const spread = { lineType: 'spread', lineValue: -3.5 };
const total = { lineType: 'total', lineValue: 220.5 };

// In a key such as nba-lal-bos-1 the away team comes before the home team, so a home line belongs
// to BOS. Without the fourth part the teams are not used, and Yes and No share one number. For two
// named teams the second gets the opposite sign.
test.each<[string[], MarketSports, (string | null)[]]>([
  [
    ['Yes', 'No'],
    { ...spread, lineSide: 'home', gameKey: 'nba-lal-bos-1' },
    ['BOS -3.5', 'LAL +3.5'],
  ],
  [
    ['Yes', 'No'],
    { ...spread, lineSide: 'away', gameKey: 'nba-lal-bos-1' },
    ['LAL -3.5', 'BOS +3.5'],
  ],
  [['Yes', 'No'], { ...spread, lineSide: 'home', gameKey: 'nba-lal-bos' }, ['Yes -3.5', 'No -3.5']],
  [['Lakers', 'Celtics'], spread, ['Lakers -3.5', 'Celtics +3.5']],
  [['Lakers', 'Celtics'], { ...spread, lineValue: 3.5 }, ['Lakers', 'Celtics']],
  [['Lakers', 'Celtics'], { ...spread, lineValue: 0 }, ['Lakers 0', 'Celtics 0']],
  [['Over', 'Under 220.5'], total, ['Over 220.5', 'Under 220.5']],
  [['Over 221'], total, ['Over 221 220.5', null]],
])('%j of %j are called %j', (names, sports, labels) =>
  expect(lineSideLabels(line(names, sports))).toEqual(labels),
);

test('a bare yes or no says on what', () => {
  const winner = { lineType: 'winner' };
  const named = line(['Yes', 'No'], winner, { lineName: 'Lakers', question: 'Who wins?' });
  expect([marketSideLabel(named, 0), marketSideLabel(named, 1)]).toEqual([
    'Yes on Lakers',
    'No on Lakers',
  ]);
  // The question already ends with the line's name, so there is nothing to add.
  expect(marketSideLabel({ ...named, question: 'Winner - Lakers' }, 0)).toBeNull();
  expect(marketSideLabel({ ...named, sports: undefined }, 0)).toBeNull();
  // An equal copy is not the market's own object, and sides are looked up by identity.
  expect(outcomeSideLabel(named, outcome('Yes'))).toBeNull();
});

// The number is cut only when its size equals the label's, whatever the signs and whichever minus
// is used.
test.each([
  ['A vs. B Spread −3.5', 'BOS +3.5', 'A vs. B Spread'],
  ['A vs. B Spread -3.5', 'BOS -4.5', 'A vs. B Spread -3.5'],
  ['A vs. B Spread -3.5', null, 'A vs. B Spread -3.5'],
])('%s beside %s is titled %s', (title, label, shown) =>
  expect(sideLabelTitle(title, label)).toBe(shown),
);

// An index other than 0 or 1 is passed over for the name. Draw is found in third place, which is
// no side.
test.each([
  [1, undefined, 1],
  [2, 'NO', 1],
  [undefined, 'celtics', 1],
  [undefined, 'Draw', null],
  [undefined, 'Up', null],
  [undefined, undefined, null],
])('index %p and name %p were a trade on side %p', (index, name, side) =>
  expect(
    tradedOutcomeIndex(index, name, [outcome('Lakers'), outcome('Celtics'), outcome('Draw')]),
  ).toBe(side),
);
