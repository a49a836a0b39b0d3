/*
 * Pins how amounts read on the screen: which are rounded, which are cut, and which give way to a
 * dash or to words.
 */
import {
  atomicLabel,
  displayChange,
  displayMoney,
  displayPrice,
  displayReceiptPrincipal,
  displayRewardCents,
  displaySharePrice,
  fmtUsd,
  groupedNumber,
  payoutLabel,
  rewardCashable,
  spendableMoney,
} from './format';

// `$0.00` is kept for a true zero, −0 included; anything smaller than a cent says so.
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

// 0.29 × 100 is 28.999999999999996 in floating point, so a bare floor would lose a cent.
test.each([
  [null, '—'],
  [0.009, '$0.00'],
  [0.29, '$0.29'],
  [49.996, '$49.99'],
])('%s dollars to spend read %s', (amount, text) => expect(spendableMoney(amount)).toBe(text));

// 0.9999999 rounds to a full million millionths and is moved back by one, so that it doesn't read
// as $1.00.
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
  // Fee and total read $0.01 and $2.02, so the principal reads $2.01, though 2.004 alone would
  // read $2.00.
  expect(displayReceiptPrincipal(2.004, 0.013, 2.017)).toBe('$2.01');
  expect(displayReceiptPrincipal(2.017, 0.013, 2.004, 'sell')).toBe('$2.01');
  // These three don't add up, so the principal is written on its own.
  expect(displayReceiptPrincipal(2.004, 0.013, 2.018)).toBe('$2.00');
  // A fee below one cent leaves the principal as it is.
  expect(displayReceiptPrincipal(2.004, 0.001, 2.005)).toBe('$2.00');
  expect(displaySharePrice(0.123456, 'exact')).toBe('$0.123456');
});

test('rewards are cut to whole cents, never rounded up', () => {
  const texts = ['1234567890000', '9999', '10000', '007', '1.5'];
  expect(texts.map(displayRewardCents)).toEqual(['$1,234,567.89', '$0.00', '$0.01', '—', '—']);
  expect(texts.map(rewardCashable)).toEqual([true, false, true, false, false]);
});

test('amounts as text', () => {
  const labels = ['1000000', '1234500000', '1', '0', '01', null].map(atomicLabel);
  expect(labels).toEqual(['1.00', '1,234.5', '0.000001', '0.00', '—', '—']);
});

test.each([
  ['0', '$0.00'],
  ['5000', 'Less than $0.01'],
  ['10000', '$0.01'],
  ['1234500000', '$1,234.50'],
  ['01', 'Amount pending'],
  ['9007199254740993', 'Amount pending'],
  ['12345678901234567', 'Amount pending'],
])('a payout of %s reads %s', (amount, label) => {
  expect(payoutLabel(amount)).toBe(label);
});

// The unit is chosen before rounding: 999.5 is still under a thousand and reads $1000, not $1k.
test.each([
  [0, '$0'],
  [999.5, '$1000'],
  [1499, '$1k'],
  [999_600, '$1000k'],
  [1_000_000, '$1M'],
  [1_150_000, '$1.2M'],
  [12_960_000, '$13M'],
  [null, '—'],
  [Number.NaN, '—'],
])('%p dollars read %s', (dollars, text) => expect(fmtUsd(dollars)).toBe(text));

test('prices and changes', () => {
  expect([groupedNumber(2500, 2), groupedNumber(2500.456, 2)]).toEqual(['2,500', '2,500.46']);
  expect([displayPrice(64123.456), displayPrice(-0.5, 0), displayPrice(0.1234, 4)]).toEqual([
    '$64,123.46',
    '-$1',
    '$0.1234',
  ]);
  expect([1234.5, -0.5, 0.004, -0.004].map((usd) => displayChange(usd))).toEqual([
    '+$1,234.50',
    '-$0.50',
    '$0.00',
    '$0.00',
  ]);
});
