import { abortError } from '../lib/abort';
import { createConnection } from './connection';

test('the connection is back with the first answer after a spell of silence', async () => {
  let now = 0;
  const { followCall, heardServer, onConnectionBack } = createConnection({
    now: () => now,
    isPresent: () => false,
    ask: jest.fn(),
  });
  const back = jest.fn();
  onConnectionBack(back);
  const answer = () => followCall(Promise.resolve());
  const fail = () => followCall(Promise.reject(new TypeError('lost'))).catch(() => {});

  await fail();
  now = 2_000;
  await answer();
  expect(back).not.toHaveBeenCalled();

  await fail();
  now = 4_000;
  await fail();
  now = 5_000;
  heardServer();
  await answer();
  expect(back).toHaveBeenCalledTimes(1);

  // One call that hangs while others are answered says nothing of the connection.
  let giveUp = () => {};
  const hanging = followCall(new Promise((_, reject) => (giveUp = () => reject(new Error()))));
  now = 15_000;
  await answer();
  giveUp();
  await hanging.catch(() => {});
  now = 20_000;
  await answer();
  expect(back).toHaveBeenCalledTimes(1);
});

test('one slow call beside a server that answers is no lost connection', async () => {
  jest.useFakeTimers({ now: 0 });
  const ask = jest.fn(async () => {});
  const { followCall, onConnectionBack } = createConnection({
    now: Date.now,
    isPresent: () => true,
    ask,
  });
  const back = jest.fn();
  onConnectionBack(back);
  const slow = new Promise((_, reject) => setTimeout(() => reject(new Error('timed out')), 20_000));
  followCall(slow).catch(() => {});
  await jest.advanceTimersByTimeAsync(60_000);
  expect(ask).toHaveBeenCalledTimes(1);
  expect(back).not.toHaveBeenCalled();
  jest.useRealTimers();
});

test('asks for a sign of life while nothing is heard and the app is in front', async () => {
  jest.useFakeTimers({ now: 0 });
  let isPresent = true;
  let reached = false;
  const ask = jest.fn(() => (reached ? Promise.resolve() : Promise.reject(new TypeError('lost'))));
  const { followCall, onConnectionBack } = createConnection({
    now: Date.now,
    isPresent: () => isPresent,
    ask,
  });
  const back = jest.fn();
  onConnectionBack(back);
  const fail = (error: Error) => followCall(Promise.reject(error)).catch(() => {});

  // A call given up at once, with its screen, says nothing of the connection.
  await fail(abortError());
  await jest.advanceTimersByTimeAsync(10_000);
  expect(ask).not.toHaveBeenCalled();

  await fail(new TypeError('lost'));
  await jest.advanceTimersByTimeAsync(10_000);
  expect(ask).toHaveBeenCalledTimes(2);
  isPresent = false;
  await jest.advanceTimersByTimeAsync(60_000);
  expect(ask).toHaveBeenCalledTimes(2);

  isPresent = true;
  reached = true;
  await jest.advanceTimersByTimeAsync(60_000);
  expect(ask).toHaveBeenCalledTimes(3);
  expect(back).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
