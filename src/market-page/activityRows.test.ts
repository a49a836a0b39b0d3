/*
 * Checks how a trade becomes a row of the activity list, how a named outcome finds its colour
 * among the chart's statements, and how the replies of several rungs are merged into one list.
 */
import type { MarketActivity } from '../server/records/markets';
import { activityLegendFor, activityRow, readActivity } from './activityRows';

const item = (change: Partial<MarketActivity> = {}): MarketActivity => ({
  side: 'buy',
  outcome: 'No',
  costUsd: 5,
  at: '2026-01-01T00:00:00Z',
  ...change,
});

test('a fill names its rung, its market or its outcome', () => {
  // One hour after the item's own time, so the age is a fixed "1h ago".
  const now = Date.UTC(2026, 0, 1, 1);
  expect(activityRow(item({ handle: 'mira' }), '$100', 'Rain?', now)).toEqual({
    actor: 'mira',
    verb: 'Bought',
    side: 'No',
    outcome: '$100',
    named: undefined,
    detail: '$5.00',
    age: '1h ago',
  });
  // Without a rung name, a Yes or No trade is told by the market's title, and a cost of null
  // leaves the detail empty.
  const own = item({ isViewer: true, side: 'sell', outcome: 'YES', costUsd: null });
  expect(activityRow(own, '', 'Rain?')).toMatchObject({
    actor: 'You',
    verb: 'Sold',
    side: 'Yes',
    outcome: 'Rain?',
    detail: '',
  });
  expect(activityRow(item({ outcome: 'Lakers' }), '', 'Rain?')).toMatchObject({
    outcome: 'Lakers',
    named: {},
  });
  // The two names differ in case and spaces and still match.
  const statements = [{ label: ' lakers', color: '#123', dot: 1 }];
  expect(activityLegendFor(statements, 'Lakers ')).toEqual({ color: '#123' });
});

test('activity that can’t be read at all is a failure, not an empty list', async () => {
  const targets = ['a', 'b'].map((conditionId) => ({ conditionId, rowName: conditionId }));
  // One rung fails and the other answers with its older item first, so a single read shows both
  // the gap and the sorting.
  const read = async (id: string) => {
    if (id === 'a') throw new Error('offline');
    return { items: [item(), item({ at: '2026-01-02T00:00:00Z', outcome: 'Yes' })] };
  };
  const rows = await readActivity(read, targets, '');
  expect(rows.map(({ side }) => side)).toEqual(['Yes', 'No']);
  await expect(readActivity(read, targets.slice(0, 1), '')).rejects.toThrow('offline');
  expect(await readActivity(read, [], '')).toEqual([]);
});
