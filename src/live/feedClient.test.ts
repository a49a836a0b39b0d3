/*
 * Drives a feed against a fake server and fake timers, so that waits of many seconds can be
 * checked to the millisecond. The server hands the feed its sockets, records the frames it sends,
 * and plays the other side: opening, welcoming, answering pings or dropping the line. Topic
 * changes travel in microtasks rather than timers, so the tests await a turn for those and advance
 * the clock for timeouts and retries.
 */
import { deviceClock } from './clock';
import { createFakeServer } from './fakeServer';
import { createLiveFeed, leaveLater } from './feedClient';

const START = 1_800_000_000_000;
/**
 * Awaiting this lets the microtasks queued before it run first, such as a topic sync or a late
 * leave.
 */
const turn = () => Promise.resolve();

// A faked queueMicrotask would hold back the topic sync until the timers are run, and awaiting a
// turn would then show no frames.
beforeEach(() => jest.useFakeTimers({ now: START, doNotFake: ['queueMicrotask'] }));
afterEach(() => jest.useRealTimers());

/**
 * The chance is fixed, so the random extra wait after a server restart has a known length.
 */
function setUp(chance = 0) {
  const server = createFakeServer();
  const noteServerTime = jest.fn();
  const feed = createLiveFeed({
    openSocket: server.openSocket,
    clock: deviceClock,
    chance: () => chance,
    serverClock: { serverNow: Date.now, noteServerTime },
  });
  return { server, feed, noteServerTime };
}

test('topics are told after the welcome, once per turn, and taken back before the socket closes', async () => {
  const { server, feed } = setUp();
  const stopA = feed.on('book:a', () => {});
  const stopNotice = feed.onUnavailable('book:a', () => {});
  server.open();
  expect(server.sent()).toEqual([]);
  server.say({ type: 'welcome', serverTime: START });
  // A repeated welcome must not subscribe a second time.
  server.say({ type: 'welcome', serverTime: START });
  expect(server.sent().splice(0)).toEqual([{ action: 'subscribe', topics: ['book:a'] }]);

  stopA();
  const stopB = feed.on('book:b', () => {});
  const stopC = feed.on('book:c', () => {});
  // The notice listener alone still held book:a after stopA, so the topic goes in this turn,
  // together with the arrival of b and c.
  stopNotice();
  await turn();
  expect(server.sent().splice(0)).toEqual([
    { action: 'unsubscribe', topics: ['book:a'] },
    { action: 'subscribe', topics: ['book:b', 'book:c'] },
  ]);

  stopB();
  stopC();
  // No turn is awaited here: the last stop sends at once, and takes along book:b, whose removal
  // was still queued.
  expect(server.sent()).toEqual([{ action: 'unsubscribe', topics: ['book:b', 'book:c'] }]);
  expect(server.sockets[0]?.open).toBe(false);
  await turn();
  // Leaving on purpose must not start a retry, however long one waits.
  jest.advanceTimersByTime(120_000);
  expect(server.sockets).toHaveLength(1);
});

test('a list that takes up other topics keeps the socket, and waits as long before the next', async () => {
  const { server, feed } = setUp();
  let stop = feed.on('book:a', () => {});
  const takeUp = async (topic: string) => {
    // The old topic is still held when the new one is added, so the listener count doesn't reach
    // zero and neither the socket nor the retry count is reset.
    leaveLater([stop]);
    stop = feed.on(topic, () => {});
    await turn();
  };
  server.welcome();
  await takeUp('book:b');
  expect(server.sent().slice(1)).toEqual([
    { action: 'unsubscribe', topics: ['book:a'] },
    { action: 'subscribe', topics: ['book:b'] },
  ]);
  server.drop();
  await takeUp('book:c');
  expect(server.sockets).toHaveLength(1);
  jest.advanceTimersByTime(1_000);
  server.drop();
  await takeUp('book:d');
  // This was the second failure in a row, so the wait is 2,000 ms; a count that had been reset
  // would give 1,000.
  jest.advanceTimersByTime(1_999);
  expect(server.sockets).toHaveLength(2);
  jest.advanceTimersByTime(1);
  expect(server.sockets).toHaveLength(3);
});

test('a list is left also while a test holds the timers', async () => {
  // Here queueMicrotask is faked as well, which leaveLater survives because it rests on a promise.
  jest.useFakeTimers();
  const stop = jest.fn();
  leaveLater([stop]);
  expect(stop).not.toHaveBeenCalled();
  await turn();
  expect(stop).toHaveBeenCalledTimes(1);
});

test('only sound frames after the welcome reach the listeners of their topic', () => {
  const { server, feed, noteServerTime } = setUp();
  const heard = jest.fn();
  const notices = jest.fn();
  feed.on('book:a', heard);
  // Registered first, so the next listener hears its notice only if this error is contained.
  feed.onUnavailable('book:a', () => {
    throw new Error('a broken screen');
  });
  feed.onUnavailable('book:a', notices);
  server.open();
  server.say({ topic: 'book:a', data: 'early' });
  server.say({ type: 'welcome', serverTime: START });
  for (const text of [
    '{"type":',
    'null',
    '[]',
    '7',
    '{"topic":"book:a"}',
    '{"topic":"constructor","data":1}',
  ]) {
    server.sayText(text);
  }
  // No ping is outstanding, so this pong must not set the server time.
  server.say({ type: 'pong', serverTime: START + 5 });
  expect(heard).not.toHaveBeenCalled();
  expect(noteServerTime).toHaveBeenCalledTimes(1);

  server.say({ type: 'unavailable', topic: 'book:a', code: 'unknown_market' });
  // Null is a valid payload: what counts is that the data key is present.
  server.say({ topic: 'book:a', data: null });
  expect(notices).toHaveBeenCalledWith({ code: 'unknown_market' });
  expect(heard.mock.calls).toEqual([[null]]);
});

test('each way to fail has its code, and the wait grows until a pong comes back', () => {
  const { server, feed } = setUp();
  server.answersPings = false;
  const codes: string[] = [];
  feed.onUnavailable('book:a', ({ code }) => codes.push(code));
  const reconnectsAfter = (ms: number) => {
    const before = server.sockets.length;
    jest.advanceTimersByTime(ms - 1);
    expect(server.sockets).toHaveLength(before);
    jest.advanceTimersByTime(1);
    expect(server.sockets).toHaveLength(before + 1);
  };

  jest.advanceTimersByTime(10_000);
  reconnectsAfter(1_000);
  server.open();
  jest.advanceTimersByTime(10_000);
  reconnectsAfter(2_000);
  server.welcome();
  // The first ping leaves after 25 s and its pong is due 10 s later. The welcome alone has not
  // shortened the next wait.
  jest.advanceTimersByTime(35_000);
  reconnectsAfter(4_000);
  server.welcome();
  server.drop();
  // The connection was already given up by the first drop, so the second adds no code and no
  // retry.
  server.drop();
  expect(codes).toEqual(['connect_timeout', 'welcome_timeout', 'pong_timeout', 'disconnected']);
  reconnectsAfter(8_000);
  // The fifth wait is 16 s; doubling again would give 32 s, which the cap holds at 30 s.
  for (const wait of [16_000, 30_000, 30_000]) {
    server.drop();
    reconnectsAfter(wait);
  }
  server.drop();
  feed.reconnect();
  // The first call opened a socket, so this one finds a connection and does nothing.
  feed.reconnect();
  expect(server.sockets).toHaveLength(9);

  server.answersPings = true;
  server.welcome();
  expect(server.sent()).toEqual([{ action: 'subscribe', topics: ['book:a'] }]);
  // Pings at 25 s and 50 s are answered, which brings the wait back to one second.
  jest.advanceTimersByTime(60_000);
  server.drop();
  reconnectsAfter(1_000);
});

test('of all the phones that a new version of the server cuts off, the last one waits longer once', () => {
  const { server, feed } = setUp(1);
  feed.on('book:a', () => {});
  server.welcome();
  // With chance at 1, the restart adds the full 5 s to the first wait of 1 s. The ordinary drop
  // after it waits the plain 2 s.
  for (const [closeCode, waitMs] of [
    [1012, 6_000],
    [1006, 2_000],
  ] as const) {
    const before = server.sockets.length;
    server.drop(closeCode);
    jest.advanceTimersByTime(waitMs - 1);
    expect(server.sockets).toHaveLength(before);
    jest.advanceTimersByTime(1);
    expect(server.sockets).toHaveLength(before + 1);
  }
});
