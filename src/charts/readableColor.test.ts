/*
 * Checks which colours pass unchanged, which get darkened, and when two lines count as distinct.
 */
import {
  colorDifference,
  linesApart,
  readableChartColor,
  readableTextColor,
} from './readableColor';

test.each([
  ['a green that reads as a line', '#168754', '#168754'],
  ['a red that reads as a line', '#e54b57', '#e54b57'],
  ['a short form that passes', '#000', '#000'],
  ['a name', 'red', 'red'],
  ['a colour with opacity', '#f5a62380', '#f5a62380'],
])('keeps %s', (_name, color, expected) => {
  expect(readableChartColor(color)).toBe(expected);
});

test('darkens what is too light, and text further than lines', () => {
  // Lightness goes down by repeated subtraction, so white ends just below one half.
  expect(readableChartColor('#fff')).toBe('#7f7f7f');
  expect(readableChartColor('#d4e9f9')).not.toBe('#d4e9f9');
  expect(readableChartColor('#f5a623')).not.toBe('#f5a623');
  // The green reaches the ratio of 3 for marks but not the 4.5 for text, so only its text form
  // changes.
  expect(readableTextColor('#168754')).not.toBe('#168754');
});

test('tells lines apart for colour-blind people too', () => {
  const difference = colorDifference('#168754', '#e54b57');
  expect(difference?.normal).toBeCloseTo(30, 0);
  expect(difference?.colorBlind).toBeCloseTo(5.5, 0);
  expect(difference?.hue).toBeCloseTo(137, 0);
  // Normal sight and hue pass here; the colour-blind distance of about 5.5 misses the 8 it needs.
  expect(linesApart('#168754', '#e54b57')).toBe(false);
  expect(colorDifference('#000', '#fff')?.hue).toBeNull();
  expect(linesApart('#000', '#fff')).toBe(true);
  // A name can't be measured, so the answer is no.
  expect(linesApart('red', '#fff')).toBe(false);
});
