import type { HeroStatement } from '../../markets/types';
import { colors } from '../../ui/theme';
import { chartLines, shownPct, sidesOf } from './chartLines';

/**
 * The capitals matter: the line ids expected below begin with 0xab.
 */
const CID = '0xAB';
const statement = (label: string, change: Partial<HeroStatement> = {}): HeroStatement => ({
  label,
  color: '',
  dot: 0,
  ...change,
});
const points = [{ atMs: 1, pct: 63.5 }];
/**
 * A history that hasn't come but is awaited; the tests override the parts they are about.
 */
const none = { conditionId: CID, pointsOf: () => undefined, isAwaited: () => true };

// Signs around the number are dropped, while a dash or a missing text has no number at all.
test.each([
  ['63.5%', 63.5],
  ['<0.01%', 0.01],
  ['>99.99%', 99.99],
  ['—', undefined],
  [undefined, undefined],
])('the number of %s', (text, value) => expect(shownPct(text)).toBe(value));

test('two sides share one history, and stand in for it while it is on its way', () => {
  const statements = [
    statement('Yes', { outcomeIndex: 0, percent: '63.5%' }),
    statement('No', { outcomeIndex: 1, percent: '36.4%' }),
  ];
  const view = { kind: 'binary' as const, outcomes: [], statements };
  expect(chartLines(view, none)).toMatchObject([
    { id: '0xab:0', points: [], standIn: 63.5 },
    { id: '0xab:1', points: [], standIn: 36.5 },
  ]);

  const read = { ...none, pointsOf: () => points, isAwaited: () => false };
  const [first, second] = chartLines(view, read);
  expect(first?.points).toBe(points);
  expect(second?.points).toEqual([{ atMs: 1, pct: 36.5 }]);
  // A new list would have the chart draw its line anew.
  expect(chartLines(view, read)[1]?.points).toBe(second?.points);
});

test('a history that the price has left behind ends at the price, once for each', () => {
  const statements = [
    statement('Yes', { outcomeIndex: 0, percent: '80%' }),
    statement('No', { outcomeIndex: 1, percent: '20%' }),
  ];
  const view = { kind: 'binary' as const, outcomes: [], statements };
  const read = { ...none, pointsOf: () => points, pricedAtMs: 5 };
  // The history ends at 63.5 while the price is 80, so a point at time 5 is added to each side: 80
  // for the first and 20 for the second.
  const [first, second] = chartLines(view, read);
  expect(first?.points).toEqual([...points, { atMs: 5, pct: 80 }]);
  expect(second?.points.at(-1)).toEqual({ atMs: 5, pct: 20 });
  expect(chartLines(view, read)[0]?.points).toBe(first?.points);
  // A price of 64 is only half a point from 63.5, so the history comes back as it is.
  const near = [statement('Yes', { outcomeIndex: 0, percent: '64%' })];
  expect(chartLines({ ...view, statements: near }, read)[0]?.points).toBe(points);
});

test('each rung has a history of its own, and ends at its price', () => {
  const statements = ['A', 'B'].map((label) =>
    statement(label, { conditionId: `0x${label}`, percent: '40%', neutral: label === 'B' }),
  );
  const view = { kind: 'multi' as const, outcomes: [], statements };
  // Answers only to the lower-case id, though the statement says 0xB. The other rung has no
  // history, so its price of 40 stands in.
  const pointsOf = (id: string) => (id === '0xb' ? points : undefined);
  expect(chartLines(view, { ...none, pointsOf })).toMatchObject([
    { id: '0xab:0xa', color: colors.blue400, points: [], current: 40, standIn: 40 },
    { id: '0xab:0xb', color: colors.red400, points, dashed: true },
  ]);
});

test('only a market with two sides has a second one', () => {
  const sides = ['Oslo', 'Bergen'].map((label, outcomeIndex) => statement(label, { outcomeIndex }));
  const row = { name: '', percent: '', yesPrice: '', noPrice: '' };
  const secondOf = (kind: 'multi' | 'sport', rows: number) =>
    sidesOf({ kind, statements: sides, outcomes: Array(rows).fill(row) }).second?.label;
  // The kind and the number of rows both count: two rows aren't enough for a "multi" market, nor
  // is the kind "sport" with three rows.
  expect([secondOf('multi', 2), secondOf('sport', 3), secondOf('sport', 2)]).toEqual([
    undefined,
    undefined,
    'Bergen',
  ]);
});
