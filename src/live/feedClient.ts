/*
 * Shares one socket among all listeners, keyed by topic. The first listener opens it, the server's
 * welcome starts the pings and sends the topics, and the last listener to leave closes it. Each
 * timer and socket event carries the connection it belongs to and is ignored once that is no
 * longer the current one. Any failure runs through one path, which releases the socket, plans a
 * retry with a growing wait and then tells the listeners. At most one connection or one planned
 * retry exists at a time.
 */
import { safely } from '../lib/listeners';
import { isRecord, parseJson } from '../lib/record';
import { someTimeWithin } from '../lib/someTimeWithin';
import type { LiveClock } from './clock';

const CONNECT_MS = 10_000;
const WELCOME_MS = 10_000;
const PING_EVERY_MS = 25_000;
const PONG_MS = 10_000;
const FIRST_RETRY_MS = 1_000;
const MAX_RETRY_MS = 30_000;
/**
 * From 5 on, 1,000 * 2 ** 5 = 32,000 already exceeds the longest wait, so counting further would
 * change nothing.
 */
const MAX_ATTEMPT = 5;
/** The server says that it goes away, and closes the sockets of all phones at once. */
const GOING_AWAY = [1001, 1012, 1013];
const RETURN_SPREAD_MS = 5_000;

const FAILURE_CODES = ['connect_timeout', 'welcome_timeout', 'pong_timeout', 'disconnected'];

/** True for the feed's own failures, which concern every topic; the server's codes concern one. */
export const isFeedFailure = (code: string) => FAILURE_CODES.includes(code);

export type FeedSocket = {
  isOpen: () => boolean;
  send: (text: string) => void;
  /** Nothing is heard from the socket after this. */
  close: () => void;
};

/**
 * The feed takes these events only after openSocket has returned, since its handlers refer to a
 * connection that is built from the returned socket.
 */
export type SocketEvents = {
  opened: () => void;
  received: (text: unknown) => void;
  lost: (closeCode?: number) => void;
};

/** Whoever changes what it listens to leaves the old list after the turn, and keeps the socket. */
export const leaveLater = (stops: readonly (() => void)[]) =>
  void Promise.resolve().then(() => {
    for (const stop of stops) stop();
  });

export type DataListener = (data: unknown) => void;
export type UnavailableListener = (notice: { code: string }) => void;

type Connection = {
  socket: FeedSocket;
  startedAt: number;
  welcomed: boolean;
  /**
   * Topics the server was last told of on this socket; a new connection starts with none and so
   * subscribes to everything again.
   */
  sentTopics: Set<string>;
  pingSentAt: number;
  /** Ends the wait for the open socket, then the wait for the welcome. */
  stopDeadline: () => void;
  stopHeartbeat: () => void;
  stopPongDeadline: (() => void) | null;
};

export type FeedSetup = {
  openSocket: (events: SocketEvents) => FeedSocket;
  clock: LiveClock;
  chance: () => number;
  serverClock: {
    serverNow: () => number;
    noteServerTime: (serverMs: number, startedMs: number) => void;
  };
};

export type LiveFeed = ReturnType<typeof createLiveFeed>;

/** One socket for every live topic of every screen, open only while somebody listens. */
export function createLiveFeed({ openSocket, clock, chance, serverClock }: FeedSetup) {
  const listeners = new Map<string, Set<DataListener>>();
  const unavailableListeners = new Map<string, Set<UnavailableListener>>();
  let connection: Connection | null = null;
  let stopReconnect: (() => void) | null = null;
  let attempt = 0;
  // True while a topic sync waits in the microtask queue, so that one turn queues no second one.
  let syncQueued = false;

  function connect(): void {
    // Safe to call at any time: a connection, a planned retry or a lack of listeners makes it a
    // no-op.
    if (connection || stopReconnect || listeners.size === 0) return;
    const startedAt = clock.now();
    const socket = openSocket({
      opened: () => awaitWelcome(opening),
      received: (text) => receive(opening, text),
      lost: (closeCode) => {
        // These close codes reach many devices together, so a random extra wait spreads their
        // return.
        const isLeft = closeCode !== undefined && GOING_AWAY.includes(closeCode);
        fail(opening, 'disconnected', isLeft ? someTimeWithin(RETURN_SPREAD_MS, chance) : 0);
      },
    });
    const opening: Connection = {
      socket,
      startedAt,
      welcomed: false,
      sentTopics: new Set(),
      pingSentAt: 0,
      stopDeadline: clock.after(CONNECT_MS, () => fail(opening, 'connect_timeout')),
      // Empty until the welcome, so a connection can be released at any stage.
      stopHeartbeat: () => {},
      stopPongDeadline: null,
    };
    connection = opening;
  }

  function awaitWelcome(from: Connection): void {
    // Events of a connection that was replaced still arrive here and must not touch the current
    // one.
    if (from !== connection || from.welcomed) return;
    from.stopDeadline();
    from.stopDeadline = clock.after(WELCOME_MS, () => fail(from, 'welcome_timeout'));
  }

  function receive(from: Connection, text: unknown): void {
    if (from !== connection || typeof text !== 'string') return;
    const frame = parseJson(text);
    if (!isRecord(frame)) return;
    const { type, topic, code, serverTime } = frame;
    // Before the welcome no other frame counts, hence this order of checks.
    if (type === 'welcome') welcome(from, serverTime);
    else if (!from.welcomed) return;
    else if (type === 'pong') takePong(from, serverTime);
    else if (typeof topic !== 'string') return;
    else if (type === 'unavailable' && typeof code === 'string') notifyUnavailable(topic, code);
    else if (Object.hasOwn(frame, 'data')) deliver(topic, frame.data);
  }

  function welcome(from: Connection, serverTime: unknown): void {
    if (from.welcomed || !from.socket.isOpen()) return;
    from.stopDeadline();
    from.welcomed = true;
    // The time is paired with the start of the connection here, and with the sending of the ping
    // in takePong.
    noteTime(serverTime, from.startedAt);
    from.stopHeartbeat = clock.every(PING_EVERY_MS, () => ping(from));
    flushTopics(from);
  }

  function ping(to: Connection): void {
    if (!to.socket.isOpen()) return;
    to.stopPongDeadline?.();
    to.stopPongDeadline = clock.after(PONG_MS, () => fail(to, 'pong_timeout'));
    to.pingSentAt = clock.now();
    send(to, { action: 'ping' });
  }

  function takePong(from: Connection, serverTime: unknown): void {
    // Without an outstanding ping, pingSentAt belongs to an earlier exchange and would give a
    // wrong round trip.
    if (!from.stopPongDeadline) return;
    noteTime(serverTime, from.pingSentAt);
    from.stopPongDeadline();
    from.stopPongDeadline = null;
    // A pong proves that the connection lasts. Resetting at the welcome would let a server that
    // welcomes and then drops be retried every second.
    attempt = 0;
  }

  function noteTime(serverTime: unknown, startedAt: number): void {
    if (typeof serverTime === 'number') serverClock.noteServerTime(serverTime, startedAt);
  }

  function deliver(topic: string, data: unknown): void {
    const hearing = listeners.get(topic);
    if (!hearing) return;
    // The copy keeps the loop steady while listeners come and go; the check skips one that an
    // earlier listener has just removed.
    for (const listener of [...hearing]) if (hearing.has(listener)) listener(data);
  }

  function notifyUnavailable(topic: string, code: string): void {
    for (const listener of [...(unavailableListeners.get(topic) ?? [])]) safely(listener)({ code });
  }

  function send(to: Connection, frame: object): boolean {
    // A send that throws counts as a lost connection, and false tells the caller to stop using it.
    try {
      to.socket.send(JSON.stringify(frame));
      return true;
    } catch {
      fail(to, 'disconnected');
      return false;
    }
  }

  /** Tells the server what changed since it was last told. */
  function flushTopics(to: Connection): void {
    if (to !== connection || !to.welcomed || !to.socket.isOpen()) return;
    const gone = [...to.sentTopics].filter((topic) => !listeners.has(topic));
    const added = [...listeners.keys()].filter((topic) => !to.sentTopics.has(topic));
    if (gone.length > 0 && !send(to, { action: 'unsubscribe', topics: gone })) return;
    if (added.length > 0 && !send(to, { action: 'subscribe', topics: added })) return;
    // Recorded only after both frames went out; a failed send has already ended this connection.
    to.sentTopics = new Set(listeners.keys());
  }

  /** All changes of one turn go out together. */
  function scheduleTopics(): void {
    if (syncQueued) return;
    syncQueued = true;
    queueMicrotask(() => {
      syncQueued = false;
      // The connection is looked up when the microtask runs, as the one from the time of queueing
      // may be gone.
      if (connection) flushTopics(connection);
    });
  }

  function fail(failed: Connection, code: string, extraMs = 0): void {
    // One connection fails once: whichever of its deadlines or events comes first wins, and the
    // rest stop here.
    if (failed !== connection) return;
    releaseSocket();
    if (listeners.size > 0) {
      // The count rises after the delay is taken, so failures wait 1, 2, 4, 8, 16 and then 30 s.
      // The extra time comes on top of that cap.
      const delay = Math.min(FIRST_RETRY_MS * 2 ** attempt, MAX_RETRY_MS);
      attempt = Math.min(attempt + 1, MAX_ATTEMPT);
      stopReconnect = clock.after(delay + extraMs, () => {
        stopReconnect = null;
        connect();
      });
    }
    // Told last, when the retry is already planned, so a listener that subscribes in response
    // cannot skip the wait.
    for (const topic of [...listeners.keys()]) notifyUnavailable(topic, code);
  }

  function releaseSocket(): void {
    const released = connection;
    // Cleared before close(), so that a loss reported by the closing socket isn't taken for a
    // failure.
    connection = null;
    if (!released) return;
    released.stopDeadline();
    released.stopHeartbeat();
    released.stopPongDeadline?.();
    try {
      released.socket.close();
    } catch {
      // It is gone either way.
    }
  }

  function teardown(): void {
    stopReconnect?.();
    stopReconnect = null;
    releaseSocket();
    attempt = 0;
  }

  function on(topic: string, listener: DataListener): () => void {
    const held = listeners.get(topic);
    if (held) held.add(listener);
    else listeners.set(topic, new Set([listener]));
    // While a socket is opening or a retry waits, connect does nothing and the topic is sent with
    // the welcome. On an open socket just a new topic needs telling.
    if (!connection?.socket.isOpen()) connect();
    else if (!held) scheduleTopics();

    return () => {
      const hearing = listeners.get(topic);
      // The topic is already gone, as when a stop function is called twice.
      if (!hearing) return;
      hearing.delete(listener);
      if (hearing.size > 0) return;
      listeners.delete(topic);
      if (listeners.size > 0) return scheduleTopics();
      // Sent at once, because teardown closes the socket before a queued sync could run.
      if (connection) flushTopics(connection);
      teardown();
    };
  }

  /** Keeps the topic live as a data listener does. */
  function onUnavailable(topic: string, listener: UnavailableListener): () => void {
    const held = unavailableListeners.get(topic) ?? new Set();
    unavailableListeners.set(topic, held.add(listener));
    // A fresh empty function for each call, so that every notice listener holds the topic on its
    // own.
    const release = on(topic, () => {});
    return () => {
      const hearing = unavailableListeners.get(topic);
      hearing?.delete(listener);
      if (hearing?.size === 0) unavailableListeners.delete(topic);
      release();
    };
  }

  /** The server can be reached again: there is nothing to wait for. */
  function reconnect(): void {
    // A planned retry would block connect. The count stays, so if this attempt fails too, the
    // waits go on growing.
    stopReconnect?.();
    stopReconnect = null;
    connect();
  }

  return { on, onUnavailable, reconnect, estimatedServerNow: serverClock.serverNow };
}
