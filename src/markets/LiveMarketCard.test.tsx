import { act, render, screen } from '@testing-library/react-native';
import type { createFakeServer } from '../live/fakeServer';
import { useLiveCards } from '../live/prices';
import type { MarketSummary } from '../server/records/markets';
import { LiveMarketCard } from './LiveMarketCard';

/**
 * Jest lifts mock factories above the imports and lets them refer only to outer variables whose
 * names begin with "mock". The factory below reads this one when a socket opens, so it must be
 * assigned before the render.
 */
let mockServer: ReturnType<typeof createFakeServer>;
jest.mock('../live/webSocket', () => ({
  openWebSocket: (_: string, events: never) => mockServer.openSocket(events),
}));
jest.mock('../server/releaseProfile', () => ({ API_BASE: 'https://murn.test' }));
jest.mock('expo-router', () => ({ useIsFocused: () => true }));
jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => true }));

// Every card has one, and it has nothing of its own to draw again for.
const mockDrawn: string[] = [];
// A plain function, unlike the memoized component it replaces, so it runs at every render of the
// card around it.
jest.mock('./MarketImage', () => ({
  MarketImage({ uri }: { uri: string }) {
    mockDrawn.push(uri);
    return null;
  },
}));

/**
 * Pads to 64 hex digits: 2 becomes 0x, then 63 zeros and a 2.
 */
const idOf = (at: number) => `0x${at.toString(16).padStart(64, '0')}`;

const market = (at: number): MarketSummary => ({
  conditionId: idOf(at),
  question: `Question ${at}`,
  slug: `question-${at}`,
  kind: 'binary',
  category: null,
  outcomes: ['Yes', 'No'].map((name) => ({ id: name, name, probability: 0.5, priceCents: 50 })),
  status: 'open',
  tradeable: true,
  winner: null,
  closesAtMs: null,
  volumeUsd: null,
  volume24hUsd: null,
  liquidityUsd: null,
  imageUrl: `picture ${at}`,
});

/**
 * One function for all renders; an inline one would be new each time and defeat the memo of
 * LiveMarketCard.
 */
const open = () => undefined;

/** Two rows may show the same market. */
function Rows({ markets }: { markets: MarketSummary[] }) {
  const live = useLiveCards(markets);
  return ['top', 'new'].map((row) =>
    live.map((each) => <LiveMarketCard key={`${row} ${each.slug}`} market={each} onOpen={open} />),
  );
}

test('a new price draws the cards of its market again, and nothing in any other', () => {
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  mockServer = jest.requireActual('../live/fakeServer').createFakeServer();
  const { unmount } = render(<Rows markets={[1, 2, 3, 4].map(market)} />);
  act(() => mockServer.welcome());
  const sayBook = (at: number, yes: number) => {
    const side = (name: string, mid: number) => ({
      name,
      mid,
      bid: null,
      ask: null,
      lastTrade: null,
    });
    const outcomes = [side('Yes', yes), side('No', 1 - yes)];
    const data = { ts: Date.now(), conditionId: idOf(at), outcomes };
    mockServer.say({ topic: `book:${idOf(at)}`, data });
    // Runs the timers due in the next 100 ms within act, so the renders they cause are done before
    // the next step.
    act(() => jest.advanceTimersByTime(100));
  };
  // Gives each market a price first, so that the message under test is a change and not a first
  // arrival.
  for (const at of [1, 2, 3, 4]) sayBook(at, 0.4);

  // Emptied in place, because the mock keeps pushing to this same array.
  mockDrawn.length = 0;
  sayBook(2, 0.731);
  // One entry for each row that shows market 2; a redraw of any other card would add its picture
  // and fail the comparison.
  expect(mockDrawn).toEqual(['picture 2', 'picture 2']);
  expect(screen.getAllByText('73.1%')).toHaveLength(2);
  unmount();
});
