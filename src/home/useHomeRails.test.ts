/*
 * Renders the hook against a mocked catalog on fake timers, and checks when a new order of the
 * same markets reaches the rail. A timed read that brings them as "ba" leaves "ab" on screen; only
 * the raised rank and the pull after it show "ba".
 */
import { act, renderHook } from '@testing-library/react-native';
import { listMarketCatalog } from '../server/endpoints/markets';
import { testMarket } from '../server/records/testMarket';
import { useHomeRails } from './useHomeRails';

jest.mock('expo-router', () => ({ useIsFocused: () => true }));
jest.mock('../session/signedIn', () => {
  // Both hooks get this one object, so the session keeps its identity from render to render.
  const auth = { ready: true, identity: 'anna', version: 0 };
  return { useSignedIn: () => auth, getSignedIn: () => auth };
});
jest.mock('../server/endpoints/markets', () => ({ listMarketCatalog: jest.fn() }));

test('a pull gives a category the order that the server had already sent', async () => {
  jest.useFakeTimers();
  const serve = (ids: string) =>
    jest.mocked(listMarketCatalog).mockImplementation(async () => ({
      markets: [...ids].map((conditionId) => testMarket({ conditionId })),
      nextCursor: null,
      hasMore: false,
    }));
  const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
  serve('ab');
  const { result, rerender } = renderHook(
    (rank: number) => useHomeRails(true, { category: 'sports', rank, rounds: null }),
    { initialProps: 0 },
  );
  const shown = () =>
    result.current.rails[0].markets.map(({ conditionId }) => conditionId).join('');
  await pass(1000);
  serve('ba');
  // Lasts as long as REFRESH_MS, so the timed read has had its turn before the order is checked.
  await pass(60_000);
  expect(shown()).toBe('ab');

  rerender(1);
  void act(() => void result.current.pullCategory());
  await pass(1000);
  expect(shown()).toBe('ba');
});
