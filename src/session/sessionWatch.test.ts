/*
 * Runs createSessionWatch on a hand-made push state and stubbed calls, under fake timers that
 * start at 0. Each test gets its own watch from setup, drives it through rejected, settle or
 * retry, and counts what reaches signOut, leave and goOn. The check and the follow-up of a
 * sign-out go on in promises, so most steps need a flush before their effect can be seen.
 */
import type { PushState, PushTransitionResult } from '../push/pushState';
import { createSessionWatch } from './sessionWatch';

const ANA = 'did:privy:ana';
/**
 * Builds a stub that rejects with the status and code the watch judges by. 401 is the default, as
 * a failed account read with another status ends nothing.
 */
const refusing =
  (code: string, status = 401): (() => Promise<never>) =>
  async () => {
    throw Object.assign(new Error(code), { status, code });
  };
beforeEach(() => jest.useFakeTimers({ now: 0 }));
afterEach(() => jest.useRealTimers());
/**
 * Advancing by 0 ms lets pending promises run without reaching the 5 s timer that calls goOn.
 */
const settled = () => jest.advanceTimersByTimeAsync(0);

function setup({
  readAccount = refusing('UNAUTHORIZED') as () => Promise<unknown>,
  accessToken = async (): Promise<string | null> => 'token',
  ended = 'completed' as PushTransitionResult['status'],
  stored = false,
} = {}) {
  // A completed sign-out leaves nobody in the push state; any other outcome leaves ANA there with
  // the logout still under way.
  const push = {
    ready: true,
    identity: ended === 'completed' ? null : ANA,
    authEpoch: 1,
    transition: ended === 'completed' ? null : 'logout',
  } as PushState;
  // The stubs read this object when they are called, so a test can change the user or the push
  // state in the middle of a check.
  const state = { identity: ANA as string | null, push };
  const signOut = jest.fn(
    async () => ({ status: ended, authEpoch: 1, identity: push.identity }) as PushTransitionResult,
  );
  const leave = jest.fn();
  const goOn = jest.fn();
  const watch = createSessionWatch({
    identity: () => state.identity,
    hasStoredSession: () => stored,
    accessToken,
    readAccount,
    forgetBalance: jest.fn(),
    signOut,
    pushState: () => state.push,
    // The epoch is ignored here: the identity alone decides whether a result is current.
    isCurrent: (_, identity) => state.push.identity === identity,
    wasDeleted: () => false,
    leave,
    goOn,
    now: Date.now,
  });
  return { watch, state, signOut, leave, goOn };
}

test.each([
  ['the server means it', {}, 'expired'],
  ['the account is gone', { readAccount: refusing('ACCOUNT_DELETED') }, 'deleted'],
  ['there is no access token', { accessToken: async () => null }, 'expired'],
  ['the sign-in service knows no session', { accessToken: refusing('gone') }, 'expired'],
  ['the sign-in service is out of reach', { accessToken: refusing('away', 503) }, null],
  ['the second read works', { readAccount: async () => ({}) }, null],
  ['the second read is cut off', { readAccount: refusing('REQUEST_TIMEOUT', 0) }, null],
])('a rejected session, when %s', async (_, options, reason) => {
  const { watch, signOut, leave } = setup(options);
  watch.rejected();
  // Comes while the first check still runs and is dropped, so signOut is called once at most.
  watch.rejected();
  await settled();
  expect(signOut).toHaveBeenCalledTimes(reason ? 1 : 0);
  expect(leave.mock.calls).toEqual(reason ? [[reason]] : []);
});

test('what a mistaken refusal made fail is read again, unless it is refused time and again', async () => {
  const readAccount = jest.fn(async () => ({}));
  const { watch, signOut, goOn } = setup({ readAccount });
  watch.rejected();
  await settled();
  expect(readAccount).toHaveBeenCalledTimes(1);
  // The refusal at 0 s has scheduled goOn for 5 s. Those at 60, 120, 180, 240 and 300 s each come
  // 60 s after the one before, within the 90 s gap, and each moves the gap's start on, so none
  // schedules another.
  for (let minute = 0; minute < 5; minute += 1) {
    await jest.advanceTimersByTimeAsync(60_000);
    watch.rejected();
  }
  expect(goOn).toHaveBeenCalledTimes(1);
  // At 400 s the last refusal is 100 s old, past the gap, so the next one counts as a new mistake
  // and goOn follows 5 s later.
  await jest.advanceTimersByTimeAsync(100_000);
  watch.rejected();
  await jest.advanceTimersByTimeAsync(5_000);
  expect(goOn).toHaveBeenCalledTimes(2);
  expect(signOut).not.toHaveBeenCalled();
});

test('nobody else is signed out by an answer that came for the last user', async () => {
  const { watch, state, signOut } = setup();
  watch.rejected();
  // The check noted ANA before it first waited, so its verdict no longer fits the user and is
  // dropped.
  state.identity = 'did:privy:ben';
  await settled();
  expect(signOut).not.toHaveBeenCalled();
});

test.each([
  ['leaves the private screen once it is through', null, [['expired']]],
  ['is forgotten when somebody has signed in', 'did:privy:ben', []],
])('a sign-out that outlives its limit %s', async (_, identity, calls) => {
  const { watch, state, leave } = setup({ ended: 'pending' });
  watch.rejected();
  await settled();
  // The pending result made check keep the reason, but settle returns early while the logout runs.
  expect(leave).not.toHaveBeenCalled();
  state.push = { ...state.push, identity, transition: null };
  watch.settle();
  // A later logout must not bring the old reason back: the settle before it has either used it up
  // or dropped it for the new user.
  state.push = { ...state.push, transition: 'logout' };
  watch.settle();
  state.push = { ...state.push, identity: null, transition: null };
  watch.settle();
  expect(leave.mock.calls).toEqual(calls);
});

test('a session that the sign-in service ends by itself leaves nobody on a private screen, and no pushes', () => {
  const { watch, state, leave, signOut } = setup({ ended: 'pending' });
  const pass = (next: Partial<PushState>) => {
    state.push = { ...state.push, ...next };
    watch.settle();
  };
  // First the app's own logout: its step clears present, so the identity that is missing
  // afterwards gives no reason to leave.
  pass({ transition: null });
  pass({ transition: 'logout' });
  pass({ identity: null });
  pass({ transition: null });
  expect(leave).not.toHaveBeenCalled();
  expect(signOut).not.toHaveBeenCalled();
  pass({ identity: ANA });
  // No logout step came before this, so present still holds ANA: settle leaves with 'expired' and
  // ends the pushes. The new epoch below finds both done and repeats neither.
  pass({ identity: null });
  pass({ authEpoch: 2 });
  expect(leave.mock.calls).toEqual([['expired']]);
  expect(signOut).toHaveBeenCalledTimes(1);
});

test('a cleanup that a sign-in cut short is made up for when nobody signed in', async () => {
  const { watch, state, signOut } = setup();
  state.identity = null;
  state.push = { ...state.push, identity: null };
  signOut.mockResolvedValueOnce({ status: 'stale', identity: null, authEpoch: 1 });
  watch.settle();
  // The stale answer lands during this login, so the settle it triggers stops at once. The cleanup
  // waits for the settle after the login has come to nothing.
  state.push = { ...state.push, transition: 'login' };
  await Promise.resolve();
  expect(signOut).toHaveBeenCalledTimes(1);
  state.push = { ...state.push, transition: null };
  watch.settle();
  await Promise.resolve();
  watch.settle();
  expect(signOut).toHaveBeenCalledTimes(2);
});

test('what failed without a connection is made up for when it is back', async () => {
  // Two kinds of failure: here nobody is signed in and the cleanup stayed pending; in the other, a
  // refused user's sign-out did.
  const ended = setup();
  ended.state.identity = null;
  ended.signOut.mockResolvedValueOnce({ status: 'pending', identity: null, authEpoch: 1 });
  ended.watch.settle();
  const refused = setup({ ended: 'pending' });
  refused.watch.rejected();
  await settled();
  for (const { watch, signOut } of [ended, refused]) {
    expect(signOut).toHaveBeenCalledTimes(1);
    // The first watch repeats its cleanup from settle alone. The second is still in its logout, so
    // the kept reason starts a new check instead.
    watch.retry();
    await settled();
    expect(signOut).toHaveBeenCalledTimes(2);
  }
  ended.watch.retry();
  expect(ended.signOut).toHaveBeenCalledTimes(2);
});

test.each([
  ['has ended', false, 1],
  ['may come back', true, 0],
])('a start without a user cleans the device when its session %s', (_, stored, times) => {
  const { watch, leave, signOut } = setup({ stored });
  watch.settle();
  watch.settle();
  expect(signOut).toHaveBeenCalledTimes(times);
  // Nobody was seen signed in during this run, so there is no reason to report.
  expect(leave).not.toHaveBeenCalled();
});
