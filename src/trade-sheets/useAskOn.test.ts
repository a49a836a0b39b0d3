/*
 * Runs useAskOn on fake timers to pin down its waits, the early ask when the connection returns,
 * and the cases that stay silent.
 */
import { renderHook } from '@testing-library/react-native';
import { onConnectionBack } from '../server/connection';
import { useAskOn } from './useAskOn';

jest.mock('../server/connection', () => ({ onConnectionBack: jest.fn(() => () => {}) }));
// Without a navigator there is no focus, so a plain effect stands in for it.
jest.mock('expo-router', () => ({ useFocusEffect: jest.requireActual('react').useEffect }));

const FAILED = { status: 'error', retryable: true } as const;
const ASKED = { status: 'loading', retryable: false } as const;

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a quote that fails on and on is asked for more and more rarely, and at once when the server is back', async () => {
  const ask = jest.fn();
  const { rerender } = await renderHook(
    (quote: Parameters<typeof useAskOn>[0]) => useAskOn(quote, true, ask),
    { initialProps: FAILED },
  );
  // Each wait is tested one millisecond before its end and at its end. Going through ASKED and
  // back to FAILED starts the next wait, as a failed retry would.
  for (const [times, seconds] of [15, 30, 60, 60].entries()) {
    jest.advanceTimersByTime(seconds * 1000 - 1);
    expect(ask).toHaveBeenCalledTimes(times);
    jest.advanceTimersByTime(1);
    expect(ask).toHaveBeenCalledTimes(times + 1);
    await rerender(ASKED);
    await rerender(FAILED);
  }
  // Calls the listener registered last, which asks a fifth time without any timer.
  jest.mocked(onConnectionBack).mock.lastCall?.[0]();
  expect(ask).toHaveBeenCalledTimes(5);
  // A ready quote resets the steps, so the next failure waits 15 seconds again, not 60.
  await rerender({ status: 'ready', retryable: false });
  await rerender(FAILED);
  jest.advanceTimersByTime(15_000);
  expect(ask).toHaveBeenCalledTimes(6);
});

test.each([
  ['a refusal that no time mends', { status: 'error', retryable: false } as const, true],
  ['no review', FAILED, false],
])('%s: nothing is asked', async (_case, quote, isAwaited) => {
  const ask = jest.fn();
  await renderHook(() => useAskOn(quote, isAwaited, ask));
  jest.advanceTimersByTime(600_000);
  expect(ask).not.toHaveBeenCalled();
});
