/*
 * Checks how `withLivePrices` lays live quotes and book asks over a page's view. The fixtures
 * cover its two paths: `view` has rows matched by name, and `ladder` has a rung with a market id
 * of its own.
 */
import type { MarketPageView } from '../pageView';
import { MARKETS } from '../samples';
import { type LiveLines, withLivePrices } from './liveLines';

const { threshold } = MARKETS;
if (!threshold) throw new Error('No sample.');

/**
 * Rows and statements get their names as ids, so a row's live chance finds the statement of the
 * same name.
 */
const view: MarketPageView = {
  ...threshold,
  outcomes: threshold.outcomes.map((row) => ({ ...row, seriesId: row.name })),
  statements: threshold.statements.map((statement) => ({ ...statement, id: statement.label })),
};
const ladder: MarketPageView = {
  ...view,
  kind: 'multi',
  outcomes: [
    {
      ...view.outcomes[0],
      id: 'r',
      name: '2.5',
      buySide: undefined,
    } as MarketPageView['outcomes'][0],
  ],
};

/**
 * Says nothing by default, so each test supplies only the source it is about.
 */
const live = (change: Partial<LiveLines>): LiveLines => ({
  quotes: () => undefined,
  freshBookQuotes: () => undefined,
  decidedWinner: () => null,
  ...change,
});

test('without live prices the view stays the same object', () => {
  // Identity matters here, not just equality: with nothing live the very same object has to come
  // back.
  expect(withLivePrices(view, live({}))).toBe(view);
});

test('a live price is approximate until a book names its ask', () => {
  const quotes = () => [{ name: 'yes', price: 0.523 }];
  const { outcomes, statements } = withLivePrices(view, live({ quotes }));
  expect(outcomes[0]).toMatchObject({ percent: '52.3%', yesPrice: '~52¢', noPrice: '~54¢' });
  expect(outcomes[1]).toBe(view.outcomes[1]);
  expect(statements.map(({ percent }) => percent)).toEqual(['52.3%', '54%']);

  // A null ask means that nobody sells the side, which shows as a dash and not as the quoted
  // price.
  const freshBookQuotes = () => [
    { name: 'Yes', ask: 0.53 },
    { name: 'No', ask: null },
  ];
  const asked = withLivePrices(view, live({ quotes, freshBookQuotes })).outcomes;
  expect(asked.map(({ yesPrice }) => yesPrice)).toEqual(['53¢', '—']);
});

test('a rung takes the sides of its own market in their order, whatever they are called', () => {
  const freshBookQuotes = () => [
    { name: 'Under 2.5', ask: 0.3 },
    { name: 'Over 2.5', ask: 0.72 },
  ];
  // These names differ from the book's on purpose. The first entry is the rung's yes side in both
  // lists, so 0.29 gives the chance and 0.3 the price.
  const quotes = () => [
    { name: 'U 2.5', price: 0.29 },
    { name: 'O 2.5', price: 0.71 },
  ];
  expect(withLivePrices(ladder, live({ quotes, freshBookQuotes })).outcomes[0]).toMatchObject({
    percent: '29%',
    yesPrice: '30¢',
    noPrice: '72¢',
  });
});

// With only "No" quoted, the 0.9 must not be shown as the chance, nor turned into 10% for yes;
// just the price of "No" changes.
test('what “No” costs is never the chance of a rung', () => {
  const quotes = () => [{ name: 'No', price: 0.9, ask: 0.91 }];
  const [row] = ladder.outcomes;
  expect(withLivePrices(ladder, live({ quotes, freshBookQuotes: quotes })).outcomes).toEqual([
    { ...row, noPrice: '91¢' },
  ]);
});
