/*
 * Serves the live feed at /ws, where clients follow topics and get frames about them. Each client
 * remembers what it was last told on a topic, and say compares against that to leave out
 * repetition. Frames go out on subscribing, on a tick each second and through sandbox.publish,
 * which is installed here. The conduct object is shared with the control endpoints, so a test can
 * change the behaviour of open connections.
 */
import websocket from '@fastify/websocket';
import type { FastifyInstance } from 'fastify';
import type { WebSocket } from 'ws';
import { isRecord, parseJson } from '../../src/lib/record';
import type { Sandbox } from '../sandbox';
import { liveControls } from './controls';
import { readTopic, tradeOn } from './topics';

const TICK_MS = 1000;
/** The app lets a price lapse 15 s after its time, so an unchanged one is said again. */
const REPEAT_MS = 4000;
const TRADE_CHANCE = 0.08;

type Said = { text: string; atMs: number };
/**
 * A null means followed, but nothing said yet.
 */
type Client = { socket: WebSocket; topics: Map<string, Said | null> };

export function liveSocket(app: FastifyInstance, sandbox: Sandbox): void {
  const clients = new Set<Client>();
  const conduct = { welcome: true, pong: true, silent: false };

  const send = ({ socket }: Client, frame: Record<string, unknown>) => {
    if (!conduct.silent && socket.readyState === socket.OPEN) socket.send(JSON.stringify(frame));
  };

  const say = (client: Client, topic: string) => {
    const reading = readTopic(sandbox, topic);
    // The topic stays in the map, so the next tick tries again.
    if (reading === 'nothing yet') return;
    const now = sandbox.now();
    const said = client.topics.get(topic);
    // Compared without the time; with ts inside, no two readings would be equal.
    const text = JSON.stringify(reading);
    const once = 'unavailable' in reading || topic.startsWith('oracle:');
    // An unchanged book said at 0 ms is held back at 3000 and said again at 4000. Unavailable and
    // oracle readings are repeated only when their text changes. Math.abs also lets a clock that
    // was set far back count as time passed.
    if (said?.text === text && (once || Math.abs(now - said.atMs) < REPEAT_MS)) return;
    client.topics.set(topic, { text, atMs: now });
    if ('unavailable' in reading) {
      send(client, { type: 'unavailable', topic, code: reading.unavailable });
    } else {
      send(client, { topic, data: { ...reading.data, ts: now } });
    }
  };

  const sayAll = () => {
    for (const client of clients) for (const topic of client.topics.keys()) say(client, topic);
  };

  sandbox.publish = (topic, data) => {
    for (const client of clients) if (client.topics.has(topic)) send(client, { topic, data });
  };

  sandbox.every(TICK_MS, () => {
    sayAll();
    // A set, so that a topic with several followers gets one draw per tick and they all see the
    // same trade.
    const followed = new Set([...clients].flatMap(({ topics }) => [...topics.keys()]));
    for (const topic of followed) {
      if (!topic.startsWith('trades:') || sandbox.random() > TRADE_CHANCE) continue;
      const trade = tradeOn(sandbox, topic);
      if (trade) sandbox.publish(topic, { ...trade, ts: sandbox.now() });
    }
  });

  const hear = (client: Client, text: string) => {
    const frame = parseJson(text);
    if (!isRecord(frame)) return;
    if (frame.action === 'ping') {
      if (conduct.pong) send(client, { type: 'pong', serverTime: sandbox.now() });
      return;
    }
    const topics = Array.isArray(frame.topics) ? frame.topics : [];
    for (const topic of topics) {
      if (typeof topic !== 'string') continue;
      if (frame.action === 'unsubscribe') client.topics.delete(topic);
      if (frame.action !== 'subscribe' || client.topics.has(topic)) continue;
      // Must come before say, which adds no entry itself when there is nothing yet.
      client.topics.set(topic, null);
      say(client, topic);
    }
  };

  liveControls(app, sandbox, {
    conduct,
    sayAll,
    close: () => {
      for (const { socket } of clients) socket.terminate();
    },
    sendText: (text) => {
      // Goes around send, so the text leaves unencoded and even while silent.
      for (const { socket } of clients) socket.send(text);
    },
  });

  app.register(async (scope) => {
    // The plugin has to be in place before the route is declared, or the route wouldn't be handled
    // as a socket.
    await scope.register(websocket);
    scope.get('/ws', { websocket: true, config: { open: true } }, (socket) => {
      const client: Client = { socket, topics: new Map() };
      clients.add(client);
      socket.on('close', () => clients.delete(client));
      // Without a listener, an error event would be thrown and could end the process.
      socket.on('error', () => socket.terminate());
      socket.on('message', (data) => hear(client, String(data)));
      if (conduct.welcome) send(client, { type: 'welcome', serverTime: sandbox.now() });
    });
  });
}
