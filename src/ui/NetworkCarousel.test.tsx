/*
 * Feeds the strip scroll events by hand and checks that the nearest network is picked while the
 * strip still moves, and that an event without width picks nothing.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { NetworkCarousel } from './NetworkCarousel';

jest.mock('./useReduceMotion', () => ({ useReduceMotion: () => false }));

const ITEMS = ['polygon', 'base', 'ethereum'].map((key) => ({ key, ticker: key, logo: null }));
const STEP = 136;

test('the network in the middle is the chosen one, also before the strip rests', () => {
  const onPick = jest.fn();
  render(<NetworkCarousel items={ITEMS} selected="polygon" onPick={onPick} disabled={false} />);
  const strip = screen.getByRole('button', { name: 'polygon' });
  const at = (place: number, width = 360) => ({
    nativeEvent: { contentOffset: { x: place * STEP, y: 0 }, layoutMeasurement: { width } },
  });
  fireEvent(strip, 'scrollBeginDrag');
  fireEvent.scroll(strip, at(3.2));
  expect(onPick).not.toHaveBeenCalled();
  // Place 5 is the nearest, and 5 % 3 gives `ethereum`. Place 3 before it was `polygon` again,
  // already selected.
  fireEvent.scroll(strip, at(4.9));
  // The page has gone.
  fireEvent.scroll(strip, at(1, 0));
  expect(onPick.mock.calls).toEqual([['ethereum']]);
});
