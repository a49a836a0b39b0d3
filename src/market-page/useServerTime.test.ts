/*
 * Guards the rounding to whole seconds: each look moves the mocked clock on, yet the hook must
 * still give 5,000.
 */
import { renderHook } from '@testing-library/react-native';
import { useServerTime } from './useServerTime';

let mockNow = 5_000;
jest.mock('../server/serverClock', () => ({
  serverNow: () => {
    mockNow += 1;
    return mockNow;
  },
}));

test('a clock that runs on at each look moves by whole seconds', () => {
  const { result, unmount } = renderHook(() => useServerTime((now) => now));
  expect(result.current).toBe(5_000);
  unmount();
});
