/*
 * Checks how prices are parsed, how much room they reserve, and when a change slides or swaps at
 * once. Fake timers step through the slide, while the helpers read the outgoing text, the current
 * text and the text that holds the room.
 */
import { act, render, screen } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import { AnimatedMarketPrice } from './AnimatedMarketPrice';
import { numericPrice, reservedPrice } from './priceText';

/**
 * The texts may be hidden from accessibility, and queries would then pass over them without this
 * option.
 */
const slot = { includeHiddenElements: true };
const outgoing = () => screen.queryByTestId('animated-market-price-outgoing', slot)?.props.children;
const current = () => screen.getByTestId('animated-market-price-current', slot).props.children;
const mask = () => screen.getByTestId('animated-market-price').children[0];

async function showPrice(value: string, reduceMotion = false) {
  jest.spyOn(AccessibilityInfo, 'isReduceMotionEnabled').mockResolvedValue(reduceMotion);
  render(<AnimatedMarketPrice value={value} scopeKey="round" />);
  // Lets the mocked answer about reduced motion arrive before the price changes.
  await act(async () => {});
  return (next: string, scopeKey = 'round') =>
    screen.rerender(<AnimatedMarketPrice value={next} scopeKey={scopeKey} />);
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each([
  ['$1,234.50', { value: 1234.5, unit: '$' }],
  ['52¢', { value: 52, unit: '¢' }],
  ['-0.4%', { value: -0.4, unit: '%' }],
  ['—', null],
  ['5.1 USDT', null],
  ['<0.01%', null],
])('%s is read as a price or not at all', (text, price) => {
  expect(numericPrice(text)).toEqual(price);
});

test('cent prices all take the same room', () => {
  // Each digit is reserved as an 8, and cents get three digits however many they have.
  expect(['5¢', '100¢', '$9.99'].map(reservedPrice)).toEqual(['888¢', '888¢', '$8.88']);
});

test('the more visible text leaves when a price comes in the middle of a slide', async () => {
  const change = await showPrice('52¢');
  change('53¢');
  expect([outgoing(), current()]).toEqual(['52¢', '53¢']);
  act(() => jest.advanceTimersByTime(10));
  // After 10 ms 52¢ is still the more visible text, so it goes on leaving and 53¢ is dropped.
  // After another 150 ms 54¢ has taken over and becomes the one that leaves.
  change('54¢');
  expect([outgoing(), current()]).toEqual(['52¢', '54¢']);
  act(() => jest.advanceTimersByTime(150));
  change('51¢');
  expect([outgoing(), current()]).toEqual(['54¢', '51¢']);
  act(() => jest.advanceTimersByTime(400));
  expect([outgoing(), current()]).toEqual([undefined, '51¢']);
});

test.each([
  ['another unit', '52¢', '$0.52'],
  ['the same number', '$1,000', '$1000'],
  ['no price any more', '52¢', '—'],
  ['a first price', '—', '52¢'],
])('%s is swapped in', async (_, before, after) => {
  const change = await showPrice(before);
  change(after);
  expect([outgoing(), current()]).toEqual([undefined, after]);
});

test('reduced motion and another scope swap the price', async () => {
  const change = await showPrice('52¢');
  change('53¢', 'next round');
  expect(outgoing()).toBeUndefined();
  // The first price must go before the second is rendered, or the test ids would match twice.
  screen.unmount();
  const changeCalmly = await showPrice('52¢', true);
  changeCalmly('53¢');
  expect([outgoing(), current()]).toEqual([undefined, '53¢']);
});

test('within a scope the room only grows', async () => {
  const change = await showPrice('$9.99');
  change('$10.01');
  change('$9.98');
  // The room taken for $10.01 stays when the price falls to $9.98, until the scope changes.
  expect(mask()).toHaveProperty('props.children', '$88.88');
  change('$9.98', 'next round');
  expect(mask()).toHaveProperty('props.children', '$8.88');
});
