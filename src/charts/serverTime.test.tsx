/*
 * Checks that the line clock and the tape axis go by server time, and that a tape's picture is no
 * wider than its plot. Fake timers start at NOW for each test, and the noted server time is
 * cleared afterwards so that it cannot shift the next one.
 */
import { render, renderHook, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { Svg } from 'react-native-svg';
import { noteServerTime, resetServerClock } from '../server/serverClock';
import { LiveTapePlot } from './LiveTapePlot';
import { useLiveTapeAxis } from './useLiveTapeAxis';
import { usePriceLineClock } from './usePriceLineClock';

jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => false }));

const MINUTE = 60_000;
const NOW = 1_790_000_000_000;

beforeEach(() => jest.useFakeTimers({ now: NOW }));
afterEach(() => {
  resetServerClock();
  jest.useRealTimers();
});

test.each([12, -12])('a phone whose clock is %d minutes off shows the same time', (minutes) => {
  jest.setSystemTime(NOW + minutes * MINUTE);
  noteServerTime(NOW, Date.now());
  const window = { startMs: NOW - MINUTE, endMs: NOW + MINUTE };
  // The clock may run to the smaller of NOW + 60 s and NOW - 1 s + 20 s, so NOW itself is not
  // capped.
  const line = { followingWindow: window, latestAtMs: NOW - 1000, scopeKey: 'a' };
  expect(renderHook(() => usePriceLineClock(line)).result.current.get()).toBe(NOW);
  const { result } = renderHook(() => useLiveTapeAxis(window.startMs, window.endMs, 300));
  expect(result.current.closed).toBe(false);
});

test('a tape paints no more than the screen shows', () => {
  const points = Array.from({ length: 60 }, (_, i) => ({ atMs: NOW + i * MINUTE, pct: i }));
  render(
    <LiveTapePlot
      series={[{ color: '#000000', points }]}
      yDomain={{ min: 0, max: 100 }}
      startMs={NOW}
      endMs={NOW + 60 * MINUTE}
      visibleMs={5 * MINUTE}
      width={300}
      height={150}
    />,
  );
  // Five minutes fill 295 pixels, so a minute takes 59 and the last point, at minute 59, lies 59 *
  // 59 along the tape.
  const { width, style } = screen.UNSAFE_getByType(Svg).props;
  expect(width).toBe(300);
  // The newest point stands at the right edge of the picture.
  expect(StyleSheet.flatten(style).left).toBeCloseTo(59 * 59 - 295);
});
