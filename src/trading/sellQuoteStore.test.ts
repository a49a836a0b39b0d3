/*
 * Runs the sell quote store against a small simulated market under fake timers, recording the
 * share amount of each request. A test opens a store with a wish, lets the timers run, then
 * compares the requests and the view. The store's clock stands still, so quotes don't expire
 * however far the timers advance.
 */
import type { AggQuote, TradeSelection } from '../money/quote';
import { createSellQuote } from './sellQuoteStore';
import type { SellWish } from './sellSizing';
import { quoteFor, TEST_MARKET } from './testQuote';

const NOW = 1_000_000;

/** Pays `price` a share, more by `drift` each time, and takes at most `depth` of the hundred held. */
type Market = { price: number; drift?: number; depth?: number };

function open(change: Partial<SellWish>, market: Market, paused = false) {
  const asked: string[] = [];
  const wish: SellWish = {
    selection: { conditionId: TEST_MARKET, outcomeIndex: 0, venue: 'kalshi' },
    heldShares: 100,
    amountUsd: '',
    mode: 'max',
    ...change,
  };
  const fetchQuote = async (selection: TradeSelection): Promise<AggQuote> => {
    asked.push(selection.amountUsd);
    // A request beyond the depth is quoted for the depth only, so the estimate falls short of the
    // amount asked.
    const shares = Math.min(Number(selection.amountUsd), market.depth ?? 100);
    const subtotalUsd = Math.floor(shares * market.price * 1e6) / 1e6;
    market.price += market.drift ?? 0;
    return quoteFor(selection, {
      quoteId: `quote ${asked.length}`,
      side: 'sell',
      sellableShares: 100,
      fetchedAtMs: NOW,
      expiresAtMs: NOW + 30_000,
      quote: {
        estimatedShares: shares,
        estimatedAvgPrice: market.price,
        subtotalUsd,
        fills: [{ venue: 'kalshi', venueMarketOutcomeId: 'o', venueMarketId: 'm', shares }],
      },
    });
  };
  const store = createSellQuote(wish, { fetchQuote, now: () => NOW });
  // Comes before `open`, which applies the pause to its new controller before giving it the first
  // input.
  store.pause(paused);
  store.open();
  const settle = async () => {
    // Small asynchronous steps let promises resolve between timers, so a reply can lead to the
    // next request within the same call.
    for (let step = 0; step < 10; step++) await jest.advanceTimersByTimeAsync(50);
  };
  return { store, asked, wish, settle };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('dollars become shares by the price of the whole holding', async () => {
  const { store, asked, settle } = open({ mode: 'dollars', amountUsd: '25' }, { price: 0.5 });
  await settle();
  // The whole holding is worth 50 dollars, so 25 dollars take 25 × 100 / 50 = 50 shares.
  expect(asked).toEqual(['100', '50']);
  expect(store.view()).toMatchObject({
    availableUsd: 50,
    displayedAmountUsd: '25',
    requestedShares: '50',
    input: { side: 'sell', amountUsd: '50' },
    preview: { quoteId: 'quote 2' },
    error: null,
  });
});

test('while a sale is sent, nothing is asked for another one', async () => {
  const { store, asked, settle } = open({}, { price: 0.5 }, true);
  await settle();
  expect(asked).toEqual([]);
  store.pause(false);
  await settle();
  // Both requests are for the same amount, so the second one goes through the controller's refresh
  // and not through a new input.
  expect(asked).toEqual(['100', '100']);
});

test('Max sells what the market takes, and says what is left', async () => {
  const { store, asked, settle } = open({}, { price: 0.5, depth: 60 });
  await settle();
  // The first reply covers 60 of the 100 shares, the next request asks for just those 60, and 40
  // remain.
  expect(asked).toEqual(['100', '60']);
  const view = store.view();
  expect(view.preview?.quoteId).toBe('quote 2');
  expect(view.maxShortfall).toEqual({ sold: '60', held: '100', remainder: '40' });
});

test('another part of the same holding needs one quote more', async () => {
  const { store, asked, wish, settle } = open({}, { price: 0.5 });
  await settle();
  store.wishFor({ ...wish, mode: '25%' });
  // Checked before the timers run: the quote for 100 shares must vanish at once, since it doesn't
  // fit a wish for 25.
  expect(store.view().preview).toBeNull();
  await settle();
  expect(asked).toEqual(['100', '100', '25']);
  expect(store.view()).toMatchObject({ displayedAmountUsd: '12.50', availableUsd: 50 });
});

test('Max reads as an amount that could be typed as well', async () => {
  const { store, settle } = open({}, { price: 0.34567 });
  await settle();
  expect(store.view().availableUsd).toBeCloseTo(34.567);
  // Rounding to the nearest cent would give 34.57, which is more than the holding is worth.
  expect(store.view().displayedAmountUsd).toBe('34.56');
});

test('a price that keeps moving ends in a question, not in another sum', async () => {
  const wish = { mode: 'dollars', amountUsd: '25' } as const;
  const { store, asked, settle } = open(wish, { price: 0.5, drift: 0.03 });
  await settle();
  // The first reply leads to 50 shares, but at 0.53 these are worth 26.50, above the 25 wished
  // for. The sizing tries again and gives up after four requests.
  expect(asked).toHaveLength(4);
  expect(store.view()).toMatchObject({
    availableUsd: null,
    preview: null,
    error:
      'The sale value changed while quoting. Enter a different amount or refresh to try again.',
  });
});

// An amount that isn't filled in yet is no error, unlike one with three decimals or a holding of
// nothing.
test.each([
  ['12.345', 100, 'Enter a dollar amount up to $100,000 with at most 2 decimal places.'],
  ['', 100, null],
  ['5', 0, 'This position is too small to sell in the venue’s supported increments.'],
])('for %p of %p shares nothing is asked', async (amountUsd, heldShares, error) => {
  const { store, asked, settle } = open({ mode: 'dollars', amountUsd, heldShares }, { price: 0.5 });
  await settle();
  expect(asked).toEqual([]);
  expect(store.view().error).toBe(error);
});

test('fewer held shares than thought begin the sizing anew', async () => {
  const { store, asked, settle } = open({}, { price: 0.5 });
  await settle();
  store.restart({ held: 40 });
  await settle();
  // The first two requests belong to the sizing of 100 shares and are left out of the comparison.
  expect(asked.slice(2)).toEqual(['40', '40']);
});
