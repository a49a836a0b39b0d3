/*
 * Renders Home over a fake price socket and checks that a new price redraws just the cards of its
 * own market. The endpoints are mocked, and the mocked market picture notes its address at each
 * draw, so the notes tell which cards were drawn. The test creates the server before rendering,
 * welcomes the socket, gives each market a first price, empties the notes and then sends the price
 * that counts.
 */
import { act, render, screen } from '@testing-library/react-native';
import type { createFakeServer } from '../live/fakeServer';
import { testMarket } from '../server/records/testMarket';
import { Home } from './Home';

/**
 * Must be filled before Home opens a socket; the mock below reads it only at that moment. Jest
 * lets a mock factory use outer variables whose names begin with mock.
 */
let mockServer: ReturnType<typeof createFakeServer>;
jest.mock('../live/webSocket', () => ({
  openWebSocket: (_: string, events: never) => mockServer.openSocket(events),
}));
jest.mock('react-native-safe-area-context', () => ({
  useSafeAreaInsets: () => ({ top: 0, right: 0, bottom: 0, left: 0 }),
}));
jest.mock('../server/releaseProfile', () => ({ API_BASE: 'https://murn.test' }));
jest.mock('expo-router', () => ({ useIsFocused: () => true }));
jest.mock('../session/signedIn', () => {
  // One object for all calls, so the session never looks new to a hook that compares it.
  const auth = { ready: true, identity: 'anna', version: 1 };
  return { useSignedIn: () => auth, useIsSignedIn: () => true, getSignedIn: () => auth };
});
jest.mock('./BalanceHeader', () => ({ BalanceHeader: () => null }));
jest.mock('../wallet/MoneyStatusSession', () => ({ MoneyStatusOnFocus: () => null }));
jest.mock('../people/guildBonus/GuildBonusSession', () => ({ GuildBonusOnFocus: () => null }));
jest.mock('../people/guildBonus/useGuildBonus', () => ({ useBonusHomeCard: () => null }));
jest.mock('../rounds/RoundRail', () => ({ RoundRail: () => null }));
// This promise never settles, so no account can arrive and disturb the count of draws.
jest.mock('../server/endpoints/accounts', () => ({ getMe: () => new Promise(() => {}) }));
jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => true }));
jest.mock('../ui/useTabScrollToTop', () => ({ useTabScrollToTop: () => true }));

// Every card has one, and it has nothing of its own to draw again for.
const mockDrawn: string[] = [];
jest.mock('../markets/MarketImage', () => ({
  MarketImage({ uri }: { uri: string }) {
    mockDrawn.push(uri);
    return null;
  },
}));

/**
 * Pads to 64 hex digits: 2 becomes 0x, then 63 zeros, then 2.
 */
const idOf = (at: number) => `0x${at.toString(16).padStart(64, '0')}`;

const market = (at: number) =>
  testMarket({ conditionId: idOf(at), question: `Question ${at}`, imageUrl: `picture ${at}` });

const mockLists = jest.fn();
jest.mock('../server/endpoints/markets', () => ({
  getDiscover: () => mockLists(),
  getMarketNotes: async () => ({ notes: [] }),
}));

test('a new price draws its own card again, and none of its neighbours', async () => {
  jest.useFakeTimers();
  mockServer = jest.requireActual('../live/fakeServer').createFakeServer();
  // Markets 2 and 3 stand in both rails, so one price for market 2 has two cards to redraw.
  mockLists.mockResolvedValue({ trending: [1, 2, 3].map(market), popular: [3, 2].map(market) });
  const { unmount } = render(<Home />);
  await act(() => jest.advanceTimersByTimeAsync(1000));
  act(() => mockServer.welcome());
  const sayBook = async (at: number, yes: number) => {
    const side = { bid: null, ask: null, lastTrade: null };
    const outcomes = [
      { name: 'Yes', mid: yes, ...side },
      { name: 'No', mid: 1 - yes, ...side },
    ];
    const data = { ts: Date.now(), conditionId: idOf(at), outcomes };
    mockServer.say({ topic: `book:${idOf(at)}`, data });
    await act(() => jest.advanceTimersByTimeAsync(100));
  };
  // The step from no price to 0.4 is taken here, before the count begins.
  for (const at of [1, 2, 3]) await sayBook(at, 0.4);

  // Emptied in place, because the mocked picture goes on pushing to this same array.
  mockDrawn.length = 0;
  await sayBook(2, 0.731);
  // One draw for the card in each rail. Picture 1 or 3 in the list would mean that a neighbour was
  // drawn too.
  expect(mockDrawn).toEqual(['picture 2', 'picture 2']);
  expect(screen.getAllByText('73.1%')).toHaveLength(2);
  unmount();
});
