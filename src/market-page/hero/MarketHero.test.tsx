/*
 * Checks the hero and the parts around it by what a user can see or a screen reader can say. The
 * smaller parts are rendered alone with a table of props and expected texts. The full hero is
 * rendered, then rendered again with changed props, to check its mode tabs and that its pictures
 * are left alone.
 */
import { act, render, screen } from '@testing-library/react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { ChartKey } from '../chart/ChartKey';
import { HeroHolders } from '../holders/HeroHolders';
import { ResolvedOutcomeRow } from '../ResolvedOutcomeRow';
import { RoundSummary } from '../round/RoundSummary';
import { MarketHero } from './MarketHero';

// Reduced motion is forced on, so no test here depends on the timing of an animation.
jest.mock('../../ui/useReduceMotion', () => ({ useReduceMotion: () => true }));
/**
 * Jest lifts `jest.mock` above the other statements and lets its factory use outer variables only
 * if their names begin with `mock`. This one is read when an image renders, by which time it is
 * set.
 */
const mockDrawn = jest.fn();
jest.mock('../../ui/Image', () => ({
  Image() {
    mockDrawn();
    return null;
  },
}));

/**
 * With initial metrics the provider renders its children at once; without them it would wait for a
 * native measurement that does not come in a test.
 */
const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

/**
 * The base case names one lead and one other; the rows below change a single field each.
 */
const traders = { lead: 'mara', others: 1, avatars: [null], avatarSeeds: ['m'], totalKnown: true };

// In the last row `others` is still 1, yet no count may appear, because the total is not known.
test.each([
  [traders, 'mara & 1 others holding this market'],
  [{ ...traders, others: 0 }, 'mara holding this market'],
  [{ ...traders, totalKnown: false }, 'Top holders include mara'],
])('holders line %#', (summary, text) => {
  render(<HeroHolders traders={summary} />);
  expect(screen.getByText(text)).toBeTruthy();
});

// A null result reads "Pending" unless a label is given, and a label also wins over a true result.
// False without a label reads "No".
test.each([
  [{ result: null }, 'Yes: Pending, $4k'],
  [{ result: null, resultLabel: 'Under review' }, 'Yes: Under review, $4k'],
  [{ result: true, resultLabel: 'Won' }, 'Yes: Won, $4k'],
  [{ result: false }, 'Yes: No, $4k'],
])('a resolved row is read as one text %#', (props, text) => {
  render(<ResolvedOutcomeRow outcome={{ name: 'Yes', volume: '$4k' }} {...props} />);
  expect(screen.getByLabelText(text)).toBeTruthy();
});

// Entries are joined by semicolons, and an empty value must also drop the comma before it.
test('the legend is one sentence, without empty values', () => {
  const color = '#ffee99';
  const entries = [
    { id: 'a', label: 'Celtics', color, value: '39%' },
    { id: 'b', label: 'Warriors', color, value: '' },
  ];
  render(<ChartKey entries={entries} subject="Winner" />);
  expect(screen.getByLabelText('Chart shows Winner: Celtics, 39%; Warriors')).toBeTruthy();
});

// The first render is in "Odds" mode and the second in "Price" mode, where the raw text of the
// missing price must not be shown.
test('a round without its numbers says so', async () => {
  const price = { value: 'Price unavailable' };
  render(<RoundSummary price={price} scope="round" mode="Odds" />);
  await act(async () => {});
  expect(screen.getByLabelText('Yes, Up, unavailable')).toBeTruthy();
  screen.rerender(<RoundSummary price={price} scope="round" mode="Price" />);
  expect(screen.getByText('Current price')).toBeTruthy();
  expect(screen.queryByText('Price unavailable')).toBeNull();
});

// A single mode named "Price" still gives the heading "Odds" and no tab. With two modes and no
// `mode`, the first counts as selected.
test('one chart mode is a heading, several are tabs', async () => {
  const hero = (modes: string[]) => (
    <SafeAreaProvider initialMetrics={metrics}>
      <MarketHero title="Rain?" statements={[]} modes={modes} series={[]} />
    </SafeAreaProvider>
  );
  render(hero(['Price']));
  await act(async () => {});
  expect(screen.getByText('Odds')).toBeTruthy();
  expect(screen.queryByLabelText('Price chart')).toBeNull();
  screen.rerender(hero(['Odds', 'Price']));
  expect(screen.getByLabelText('Odds chart')).toBeSelected();
  expect(screen.getByLabelText('Price chart')).not.toBeSelected();
});

// The second render differs in the price, though it also passes new empty arrays. Clearing the
// count after the first render makes the last check cover the second alone, so it fails if a part
// with a picture loses its memo or receives an unstable prop.
test('a new price of a round draws no picture again', async () => {
  const hero = (value: string) => (
    <SafeAreaProvider initialMetrics={metrics}>
      <MarketHero cryptoBinary title="Bitcoin" statements={[]} price={{ value }} series={[]} />
    </SafeAreaProvider>
  );
  render(hero('$100.00'));
  await act(async () => {});
  expect(mockDrawn).toHaveBeenCalled();
  mockDrawn.mockClear();
  screen.rerender(hero('$101.00'));
  expect(screen.getByLabelText('$101.00')).toBeTruthy();
  expect(mockDrawn).not.toHaveBeenCalled();
});
