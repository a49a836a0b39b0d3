import type { Page } from '@playwright/test';
import { signedIn } from '../sandbox/testClient';
import { expect, test } from './murn';

test.use({
  viewport: { width: 390, height: 844 },
  permissions: ['clipboard-read', 'clipboard-write'],
});

const LIKES = { method: 'PUT', path: '/api/users/*/likes/*' };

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
  const reads = (likes: number) => heart.getByText(String(likes), { exact: true }).first();

  await sandbox.failNext({ ...LIKES, status: 500, waitMs: 'until released' });
  await heart.click();
  await expect(reads(before + 1)).toBeVisible();
  await sandbox.releaseCalls();
  await expect(
    page
      .getByText('Could not update your like. Please try again.')
      .filter({ visible: true })
      .first(),
  ).toBeVisible();
  await expect(heart).toHaveAccessibleName('Like post');
  await expect(reads(before)).toBeVisible();

  await heart.click();
  await expect(heart).toHaveAccessibleName('Unlike post');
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
  await expect(follow).toHaveCount(0);

  await page.getByRole('tab', { name: 'Following' }).click();
  await expect(page.getByRole('button', { name: "Open mara's profile" }).first()).toBeInViewport();
  const { call, home } = await signedIn(place.serverUrl, 'ann@murn.test');
  const { following } = (await call<{ following: unknown[] }>('GET', `${home}/following`)).body;
  expect(following).toHaveLength(1);

  await page.getByRole('tab', { name: 'Discover' }).click();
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
  await page.getByRole('button', { name: 'Join', exact: true }).click();
  await expect(page.getByText('Make a trade this week to get ranked.')).toBeVisible();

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
