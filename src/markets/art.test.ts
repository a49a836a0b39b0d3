/*
 * Checks how categories, titles, seeds and widths are mapped to pictures and text sizes. The first
 * table runs one category and title through several lookups at once, which shows where the hero
 * balloon and the embed art differ on purpose.
 */
import { defaultAvatar } from '../ui/defaultAvatar';
import { murnAssets } from '../ui/murnAssets';
import { activityThemeFor } from './activityTheme';
import { marketArtworkFor, marketHeroBalloon } from './artwork';
import { marketArtworkCategory } from './categories';
import { coinNamedIn, fiveMinuteTheme } from './coins';
import { positionTextCap } from './textFit';

// Columns are category, title, kind, hero balloon and embed art. The "constructor" row makes sure
// that a name every object inherits isn't taken for a category.
test.each<[string | null, string, string, keyof typeof murnAssets, keyof typeof murnAssets | null]>(
  [
    ['Sports · NFL', 'Who wins?', 'sports', 'objFootball', 'objFootball'],
    ['Basketball', 'Who wins?', 'sports', 'inCatSports', 'objFootball'],
    ['Tennis', 'Who wins?', 'sports', 'objTrophy', 'objFootball'],
    ['Business', 'Will Solana reach $300?', 'crypto', 'mThumbSol', 'mThumbSol'],
    ['Crypto', 'BTC-USD above $100k?', 'crypto', 'mThumbBtc', 'seBrowseVolume'],
    ['Finance', 'Rate cut?', 'crypto', 'pnlMurn', 'seBrowseVolume'],
    ['Crypto', 'A new coin?', 'crypto', 'mThumbBtc', 'seBrowseVolume'],
    ['Pop Culture > Music', '', 'culture', 'objHollywood', 'marketCulture'],
    ['artificial-intelligence', '', 'technology', 'seBrowseNewest', null],
    ['constructor', '', 'unknown', 'pnlMurn', null],
    [null, '', 'unknown', 'pnlMurn', null],
  ],
)('%s, "%s" looks like %s', (category, title, kind, hero, embed) => {
  expect(marketArtworkCategory(category)).toBe(kind);
  expect(marketHeroBalloon(category, title)).toBe(murnAssets[hero]);
  // A null in the last column stays null through the &&, so that row expects a theme without art.
  expect(activityThemeFor(category, title).art).toBe(embed && murnAssets[embed]);
  expect(marketArtworkFor(category).source).toBeTruthy();
});

// An underscore joins BTC_USD into one word, while BTC-USD in the table above does name the coin.
test('only whole words and exact symbols name a coin', () => {
  expect(['$ETH up?', 'Ripple or BTC', 'bitcoins', 'BTC_USD', 'solar'].map(coinNamedIn)).toEqual([
    'ETH',
    'XRP',
    undefined,
    undefined,
    undefined,
  ]);
  expect(fiveMinuteTheme('BTC')?.name).toBe('Bitcoin');
  expect(fiveMinuteTheme('btc')).toBeNull();
});

// Surrounding spaces don't count, and a blank seed still gets a picture.
test('a seed picks one avatar, however it is written', () => {
  expect(defaultAvatar(' ABC ')).toBe(murnAssets.avatarPkClover);
  expect(defaultAvatar('  ')).toBe(murnAssets.avatarPkStar);
});

test.each([
  [280, 1],
  [320, 1.159],
  [340, 1.282],
  [360, 1.353],
])('at %i points wide position texts grow up to %p times', (width, cap) =>
  expect(positionTextCap(width)).toBe(cap),
);
