/*
 * Tries out `useReading` and `usePages` on a fake clock, with focus, sign-in, connection and
 * chance in the tests' hands. A test typically renders a hook, lets time pass, answers or fails a
 * read, and then checks the hook's result and how often the reader was called. The clock,
 * `mockShown` and `mockAuth` start afresh before each test and the cache is emptied after it.
 * Changes to the mock variables reach a hook at its next render, so a rerender has to follow them.
 */
import { focusManager } from '@tanstack/react-query';
import { act, render, renderHook } from '@testing-library/react-native';
import { onConnectionBack } from '../server/connection';
import { tellChange } from '../server/ownChanges';
import { changePerson, queries } from './queries';
import { createPages, createReading } from './reading';
import { type ReadingOptions, usePages, useReading } from './useReading';

/**
 * Jest lifts the mocks above the imports and lets their factories use outside variables whose
 * names begin with `mock`. The factories read them at the time of the call, so a test can reassign
 * them.
 */
let mockShown = true;
jest.mock('../server/connection', () => ({ onConnectionBack: jest.fn() }));
/**
 * Taken while the file loads, before any hook renders: the callback registered during the imports,
 * or undefined if there was none.
 */
const [[connectionBack] = []] = jest.mocked(onConnectionBack).mock.calls;
// Fixed, so that no waiting time in here hangs on luck.
jest.mock('../platform/chance', () => ({ chance: () => 1 }));
let mockAuth = { ready: true, identity: 'anna' as string | null, version: 1 };
jest.mock('expo-router', () => ({ useIsFocused: () => mockShown }));
jest.mock('../session/signedIn', () => ({ useSignedIn: () => mockAuth }));

beforeEach(() => {
  jest.useFakeTimers({ now: 1_700_000_000_000 });
  mockShown = true;
  mockAuth = { ready: true, identity: 'anna', version: 1 };
});
afterEach(() => {
  queries.clear();
  jest.useRealTimers();
});

/**
 * Also with 0 it is of use: promises that are due and timers without delay get their turn, inside
 * `act`, so that React has drawn before the next check.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

/** A screen of one reading, whose answers are given by hand. */
function open({ freshMs, ...options }: ReadingOptions = {}) {
  // One entry for each call of the reader. `answer` and `fail` settle the latest, so an earlier
  // one that was left open stays open.
  const calls: { answer: (value: string) => void; fail: (error: unknown) => void }[] = [];
  const read = jest.fn(
    (_: string, signal: AbortSignal) =>
      new Promise<string>((answer, fail) => {
        // A promise doesn't end by itself when its signal is aborted; this makes an abandoned read
        // fail.
        signal.addEventListener('abort', () => fail(new Error('aborted')));
        calls.push({ answer, fail });
      }),
  );
  // `freshMs` belongs to the reading, while the other options go to the hook.
  const reading = createReading('something', read, { freshMs });
  let renders = 0;
  const hook = renderHook(() => {
    renders += 1;
    return useReading(reading, 'market', options);
  });
  return {
    ...hook,
    reading,
    renders: () => renders,
    read,
    now: () => hook.result.current,
    async answer(value: string) {
      calls.at(-1)?.answer(value);
      await pass(0);
    },
    async fail(error: unknown) {
      calls.at(-1)?.fail(error);
      await pass(0);
    },
    async show(isShown: boolean) {
      // The mocked focus tells nobody of a change, so the hook must be rendered again to see it.
      mockShown = isShown;
      hook.rerender({});
      await pass(0);
    },
  };
}

test('who wants to know hears of a read that brought the same news', async () => {
  const screen = open({ everyMs: 60_000, showsReads: true });
  await pass(0);
  await screen.answer('first');
  const { readAt } = screen.now();
  await pass(60_000);
  await screen.answer('first');
  // The clock stands still while an answer comes, so the two reads lie exactly one interval apart
  // although their value is the same.
  expect(screen.now().readAt).toBe(readAt + 60_000);
});

test('reads on while shown, keeps the last good value, and tries again', async () => {
  const screen = open({ everyMs: 60_000 });
  await pass(0);
  expect(screen.now()).toMatchObject({ value: undefined, waiting: true, busy: true });
  await screen.answer('first');
  expect(screen.now()).toMatchObject({ value: 'first', waiting: false, busy: false });
  // The same news once more draw nothing.
  const renders = screen.renders();
  await pass(60_000);
  await screen.answer('first');
  expect(screen.renders()).toBe(renders);

  await pass(60_000);
  await screen.fail({ status: 503, retryAfterMs: 20_000 });
  expect(screen.now()).toMatchObject({ value: 'first', error: { status: 503 }, busy: false });
  // Three reads so far, at 0, 60 and 120 seconds. The last failure asked for 20 seconds of rest,
  // so after 19 there is no fourth.
  await pass(19_000);
  expect(screen.read).toHaveBeenCalledTimes(3);

  // Asking by hand doesn't wait for the second that is left, and it shows as `refreshing`, where
  // the timed read above drew nothing.
  act(() => screen.now().again());
  await pass(0);
  expect(screen.now()).toMatchObject({ refreshing: true, busy: true });
  await screen.answer('second');
  expect(screen.now()).toMatchObject({ value: 'second', error: undefined, refreshing: false });
});

test('a failure stands while further tries go on behind it', async () => {
  const screen = open();
  await pass(0);
  await screen.fail(new TypeError('Failed to fetch'));
  await pass(5_000);
  expect(screen.read).toHaveBeenCalledTimes(2);
  // The second try is still open here, yet the screen keeps the error and isn't busy.
  expect(screen.now()).toMatchObject({ error: expect.any(TypeError), busy: false });
  // A third read begins although the second was never answered, and the answer below goes to the
  // third.
  act(() => connectionBack?.());
  await pass(0);
  expect(screen.read).toHaveBeenCalledTimes(3);
  expect(screen.now()).toMatchObject({ error: expect.any(TypeError), busy: false });
  await screen.answer('there');
  expect(screen.now()).toMatchObject({ value: 'there', error: undefined });
});

test('the app that comes back reads anew, and tries at once what had failed', async () => {
  const screen = open({ freshMs: 30_000 });
  // The whole app goes to the background and returns, unlike `show`, which covers the one screen.
  const leave = async (ms: number) => {
    focusManager.setFocused(false);
    await pass(ms);
    focusManager.setFocused(true);
    await pass(0);
  };
  await pass(0);
  await screen.fail({ status: 503 });
  await leave(60_000);
  expect(screen.read).toHaveBeenCalledTimes(2);
  expect(screen.now()).toMatchObject({ error: { status: 503 }, busy: false });
  await screen.answer('first');
  // Against the 30 seconds allowed, the value is 10 seconds old on this return and 40 on the next,
  // so the next one reads.
  await leave(10_000);
  expect(screen.read).toHaveBeenCalledTimes(2);
  await leave(30_000);
  expect(screen.read).toHaveBeenCalledTimes(3);
  expect(screen.now()).toMatchObject({ value: 'first', error: undefined, busy: false });
});

test('a refused first read is asked about again each minute, with its failure in sight', async () => {
  const screen = open();
  await pass(0);
  await screen.fail({ status: 403 });
  // Just short of the minute; the further second completes it and brings the second read.
  await pass(59_000);
  expect(screen.read).toHaveBeenCalledTimes(1);
  await pass(1_000);
  expect(screen.read).toHaveBeenCalledTimes(2);
  expect(screen.now()).toMatchObject({ error: { status: 403 }, busy: false });
  await screen.answer('first');
  expect(screen.now()).toMatchObject({ value: 'first', error: undefined });
});

test('what the server doesn’t have is not asked for again, however often the screen reads', async () => {
  const screen = open({ everyMs: 30_000 });
  await pass(0);
  await screen.fail({ status: 404, code: 'MARKET_NOT_FOUND' });
  // Ten intervals of 30 seconds go by without another read.
  await pass(300_000);
  expect(screen.read).toHaveBeenCalledTimes(1);
  expect(screen.now()).toMatchObject({ error: { status: 404 }, busy: false });
});

test('neither the app’s return nor the connection’s asks sooner than the server allows', async () => {
  const screen = open();
  await pass(0);
  await screen.fail({ status: 429, retryAfterMs: 120_000 });
  focusManager.setFocused(false);
  // Counted from the failure, the app is back at 90 seconds and nothing is asked until 135, which
  // is 15 more than the 120 the server demanded.
  await pass(90_000);
  focusManager.setFocused(true);
  act(() => connectionBack?.());
  // The last of the phones that were told the same moment.
  await pass(44_000);
  expect(screen.read).toHaveBeenCalledTimes(1);
  await pass(1_000);
  expect(screen.read).toHaveBeenCalledTimes(2);
});

test('a screen that comes back soon reads nothing anew', async () => {
  const screen = open({ freshMs: 30_000 });
  await pass(0);
  await screen.answer('first');
  await screen.show(false);
  // Age counts from the answer, not from the moment the screen was covered: 29 seconds are still
  // fresh, and the 2 that follow make 31.
  await pass(29_000);
  await screen.show(true);
  expect(screen.read).toHaveBeenCalledTimes(1);

  await screen.show(false);
  await pass(2_000);
  await screen.show(true);
  expect(screen.read).toHaveBeenCalledTimes(2);
});

test('another person sees nothing of the one before, not even a late answer', async () => {
  const screen = open();
  await pass(0);
  await screen.answer('of anna');
  // Leaves a second read for anna open while the person changes.
  act(() => screen.now().again());
  await pass(0);
  mockAuth = { ready: true, identity: 'ben', version: 2 };
  screen.rerender({});
  // Checked before any time passes: the very first render for ben must already be without anna's
  // value.
  expect(screen.now()).toMatchObject({ value: undefined, waiting: true });
  await pass(0);
  await screen.answer('of ben');
  expect(screen.now().value).toBe('of ben');

  mockAuth = { ready: true, identity: null, version: 3 };
  screen.rerender({});
  await pass(0);
  expect(screen.now().value).toBeUndefined();
  // Two reads for anna and one for ben; without an identity none is added.
  expect(screen.read).toHaveBeenCalledTimes(3);
});

const readHolders = jest.fn(async (market: string) => `of ${market}`);
const holders = createReading('holders', readHolders);
/**
 * The value each `Outcome` had at its latest render, by name.
 */
const seen: Record<string, string | undefined> = {};
function Outcome({ name, market }: { name: string; market: string | null }) {
  seen[name] = useReading(holders, market).value;
  return null;
}

test('those who ask for the same thing share one request', async () => {
  const { rerender } = render(
    <>
      <Outcome name="yes" market="a" />
      <Outcome name="no" market="a" />
      <Outcome name="closed" market={null} />
    </>,
  );
  await pass(0);
  // A null market asks for nothing and has no value.
  expect(seen).toEqual({ yes: 'of a', no: 'of a', closed: undefined });
  rerender(
    <>
      <Outcome name="yes" market="a" />
      <Outcome name="no" market="b" />
      <Outcome name="closed" market="a" />
    </>,
  );
  await pass(0);
  expect(seen).toEqual({ yes: 'of a', no: 'of b', closed: 'of a' });
  // Two outcomes wanted `a` at first and a third came to it later, all served by one read; `b`
  // needed its own.
  expect(readHolders.mock.calls.map(([market]) => market)).toEqual(['a', 'b']);
});

test('readings of two rooms stay apart, whatever their names', async () => {
  // Name and key are the same for both readings, so a cache that went by these alone would give
  // one the answer of the other.
  const people = createReading('people', async (_: 'all') => 'with photos');
  const names = createReading('people', async (_: 'all') => 'names');
  const { result } = renderHook(() => [useReading(people, 'all'), useReading(names, 'all')]);
  await pass(0);
  expect(result.current.map(({ value }) => value)).toEqual(['with photos', 'names']);
});

test('a list ends at a page that fails, until somebody asks for it again', async () => {
  // The first page, then a failure for the second, then that second page on a new try.
  const answers = [
    async () => 'ab',
    async () => Promise.reject(new Error('oops')),
    async () => 'c',
  ];
  const read = jest.fn((_: string, cursor: string | null) => answers.shift()?.() ?? cursor ?? '');
  const letters = createPages('letters', async (of: string, cursor) => read(of, cursor), {
    // The last letter of a longer page is the cursor of the next: `ab` leads on to `b`, while `c`
    // ends the list.
    next: (page) => (page.length > 1 ? page.slice(-1) : null),
  });
  const { result } = renderHook(() => usePages(letters, 'all'));
  await pass(0);
  expect(result.current).toMatchObject({ value: ['ab'], hasMore: true, nextError: undefined });
  // Stands for a list that keeps calling `more` as it is scrolled. The first call asks for `b` and
  // fails; the other four ask for nothing.
  for (let scroll = 0; scroll < 5; scroll++) {
    act(() => result.current.more());
    await pass(100);
  }
  expect(read.mock.calls).toEqual([
    ['all', null],
    ['all', 'b'],
  ]);
  // The failed page has an error of its own, so the pages already there don't count as failed.
  expect(result.current).toMatchObject({ value: ['ab'], nextError: new Error('oops') });
  expect(result.current.error).toBeUndefined();

  // Unlike `more`, this goes past the failure.
  act(() => result.current.tryMore());
  await pass(0);
  expect(result.current).toMatchObject({ value: ['ab', 'c'], hasMore: false });
});

test('a list that begins anew has its first page alone, and waits for a screen covered for long', async () => {
  const read = jest.fn(async (_: string, cursor: string | null) => cursor ?? 'a');
  const letters = createPages('new letters', read, {
    next: (page) => (page === 'a' ? 'b' : null),
    freshMs: Number.POSITIVE_INFINITY,
    fromStart: true,
  });
  const { result, rerender } = renderHook(() => usePages(letters, 'all'));
  await pass(0);
  act(() => result.current.more());
  await pass(0);
  mockShown = false;
  rerender({});
  // Half an hour under cover. Both pages must still be there in the first render after it, without
  // a new read.
  await pass(1_800_000);
  mockShown = true;
  rerender({});
  expect(result.current.value).toEqual(['a', 'b']);
  expect(read).toHaveBeenCalledTimes(2);

  act(() => result.current.again());
  await pass(0);
  expect(result.current).toMatchObject({ value: ['a'], hasMore: true });
  // One read for the new start, not one for each of the two pages held before; page `a` alone
  // leads on to `b`, hence `hasMore`.
  expect(read).toHaveBeenCalledTimes(3);
});

test('what is read along with a screen comes although the screen is left', async () => {
  changePerson(1);
  const screen = open();
  await pass(0);
  // Waits for the same reading as the screen. If leaving the screen aborted that read, it would
  // fail and `above` would have no value.
  const above = createReading(
    'above',
    async (_: 'all') => `with ${await screen.reading.read('market')}`,
  );
  const { result } = renderHook(() => useReading(above, 'all'));
  await pass(0);
  screen.unmount();
  await pass(0);
  await screen.answer('first');
  expect(result.current.value).toBe('with first');
});

test('a read that began ahead of its screen is tried again while that shows it, and no longer', async () => {
  changePerson(1);
  const read = jest.fn(async (_: string) => Promise.reject({ status: 503 }));
  const reading = createReading('ahead', read);
  reading.readAhead('alone');
  // Nobody shows this one, so its failure is left alone for the whole minute.
  await pass(60_000);
  expect(read).toHaveBeenCalledTimes(1);

  // Counts from zero again; the reader goes on failing as before.
  read.mockClear();
  reading.readAhead('shown');
  const screen = renderHook(() => useReading(reading, 'shown'));
  await pass(5_000);
  // The read begun ahead and one further try: the hook took over the first instead of adding its
  // own.
  expect(read).toHaveBeenCalledTimes(2);
  // Work outside the screen hears at once how it stands.
  await expect(reading.read('shown')).rejects.toEqual({ status: 503 });
  // The direct call made a read of its own and failed with it, without waiting for later tries.
  expect(read).toHaveBeenCalledTimes(3);
  screen.unmount();
  await pass(60_000);
  expect(read).toHaveBeenCalledTimes(3);
});

test('a list read anew is as old as its pages until the last of them has come', async () => {
  // Two pages at first, then the new first page; the new second page finds the list empty and
  // fails.
  const answers = ['a', 'b', 'a'];
  const read = async (_: string, __: string | null) =>
    answers.shift() ?? Promise.reject(new Error('oops'));
  const letters = createPages('old letters', read, { next: (page) => (page === 'a' ? 'b' : null) });
  const { result } = renderHook(() => usePages(letters, 'all'));
  await pass(0);
  act(() => result.current.more());
  await pass(0);
  const { readAt } = result.current;
  await pass(5_000);
  act(() => result.current.again());
  await pass(0);
  // Although the new first page did come, 5 seconds later, the old pair stays whole and keeps its
  // old time. A newer `readAt` would claim freshness for a page that wasn't read again.
  expect(result.current).toMatchObject({ value: ['a', 'b'], error: new Error('oops'), readAt });
});

test('after a change that the person made, whatever comes into view reads anew', async () => {
  changePerson(1);
  const screen = open({ freshMs: Number.POSITIVE_INFINITY });
  const readMarket = jest.fn(async (_: 'all') => 'market');
  const market = createReading('market', readMarket, { freshMs: 30_000, steady: true });
  const { rerender } = renderHook(() => useReading(market, 'all'));
  await pass(0);
  await screen.answer('before');
  // Time moves on by hand alone, so this sets the answer apart from the change that follows it.
  await pass(10);
  await tellChange(async () => 'taken');
  await pass(60);
  // A screen that stays in view is not read again on account of the change.
  expect(screen.read).toHaveBeenCalledTimes(1);

  await screen.show(false);
  // Both hooks go by the same `mockShown`, so this one is rendered again to be covered and shown
  // along with the screen.
  rerender({});
  await screen.show(true);
  rerender({});
  await pass(0);
  // The new read goes on behind the old value, which counts neither as missing nor as busy.
  expect(screen.now()).toMatchObject({ value: 'before', waiting: false, busy: false });
  await screen.answer('after');
  expect(screen.now().value).toBe('after');
  await screen.show(false);
  await screen.show(true);
  // One new read settles the matter: coming into view a second time adds none.
  expect(screen.read).toHaveBeenCalledTimes(2);
  // The `steady` reading is left out of this and keeps its first answer.
  expect(readMarket).toHaveBeenCalledTimes(1);
});

test('what was still being read when a change left is read once more where it is shown', async () => {
  changePerson(1);
  const screen = open({ freshMs: 30_000 });
  await pass(10);
  await tellChange(async () => 'taken');
  await pass(10);
  // Begun at 0 ms, overtaken by the change at 10 and answered at 20: the answer may be from before
  // the change, so a second read follows at once.
  await screen.answer('before');
  expect(screen.read).toHaveBeenCalledTimes(2);
  await screen.answer('after');
  expect(screen.now().value).toBe('after');
  await pass(60);
  // The second read began after the change, so nothing is left to ask.
  expect(screen.read).toHaveBeenCalledTimes(2);
});

test('work outside the screen shares one new try of what was refused', async () => {
  const screen = open();
  await pass(0);
  await screen.answer('first');
  act(() => screen.now().again());
  await pass(0);
  await screen.fail({ status: 403 });
  await pass(2_000);
  // Asked for 2 seconds after the refusal, and answered by a new request instead of the old error
  // or the `first` still held; the three callers share it.
  const asked = [1, 2, 3].map(() => screen.reading.read('market'));
  await pass(0);
  expect(screen.read).toHaveBeenCalledTimes(3);
  await screen.answer('second');
  expect(await Promise.all(asked)).toEqual(['second', 'second', 'second']);
});

test('what is read while a change is under way may be the old, and is read again after it', async () => {
  changePerson(1);
  const screen = open({ freshMs: 30_000 });
  await pass(0);
  await screen.answer('before');
  await screen.show(false);
  await pass(10);
  // Filled in once the change begins, so that the test decides when it fails.
  let refuse = (_: Error) => {};
  const change = tellChange(() => new Promise((_, fail) => (refuse = fail)));
  // Only its answer may be lost.
  const heard = expect(change).rejects.toThrow('lost');
  await pass(10);
  // Shown in the middle of the change, which brings the second read; its answer arrives before the
  // change is over.
  await screen.show(true);
  await screen.answer('still before');
  await pass(10);
  // `heard` has been listening since before this, so the rejection is never an unhandled one.
  refuse(new Error('lost'));
  await heard;
  await pass(0);
  // The first read, the one during the change and one after it. A change that failed calls for a
  // new read too.
  expect(screen.read).toHaveBeenCalledTimes(3);
  await screen.answer('after');
  expect(screen.now().value).toBe('after');

  // Begun for work outside a screen before the next change, and over after it.
  await pass(40_000);
  await screen.show(false);
  // Not awaited yet, because its answer has to come after the change below.
  const late = screen.reading.read('market');
  await pass(10);
  await tellChange(async () => 'taken');
  await pass(10);
  await screen.answer('late');
  await late;
  await screen.show(true);
  // The late answer has just come and would be fresh for 30 seconds, but its read began before the
  // change. So the fourth read was `late`, and showing the screen adds a fifth.
  expect(screen.read).toHaveBeenCalledTimes(5);
});
