/*
 * Pins down the texts for chances, prices and ages, mainly at the edges where rounding could
 * mislead.
 */
import { relAge } from '../markets/relAge';
import { approxLabel, buyLabel, chanceText, edgeMark, sportsMark } from './chanceText';

// With no decimals 0.004 would round to 0%, so it keeps its finer 0.4%. At 0.00004 even two
// decimals give 0, hence "<0.01%".
test.each([
  [null, '—', '—'],
  [0, '0%', '0%'],
  [0.00004, '<0.01%', '<0.01%'],
  [0.004, '0.4%', '0.4%'],
  [0.5, '50%', '50%'],
  [0.523, '52.3%', '52%'],
  [0.99999, '>99.99%', '>99.99%'],
  [1, '100%', '100%'],
])('a chance of %p reads %s with one decimal and %s with none', (chance, fine, whole) => {
  expect(chanceText(chance, 1)).toBe(fine);
  expect(chanceText(chance, 0)).toBe(whole);
});

// At 0.9996 the share is 99.96, above 99, so the known 100 is ignored. Cents above 100 are
// rejected, and a NaN chance gives a dash despite valid cents.
test('a mark takes the known cents only where they are no claim of certainty', () => {
  expect(sportsMark(0.523, '¢', 53)).toBe('53¢');
  expect(sportsMark(0.9996, '¢', 100)).toBe('99.96¢');
  expect(sportsMark(undefined, '¢', 53)).toBe('53¢');
  expect(sportsMark(Number.NaN, '¢', 53)).toBe('—');
  expect(sportsMark(undefined, '¢', 101)).toBe('—');
  expect(edgeMark(0.523, '¢')).toBeNull();
});

test('only a price from a book is shown as exact', () => {
  expect(buyLabel(0.53, '52¢')).toBe('53¢');
  expect(buyLabel(0.001, '52¢')).toBe('0.1¢');
  expect(buyLabel(undefined, '52¢')).toBe('~52¢');
  expect(buyLabel(null, '52¢')).toBe('—');
  expect(approxLabel('~52¢')).toBe('~52¢');
  expect(approxLabel('—')).toBe('—');
});

// Minutes are rounded before the unit is chosen: 59.5 becomes an hour.
test.each([
  [-5, '1m ago'],
  [59.4, '59m ago'],
  [59.5, '1h ago'],
  [47 * 60, '47h ago'],
  [48 * 60, '2d ago'],
])('%p minutes since', (minutes, text) => {
  const now = Date.UTC(2026, 0, 10);
  expect(relAge(new Date(now - minutes * 60_000).toISOString(), now)).toBe(text);
  expect(relAge('soon', now)).toBe('');
});
