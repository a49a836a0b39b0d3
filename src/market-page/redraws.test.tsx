/*
 * Renders the market page with its data sources faked and several of its parts replaced by
 * counters, then checks which parts draw again when one price changes. Fake timers drive the page:
 * first book messages give the outcomes their prices, the counts are cleared, and one more message
 * may then redraw a single row. The messages come from a fake socket server, so the way from
 * socket to row runs through the page's own code.
 */
import { act, render, screen } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import type { createFakeServer } from '../live/fakeServer';
import { testMarket } from '../server/records/testMarket';
import { MarketRoute } from './MarketRoute';

/**
 * Pads the hex number to 64 digits, so 10 ends in "0a".
 */
const idOf = (at: number) => `0x${at.toString(16).padStart(64, '0')}`;
const mockParams = { id: idOf(1) };
/**
 * The ids run from 2 to 4 and the prices are 40, 30 and 20 cents, so Bergen is idOf(3) at 30
 * cents.
 */
const mockOutcomes = ['Oslo', 'Bergen', 'Tromsø'].map((name, at) => ({
  id: idOf(at + 2),
  name,
  probability: 0.4 - at / 10,
  priceCents: 40 - at * 10,
}));
const mockMarket = {
  ...testMarket({ conditionId: idOf(1), outcomes: mockOutcomes }),
  kind: 'multi',
  rules: { resolvesAtMs: null, disputed: false, source: null, text: null },
  related: [testMarket({ conditionId: idOf(9) })],
};

let mockServer: ReturnType<typeof createFakeServer>;
/**
 * Jest lifts the mock calls above the imports, so their factories may run before these constants
 * are set. That is why mockPart is a hoisted function and touches this map only when a part draws.
 */
const mockDrawn = new Map<string, number>();

/** In place of a part of the page: it counts how often it is drawn. */
function mockPart(part: string) {
  return ({ name = '', label = '' }: { name?: string; label?: string }) => {
    // An outcome row counts as "row Bergen", and a part with neither prop under its bare name, as
    // "top bar".
    const key = `${part} ${name}${label}`.trim();
    mockDrawn.set(key, (mockDrawn.get(key) ?? 0) + 1);
    return null;
  };
}

/**
 * These requests stay pending for good, so no late answer can add a redraw.
 */
const mockNever = () => new Promise(() => {});
jest.mock('../live/webSocket', () => ({
  openWebSocket: (_: string, events: never) => mockServer.openSocket(events),
}));
jest.mock('../server/releaseProfile', () => ({ API_BASE: 'https://murn.test' }));
jest.mock('../server/endpoints/markets', () => ({
  getMarket: async () => mockMarket,
  getMarketHolders: () => mockNever(),
}));
jest.mock('../server/history', () => ({ getMarketHistory: () => mockNever() }));
jest.mock('../session/signedIn', () => {
  // One object for all calls: a new one per call could itself cause redraws and spoil the count.
  const signedIn = { ready: true, identity: 'mara', version: 1 };
  return { useSignedIn: () => signedIn };
});
jest.mock('expo-router', () => ({
  useIsFocused: () => true,
  useLocalSearchParams: () => mockParams,
  useScrollToTop: () => {},
}));
jest.mock('./sports/game', () => ({ useGame: () => null }));
jest.mock('./positions/viewer', () => {
  const viewer = { userId: null, handle: null, position: null, holdings: [], settled: true };
  return { useViewer: () => viewer };
});
jest.mock('./positions/useHeldActions', () => {
  const held = { sell: () => {}, ask: () => {}, reasonText: String };
  return { useHeldActions: () => held };
});
jest.mock('./notes/notes', () => {
  const { Fragment } = jest.requireActual('react');
  return { NotesProvider: Fragment, useNotes: () => ({ list: null, settled: true }) };
});
jest.mock('./positions/PositionsBlock', () => ({ PositionsBlock: () => null }));
jest.mock('./hero/GameHero', () => ({}));
jest.mock('./sports/GameLines', () => ({}));
jest.mock('./round/RoundHero', () => ({}));
jest.mock('./round/RoundActions', () => ({}));
jest.mock('./notes/Discussion', () => ({ Discussion: mockPart('discussion') }));
jest.mock('./hero/HeroTopBar', () => ({ HeroTopBar: mockPart('top bar') }));
jest.mock('./OutcomeCard', () => ({ OutcomeCard: mockPart('row') }));
jest.mock('./Factoid', () => ({ Factoid: mockPart('fact') }));
jest.mock('../markets/MarketCard', () => ({ MarketCard: mockPart('related') }));

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

function sayBook(id: string, yes: number) {
  const side = { bid: null, ask: null, lastTrade: null };
  const outcomes = [
    { ...side, name: 'Yes', mid: yes },
    { ...side, name: 'No', mid: 1 - yes },
  ];
  const data = { ts: Date.now(), conditionId: id, outcomes };
  mockServer.say({ topic: `book:${id}`, data });
}

test('a price redraws its row and its percent in the hero, and nothing else of the page', async () => {
  // Work queued with queueMicrotask still runs without the clock being moved.
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  mockServer = jest.requireActual('../live/fakeServer').createFakeServer();
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <MarketRoute />
    </SafeAreaProvider>,
  );
  await act(() => jest.advanceTimersByTimeAsync(500));
  act(() => mockServer.welcome());
  for (const { id } of mockOutcomes) sayBook(id, 0.3);
  act(() => jest.advanceTimersByTime(100));
  // Without this check, a part that was never drawn would pass the count below unnoticed.
  expect([...mockDrawn.keys()]).toEqual(
    expect.arrayContaining(['top bar', 'row Bergen', 'fact Resolves', 'related', 'discussion']),
  );

  mockDrawn.clear();
  sayBook(idOf(3), 0.61);
  act(() => jest.advanceTimersByTime(5_000));
  // Compares the whole map, so a second draw of the row fails as surely as one draw of another
  // counted part.
  expect([...mockDrawn]).toEqual([['row Bergen', 1]]);
  // The counted rows draw nothing, so this text can't come from them.
  expect(screen.getByText('61%')).toBeTruthy();
  screen.unmount();
});
