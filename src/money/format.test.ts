import {
  displayMoney,
  displayReceiptPrincipal,
  displayRewardCents,
  displaySharePrice,
  rewardCashable,
} from './format';

test.each([
  [null, '—'],
  [Number.NaN, '—'],
  [-0, '$0.00'],
  [0.004, '<$0.01'],
  [-0.004, '>-$0.01'],
  [0.01, '$0.01'],
  [1.005, '$1.01'],
  [1234.5, '$1234.50'],
  [-3.456, '-$3.46'],
])('%s dollars read %s', (amount, text) => expect(displayMoney(amount)).toBe(text));

test.each([
  [0.5, '$0.50'],
  [0.004, '$0.004'],
  [0.9996, '$0.9996'],
  [0.9999999, '$0.999999'],
  [1, '$1.00'],
  [1.0000004, '$1.000001'],
  [1.004, '$1.004'],
  [12.3456, '$12.35'],
  [0.0000004, '—'],
])('a share at %s reads %s', (price, text) => expect(displaySharePrice(price)).toBe(text));

test('receipt lines add up in the cents shown', () => {
  expect(displayReceiptPrincipal(2.004, 0.013, 2.017)).toBe('$2.01');
  expect(displayReceiptPrincipal(2.017, 0.013, 2.004, 'sell')).toBe('$2.01');
  expect(displayReceiptPrincipal(2.004, 0.013, 2.018)).toBe('$2.00');
  expect(displayReceiptPrincipal(2.004, 0.001, 2.005)).toBe('$2.00');
  expect(displaySharePrice(0.123456, 'exact')).toBe('$0.123456');
});

test('rewards are cut to whole cents, never rounded up', () => {
  const texts = ['1234567890000', '9999', '10000', '007', '1.5'];
  expect(texts.map(displayRewardCents)).toEqual(['$1,234,567.89', '$0.00', '$0.01', '—', '—']);
  expect(texts.map(rewardCashable)).toEqual([true, false, true, false, false]);
});
