import { act, renderHook } from '@testing-library/react-native';
import { MoneyStatusOnFocus, useMoneyStatusSession, useOpenMoney } from './MoneyStatusSession';
import { useAccountBalance } from './useAccountBalance';

const mockSignIn = { user: { id: 'did:privy:a' } as { id: string } | null };
jest.mock('../platform/signIn', () => ({ useSignIn: () => mockSignIn }));
jest.mock('expo-router', () => {
  const { useEffect } = jest.requireActual<typeof import('react')>('react');
  return { useFocusEffect: (effect: () => void) => useEffect(effect, [effect]) };
});
jest.mock('../platform/secureStore', () => ({
  secureStore: { get: async () => null, set: async () => {}, remove: async () => {} },
}));

let mockCashUsd = 12;
jest.mock('../server/request', () => ({
  request: async (path: string) => {
    const userId = mockSignIn.user?.id;
    if (path === '/api/me') return { userId };
    return { userId, fundingAuthority: 'legacy', availableUsd: mockCashUsd };
  },
}));

test('a screen follows its person’s balance, from sign-in to sign-out', async () => {
  const { result, rerender } = renderHook(
    () => {
      useMoneyStatusSession();
      const identity = mockSignIn.user?.id ?? null;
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

  mockSignIn.user = null;
  rerender({});
  await act(async () => {});
  expect(result.current.balance).toMatchObject({ totalUsd: null, lastKnown: null, loading: false });
  expect(result.current.money.open).toEqual([]);
});
