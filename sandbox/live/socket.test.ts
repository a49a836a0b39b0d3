/** @jest-environment node */
import WebSocket from 'ws';
import { type SandboxServer, startSandbox } from '../server';
import { liveControlOf } from './control';

/**
 * One shape for several kinds of frame, hence the optional fields: welcome and pong carry
 * serverTime, unavailable carries a code, readings carry data.
 */
type Frame = { type?: string; topic?: string; code?: string; serverTime?: number; data?: Data };
type Data = { ts: number; outcomes?: { name: string; mid: number; ask: number | null }[] };

let server: SandboxServer;
// Port 0 lets the system choose a free port, which server.url then tells. Both tests share this
// server, so one that changes its conduct must put it back.
beforeAll(async () => {
  server = await startSandbox({ port: 0, dataFile: null });
});
afterAll(() => server.close());

function connect() {
  const socket = new WebSocket(`${server.url.replace('http', 'ws')}/ws`);
  const frames: Frame[] = [];
  const waiting = new Set<() => void>();
  socket.on('message', (text) => {
    frames.push(JSON.parse(String(text)));
    for (const look of waiting) look();
  });
  return {
    frames,
    socket,
    say: (frame: unknown) => socket.send(JSON.stringify(frame)),
    // Resolves with the first frame that fits and drops those before it, so calls must follow the
    // order in which frames arrive. It has no time limit of its own.
    next: (fits: (frame: Frame) => boolean) =>
      new Promise<Frame>((resolve) => {
        const look = () => {
          const at = frames.findIndex(fits);
          // A match at index 2 takes three frames out and keeps the last of them.
          const [frame] = at < 0 ? [] : frames.splice(0, at + 1).slice(-1);
          if (!frame) return;
          waiting.delete(look);
          resolve(frame);
        };
        waiting.add(look);
        // The frame may have arrived already, so look once before waiting for another.
        look();
      }),
  };
}

test('a followed book comes at once, again while nothing changes, and anew when it does', async () => {
  const control = liveControlOf(server.url);
  const market = (await control.markets()).find((each) => each.inLists && each.kind === 'binary');
  const topic = `book:${market?.conditionId}`;
  const { next, say, socket } = connect();
  expect((await next(({ type }) => type === 'welcome')).serverTime).toBeGreaterThan(0);
  say({ action: 'ping' });
  await next(({ type }) => type === 'pong');

  // The market 0x0 doesn't exist and should be reported as unavailable; the coin's frames are ones
  // that next has to pass over.
  say({ action: 'subscribe', topics: [topic, 'book:0x0', 'px:BTC'] });
  const first = await next((frame) => frame.topic === topic);
  expect(first.data?.outcomes?.reduce((sum, { mid }) => sum + mid, 0)).toBeCloseTo(1);
  expect((await next(({ type }) => type === 'unavailable')).topic).toBe('book:0x0');
  const again = await next((frame) => frame.topic === topic);
  expect(again.data?.ts).toBeGreaterThan(Number(first.data?.ts));

  await control.setPrice(String(market?.conditionId), 0.9);
  // Frames without outcomes count as 0 here and so never fit.
  const moved = await next((frame) => Math.abs((frame.data?.outcomes?.[0]?.mid ?? 0) - 0.9) < 0.02);
  expect(moved.topic).toBe(topic);
  await control.decideBook(String(market?.conditionId), 0);
  const decided = await next((frame) => frame.data?.outcomes?.[0]?.ask === null);
  expect(decided.data?.outcomes).toMatchObject([{ bid: 0.995 }, { bid: null, ask: 0.005 }]);
  socket.close();
});

test('the welcome can be withheld and the connection closed', async () => {
  const control = liveControlOf(server.url);
  await control.conduct({ welcome: false });
  const { frames, next, say, socket } = connect();
  // With no welcome to wait for, the open event tells when sending is possible.
  await new Promise((resolve) => socket.once('open', resolve));
  say({ action: 'ping' });
  await next(({ type }) => type === 'pong');
  expect(frames).toEqual([]);
  // Listens before asking for the close, so the event can't be missed.
  const closed = new Promise((resolve) => socket.once('close', resolve));
  await control.close();
  await closed;
  await control.conduct({ welcome: true });
});
