/*
 * Feeds lines and held ranges through the scale and checks the range along with its labels,
 * because the precision of a price label depends on the range. The rows cover live and calm
 * charts, small and large prices, and charts without values.
 */
import { chartScale } from './scale';
import type { ChartValueMode } from './types';

const line = (...values: number[]) => [{ points: values.map((pct, atMs) => ({ atMs, pct })) }];
const scaleOf = (
  values: number[],
  valueMode: ChartValueMode,
  options: { live?: boolean; cryptoPrice?: boolean } = {},
) => chartScale(line(...values), { live: false, valueMode, ...options });

// In the first row the 5 points of movement count as 8, giving steps of 5 and a range of 35 to 50;
// that is three steps, so the top goes to 55 and the middle lands on 45.
test.each<[string, ReturnType<typeof scaleOf>, number, number, string[]]>([
  ['live', scaleOf([40, 45], 'percent', { live: true }), 35, 55, ['55%', '45%', '35%']],
  ['live and low', scaleOf([1], 'percent', { live: true }), 0, 10, ['10%', '5%', '0%']],
  ['calm', scaleOf([40, 45], 'percent'), 38, 47, ['47%', '43%', '38%']],
  ['near certain', scaleOf([99.5], 'percent'), 97, 100, ['100%', '99%', '97%']],
  ['a small price', scaleOf([0.5], 'price'), 0, 1, ['1.0', '0.5', '0.0']],
  ['a coin of cents', scaleOf([0.24, 0.28], 'price'), 0.234, 0.286, ['0.29', '0.26', '0.23']],
  ['a coin that fell', scaleOf([0.01, 3], 'price'), 0, 3.4485, ['3', '2', '0']],
  ['no odds', scaleOf([], 'percent'), 0, 100, ['100%', '50%', '0%']],
  ['no money', scaleOf([], 'money'), 0, 100, ['', '', '']],
  [
    'a coin',
    scaleOf([64_000, 64_200], 'price', { cryptoPrice: true }),
    63_960,
    64_240,
    ['64.2k', '64.1k', '64.0k'],
  ],
  [
    'around ten thousand',
    scaleOf([9900, 10_100], 'price'),
    9870,
    10_130,
    ['10.1k', '10.0k', '9,870'],
  ],
])('%s', (_name, { yMin, yMax, labels }, min, max, texts) => {
  expect([yMin, yMax]).toEqual([expect.closeTo(min), expect.closeTo(max)]);
  expect(labels).toEqual(texts);
});

test('labels money to the cent, never as less than one', () => {
  const held = { min: -0.007, max: 0.007 };
  // The held range replaces the computed one, which puts amounts under a cent on the labels.
  const scale = chartScale(line(1), { live: false, valueMode: 'money', heldYDomain: held });
  expect(scale.labels).toEqual(['$0.01', '$0.00', '-$0.01']);
});

test('makes room for a current value, a stand-in and a reference, unless a scrub holds the scale', () => {
  const series = [...line(40, 45), { points: [], standIn: 80, current: 20 }];
  const options = { live: false, valueMode: 'percent', refLine: { value: 95, label: '' } } as const;
  // The values span 20 to 95, so the margin is 0.15 times 75, or 11.25: 8.75 rounds down to 8, and
  // 106.25 is cut to 100.
  expect(chartScale(series, options)).toMatchObject({ yMin: 8, yMax: 100 });
  const heldYDomain = { min: 30, max: 60 };
  expect(chartScale(series, { ...options, heldYDomain })).toMatchObject({ yMin: 30, yMax: 60 });
});
