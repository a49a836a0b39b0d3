import { act, fireEvent, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import WebSocket from 'ws';
import { liveControlOf } from '../../sandbox/live/control';
import { type SandboxServer, startSandbox } from '../../sandbox/server';

/** Node's socket throws when it is closed before it opened; a phone's doesn't. */
class PhoneSocket extends WebSocket {
  constructor(address: string) {
    super(address);
    this.on('error', () => {});
  }
}
Object.assign(globalThis, { WebSocket: PhoneSocket });

// The router's test kit puts a stand-in here that lacks what the charts use.
jest.mock('react-native-reanimated/mock', () => jest.requireActual('react-native-reanimated'));

// The phone's own variants of every screen, on everything but the native kits themselves.
const mockServer = { url: '', token: '', userId: '' };

jest.mock('../server/releaseProfile', () => ({
  get API_BASE() {
    return mockServer.url || 'http://localhost:8080';
  },
}));
jest.mock('../platform/signIn', () => ({
  SignInProvider: ({ children }: { children: React.ReactNode }) => children,
  SignInUi: () => null,
  readAccessToken: async () => mockServer.token,
  useSignIn: () => ({
    ready: true,
    user: { id: mockServer.userId },
    storedUsers: [],
    logout: async () => undefined,
  }),
}));
jest.mock('../platform/notifications', () => ({
  showNotifications: () => undefined,
  pushAccess: async () => 'askable',
  dismissAll: async () => undefined,
  lastResponse: () => null,
  onResponse: () => () => undefined,
  onTokenChange: () => () => undefined,
}));
jest.mock('../platform/secureStore', () => {
  const kept = new Map<string, string>();
  return {
    secureStore: {
      get: async (key: string) => kept.get(key) ?? null,
      set: async (key: string, value: string) => void kept.set(key, value),
      remove: async (key: string) => void kept.delete(key),
    },
  };
});
// It extends a class that only a phone has.
jest.mock('expo-media-library', () => ({}));
jest.mock('expo-font', () => ({
  ...jest.requireActual('expo-font'),
  useFonts: () => [true, null],
}));

let server: SandboxServer;
beforeAll(async () => {
  server = await startSandbox({ port: 0, dataFile: null });
  const reply = await fetch(`${server.url}/sandbox-sign-in/code/verify`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email: 'demo@murn.test', code: '424242' }),
  });
  const { accessToken, user } = await reply.json();
  Object.assign(mockServer, { url: server.url, token: accessToken, userId: user.id });
});
afterAll(() => {
  // The router's test kit stopped the clock.
  jest.useRealTimers();
  return server.close();
});

test('Home and a market open on the phone’s own variants', async () => {
  const errors = jest.spyOn(console, 'error').mockImplementation(() => {});
  const [market] = await liveControlOf(server.url).markets();
  const shown = (text: string) => screen.findAllByText(text, {}, { timeout: 60_000 });

  renderRouter('./src/routes', { initialUrl: '/home' });
  expect(await shown('Trending')).not.toHaveLength(0);
  act(() => router.push(`/market/${market?.conditionId}`));
  expect(await shown('Odds')).not.toHaveLength(0);
  expect(errors.mock.calls).toEqual([]);
  screen.unmount();
});

test('a trade goes through on them, from the amount to its receipt', async () => {
  const errors = jest.spyOn(console, 'error').mockImplementation(() => {});
  const { conditionId } = await liveControlOf(server.url).example('yes/no');
  const soon = { timeout: 60_000 };

  renderRouter('./src/routes', { initialUrl: '/home' });
  await screen.findByText('Trending', {}, soon);
  act(() => router.push(`/trade/buy?market=${conditionId}&side=yes`));
  fireEvent.changeText(await screen.findByLabelText('Amount', {}, soon), '25');
  const knob = await screen.findByLabelText('Review venues', {}, soon);
  fireEvent(knob, 'accessibilityAction', { nativeEvent: { actionName: 'activate' } });
  await screen.findByText('Confirm', {}, soon);
  fireEvent.press(screen.getByLabelText('Confirm trade'));
  await screen.findByText(/^(Trade filled|Position updated)$/, {}, soon);
  expect(errors.mock.calls).toEqual([]);
  screen.unmount();
});
