/*
 * Runs the balance hook against a mocked session, server and secure store, and checks what a
 * screen shows through sign-in, refresh, sign-out and a lost connection. The tests steer the mocks
 * through three module variables: the signed-in identity, the cash the server reports and whether
 * requests fail. These carry over from one test to the next, so the second test signs in again
 * after the first has signed out.
 */
import { act, renderHook } from '@testing-library/react-native';
import { MoneyStatusOnFocus, useMoneyStatusSession, useOpenMoney } from './MoneyStatusSession';
import { refreshShownBalance, useAccountBalance } from './useAccountBalance';

const mockSignedIn = { identity: 'did:privy:a' as string | null };
jest.mock('../session/signedIn', () => ({ useSignedIn: () => mockSignedIn }));
// Runs the focus effect as a plain effect, so a rendered hook counts as focused from its mount on.
jest.mock('expo-router', () => {
  const { useEffect } = jest.requireActual<typeof import('react')>('react');
  return { useFocusEffect: (effect: () => void) => useEffect(effect, [effect]) };
});
jest.mock('../platform/secureStore', () => ({
  secureStore: { get: async () => null, set: async () => {}, remove: async () => {} },
}));

let mockCashUsd = 12;
let mockIsOffline = false;
jest.mock('../server/request', () => ({
  request: async (path: string) => {
    if (mockIsOffline) throw new TypeError('Network request failed.');
    const userId = mockSignedIn.identity;
    if (path === '/api/me') return { userId };
    return { userId, fundingAuthority: 'legacy', availableUsd: mockCashUsd };
  },
}));

test('a screen follows its person’s balance, from sign-in to sign-out', async () => {
  const { result, rerender } = renderHook(
    () => {
      useMoneyStatusSession();
      const { identity } = mockSignedIn;
      return { balance: useAccountBalance(), money: useOpenMoney(identity), identity };
    },
    {
      wrapper: ({ children }) => (
        <>
          <MoneyStatusOnFocus />
          {children}
        </>
      ),
    },
  );
  await act(async () => {});
  expect(result.current.balance).toMatchObject({ availableUsd: 12, source: 'legacy', error: null });
  expect(result.current.money.identity).toBe('did:privy:a');

  mockCashUsd = 7;
  await act(() => result.current.balance.pullRefresh());
  expect(result.current.balance.totalUsd).toBe(7);
  mockCashUsd = 5;
  await act(async () => refreshShownBalance());
  expect(result.current.balance.totalUsd).toBe(5);

  // The hook reads this plain object, which tells nobody that it changed, so the sign-out is seen
  // only at the rerender.
  mockSignedIn.identity = null;
  rerender({});
  await act(async () => {});
  expect(result.current.balance).toMatchObject({ totalUsd: null, lastKnown: null, loading: false });
  expect(result.current.money.open).toEqual([]);
});

test('the age of the last known balance moves on by itself', async () => {
  jest.useFakeTimers();
  mockSignedIn.identity = 'did:privy:a';
  const { result, unmount } = renderHook(useAccountBalance);
  // Advancing by zero lets the first load finish while the fake clock stands still.
  await act(() => jest.advanceTimersByTimeAsync(0));
  mockIsOffline = true;
  await act(() => result.current.refresh());
  const age = () => result.current.lastKnown?.label;
  expect(age()).toBe('Updated just now');
  // Seventy seconds pass the minute for which the label says "just now". Requests still fail here,
  // so the new label comes from the hook's ten-second age check and not from a fresh balance.
  await act(() => jest.advanceTimersByTimeAsync(70_000));
  expect(age()).toBe('Updated 1 min ago');
  unmount();
  jest.useRealTimers();
});
