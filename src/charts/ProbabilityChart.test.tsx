/*
 * Renders the probability chart and checks its notices, its spoken name and its scrubbing. Images
 * are replaced by nothing and motion is reported as reduced, so neither plays a part in the
 * results.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { ProbabilityChart } from './ProbabilityChart';

jest.mock('../ui/Image', () => ({ Image: () => null }));
jest.mock('../ui/useReduceMotion', () => ({ useReduceMotion: () => true }));

const DAY = 86_400_000;
/**
 * Values lie one day apart from time 0, so three of them fill the two-day domain exactly.
 */
const history = (...values: number[]) => values.map((pct, i) => ({ atMs: i * DAY, pct }));
const series = (...values: number[]) => [
  { id: 'yes', color: '#168754', points: history(...values) },
];
const domain = { startMs: 0, endMs: 2 * DAY };

const touch = (locationX: number) => ({
  nativeEvent: { locationX, locationY: 80, pageX: locationX, pageY: 80, touches: [{}] },
});

/**
 * The test renderer does no layout, so the size is sent by hand. The scrubbing test does this
 * before its first touch, because a position can only be turned into a time once the width is
 * known.
 */
function measure() {
  const plot = screen.getByTestId('chart-plot');
  fireEvent(plot, 'layout', { nativeEvent: { layout: { width: 210, height: 158 } } });
  return plot;
}

// A value that is not a number leads to the same notice as an empty history, while a single good
// point gets a notice of its own.
test.each([
  ['no points', { series: series() }, 'No price history in this range yet'],
  ['a bad point', { series: series(50, Number.NaN) }, 'No price history in this range yet'],
  ['one point', { series: series(50) }, 'Not enough price history in this range yet'],
  [
    'a pause',
    { series: series(50, 60), activityPaused: true },
    'Showing the last available history.',
  ],
])('says what it knows with %s', (_name, props, text) => {
  render(<ProbabilityChart {...props} domain={domain} />);
  expect(screen.getByText(text)).toBeTruthy();
});

test('tells screen readers what its line did', () => {
  // Four price digits also pad the shorter value: 0.09 is read out as $0.0900.
  const named = series(0.0825, 0.09).map((line) => ({ ...line, name: 'Dogecoin' }));
  render(<ProbabilityChart series={named} domain={domain} valueMode="price" priceDigits={4} />);
  expect(screen.getByRole('image')).toHaveAccessibleName(
    'Chart: Dogecoin rose from $0.0825 to $0.0900',
  );
});

test('reads the value under the finger, and reports when that starts and ends', () => {
  const onScrubChange = jest.fn();
  const chart = (scope: string) => (
    <ProbabilityChart
      series={series(20, 40, 60)}
      domain={domain}
      scrubScope={scope}
      onScrubChange={onScrubChange}
    />
  );
  const { rerender, unmount } = render(chart('1W'));
  const plot = measure();
  // Anything but true leaves the touch to Android's scroll views.
  expect(fireEvent(plot, 'responderGrant', touch(100))).toBe(true);
  // On a width of 210, x 100 lies nearest the middle point, 40, and x 190 nearest the last, 60.
  expect(screen.getByTestId('chart-scrub')).toHaveTextContent(/40%/);
  fireEvent(plot, 'responderMove', touch(190));
  expect(screen.getByTestId('chart-scrub')).toHaveTextContent(/60%/);
  fireEvent(plot, 'responderRelease', touch(190));
  expect(screen.queryByTestId('chart-scrub')).toBeNull();
  // The move between grant and release adds no call; only the start and the end are reported.
  expect(onScrubChange.mock.calls).toEqual([[true], [false]]);

  fireEvent(plot, 'responderGrant', touch(100));
  // A new scope in mid-touch ends the scrub, and a further move of the same finger must not bring
  // it back.
  rerender(chart('1M'));
  expect(screen.queryByTestId('chart-scrub')).toBeNull();
  fireEvent(plot, 'responderMove', touch(120));
  expect(screen.queryByTestId('chart-scrub')).toBeNull();
  unmount();
  // Leaves out the two calls of the first touch. The second touch, cut short by the new scope and
  // followed by the unmount, yields one true and two false.
  expect(onScrubChange.mock.calls.slice(2)).toEqual([[true], [false], [false]]);
});
