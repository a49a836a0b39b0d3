/*
 * Plays out lost and returning connections on a fake clock that starts at 0, against a server that
 * either answers at once or not at all. Calls go in through followCall, the server's side through
 * ask, and what is checked is how often the connection asks and when it tells its listeners. Each
 * test builds its own connection, so no silence carries over from one to the next.
 */
import { abortError } from '../lib/abort';
import { createConnection } from './connection';

beforeEach(() => jest.useFakeTimers({ now: 0 }));
afterEach(() => jest.useRealTimers());
/**
 * The async form lets promise callbacks run between timers, which the connection needs to hear an
 * answer.
 */
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

const lost = () => new TypeError('lost');

/** A server that the phone reaches or doesn't; what is asked meanwhile hangs for ever. */
function setUp({ chance = 0, isPresent = (): boolean => true } = {}) {
  const server = { isNear: true };
  const reach = <Reply>(reply: Reply) =>
    server.isNear ? Promise.resolve(reply) : new Promise<Reply>(() => {});
  const ask = jest.fn(() => reach(null));
  const connection = createConnection({
    now: Date.now,
    isPresent,
    ask,
    chance: () => chance,
  });
  const back = jest.fn();
  connection.onConnectionBack(back);
  const fail = (error: Error = lost()) =>
    connection.followCall(Promise.reject(error)).catch(() => {});
  return { ...connection, server, reach, ask, back, fail };
}

test('the connection is back with the first answer after a spell of silence', async () => {
  const { followCall, heardServer, back, fail } = setUp({ isPresent: () => false });
  const answer = () => followCall(Promise.resolve());
  await fail();
  await pass(2_000);
  await answer();
  await pass(0);
  expect(back).not.toHaveBeenCalled();

  // Silence runs from here to heardServer, 2000 + 1000 = 3000 ms, which just makes a spell. The
  // answer after it finds no silence left to end, so listeners are told once.
  await fail();
  await pass(2_000);
  await fail();
  await pass(1_000);
  heardServer();
  await answer();
  await pass(0);
  expect(back).toHaveBeenCalledTimes(1);

  // One call that hangs while others are answered says nothing of the connection.
  let giveUp = () => {};
  const hanging = followCall(new Promise((_, reject) => (giveUp = () => reject(new Error()))));
  await pass(2_000);
  await answer();
  await pass(10_000);
  // The call has lasted 12 seconds, but the server was heard 2 seconds after it began, so its
  // failure starts no silence.
  giveUp();
  await hanging.catch(() => {});
  await pass(5_000);
  await answer();
  await pass(0);
  expect(back).toHaveBeenCalledTimes(1);
});

test('one slow call beside a server that answers is no lost connection', async () => {
  const { followCall, back, ask } = setUp();
  const slow = new Promise((_, reject) => setTimeout(() => reject(new Error('timed out')), 20_000));
  followCall(slow).catch(() => {});
  await pass(60_000);
  // The slow call prompts one question at 3 seconds. Its answer comes at once, which leaves no
  // spell to return from.
  expect(ask).toHaveBeenCalledTimes(1);
  expect(back).not.toHaveBeenCalled();
});

test('asks for a sign of life while nothing is heard and the app is in front', async () => {
  let isPresent = true;
  const { server, ask, back, fail } = setUp({ isPresent: () => isPresent });
  server.isNear = false;
  // A call given up at once, with its screen, says nothing of the connection.
  await fail(abortError());
  await pass(10_000);
  expect(ask).not.toHaveBeenCalled();

  await fail();
  await pass(7_000);
  // The gap stays at its shortest, 3 seconds, so the questions fall at 3 and 6 seconds after the
  // failure.
  expect(ask).toHaveBeenCalledTimes(2);
  isPresent = false;
  await pass(60_000);
  expect(ask).toHaveBeenCalledTimes(2);

  isPresent = true;
  server.isNear = true;
  await pass(60_000);
  expect(ask).toHaveBeenCalledTimes(3);
  expect(back).toHaveBeenCalledTimes(1);
});

test.each([
  ['first', 0, 40_000, 0],
  ['last', 1, 60_000, 10_000],
])('in a long outage the %s phone asks rarely, and returns at its own time', async (...row) => {
  const [, chance, gapMs, returnMs] = row;
  const { server, ask, back, fail } = setUp({ chance });
  server.isNear = false;
  await fail();
  // Long enough for both limits: a quarter of 600 seconds is over the 40-second gap, and an eighth
  // is over the 10-second return.
  await pass(600_000);
  const asked = ask.mock.calls.length;
  await pass(10 * gapMs);
  expect(ask).toHaveBeenCalledTimes(asked + 10);

  server.isNear = true;
  while (ask.mock.calls.length === asked + 10) await pass(1_000);
  // The answer may have come anywhere within the last step of a second, so a return due after 10
  // seconds is looked for between 9 and 10.
  await pass(Math.max(0, returnMs - 1_000));
  expect(back).toHaveBeenCalledTimes(returnMs === 0 ? 1 : 0);
  await pass(1_000);
  expect(back).toHaveBeenCalledTimes(1);
});
