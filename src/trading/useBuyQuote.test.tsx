/*
 * Runs the buy quote hook on fake timers against a mocked endpoint, and checks when it asks,
 * aborts and asks again. One test takes a sheet from typing through a pause to closing, the other
 * follows a refused amount until money settles. The mock's calls outlast a test, so the second
 * resets them before it counts.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { TradeSelection } from '../money/quote';
import { getBuyQuote } from '../server/endpoints/trading';
import { moneySettled, setTradingAccountIdentity } from '../wallet/tradingAccount';
import { useBuyQuote } from './useBuyQuote';

jest.mock('../server/endpoints/trading', () => ({ getBuyQuote: jest.fn() }));

const buy = (amountUsd: string): TradeSelection => ({
  conditionId: `0x${'ab'.repeat(32)}`,
  outcomeIndex: 0,
  amountUsd,
  venue: 'all',
});
/**
 * The amounts asked for so far, in order; a repeated amount is a second request.
 */
const asked = () => jest.mocked(getBuyQuote).mock.calls.map(([{ amountUsd }]) => amountUsd);

test('a sheet asks for what it shows, and lets go when it closes', async () => {
  jest.useFakeTimers();
  // Never settles, so a request stays in flight and its abort can be seen on the signal.
  jest.mocked(getBuyQuote).mockReturnValue(new Promise(() => {}));
  const { result, rerender, unmount } = await renderHook(
    ({ selection, paused }: { selection: TradeSelection; paused: boolean }) =>
      useBuyQuote(selection, paused),
    { initialProps: { selection: buy('5'), paused: false } },
  );
  await act(() => jest.advanceTimersByTime(200));
  await rerender({ selection: buy(''), paused: false });
  expect(result.current.status).toBe('idle');
  await act(() => result.current.requestNow(buy('50')));
  expect(asked()).toEqual(['5', '50']);

  await rerender({ selection: buy('50'), paused: true });
  expect(jest.mocked(getBuyQuote).mock.calls[1]?.[1]?.aborted).toBe(true);
  await rerender({ selection: buy('50'), paused: false });
  expect(asked()).toEqual(['5', '50', '50']);
  await unmount();
  // With the sheet closed nobody can take over the request handed in, so the hook must abort it
  // and start no timer.
  const adopt = { abort: new AbortController(), reply: new Promise<never>(() => {}) };
  result.current.requestNow(buy('6'), { adopt });
  expect([adopt.abort.signal.aborted, jest.getTimerCount()]).toEqual([true, 0]);
  jest.useRealTimers();
});

test('an offer that failed is asked for again once money has arrived', async () => {
  jest.useFakeTimers();
  jest.mocked(getBuyQuote).mockReset().mockRejectedValueOnce({ status: 409, code: 'NO_MONEY' });
  jest.mocked(getBuyQuote).mockReturnValue(new Promise(() => {}));
  setTradingAccountIdentity('ann');
  const { result, unmount } = await renderHook(() => useBuyQuote(buy('7')));
  // A whole minute passes, and the refused amount has still been asked for only once.
  await act(() => jest.advanceTimersByTimeAsync(60_000));
  expect([result.current.status, asked()]).toEqual(['error', ['7']]);
  await act(() => moneySettled());
  expect(asked()).toEqual(['7', '7']);
  await unmount();
  setTradingAccountIdentity(null);
  jest.useRealTimers();
});
