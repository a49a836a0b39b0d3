/*
 * Checks the round card with a fixed clock: which parts draw again when a second passes, which
 * words each state of the data gives, and when a retry can be pressed. The chart lines are mocked
 * away, while the coin mark and the chart's price step report to mockDrawn, so a redraw shows up
 * as a call.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { cryptoBucketOf } from './cryptoBucket';
import { BtcFiveMinuteCardView } from './RoundCardView';
import { initialBtcFiveMinuteState } from './roundController';
import { START, testBucket, testRound } from './testRound';

/**
 * Jest lifts the mock factories above the imports and lets them refer to outer variables only if
 * their names begin with "mock".
 */
const mockDrawn = jest.fn();
jest.mock('../charts/AnimatedPriceLine', () => ({ AnimatedPriceLine: () => null }));
jest.mock('../charts/LoadingPriceLine', () => ({ LoadingPriceLine: () => null }));
jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => true }));
jest.mock('./CoinMark', () => ({
  CoinMark() {
    mockDrawn('coin');
    return null;
  },
}));
// Only heldPriceLine is replaced; the rest of the module stays real, as the chart still needs it.
jest.mock('../charts/priceTrace', () => ({
  ...jest.requireActual('../charts/priceTrace'),
  heldPriceLine(points: unknown) {
    mockDrawn('chart');
    return points;
  },
}));

const at = (second: number) => START + second * 1000;

/**
 * Each price is a pair of second and dollars, counted from START.
 */
function stateAt(second: number, prices: [number, number][] = []) {
  const { conditionId, symbol, variant, startMs, endMs, ...rest } = testBucket(prices);
  const window = { conditionId, symbol, variant, startMs, endMs };
  return {
    ...initialBtcFiveMinuteState(at(second)),
    status: 'ready' as const,
    market: testRound(START),
    bucket: cryptoBucketOf({ ...window, ...rest }, window, at(second)),
    retry: jest.fn(),
    onOpenMarket: jest.fn(),
  };
}

// At second 239 of 300, 61 seconds are left; the price of second 238 is 2 seconds old at 240.
test('a second moves the time left and the age of the price, and draws nothing else', () => {
  const state = stateAt(239, [[238, 104]]);
  const { rerender } = render(<BtcFiveMinuteCardView {...state} />);
  screen.getByLabelText('1 minutes 1 seconds left');
  screen.getByText(/\$4\.00 above target/);
  expect(mockDrawn.mock.calls).toEqual([['coin'], ['chart']]);
  mockDrawn.mockClear();
  rerender(<BtcFiveMinuteCardView {...state} nowMs={at(240)} />);
  screen.getByLabelText('1 minutes 0 seconds left');
  screen.getByText('2s ago');
  expect(mockDrawn).not.toHaveBeenCalled();
});

// The first two rows stand on either side of the 20-second limit: ages of 20 and 21 seconds. A
// price equal to the target reads as above it.
test.each([
  ['a price of this moment', stateAt(30, [[10, 100]]), 'Live', /above target/],
  ['an old price', stateAt(31, [[10, 99]]), 'Delayed', /below target/],
  [
    'no price yet',
    { ...stateAt(30), graphLoading: true },
    'Connecting',
    'Connecting to Bitcoin prices…',
  ],
  ['no round yet', { ...stateAt(30), market: null }, 'Connecting', 'Finding the current round…'],
  [
    'the round before',
    { ...stateAt(301, [[299, 1]]), nowMs: at(301) },
    'Connecting',
    'Finding the current round…',
  ],
  ['a card out of view', { ...stateAt(30, [[29, 100]]), active: false }, 'Paused', /above target/],
])('%s', (_, state, word, text) => {
  render(<BtcFiveMinuteCardView {...state} />);
  screen.getByText(word);
  screen.getByText(text);
});

// The wait is over as soon as the clock reaches retryAtMs, not a moment after it.
test('a round that is not there can be tried again, once the wait is over', () => {
  const state = { ...stateAt(30), market: null, status: 'error' as const };
  const { rerender } = render(<BtcFiveMinuteCardView {...state} retryAtMs={at(31)} />);
  screen.getByText('Offline');
  fireEvent.press(screen.getByText('Retrying shortly'));
  expect(state.retry).not.toHaveBeenCalled();
  rerender(<BtcFiveMinuteCardView {...state} retryAtMs={at(30)} />);
  fireEvent.press(screen.getByText('Retry ↻'));
  expect(state.retry).toHaveBeenCalledTimes(1);
  // The retry sits inside the card's own pressable, so its press must not open the market too.
  expect(state.onOpenMarket).not.toHaveBeenCalled();
});
