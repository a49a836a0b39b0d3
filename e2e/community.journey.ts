/*
 * Uses the social side of the app on a page the size of a phone: likes, follows, the leaderboard,
 * and the choice between a public and a private profile. Calls are held, refused, or carried out
 * and then reported as failed, to see what the screen claims in the meantime. What was really kept
 * is told afterwards by a reload, by the list of requests, or by reading the API with a client of
 * the test's own.
 */
import type { Page } from '@playwright/test';
import { signedIn } from '../sandbox/testClient';
import { expect, test } from './murn';

// The test that copies a link reads the clipboard back, which the browser allows with these
// permissions.
test.use({
  viewport: { width: 390, height: 844 },
  permissions: ['clipboard-read', 'clipboard-write'],
});

const JOINING = { method: 'PUT', path: '/api/leaderboard/membership' };
const LIKES = { method: 'PUT', path: '/api/users/*/likes/*' };

/**
 * Matches both names, because a like turns “Like post” into “Unlike post” and the same locator has
 * to find the button before and after.
 */
const firstHeart = (page: Page) => page.getByRole('button', { name: /^(Unl|L)ike post$/ }).first();

test('a like answers at once, goes back when it is refused, and stays when it is taken', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/community?tab=following');
  const heart = firstHeart(page);
  await expect(heart).toHaveAccessibleName('Like post');
  const before = Number(await heart.getByText(/^\d+$/).first().innerText());
  // exact keeps a count such as 3 from matching 13.
  const reads = (likes: number) => heart.getByText(String(likes), { exact: true }).first();

  // The refusal is held back at first, so the raised count can be seen while no answer has come.
  await sandbox.failNext({ ...LIKES, status: 500, waitMs: 'until released' });
  await heart.click();
  await expect(reads(before + 1)).toBeVisible();
  await sandbox.releaseCalls();
  await expect(
    page
      .getByText('Could not update your like. Please try again.')
      .filter({ visible: true })
      .first(),
  ).toBeInViewport();
  await expect(heart).toHaveAccessibleName('Like post');
  await expect(reads(before)).toBeVisible();

  await heart.click();
  await expect(heart).toHaveAccessibleName('Unlike post');
  // The refused like comes first and the accepted one second. Reloading before the 200 is there
  // could show the count from before the like.
  await expect
    .poll(async () => (await sandbox.requests(LIKES)).map(({ status }) => status))
    .toEqual([500, 200]);
  await page.reload();
  await expect(heart).toHaveAccessibleName('Unlike post');
  await expect(reads(before + 1)).toBeVisible();

  await page.getByRole('button', { name: 'Copy post link' }).first().click();
  await expect(page.getByRole('heading', { name: 'Link copied' })).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(/^murn:\/\/post\/\S+$/);
});

test('somebody new finds traders, follows one, and sees what they do', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: 'ann@murn.test', handle: 'ann', cashUsd: 50 });
  await openSignedIn('/community', 'ann@murn.test');
  const follow = page.getByRole('button', { name: 'Follow mara' });
  await follow.first().click();
  // The trader can be offered at more than one place, and a single click has to clear the button
  // from them all.
  await expect(follow).toHaveCount(0);

  await page.getByRole('tab', { name: 'Following' }).click();
  await expect(page.getByRole('button', { name: "Open mara's profile" }).first()).toBeInViewport();
  const { call, home } = await signedIn(place.serverUrl, 'ann@murn.test');
  const { following } = (await call<{ following: unknown[] }>('GET', `${home}/following`)).body;
  // Read from the server, since the screen alone could show a follow that was never stored.
  expect(following).toHaveLength(1);

  await page.getByRole('tab', { name: 'Discover' }).click();
  // Part of a handle has to be enough: deepv finds deepvalue.
  await page.getByPlaceholder('Search posts, traders, markets...').fill('deepv');
  await page.getByRole('button', { name: "Open deepvalue's profile" }).first().click();
  await expect(page).toHaveURL(/\/u\/deepvalue$/);
});

test('the leaderboard ranks traders and guilds over the time that is chosen', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: 'ann@murn.test', handle: 'ann', cashUsd: 50 });
  await openSignedIn('/community?tab=leaderboard', 'ann@murn.test');
  const note = page.getByText('Ranked by realized profit before fees.');
  await expect(note).toBeAttached();
  // The week's ranking is held while Ann joins. The news of her joining has to show without it,
  // and the answer that comes late must still lead to the text for a member without trades.
  await sandbox.failNext({ path: '/api/leaderboard?window=7d*', waitMs: 'until released' });
  await page.getByRole('button', { name: 'Join', exact: true }).click();
  // Before the first call is recorded at(-1) gives undefined, and the question mark lets the poll
  // go on instead of throwing.
  await expect.poll(async () => (await sandbox.requests(JOINING)).at(-1)?.status).toBe(200);
  await expect(page.getByText("You're on the leaderboard")).toBeVisible();
  await sandbox.releaseCalls();
  await expect(page.getByText('Make a trade this week to get ranked.')).toBeVisible();

  // The fault hits one read, so “Retry” gets the ranking.
  await sandbox.failNext({ path: '/api/leaderboard?window=lifetime*', status: 500 });
  await page.getByRole('tab', { name: 'All time' }).click();
  await expect(page.getByText('Could not load rankings.')).toBeVisible();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('Make a trade to get ranked.')).toBeVisible();
  await expect(note).toBeAttached();

  await page.getByRole('tab', { name: 'Guilds' }).first().click();
  await page.getByText('Best by: PnL').click();
  await page.getByText('Best by: Volume').click();
  await expect(page.getByText(/^\d+\.\d%$/).first()).toBeVisible();
});

test('a tab that opened without a connection reads by itself once that is back', async ({
  page,
  openSignedIn,
}) => {
  // Starts on another tab while there is a connection, so the app itself is loaded and the feed is
  // what fails to be read.
  await openSignedIn('/profile');
  await expect(page.getByText('Your referral code')).toBeVisible();
  await page.context().setOffline(true);
  await page.getByRole('tab', { name: 'Community' }).click();
  await expect(page.getByText('Could not load the public feed.')).toBeVisible();
  // A spell that counts as a lost connection.
  await page.waitForTimeout(3_500);
  await page.context().setOffline(false);
  await expect(firstHeart(page)).toBeVisible();
  await expect(page.getByText(/^Could not load/)).toHaveCount(0);
});

test('the offer to be seen goes with the profile that is public by now', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: 'ann@murn.test', handle: 'ann', cashUsd: 50 });
  const { call, home } = await signedIn(place.serverUrl, 'ann@murn.test');
  // Made private before the page opens, so that there is an offer to make.
  await call('PUT', `${home}/profile`, { body: { publicVisibility: false } });
  await openSignedIn('/community', 'ann@murn.test');
  const offer = page.getByText('Show your trades on Community?');
  await expect(offer).toBeVisible();

  await page.getByRole('tab', { name: 'Profile' }).click();
  await page.getByText('Account settings').click();
  await page.getByRole('switch', { name: 'Public profile' }).click();
  // Waits for the new text before going back, as leaving sooner could get ahead of the change.
  await expect(page.getByText('Anyone on Murn can find you')).toBeVisible();
  await page.goBack();
  await page.getByRole('tab', { name: 'Community' }).click();
  // Once the feed is drawn, a count of 0 means that the offer is gone, and not that the page is
  // still empty.
  await expect(firstHeart(page)).toBeVisible();
  await expect(offer).toHaveCount(0);
});

test('whoever keeps private is so, though word of an earlier change was lost', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: 'ann@murn.test', handle: 'ann', cashUsd: 50 });
  const { call, home } = await signedIn(place.serverUrl, 'ann@murn.test');
  await call('PUT', `${home}/profile`, { body: { publicVisibility: false } });
  await openSignedIn('/community', 'ann@murn.test');
  // Set after the test's own PUT, which would otherwise use the fault up. The server stores the
  // change to public and still answers 500, so it holds “public” while the app has been told of a
  // failure.
  await sandbox.failNext({
    method: 'PUT',
    path: '/api/users/*/profile',
    status: 500,
    afterWork: true,
  });
  await page.getByRole('button', { name: 'Show my trades' }).click();
  await expect(page.getByText('Could not make your profile public. Try again.')).toBeVisible();
  // An app that went by its own picture would take the profile for private already and send
  // nothing. For the server to end at false, this press has to make a real call.
  await page.getByRole('button', { name: 'Keep private' }).click();
  await expect(page.getByText('Show your trades on Community?')).toHaveCount(0);
  const { body } = await call<{ publicVisibility: boolean }>('GET', `${home}/profile`);
  expect(body.publicVisibility).toBe(false);
});
