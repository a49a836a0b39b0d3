/** @jest-environment node */
import WebSocket from 'ws';
import { liveControlOf } from '../../sandbox/live/control';
import { type SandboxServer, startSandbox } from '../../sandbox/server';
import { createServerClock } from '../server/serverClock';
import { deviceClock } from './clock';
import { createLiveFeed } from './feedClient';
import { createPriceFollower } from './priceFollower';
import { openWebSocket } from './webSocket';

// Gives Node the ws client as its global WebSocket before a test opens a socket.
Object.assign(globalThis, { WebSocket });

let server: SandboxServer;
/**
 * Does nothing until the test subscribes, so the cleanup also works after an early failure.
 */
let stop = () => {};
beforeAll(async () => {
  // Port 0 lets the system pick a free port, so the address is read from server.url afterwards.
  server = await startSandbox({ port: 0, dataFile: null });
});
afterAll(() => {
  stop();
  return server.close();
});

test('a real socket carries a price, tells its end and comes back', async () => {
  const control = liveControlOf(server.url);
  const market = (await control.markets()).find(
    ({ inLists, kind, status }) => inLists && kind === 'binary' && status === 'open',
  );
  const id = market?.conditionId ?? '';
  const feed = createLiveFeed({
    openSocket: (events) => openWebSocket(`${server.url.replace('http', 'ws')}/ws`, events),
    clock: deviceClock,
    chance: () => 0,
    serverClock: createServerClock({ now: Date.now }),
  });
  const namesOf = () => ['Yes', 'No'];
  const follower = createPriceFollower({
    ids: [id],
    namesOf,
    feed,
    cache: new Map(),
    clock: deviceClock,
  });

  const waiting = new Set<() => void>();
  // Looks once at once, then again at each notice from the follower, with no polling. A condition
  // that never comes true leaves the promise open until the test times out.
  const until = (shown: () => boolean) =>
    new Promise<void>((resolve) => {
      const look = () => {
        if (!shown()) return;
        waiting.delete(look);
        resolve();
      };
      waiting.add(look);
      look();
    });
  const price = () => follower.read().prices.get(id)?.[0]?.price;
  // A look that succeeds removes itself from the set during this loop, which a Set allows.
  stop = follower.subscribe(() => {
    for (const look of waiting) look();
  });

  await until(() => price() !== undefined);
  await control.setPrice(id, 0.83);
  // The market moves on from there at once.
  await until(() => Math.abs((price() ?? 0) - 0.83) < 0.02);

  // From here nothing but waiting is done: the price must go with the socket, and the feed must
  // reconnect by itself. The empty statuses at the end show that the loss left no mark.
  await control.close();
  await until(() => follower.read().statuses.get(id) === 'unavailable');
  expect(price()).toBeUndefined();
  await until(() => price() !== undefined);
  expect(follower.read().statuses.size).toBe(0);
});
