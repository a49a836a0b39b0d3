/*
 * Pins how share quantities are read and shown: cut to hundredths, with a dash or null for what is
 * no quantity.
 */
import { displayedShareQuantity, displayShares, shareHundredths } from './shares';

test.each<[unknown, string]>([
  [1234.5, '1,234.50'],
  ['-1234.567', '-1,234.56'],
  [0.999, '0.99'],
  [0.1 + 0.2, '0.30'],
  [0.29, '0.29'],
  ['1e2', '100.00'],
  ['-.5', '-0.50'],
  ['007', '7.00'],
  ['1.', '1.00'],
  ['12.5e-1', '1.25'],
  ['5e-2', '0.05'],
  [1e21, '1,000,000,000,000,000,000,000.00'],
  ['12345678901234567890.129', '12,345,678,901,234,567,890.12'],
  [1.5e-7, '<0.01'],
  [-0.004, '>-0.01'],
  [-0, '0.00'],
  ['0e5', '0.00'],
  ...['1e-400', ' 1', '+1', '1,000', 'Infinity', '', '.', Number.NaN, null, true].map(
    (none): [unknown, string] => [none, '—'],
  ),
])('%p shares read %s', (quantity, text) => expect(displayShares(quantity)).toBe(text));

// A tiny -0.004 acts as 0 hundredths yet keeps its own value. The '-0' row needs a plain 0, as
// toBe tells it from minus zero.
test.each([
  [12.349, 1234, 12.34],
  [-12.349, -1234, -12.34],
  [-0.004, 0, -0.004],
  ['-0', 0, 0],
  ['x', null, null],
])('%p acts as %p hundredths, %p shares', (quantity, hundredths, shares) => {
  expect(shareHundredths(quantity)).toBe(hundredths);
  expect(displayedShareQuantity(quantity)).toBe(shares);
});
