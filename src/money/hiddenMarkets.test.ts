/*
 * Checks which outcome lists, labels and markets the hiding rules take in, mostly through tables
 * of an expected boolean and an input. The last test builds one hiding object per platform, so its
 * result does not depend on the device the app info describes.
 */
import {
  createMarketHiding,
  hasUniqueMarketOutcomeIds,
  isHiddenLabel,
  isHiddenMarket,
  normalizeMarketOutcomeLabels,
} from './hiddenMarkets';

// 'Yes' and 'yes' fall together once lower-cased: 1 distinct id against 2 outcomes gives false. An
// empty list compares 0 with 0 and passes.
test.each<[boolean, unknown]>([
  [true, []],
  [true, [{ id: 'a' }, { id: 'b' }]],
  [false, [{ id: 'Yes' }, { id: 'yes' }]],
  [false, [{ id: ' Yes' }]],
  [false, [{ id: '' }]],
  [false, [null]],
  [false, { id: 'a' }],
])('outcome ids are usable: %s for %j', (usable, outcomes) =>
  expect(hasUniqueMarketOutcomeIds(outcomes)).toBe(usable),
);

test('an outcome without a name gets a dash', () => {
  const named = [{ name: 'Yes' }];
  // toBe asks for the very same array, so a list with nothing to repair must not be copied.
  expect(normalizeMarketOutcomeLabels(named)).toBe(named);
  const unnamed = JSON.parse('[{"name":7}]');
  expect(normalizeMarketOutcomeLabels(unnamed)).toEqual([{ name: '—' }]);
});

// 'Rates up or down?' names no coin and stays visible. A tags value that is a string instead of a
// list is ignored, even when it reads 'war'.
test.each<[boolean, object]>([
  [true, { question: 'Bitcoin Up or Down - 3PM' }],
  [false, { question: 'Rates up or down?' }],
  [true, { slug: 'btc-updown-15m-1760000000' }],
  [true, { tags: ['Up or Down', 'Crypto'] }],
  [true, { question: 'Will Russia strike Kyiv in May?' }],
  [true, { event: { title: 'Next pandemic' } }],
  [true, { category: 'Politics · Gaza' }],
  [false, { question: 'Will Star Wars win an award?' }],
  [false, { question: 'Will the trade war with China end?' }],
  [false, { question: 'Will the Lakers win?', category: null, tags: 'war' }],
])('hidden on iPhone: %s for %j', (hidden, market) => expect(isHiddenMarket(market)).toBe(hidden));

test('only an iPhone hides, and it remembers what it hid', () => {
  const markets = [{ conditionId: '0xA', category: 'War' }, { conditionId: '0xB' }];
  const android = createMarketHiding({ platform: 'android' });
  expect(android.hideOnIos(markets)).toBe(markets);
  expect(android.isHiddenCondition('0xa')).toBe(false);
  const iphone = createMarketHiding({ platform: 'ios' });
  expect(iphone.hideOnIos(markets)).toEqual([markets[1]]);
  // The id came in as '0xA' and is asked for as '0xa': letter case must not matter.
  expect(iphone.isHiddenCondition('0xa')).toBe(true);
  expect(['ukraine-war', 'btc-updown', 'Sports'].map(isHiddenLabel)).toEqual([true, true, false]);
});
