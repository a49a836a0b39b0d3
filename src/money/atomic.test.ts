/*
 * Pins how typed text and dollar numbers become digit texts: surplus decimals are cut, while
 * malformed texts and amounts cut to zero give null.
 */
import { toAtomic, usdToAtomic } from './atomic';

test.each([
  ['1.5', 6, '1500000'],
  [' 1. ', 6, '1000000'],
  ['.25', 2, '25'],
  ['007', 0, '7'],
  ['1.99', 0, '1'],
  ['0.0000009', 6, null],
  ['.', 6, null],
  ['-1', 6, null],
  ['1e3', 6, null],
  ['1.2.3', 6, null],
])('%j with %i decimals is %s', (text, decimals, atomic) =>
  expect(toAtomic(text, decimals)).toBe(atomic),
);

test('dollars become whole millionths', () => expect(usdToAtomic(1.5)).toBe('1500000'));
