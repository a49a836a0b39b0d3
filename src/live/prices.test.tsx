import { act, render, renderHook } from '@testing-library/react-native';
import { memo } from 'react';
import type { MarketSummary } from '../server/records/markets';
import { testMarket } from '../server/records/testMarket';
import { noteServerTime, resetServerClock } from '../server/serverClock';
import type { createFakeServer } from './fakeServer';
import type { LivePriceFields } from './liveCards';
import { useLiveCards, useLivePositions } from './prices';
import { useLivePriceState } from './useLivePriceState';

/**
 * Jest lifts the jest.mock calls above the imports and lets their factories refer to outer
 * variables only when the names begin with "mock". Both are read inside arrow functions, so a
 * later change to them still counts.
 */
let mockServer: ReturnType<typeof createFakeServer>;
let mockFocused = true;
jest.mock('./webSocket', () => ({
  openWebSocket: (_: string, events: never) => mockServer.openSocket(events),
}));
jest.mock('../server/releaseProfile', () => ({ API_BASE: 'https://murn.test' }));
// With chance fixed at 0, whatever the live code leaves to chance comes out the same in each run.
jest.mock('../platform/chance', () => ({ chance: () => 0 }));
jest.mock('expo-router', () => ({ useIsFocused: () => mockFocused }));

type LiveCard = MarketSummary & LivePriceFields;

let startedAt = 1_800_000_000_000;
let clockError = 0;
/**
 * A positive error means that the device is fast: with 3,600,000 the server is an hour behind
 * Date.now(). The error is read at each call, so a test can change it midway.
 */
const serverNow = () => Date.now() - clockError;

beforeEach(() => {
  // Prices that another screen accepted are shared, so each test lives in an hour of its own.
  startedAt += 3_600_000;
  // Microtasks stay real, so that an awaited act can let them run without a move of the fake
  // clock.
  jest.useFakeTimers({ now: startedAt, doNotFake: ['queueMicrotask'] });
  mockServer = jest.requireActual('./fakeServer').createFakeServer();
  mockFocused = true;
  clockError = 0;
  resetServerClock();
});

/**
 * Pads the number to 64 lower-case hex digits: 10 becomes 0x, 63 zeros and an "a". Lower case
 * matters, as the price maps are looked up by this same text.
 */
const idOf = (at: number) => `0x${at.toString(16).padStart(64, '0')}`;

const card = (at: number, change: Partial<MarketSummary> = {}): MarketSummary =>
  testMarket({ conditionId: idOf(at), question: `Question ${at}`, ...change });

/**
 * Fields without a value must be null and not left out, since a side with an undefined price makes
 * the reader drop the whole book.
 */
const side = (name: string, change: object) => ({
  name,
  bid: null,
  ask: null,
  mid: null,
  lastTrade: null,
  ...change,
});

/**
 * Timers that fire here can set React state, and act has that rendered before the next
 * expectation.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));

/**
 * Both sides have a middle price that sums to 1: 0.7 for YES leaves 0.3 for NO. The names are in
 * capitals while the cards say "Yes", so these tests also need names to match whatever their case.
 */
function sayBook(at: number, yes: number, ts = serverNow()) {
  const outcomes = [side('YES', { mid: yes }), side('NO', { mid: 1 - yes })];
  const data = { ts, conditionId: idOf(at), outcomes };
  mockServer.say({ topic: `book:${idOf(at)}`, data });
}

/**
 * The probability belongs to the first outcome, here the one that was traded, so no other price is
 * stated.
 */
function sayTrade(at: number, probability: number) {
  const data = { ts: serverNow(), probability, outcome: 'Yes', outcomeIndex: 0 };
  mockServer.say({ topic: `trades:${idOf(at)}`, data });
}

/**
 * The readers are functions because result.current is replaced on each render; a value taken once
 * would go stale. The cards array stays the same between renders, so the hook's memos hold.
 */
function showCards(cards: MarketSummary[]) {
  const hook = renderHook(() => useLiveCards(cards));
  return {
    ...hook,
    first: (): LiveCard | undefined => hook.result.current[0],
    chance: () => hook.result.current[0]?.outcomes[0]?.probability,
  };
}

const drawn = new Map<string, number>();
/**
 * memo skips a card whose market object is the same as before, so the count shows which cards got
 * a new identity.
 */
const Card = memo(({ market }: { market: LiveCard }) => {
  drawn.set(market.conditionId, (drawn.get(market.conditionId) ?? 0) + 1);
  return null;
});
const List = ({ cards }: { cards: MarketSummary[] }) =>
  useLiveCards(cards).map((each) => <Card key={each.conditionId} market={each} />);

test('a price redraws the card of its market and no other', () => {
  const cards = Array.from({ length: 80 }, (_, at) => card(at));
  const screen = render(<List cards={cards} />);
  act(() => mockServer.welcome());
  for (const each of cards.keys()) sayBook(each, 0.4);
  pass(100);

  // Forgets the draws of mounting and of the first prices. From here, two prices for market 7 must
  // end in one draw, and the unchanged 0.4 for market 8 in none.
  drawn.clear();
  sayBook(7, 0.6);
  sayBook(7, 0.61);
  sayBook(8, 0.4);
  pass(1_000);
  expect([...drawn]).toEqual([[idOf(7), 1]]);
  screen.unmount();
});

test('prices lapse with a silent server, end with the socket, and come back with the next update', () => {
  const { first, chance, unmount } = showCards([card(1)]);
  act(() => mockServer.welcome());
  // The book is 4 s old on arrival, and its age counts from its own stamp, not from when it came.
  sayBook(1, 0.7, serverNow() - 4_000);
  pass(100);
  expect(first()).toMatchObject({ outcomes: [{ priceCents: 70 }, { priceCents: 30 }] });
  expect(first()?.catalogPriceOnly).toBeUndefined();

  // The age is now 4,000 + 100 + 10,900 = 15,000 ms, at which the price still holds. The next
  // 1,200 ms take it past that limit, and the catalog's 0.5 returns.
  pass(10_900);
  expect(chance()).toBe(0.7);
  pass(1_200);
  expect(first()).toMatchObject({ catalogPriceOnly: true, livePriceStatus: 'aged' });
  expect(chance()).toBe(0.5);

  sayBook(1, 0.8);
  pass(100);
  expect(first()?.livePriceStatus).toBeUndefined();
  expect(chance()).toBe(0.8);

  // A lost socket ends the price at once, though at 0.1 s old it is far from lapsing, and the
  // status tells this apart from age.
  act(() => mockServer.drop());
  pass(100);
  expect(first()).toMatchObject({ catalogPriceOnly: true, livePriceStatus: 'unavailable' });
  // Leaves time for a new socket to open, which the server can then welcome.
  pass(1_000);
  act(() => mockServer.welcome());
  sayBook(1, 0.9);
  pass(100);
  expect(first()?.catalogPriceOnly).toBeUndefined();
  expect(chance()).toBe(0.9);
  unmount();
});

test.each([
  ['an hour fast', 3_600_000],
  ['an hour slow', -3_600_000],
])('a device clock %s neither refuses fresh prices nor keeps old ones', (_, error) => {
  clockError = error;
  const { first, chance, unmount } = showCards([card(1)]);
  // The welcome carries the server's time. By the device's clock alone, a fresh price would seem
  // an hour old or an hour ahead.
  act(() => mockServer.welcome(serverNow()));
  // Neither update may count: one is 16 s old and the other 6 s ahead of the server. Both carry
  // 0.7, so a chance of 0.5 proves that they were refused.
  sayBook(1, 0.7, serverNow() - 16_000);
  sayBook(1, 0.7, serverNow() + 6_000);
  pass(100);
  expect(chance()).toBe(0.5);
  sayBook(1, 0.7);
  pass(100);
  expect(chance()).toBe(0.7);

  // Only the device's clock jumps back, with about a second really passing. The accepted price
  // must then end as aged and not live on for two hours more.
  jest.setSystemTime(Date.now() - 7_200_000);
  pass(1_100);
  expect(first()?.livePriceStatus).toBe('aged');
  unmount();
});

test('the book outranks trades for 10 s of server time', () => {
  const { chance, unmount } = showCards([card(1)]);
  act(() => mockServer.welcome());
  sayTrade(1, 0.3);
  pass(100);
  expect(chance()).toBe(0.3);
  // Stamped 4 s back, the book is 9,800 ms old at the next trade, which therefore loses. After two
  // more steps of 100 ms it is exactly 10,000 ms old, and the same trade sets the price.
  sayBook(1, 0.7, serverNow() - 4_000);
  pass(5_800);
  sayTrade(1, 0.2);
  pass(100);
  expect(chance()).toBe(0.7);
  pass(100);
  sayTrade(1, 0.2);
  pass(100);
  expect(chance()).toBe(0.2);

  // Set back an hour, the device must not let that book rank for an hour more.
  jest.setSystemTime(Date.now() - 3_600_000);
  pass(1_100);
  // The device went back an hour and the server did not, so this error keeps serverNow() running
  // on from where it was. noteServerTime then tells the code the new difference.
  clockError = -3_600_000;
  noteServerTime(serverNow(), Date.now());
  sayTrade(1, 0.1);
  pass(100);
  expect(chance()).toBe(0.1);
  unmount();
});

test('where trades tell too little, only the book sets a price', () => {
  const priceOf = (tradeless: string | null) =>
    renderHook(() => useLivePriceState([idOf(1)], undefined, true, tradeless));
  // The same market is followed twice, once with its trades counted and once without, so one trade
  // shows the difference.
  const [all, books] = [priceOf(null), priceOf(idOf(1))];
  const shown = () =>
    [all, books].map(({ result }) => result.current.prices.get(idOf(1))?.[0]?.price);
  act(() => mockServer.welcome());
  sayTrade(1, 0.3);
  pass(100);
  expect(shown()).toEqual([0.3, undefined]);
  sayBook(1, 0.7);
  pass(100);
  expect(shown()).toEqual([0.7, 0.7]);
  all.unmount();
  books.unmount();
});

test('what a book asks still holds when a trade has set the price, and lapses by itself', () => {
  const { result, unmount } = renderHook(() => useLivePriceState([idOf(1)]));
  const shown = () => {
    const { prices, books } = result.current;
    return [prices.get(idOf(1))?.[0]?.price, books.get(idOf(1))?.[0]?.ask];
  };
  act(() => mockServer.welcome());
  const outcomes = [side('YES', { mid: 0.5, ask: 0.52 }), side('NO', { mid: 0.5 })];
  const data = { ts: serverNow(), conditionId: idOf(1), outcomes };
  mockServer.say({ topic: `book:${idOf(1)}`, data });
  // At 11 s the book no longer outranks a trade, but its ask is still within the 15 s limit. After
  // 5 s more it is over 16 s old and the ask goes, while the trade, 5.1 s old, keeps its price.
  pass(11_000);
  sayTrade(1, 0.3);
  pass(100);
  expect(shown()).toEqual([0.3, 0.52]);
  pass(5_000);
  expect(shown()).toEqual([0.3, undefined]);
  unmount();
});

test('a decided book names the winner as the card does, until a later book does not', () => {
  const { first, unmount } = showCards([card(1, { kind: 'game' })]);
  act(() => mockServer.welcome());
  // A side wins with a bid of at least 0.99 and no ask, while the other has an ask of at most 0.01
  // and no bid. The book says "YES", but the card's own "Yes" is expected.
  const outcomes = [side('YES', { bid: 0.995 }), side('NO', { ask: 0.005 })];
  const data = { ts: serverNow(), conditionId: idOf(1), outcomes };
  mockServer.say({ topic: `book:${idOf(1)}`, data });
  pass(100);
  expect(first()?.liveDecided).toBe('Yes');
  // This book has a middle price but no bid or ask, so even 0.9 decides nothing and the winner is
  // withdrawn.
  sayBook(1, 0.9);
  pass(100);
  expect(first()?.liveDecided).toBeUndefined();
  unmount();
});

test('events follow the two leading outcomes of each card first, up to 80', () => {
  const cards = Array.from({ length: 50 }, (_, at) =>
    card(at, {
      event: { id: `e${at}`, title: 'Event', marketCount: 3 },
      outcomes: [0.1, 0.2, 0.7].map((probability, place) => ({
        id: idOf(1000 + at * 3 + place),
        name: `Person ${place}`,
        probability,
        priceCents: null,
      })),
    }),
  );
  // Two outcomes for each of 50 cards would make 100 markets. The limit of 80 is used up after 40
  // cards, so those from index 40 on have catalog prices only.
  const { result, unmount } = renderHook(() => useLiveCards(cards));
  act(() => mockServer.welcome());
  const catalog = result.current.map((each) => each.catalogPriceOnly === true);
  expect(catalog).toEqual(cards.map((_, at) => at >= 40));
  // Market 1002 is the third outcome of the first card, its leader at 0.7. Leaders are thus chosen
  // by probability, not by place.
  sayBook(1002, 0.9);
  pass(100);
  expect(result.current[0]?.outcomes.map(({ probability }) => probability)).toEqual([
    0.1, 0.2, 0.9,
  ]);
  unmount();
});

test('answers of one name each have the price of their own market, and never that of its “No”', () => {
  const outcomes = [2001, 2002, 2003].map((at) => ({
    id: idOf(at),
    name: 'Smith',
    probability: 0.1,
    priceCents: 10,
  }));
  const { result, unmount } = renderHook(() =>
    useLiveCards([card(2002, { kind: 'multi', outcomes })]),
  );
  act(() => mockServer.welcome());
  sayBook(2001, 0.3);
  sayTrade(2002, 0.4);
  // This book has only its "No" side, so 0.9 must not become the answer's price, which stays at
  // the catalog's 0.1.
  const data = { ts: serverNow(), conditionId: idOf(2003), outcomes: [side('No', { mid: 0.9 })] };
  mockServer.say({ topic: `book:${idOf(2003)}`, data });
  pass(100);
  expect(result.current[0]?.outcomes.map(({ probability }) => probability)).toEqual([
    0.3, 0.4, 0.1,
  ]);
  unmount();
});

test('a screen that comes back shows what it had for 5 s, then only what is live', async () => {
  const { first, chance, rerender, unmount } = showCards([card(1)]);
  act(() => mockServer.welcome());
  sayBook(1, 0.7);
  pass(100);
  mockFocused = false;
  rerender({});
  // An empty async act lets pending microtasks finish before the socket is expected to be closed.
  await act(async () => {});
  expect(mockServer.sockets[0]?.open).toBe(false);
  // Far beyond the 15 s limit, the price still shows, because an unfocused screen is frozen.
  pass(60_000);
  expect(chance()).toBe(0.7);

  mockFocused = true;
  rerender({});
  expect(first()).toMatchObject({ livePriceHeld: true });
  // No new price has come, so the old one is held: still there at 4,900 ms and gone at 5,100 ms.
  pass(4_900);
  expect(chance()).toBe(0.7);
  pass(200);
  expect(chance()).toBe(0.5);
  unmount();
});

test('a position is worth its live price, and a trade alone says nothing about the other side', () => {
  const position = {
    conditionId: idOf(1),
    outcome: 'No',
    currentSharesBalance: 10,
    avgEntryPrice: 0.25,
    currentPrice: 0.5,
    currentValueUsd: 5,
    unrealizedPnlUsd: 2.5,
    realizedPnlUsd: 1,
    totalPnlUsd: 3.5,
  };
  const positions = [
    position,
    { ...position, avgEntryPrice: null },
    { ...position, outcome: null },
  ];
  const { result, unmount } = renderHook(() => useLivePositions(positions));
  act(() => mockServer.welcome());
  sayTrade(1, 0.9);
  pass(100);
  // The trade prices only "Yes", and this position is on "No", so the very same object must come
  // back.
  expect(result.current[0]).toBe(position);
  sayBook(1, 0.25);
  pass(100);
  // A "Yes" at 0.25 puts "No" at 0.75, so 10 shares are worth 7.5. The unrealized gain is (0.75 -
  // 0.25) * 10 = 5, and with 1 realized the total is 6. Without an entry price both gains stay as
  // they were, and without an outcome nothing changes.
  const live = { currentPrice: 0.75, currentValueUsd: 7.5 };
  expect(result.current).toEqual([
    { ...position, ...live, unrealizedPnlUsd: 5, totalPnlUsd: 6 },
    { ...position, ...live, avgEntryPrice: null },
    positions[2],
  ]);
  unmount();
});
