/*
 * Tests how outcomes get their colours, and how a market's colours are remembered, limited in
 * number and restored. Each test makes a memory of its own, so none depends on another. Paints are
 * compared as text in the order in which the outcomes were given, not in order of probability.
 */
import { createOutcomeColors, NEUTRAL_COLOR, type OutcomePaint, paintColor } from './outcomeColors';

/**
 * Each hue maps to its own name, so the results read as hues.
 */
const palette = { green: 'green', red: 'red', blue: 'blue', purple: 'purple', gray: 'gray' };
const drawn = (paints: OutcomePaint[]) =>
  paints.map((paint) => paintColor(paint, palette)).join(' ');
const named = (chances: Record<string, number>) =>
  Object.entries(chances).map(([name, probability]) => ({ name, probability }));

// Two outcomes marked (D) cannot both be blue, so the likelier takes blue and the other purple,
// while the single (R) gets red. 'Nonetheless' begins with 'none' but is an outcome like others,
// since the pattern needs a whole word.
test.each([
  [{ Yes: 0.3, No: 0.7 }, 'green red'],
  [{ Up: 0.5, Down: 0.5 }, 'green red'],
  [{ Ann: 0.5, Bob: 0.3, Cid: 0.15, Dan: 0.05 }, 'blue red purple gray'],
  [{ 'Republican Party': 0.4, 'Democratic Party': 0.6 }, 'red blue'],
  [{ Democrats: 0.5, Republicans: 0.4, Other: 0.1 }, `blue red ${NEUTRAL_COLOR}`],
  [{ 'A (D)': 0.5, 'B (D)': 0.3, 'C (R)': 0.2 }, 'blue purple red'],
  [{ Tiger: 0.5, Draw: 0.3, Nonetheless: 0.2 }, `blue ${NEUTRAL_COLOR} red`],
  [{ GOP: 0.6, Ann: 0.4 }, 'red blue'],
])('%j is drawn %s', (chances, colors) => {
  expect(drawn(createOutcomeColors().outcomeColors({ outcomes: named(chances) }))).toBe(colors);
});

test('outcomes keep their colours while they change places, and only real changes are told', () => {
  const colors = createOutcomeColors();
  const changed = jest.fn();
  colors.onOutcomeColorsChange(changed);
  const paint = (chances: Record<string, number>) =>
    drawn(colors.outcomeColors({ key: '0xA', outcomes: named(chances) }));

  expect(paint({ Ann: 0.5, Bob: 0.3, Cid: 0.15, Dan: 0.05 })).toBe('blue red purple gray');
  // Ann and Cid change places but both are still drawn, so nothing new is stored and the listener
  // stays at one call.
  expect(paint({ Ann: 0.15, Bob: 0.3, Cid: 0.5, Dan: 0.05 })).toBe('blue red purple gray');
  expect(changed).toHaveBeenCalledTimes(1);
  // Ann drops to fourth and turns gray, which frees blue for Dan; Cid and Bob keep what they had.
  expect(paint({ Ann: 0.05, Bob: 0.3, Cid: 0.5, Dan: 0.15 })).toBe('gray red purple blue');
  expect(changed).toHaveBeenCalledTimes(2);
  expect(colors.rememberedOutcomeColors()).toEqual([
    ['0xa', { cid: 'purple', bob: 'red', dan: 'blue' }],
  ]);
});

test('500 markets are remembered, the least recently coloured leaves first', () => {
  const colors = createOutcomeColors();
  const paint = (key: string) => colors.outcomeColors({ key, outcomes: named({ Ann: 1 }) });
  for (let at = 0; at < 500; at += 1) paint(`m${at}`);
  paint('m0');
  // Yes and No are coloured by fixed rules, so this market takes up no place in the memory.
  colors.outcomeColors({ key: 'sides', outcomes: named({ Yes: 0.5, No: 0.5 }) });
  paint('m500');
  const keys = colors.rememberedOutcomeColors().map(([key]) => key);
  expect(keys).toHaveLength(500);
  // Painting m0 again moved it behind m499, so m1 was the oldest when m500 came in.
  expect([keys[0], ...keys.slice(-2)]).toEqual(['m2', 'm0', 'm500']);
});

test('a saved file gives what is sound in it, and colours chosen meanwhile win', () => {
  const colors = createOutcomeColors();
  colors.outcomeColors({ key: 'new', outcomes: named({ Ann: 1 }) });
  // An object instead of a list is ignored as a whole and leaves the memory as it was.
  colors.restoreOutcomeColors({ new: {} });
  colors.restoreOutcomeColors([
    ['new', { ann: 'red' }],
    ['old', { ann: 'red', bob: 'green', cid: 7 }],
    ['empty', {}],
    [7, { ann: 'red' }],
    ['none', null],
    'text',
  ]);
  expect(colors.rememberedOutcomeColors()).toEqual([
    ['old', { ann: 'red' }],
    ['empty', {}],
    ['new', { ann: 'blue' }],
  ]);
  // Both remember purple; Bob is likelier and is served first, so Ann gets the first free hue,
  // blue.
  const clash = { Ann: 0.4, Bob: 0.6 };
  colors.restoreOutcomeColors([['clash', { ann: 'purple', bob: 'purple' }]]);
  expect(drawn(colors.outcomeColors({ key: 'clash', outcomes: named(clash) }))).toBe('blue purple');
});
