import { createConnection } from './connection';

test('the connection is back with the first answer after a spell of silence', async () => {
  let now = 0;
  const { followCall, heardServer, onConnectionBack } = createConnection({ now: () => now });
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
