/*
 * Checks the three texts that saleFigures makes from a sale's quote, above all that value less
 * fees gives the proceeds as they are written.
 */
import { saleFigures } from './saleFigures';

const quote = (subtotalUsd: number, venueFeesUsd?: number) => ({
  estimatedShares: 10,
  estimatedAvgPrice: 0.5,
  subtotalUsd,
  totalUsd: subtotalUsd,
  venueFeesUsd,
  fills: [],
});

// In the third row 8.5386 is rounded down to 8.53, and 8.53 - 0.09 = 8.44. In the fourth, 0.01 -
// 0.01 leaves nothing, so the unrounded estimate is shown as under a cent.
test.each<[number, number | undefined, boolean, string, string, string]>([
  [4.9995, 0.049995, false, '$5.00', '~$0.05', '~$4.95'],
  [8.5646, 0.085646, false, '$8.56', '~$0.09', '~$8.47'],
  [8.5386, 0.085386, true, '$8.53', '~$0.09', '~$8.44'],
  [0.012, 0.011, false, '$0.01', '~$0.01', '~<$0.01'],
  [5, undefined, false, '$5.00', '—', '—'],
])('a sale of %s with fees of %s', (subtotal, fee, roundsDown, value, fees, proceeds) => {
  expect(saleFigures(quote(subtotal, fee), roundsDown)).toEqual({ value, fees, proceeds });
});
