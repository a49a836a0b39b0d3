/*
 * Checks the words and choices of the bonus models without drawing anything. Test views come from
 * testBonusView, with the viewer or steps replaced to reach a given case. In the default view,
 * guild 'a' has 3 of 50 spots left and 'b' has none, which the expected texts below rely on.
 */
import { bonusProgress } from '../../people/guildBonus/bonusProgress';
import { testBonusView, testGuild } from '../../people/guildBonus/testBonus';
import { bonusGuildCard, bonusJoinLine } from './bonusOfGuild';
import { bonusNextStep, bonusPage } from './bonusPage';
import { bonusTracker } from './bonusTracker';

/**
 * Spot 4 in guild 'a', reused by `holder` and by the states built on it.
 */
const spot = { guildId: 'a', number: 4, claimedAt: null };
const holder = { state: 'spot_claimed', inBonusGuildIds: ['a'], spot };
/**
 * A member of the full guild 'b' who has no spot.
 */
const missed = { state: 'guild_full_no_spot', inBonusGuildIds: ['b'] };

test('the page offers guilds with spots, and greys out the others', () => {
  // Only 'a' has a member count, so the row for 'b' also covers the case where the count is
  // missing.
  const page = bonusPage(testBonusView(), new Map([['a', 1250]]));
  expect(page).toMatchObject({ layout: 'pick', heroFoot: '3 spots left · ' });
  expect(page?.open[0]).toMatchObject({
    meta: '1.3k members · 3 of 50 spots left',
    taken: 0.94,
    button: 'join',
  });
  expect(page?.full[0]).toMatchObject({ meta: 'Full · all 50 spots taken', button: 'view' });
  // The same full guild offers 'view' to an outsider and 'full' to its member.
  expect(bonusPage(testBonusView({ viewer: missed }))).toMatchObject({
    layout: 'full',
    note: { title: 'B filled up' },
    full: [{ button: 'full' }],
  });
  expect(bonusPage(testBonusView({ viewer: holder }))?.layout).toBe('next');
});

test('each guild says what the bonus means there', () => {
  const cards = (viewer: object, key: string, joined = false) =>
    bonusGuildCard(testBonusView({ viewer }), key, joined);
  // Found by slug, while the viewer data uses ids.
  expect(cards({}, 'a_slug')).toEqual({ kind: 'promo', spotsLeft: 3 });
  expect(cards({}, 'b')).toMatchObject({ notice: { title: 'B’s bonus is full' } });
  expect(cards({}, 'unknown')).toBeNull();
  // The same guild as the promo above. The `joined` argument alone turns the card off.
  expect(cards({}, 'a', true)).toBeNull();
  expect(cards(holder, 'a')).toEqual({ kind: 'tracker' });
  expect(cards(holder, 'b')).toMatchObject({ notice: { title: 'One bonus per person' } });
  expect(cards({ ...holder, state: 'credited' }, 'a')).toEqual({ kind: 'ready' });
  expect(cards(missed, 'b')).toMatchObject({ notice: { art: 'shield', opensList: true } });
  // One spot left checks the singular, "1 spot".
  expect(bonusJoinLine(testBonusView({ guilds: [testGuild('a', 1)] }), 'a')).toEqual({
    kind: 'line',
    text: 'Join and deposit $10 to claim 1 of 1 spot left. Then make 3 trades and follow 3 people.',
  });
});

test('the tracker leads to the next step on the guild’s page, and elsewhere to the guilds', () => {
  // Runs progress through both models, so that the tracker and the next step are checked against
  // the same data. The throw also narrows the type, since progress can be null. `fresh` is passed
  // as true each time.
  const trackerOf = (viewer: object, variant: 'guild' | 'page', steps?: object) => {
    const progress = bonusProgress(testBonusView({ viewer, steps }));
    if (!progress) throw new Error('The bonus is hidden.');
    return { ...bonusTracker(progress, variant, true), next: bonusNextStep(progress) };
  };
  expect(trackerOf({}, 'page').rows[0]).toMatchObject({ action: 'pick', state: 'now' });
  // With the buys done, a spot holder has joined, deposited and traded, which gives 3 of 4 and
  // leaves following as the next step.
  const traded = { buys: { count: 3, atomic: '50000000', done: true } };
  const { head, rows, next } = trackerOf(holder, 'guild', traded);
  expect(head).toBe('Spot #4 · 3 of 4 done');
  expect(rows.map(({ state }) => state)).toEqual(['done', 'done', 'done', 'now']);
  expect(rows[1]).toMatchObject({ title: 'Spot #4 is yours', fresh: true });
  // Nobody is followed yet, but the dots are 0 and not missing because this is the next step.
  expect(rows[3]).toMatchObject({ action: 'traders', actionDark: true, dots: 0 });
  expect(next).toMatchObject({
    label: 'Next: follow 3 traders',
    guild: { line: 'Your guild · Spot #4' },
  });
});
