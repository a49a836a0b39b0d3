import { renderHook } from '@testing-library/react-native';
import { useWalletFunding } from './walletFunding';
import { FUNDING_CANCELLED } from './walletFundingKit';

const mockApp = { active: true, tell: (_active: boolean) => {} };
const mockFundWallet = jest.fn();

jest.mock('@privy-io/expo', () => ({ usePrivyClient: () => mockApp }));
jest.mock('@privy-io/expo/ui', () => ({ useFundWallet: () => ({ fundWallet: mockFundWallet }) }));
jest.mock('./appState', () => ({
  isAppActive: () => mockApp.active,
  onAppActive(listener: (active: boolean) => void) {
    mockApp.tell = listener;
    return () => {};
  },
}));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

async function open() {
  mockFundWallet.mockRejectedValueOnce(
    Object.assign(new Error('Funding flow was cancelled'), { code: FUNDING_CANCELLED }),
  );
  const { result } = renderHook(useWalletFunding);
  const ended = jest.fn();
  result.current.open({ address: '0x1', amount: '50', provider: 'moonpay' }).then(
    () => ended('closed'),
    ({ code }) => ended(code),
  );
  await jest.advanceTimersByTimeAsync(100);
  return ended;
}

test('a checkout that went on in the browser ends when the user is back, and not as cancelled', async () => {
  const ended = await open();
  mockApp.tell(false);
  await jest.advanceTimersByTimeAsync(300_000);
  expect(ended).not.toHaveBeenCalled();
  mockApp.tell(true);
  await jest.advanceTimersByTimeAsync(0);
  expect(ended).toHaveBeenCalledWith('closed');
});

test('a sheet that was closed before it opened a page is cancelled', async () => {
  const ended = await open();
  await jest.advanceTimersByTimeAsync(2_000);
  expect(ended).toHaveBeenCalledWith(FUNDING_CANCELLED);
});
