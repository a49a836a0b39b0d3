/*
 * Checks that quoted savings survive a restart, stay with their user and order, and give way to
 * newer ones. Each test gets its own storage, and a restart is a second instance over the same
 * storage with empty memory.
 */
import { createTestStorage } from '../wallet/testStorage';
import { createQuotedSavings, receiptRouteLabel } from './quotedSavings';
import type { QuotedSaving } from './venueReviewTypes';

/**
 * The figures agree with each other: 110 − 100 shares is 10 extra, and $60.50 − $55 is $5.50
 * saved.
 */
const saving: QuotedSaving = {
  venue: 'kalshi',
  name: 'Kalshi',
  extraShares: 10,
  routeShares: 110,
  aloneShares: 100,
  aloneCostUsd: 60.5,
  routeCostUsd: 55,
  savedUsd: 5.5,
  budgetUsd: 55,
  routeVenue: null,
  conditionId: '0xab',
  outcomeIndex: 0,
  amountAtomic: '55000000',
};

function setUp() {
  const storage = createTestStorage();
  return { storage, savings: createQuotedSavings({ storage }) };
}
const restart = ({ storage }: ReturnType<typeof setUp>) => createQuotedSavings({ storage });

test('a receipt still knows its saving after a restart, and nobody else’s', async () => {
  const app = setUp();
  app.savings.rememberQuotedSaving('u1', 'o1', saving);
  expect(app.savings.quotedSavingFor('u1', 'o1')).toEqual(saving);
  // Remembering doesn't wait for its write. Jobs run one at a time, so once this read of another
  // order is done, the write before it is done too.
  await app.savings.readQuotedSaving('u1', 'other');
  const later = restart(app);
  // The synchronous lookup sees memory only, which is empty until the read below fills it.
  expect(later.quotedSavingFor('u1', 'o1')).toBeNull();
  expect(await later.readQuotedSaving('u1', 'o1')).toEqual(saving);
  expect(await later.readQuotedSaving('u2', 'o1')).toBeNull();
});

// Each change breaks one rule: a saving below $0.005, a zero amount, 19 digits where 18 are
// allowed, an empty venue, a figure that isn't above 0.
test.each<Partial<QuotedSaving>>([
  { savedUsd: 0.004 },
  { amountAtomic: '0' },
  { amountAtomic: '1'.repeat(19) },
  { routeVenue: '' },
  { aloneShares: 0 },
])('%j is no saving', (change) => {
  const { savings } = setUp();
  savings.rememberQuotedSaving('u1', 'o1', { ...saving, ...change });
  expect(savings.quotedSavingFor('u1', 'o1')).toBeNull();
});

test('old orders make room, in memory and on the device', async () => {
  const app = setUp();
  for (let order = 0; order <= 50; order++) {
    app.savings.rememberQuotedSaving('u1', `o${order}`, saving);
  }
  // Remembering an order again must not list it twice or push out another.
  app.savings.rememberQuotedSaving('u1', 'o50', saving);
  // Memory holds 20, so o31 to o50 remain.
  expect([30, 31].map((order) => app.savings.quotedSavingFor('u1', `o${order}`))).toEqual([
    null,
    saving,
  ]);
  expect(await app.savings.readQuotedSaving('u1', 'o0')).toBeNull();
  expect(await app.savings.readQuotedSaving('u1', 'o1')).toEqual(saving);
  // 50 records and one index for the user.
  expect(app.storage.entries.size).toBe(51);

  // Eight ids of 256 letters already make an index of 2,090 bytes, over the 2,048 allowed, so only
  // the last seven stay.
  for (const letter of 'abcdefghi') {
    app.savings.rememberQuotedSaving('u2', letter.repeat(256), saving);
  }
  expect(await restart(app).readQuotedSaving('u2', 'a'.repeat(256))).toBeNull();
});

test('how a route is named', () => {
  expect([null, 'kalshi'].map((routeVenue) => receiptRouteLabel({ routeVenue }))).toEqual([
    'Auto route',
    'Kalshi via Auto',
  ]);
});
