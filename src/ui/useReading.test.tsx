import { act, render, renderHook } from '@testing-library/react-native';
import { createReading } from '../server/reading';
import { useReading } from './useReading';

let mockShown = true;
let mockAuth = { ready: true, identity: 'anna' as string | null, version: 1 };
jest.mock('../live/useLivePriceFocus', () => ({ useLivePriceFocus: () => mockShown }));
jest.mock('../push/session', () => ({ usePushSession: () => ({ auth: mockAuth }) }));

beforeEach(() => {
  jest.useFakeTimers({ now: 1_700_000_000_000 });
  mockShown = true;
  mockAuth = { ready: true, identity: 'anna', version: 1 };
});
afterEach(() => jest.useRealTimers());

const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

/** A screen of one reading, whose answers are given by hand. */
function open({ everyMs, freshMs }: { everyMs?: number; freshMs?: number } = {}) {
  const calls: { answer: (value: string) => void; fail: (error: unknown) => void }[] = [];
  const read = jest.fn(
    (_: string, signal: AbortSignal) =>
      new Promise<string>((answer, fail) => {
        signal.addEventListener('abort', () => fail(new Error('aborted')));
        calls.push({ answer, fail });
      }),
  );
  const reading = createReading(read, { freshMs });
  let renders = 0;
  const hook = renderHook(() => {
    renders += 1;
    return useReading(reading, 'market', { everyMs });
  });
  return {
    ...hook,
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
      mockShown = isShown;
      hook.rerender({});
      await pass(0);
    },
  };
}

test('reads on while shown, keeps the last good value, and tries again', async () => {
  const screen = open({ everyMs: 60_000 });
  await pass(0);
  expect(screen.now()).toMatchObject({ value: undefined, waiting: true, busy: true });
  await screen.answer('first');
  expect(screen.now()).toMatchObject({ value: 'first', waiting: false, busy: false });
  await pass(60_000);
  await screen.fail({ status: 503, retryAfterMs: 20_000 });
  expect(screen.now()).toMatchObject({ value: 'first', error: { status: 503 } });
  await pass(19_999);
  expect(screen.read).toHaveBeenCalledTimes(2);

  // Leaving and coming back doesn't shorten what the server asked for; a person does.
  await screen.show(false);
  await screen.show(true);
  expect(screen.read).toHaveBeenCalledTimes(2);
  act(() => screen.now().again());
  await pass(0);
  expect(screen.now()).toMatchObject({ refreshing: true, busy: true });
  await screen.answer('second');
  expect(screen.now()).toMatchObject({ value: 'second', error: undefined, refreshing: false });
});

test('a screen that comes back soon waits for its next turn', async () => {
  const screen = open({ everyMs: 60_000, freshMs: 30_000 });
  await pass(0);
  await screen.answer('first');
  await screen.show(false);
  await pass(29_000);
  await screen.show(true);
  expect(screen.read).toHaveBeenCalledTimes(1);
  await pass(31_000);
  expect(screen.read).toHaveBeenCalledTimes(2);

  // The same news once more draw nothing.
  const renders = screen.renders();
  await screen.answer('first');
  expect(screen.renders()).toBe(renders);

  await screen.show(false);
  await pass(30_000);
  expect(screen.read).toHaveBeenCalledTimes(2);
  await screen.show(true);
  expect(screen.read).toHaveBeenCalledTimes(3);
});

test('another person sees nothing of the one before, not even a late answer', async () => {
  const screen = open();
  await pass(0);
  await screen.answer('of anna');
  act(() => screen.now().again());
  await pass(0);
  mockAuth = { ready: true, identity: 'ben', version: 2 };
  screen.rerender({});
  expect(screen.now()).toMatchObject({ value: undefined, waiting: true });
  await pass(0);
  await screen.answer('of ben');
  expect(screen.now().value).toBe('of ben');

  mockAuth = { ready: true, identity: null, version: 3 };
  screen.rerender({});
  await pass(0);
  expect(screen.now().value).toBeUndefined();
  expect(screen.read).toHaveBeenCalledTimes(3);
});

const readHolders = jest.fn(async (market: string) => `of ${market}`);
const holders = createReading(readHolders);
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
  expect(readHolders.mock.calls.map(([market]) => market)).toEqual(['a', 'b']);
});
