/*
 * Renders the real routes against a sandbox server, with mocks in place of the native kits. The
 * setup signs in the demo account and writes its address, token and user id into `mockServer`,
 * from which the mocks read whenever they are asked. Two tests each follow one path, to a market
 * and through a trade. The third opens the route files one after another and searches the rendered
 * tree for styles and loose strings that a phone can't take. All three also expect that nothing
 * was written to `console.error`.
 */
import { readdirSync } from 'node:fs';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Dimensions } from 'react-native';
import type { ReactTestInstance } from 'react-test-renderer';
import { liveControlOf } from '../../sandbox/live/control';
import { type SandboxServer, startSandbox } from '../../sandbox/server';
import { isRecord } from '../lib/record';

// The phone's own variants of every screen, on everything but the native kits themselves.
const mockServer = { url: '', token: '', userId: '' };

jest.mock('../server/releaseProfile', () => ({
  // A getter, because the address is known only after the server has started. Jest lifts these
  // mocks above the imports and lets them use outer variables only if their names begin with
  // `mock`.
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
  // A key that was never set reads as null, and nothing is written to a device.
  const kept = new Map<string, string>();
  return {
    secureStore: {
      get: async (key: string) => kept.get(key) ?? null,
      set: async (key: string, value: string) => void kept.set(key, value),
      remove: async (key: string) => void kept.delete(key),
    },
  };
});
jest.mock('../platform/walletFunding', () => ({
  useWalletFunding: () => ({ offers: () => true }),
}));
jest.mock('expo-font', () => ({
  ...jest.requireActual('expo-font'),
  useFonts: () => [true, null],
}));

/**
 * Taken before the fake clock replaces the global, since the last test needs a wait that really
 * passes.
 */
const realTimeout = setTimeout;

let server: SandboxServer;
beforeAll(async () => {
  // Port 0 lets the system pick a free port, so the address has to be read from `server.url`.
  server = await startSandbox({ port: 0, dataFile: null });
  const reply = await fetch(`${server.url}/sandbox-sign-in/code/verify`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email: 'demo@murn.test', code: '424242' }),
  });
  const { accessToken, user } = await reply.json();
  // Fills the object in place, as the mocks hold on to this very object.
  Object.assign(mockServer, { url: server.url, token: accessToken, userId: user.id });
});
afterAll(() => {
  // The router's test kit stopped the clock.
  jest.useRealTimers();
  // Jest waits for the returned promise. The real clock is back by then, so closing can't hang on
  // a stopped timer.
  return server.close();
});

test('Home and a market open on the phone’s own variants', async () => {
  const errors = jest.spyOn(console, 'error').mockImplementation(() => {});
  const [market] = await liveControlOf(server.url).markets();
  const shown = (text: string) => screen.findAllByText(text, {}, { timeout: 60_000 });

  renderRouter('./src/routes', { initialUrl: '/home' });
  expect(await shown('Trending')).not.toHaveLength(0);
  act(() => router.push(`/market/${market?.conditionId}`));
  const [drawn] = await shown('Odds');

  // The display's size was changed in the settings meanwhile.
  const display = { ...Dimensions.get('window'), scale: 3.5 };
  // Reaches `RootStack` through `useWindowDimensions`, where the new scale changes the key of the
  // stack.
  act(() => Dimensions.set({ window: display, screen: display }));
  const [again] = await shown('Odds');
  // Another instance shows that the screen was built anew, and `canGoBack` that the history
  // outlived it.
  expect(again).not.toBe(drawn);
  expect(router.canGoBack()).toBe(true);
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
  // Uses the knob's accessibility action, so the test needs no drag.
  fireEvent(knob, 'accessibilityAction', { nativeEvent: { actionName: 'activate' } });
  // Being there isn't enough: the search goes on until the button is enabled.
  const ready = { name: 'Confirm trade', disabled: false };
  fireEvent.press(await screen.findByRole('button', ready, soon));
  await screen.findByText(/^(Trade filled|Position updated)$/, {}, soon);
  expect(errors.mock.calls).toEqual([]);
  screen.unmount();
});

const { default: phoneStyles } = jest.requireActual(
  'react-native/Libraries/Components/View/ReactNativeStyleAttributes',
);

/** What a browser draws differently: a later `undefined`, and what a phone can't read. */
function styleFaults(style: unknown, isDrawn: boolean): string[] {
  const faults: string[] = [];
  const all: Record<string, unknown> = {};
  // Flattens nested style arrays in order and drops empty layers, so a later layer wins as it does
  // on the phone. `[{ flex: 1 }, { flex: undefined }]` is reported, while an undefined with
  // nothing set before it is not.
  for (const layer of [style].flat(Number.POSITIVE_INFINITY).filter(isRecord)) {
    for (const [key, value] of Object.entries(layer)) {
      // The navigator's own screens take their place back this way.
      const isUndone = value === undefined && all[key] !== undefined && key !== 'zIndex';
      if (isUndone) faults.push(`${key}: ${all[key]} is undone by a later undefined`);
      all[key] = value;
    }
  }
  // Values are judged on host elements only, as a component may still change its style before
  // passing it on.
  for (const [key, value] of isDrawn ? Object.entries(all) : []) {
    const read = phoneStyles[key]?.process;
    // A processor that turns a given value into null has refused it. Keys without a processor are
    // not judged.
    if (read && value != null && read(value) == null) faults.push(`${key}: ${value} is refused`);
  }
  return faults;
}

/**
 * Walks down the tree and passes on the name of the nearest host element. A string inside a
 * component is therefore judged by the host around it, and is fine if that is a text.
 */
function phoneFaults(node: ReactTestInstance, parent = ''): string[] {
  const { type, props, children } = node;
  const isDrawn = typeof type === 'string';
  const host = isDrawn ? type : parent;
  // Also finds props such as `contentContainerStyle`.
  const styles = Object.keys(props).filter((name) => /style$/i.test(name));
  return [
    ...styles.flatMap((name) => styleFaults(props[name], isDrawn)),
    ...children.flatMap((child) => {
      if (typeof child !== 'string') return phoneFaults(child, host);
      return host.includes('Text') ? [] : `“${child}” stands outside a text`;
    }),
  ];
}

test('no screen holds what only a browser draws', async () => {
  const errors = jest.spyOn(console, 'error').mockImplementation(() => {});
  const { conditionId } = await liveControlOf(server.url).example('yes/no');
  const feed = await fetch(`${server.url}/api/feed/global`, {
    headers: { Authorization: `Bearer ${mockServer.token}` },
  });
  const { items } = await feed.json();
  // The sandbox feed must hold at least one post, or this line throws.
  const { post } = items.find(({ type }: { type: string }) => type === 'post');
  // Routes with a parameter need a value that exists in the sandbox. A new one belongs here too,
  // or it is opened under its bracketed name.
  const examples: Record<string, string> = {
    '/followers/[handle]': '/followers/mara',
    '/guilds/[id]': '/guilds/guild-otter-club',
    '/market/[id]': `/market/${conditionId}`,
    '/post/[id]': `/post/${post.id}`,
    '/u/[handle]': '/u/mara',
    '/wallet-history/[category]': '/wallet-history/deposits',
  };
  // Turns files into routes: `(tabs)/home.tsx` gives `/home`, `wallet-history/index.tsx` gives
  // `/wallet-history`, and `index.tsx` gives `/`.
  const routes = readdirSync('src/routes', { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.tsx') && !file.endsWith('_layout.tsx'))
    .map((file) => `/${file.replace(/^\(tabs\)\/|(\/?index)?\.tsx$/g, '')}`);

  renderRouter('./src/routes', { initialUrl: '/settings' });
  const faults: Record<string, string[]> = {};
  for (const route of routes) {
    act(() => router.replace(examples[route] ?? route));
    // The server answers in real time, while the screen's own clock stands still.
    for (let round = 0; round < 3; round += 1) {
      // Each round moves the screen's clock by 100 ms and waits 10 real ones, so a route gets 300
      // ms of its own time.
      await act(async () => {
        jest.advanceTimersByTime(100);
        await new Promise((done) => realTimeout(done, 10));
      });
    }
    const found = phoneFaults(screen.UNSAFE_root);
    if (found.length > 0) faults[route] = [...new Set(found)];
  }
  // Compared only after the walk, so one failure lists the faults of all routes.
  expect(faults).toEqual({});
  expect(errors.mock.calls).toEqual([]);
  screen.unmount();
});
