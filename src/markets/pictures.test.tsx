/*
 * Checks how a market's picture falls back and how venue matches lapse with time. Image is
 * replaced by a plain View that carries the same props, so a test can read the source and fire the
 * error by hand. The clock tests run on fake timers, which are set up before each test and handed
 * back after it.
 */
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react-native';
import { murnAssets } from '../ui/murnAssets';
import { MarketImage } from './MarketImage';
import { MatchedVenues } from './MatchedVenues';
import { useMatchesNow } from './useMatchesNow';

jest.mock('../ui/Image', () => {
  const { View } = jest.requireActual('react-native');
  return { Image: (props: object) => <View testID="picture" {...props} /> };
});

const sourceShown = () => screen.getByTestId('picture').props.source;

test('a picture that fails gives way to the artwork until another is named', () => {
  const { rerender } = render(<MarketImage uri=" https://a/1 " category="Politics" />);
  expect(sourceShown()).toEqual({ uri: 'https://a/1' });
  // Kept from the first picture, so that its failure can still arrive after the uri has changed.
  const failLate = screen.getByTestId('picture').props.onError;
  fireEvent(screen.getByTestId('picture'), 'error');
  expect(sourceShown()).toBe(murnAssets.marketPolitics);

  rerender(<MarketImage uri="https://a/2" category="Politics" />);
  // The late failure belongs to the first uri and must not take down the second.
  act(() => failLate());
  expect(sourceShown()).toEqual({ uri: 'https://a/2' });
  rerender(<MarketImage uri="  " thumb={murnAssets.mThumbBtc} />);
  expect(sourceShown()).toBe(murnAssets.mThumbBtc);
  rerender(<MarketImage />);
  expect(sourceShown()).toBe(murnAssets.murn);
});

describe('with a clock', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  test('a match goes away by itself when it expires', () => {
    const matches = {
      matchStatus: 'verified',
      matchedVenues: ['polymarket', 'novig'],
      matchesExpiresAtMs: Date.now() + 5000,
    };
    render(<MatchedVenues matches={matches} />);
    expect(screen.getByLabelText('Matched venues: Polymarket, Novig')).toBeTruthy();
    // The end is exact: at 4999 ms the image is still there, at 5000 it is gone.
    act(() => jest.advanceTimersByTime(4999));
    expect(screen.queryByRole('image')).not.toBeNull();
    act(() => jest.advanceTimersByTime(1));
    expect(screen.queryByRole('image')).toBeNull();
  });

  test('an end beyond the longest timer is waited for in steps', () => {
    // A timer holds at most 2 ** 31 - 1 ms, and a longer delay would fire at once. The first step
    // therefore ends at that limit with a second draw, and the remaining 1001 ms bring the third.
    const matches = { matchesExpiresAtMs: Date.now() + 2 ** 31 + 1000 };
    const drawn = jest.fn(() => useMatchesNow(matches));
    renderHook(drawn);
    act(() => jest.advanceTimersByTime(2 ** 31 - 2));
    expect(drawn).toHaveBeenCalledTimes(1);
    act(() => jest.advanceTimersByTime(1));
    act(() => jest.advanceTimersByTime(1001));
    expect(drawn).toHaveLastReturnedWith(matches.matchesExpiresAtMs);
    expect(drawn).toHaveBeenCalledTimes(3);
  });
});
