/*
 * Plays the guild bonus through the app in a browser: the whole way to the payout, leaving the
 * guild, a bonus that can't be read, and a phone that another account has used. The sandbox makes
 * people, deposits and faults behind the page's back, and a client signed in over the API trades
 * or joins there. After that a test presses Refresh or goes to another screen, and reads what the
 * app now says.
 */
import type { Page } from '@playwright/test';
import { liveControlOf } from '../sandbox/live/control';
import { signedIn } from '../sandbox/testClient';
import { button, expect, test } from './murn';

const ANN = 'ann@murn.test';
const BEN = 'ben@murn.test';
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });

test('the bonus leads from step to step, and tells the same on every screen', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 0 });
  await openSignedIn('/home', ANN);
  await button(page, /Join now$/).click();
  await expect(page.getByText('Pick your guild')).toBeVisible();
  await button(page, 'Join Base Rates').click();
  await expect(page.getByText('Next: deposit $10')).toBeVisible();

  await sandbox.receiveDeposit(ANN, 80);
  await button(page, 'Refresh').click();
  await expect(page.getByText('Next: make 3 trades')).toBeVisible();
  await expect(page.getByText('Spot #32 is yours', { exact: true })).toBeVisible();

  const ann = await signedIn(place.serverUrl, ANN);
  const market = await liveControlOf(place.serverUrl).example('yes/no');
  // The order names nothing but the quote, so the quote comes first. With six decimals 18000000 is
  // $18: one buy fits the figure of $10 to $19.99 looked for below, and three make $54, past the
  // $50 that the step asks for.
  const buy = async (turn: number) => {
    const asked = { conditionId: market.conditionId, outcomeIndex: 0, side: 'buy', venue: 'all' };
    const quote = await ann.call('POST', '/api/agg/quotes', {
      body: { ...asked, amountAtomic: '18000000' },
    });
    // A key of its own for each turn makes the three buys three orders, and not repeats of one.
    await ann.call('POST', '/api/agg/orders', {
      body: { quoteId: quote.body.quoteId },
      headers: { 'Idempotency-Key': `buy-${turn}` },
    });
  };
  await buy(1);
  await button(page, 'Refresh').click();
  const shown = { visible: true };
  const traded = page.getByText(/^1 of 3 trades · \$1\d(\.\d\d)? of \$50$/).filter(shown);
  // The progress stands at two visible places here. Its exact text is kept, so that the screen
  // behind Back can be held to the same figure.
  await expect(traded).toHaveCount(2);
  const figures = (await traded.first().textContent()) ?? '';
  await button(page, 'Back').filter(shown).click();
  await expect(page.getByText(figures).filter(shown)).toHaveCount(1);

  await buy(2);
  await buy(3);
  await tab(page, 'Community').click();
  await expect(page.getByText(/of 4 steps done\.$/)).toBeVisible();
  type Followed = { following: unknown[] };
  const followed = async () =>
    (await ann.call<Followed>('GET', `${ann.home}/following`)).body.following;
  // The list grows as left falls: 3 - 2 = 1 after the first follow, 3 - 0 = 3 after the last.
  // Waiting for the server each time keeps the next click from racing the follow before it.
  for (const left of [2, 1, 0]) {
    await button(page, /^Follow /)
      .first()
      .click();
    await expect.poll(async () => (await followed()).length).toBe(3 - left);
  }
  await expect(page.getByText('Your $10 is ready to claim.')).toBeVisible();
  await tab(page, 'Home').click();
  await expect(page.getByText('Your $10 is ready', { exact: true })).toBeVisible();
  await tab(page, 'Profile').click();
  await expect(page.getByText('in Cashback ✓')).toBeVisible();
});

test('whoever leaves their bonus guild is offered no deposit for it any more', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 0 });
  await openSignedIn('/home', ANN);
  const shown = { visible: true };
  await button(page, /Join now$/).click();
  await button(page, 'Join Base Rates').click();
  await expect(page.getByText('Next: deposit $10').filter(shown)).toBeVisible();
  await page.getByText('Base Rates', { exact: true }).filter(shown).first().click();
  await tab(page, 'Info').click();
  const claim = page.getByText(/^Deposit \$10 to claim/).filter(shown);
  await expect(claim.last()).toBeVisible();
  // The look at the join is over: no other will bring the news.
  const checks = { method: 'POST', path: '/api/campaigns/guild-bonus/check' };
  // With both checks made before the guild is left, a claim that vanishes afterwards does so
  // because of the leaving.
  await expect.poll(async () => (await sandbox.requests(checks)).length).toBe(2);
  await button(page, 'Leave guild').click();
  await expect(claim).toHaveCount(0);
  await page.goBack();
  await expect(button(page, 'Join Base Rates')).toBeVisible();
  await page.goBack();
  await expect(button(page, /Join now$/)).toBeVisible();
});

test('the page of a bonus that can’t be read closes', async ({ page, sandbox, openSignedIn }) => {
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 0 });
  await openSignedIn('/bonus-guilds', ANN);
  await button(page, 'Join Base Rates').click();
  await expect(page.getByText('Next: deposit $10')).toBeVisible();
  // Set once the bonus is on screen, so the fault meets a page that has already been read well.
  await sandbox.failNext({ path: '/api/campaigns/guild-bonus*', times: 'always', status: 503 });
  await button(page, 'Refresh').click();
  await expect(page.getByText('Predict NBA matches').first()).toBeVisible();
  // A count of 0 takes in hidden elements too: the bonus must be gone, not just covered.
  await expect(page.getByText(/bonus/)).toHaveCount(0);
});

test('a phone that another account has used can’t join', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  await sandbox.addPerson({ email: BEN, handle: 'ben', cashUsd: 50 });
  const headers = { 'X-Murn-Install-Id': 'phone-1' };
  const ben = await signedIn(place.serverUrl, BEN);
  // Ben joins and is checked under the install id phone-1, all before Ann's page opens. The header
  // goes with both calls, as it is what ties him to the phone.
  await ben.call('PUT', `${ben.home}/guilds/guild-base-rates`, { headers });
  await sandbox.receiveDeposit(BEN, 10);
  await ben.call('POST', '/api/campaigns/guild-bonus/check', { headers });

  // An init script runs before the page's own scripts, so the app finds Ben's install id at its
  // first start.
  await page.addInitScript(() => localStorage.setItem('murn.dev.installId', 'phone-1'));
  await openSignedIn('/guilds/join?id=guild-base-rates', ANN);
  await expect(
    page.getByText(
      'Another account on this phone is already in a bonus guild, so this one can’t join.',
    ),
  ).toBeVisible();
  await expect(button(page, 'Join')).toBeDisabled();
  await button(page, 'Cancel').click();
  await expect(page).toHaveURL(/\/home$/);
});
