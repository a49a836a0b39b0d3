import { join } from 'node:path';
import type { Page, Response } from '@playwright/test';
import { liveControlOf } from '../sandbox/live/control';
import { signedIn } from '../sandbox/testClient';
import { button, expect, pushRegistration, test } from './murn';
import { swipe } from './trade';

const PHOTO = join(__dirname, '..', 'assets', 'murn', 'tile2-sports.jpg');
const ANN = 'ann@murn.test';
const HELD = { waitMs: 'until released' } as const;

const answerTo = (method: string, path: RegExp) => (reply: Response) =>
  reply.request().method() === method && path.test(new URL(reply.url()).pathname);

/** Lets the page get notifications; the answer opens one over whatever is shown. */
async function notified(page: Page) {
  const session = pushRegistration(page).then(
    (reply) => /sessions\/([^/]+)/.exec(reply.url())?.[1],
  );
  await page.addInitScript(() =>
    localStorage.setItem('murn.dev.pushToken', 'ExponentPushToken[demo]'),
  );
  return async () => {
    await page.evaluate(
      (pushSessionId) => {
        const content = { data: { notificationId: '7', pushSessionId } };
        Reflect.get(
          globalThis,
          'murnDevTap',
        )({
          actionIdentifier: 'expo.modules.notifications.actions.DEFAULT',
          notification: { request: { identifier: crypto.randomUUID(), content } },
        });
      },
      await session,
    );
    await expect(page).toHaveURL(/\/notifications$/);
  };
}

test('a story that is up, or gone, while a notification is read leads on when its maker is back', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const openNotification = await notified(page);
  // Nobody else has a story, so that the viewer's is the last one.
  const { userId } = await signedIn(place.serverUrl);
  await page.route('**/api/stories/feed', async (route) => {
    const response = await route.fetch();
    const { authors }: { authors: { userId: string }[] } = await response.json();
    const json = { authors: authors.filter((author) => author.userId === userId) };
    await route.fulfill({ response, json });
  });
  await page.clock.install();
  await openSignedIn('/community');
  await button(page, 'Add a story').click();
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Choose a photo').click();
  await (await chooser).setFiles(PHOTO);
  await sandbox.failNext({ method: 'POST', path: '/api/users/*/stories', ...HELD });
  const posted = page.waitForResponse(answerTo('POST', /\/stories$/));
  await button(page, 'Share story').click();
  await expect(page.getByText('Sharing…')).toBeVisible();
  await openNotification();
  await sandbox.releaseCalls();
  await (await posted).finished();
  await page.clock.runFor(2_000);
  await expect(page).toHaveURL(/\/notifications$/);
  await page.goBack();
  await expect(page.getByText('It’s up!')).toBeVisible();
  await expect(page).toHaveURL(/\/community$/);

  await sandbox.clearFaults();
  await sandbox.failNext({ method: 'DELETE', path: '/api/users/*/stories/*', ...HELD });
  const deleted = page.waitForResponse(answerTo('DELETE', /\/stories\//));
  await button(page, 'View your story').click();
  await button(page, 'Pause').click();
  await button(page, 'Delete story').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await openNotification();
  await sandbox.releaseCalls();
  await (await deleted).finished();
  await page.clock.runFor(2_000);
  await expect(page).toHaveURL(/\/notifications$/);
  await page.goBack();
  await expect(page).toHaveURL(/\/community$/);
  await expect(button(page, 'View your story')).toHaveCount(0);
});

test('a save that ends late closes no other sheet, and one that failed is told', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/profile');
  const saving = { method: 'PUT', path: '/api/users/*/profile' };
  const save = async (name: string) => {
    await button(page, 'Edit profile').click();
    await page.getByLabel('Name', { exact: true }).fill(name);
    await button(page, 'Save').click();
    await expect(button(page, 'Saving…')).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(page.getByRole('dialog')).toHaveCount(0);
  };
  await sandbox.failNext({ ...saving, ...HELD });
  await save('Slow Hand');
  await button(page, 'Edit profile').click();
  await page.getByLabel('Bio').fill('Half a thought');
  await sandbox.releaseCalls();
  await expect(page.getByText('Slow Hand')).toBeAttached();
  await expect(page.getByLabel('Bio')).toHaveValue('Half a thought');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await sandbox.clearFaults();
  const recoding = { method: 'PUT', path: '/api/users/*/referral-code' };
  await sandbox.failNext({ ...recoding, status: 409, code: 'REFERRAL_CODE_TAKEN', ...HELD });
  await button(page, 'Change your code').click();
  await page.getByLabel('Referral code').fill('HALFWAY');
  await button(page, 'Save').click();
  await expect(button(page, 'Saving…')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await sandbox.releaseCalls();
  await expect(page.getByText('That code is taken. Try another.')).toBeVisible();

  await sandbox.clearFaults();
  await sandbox.failNext({ ...saving, status: 500, ...HELD });
  await save('Lost Name');
  await sandbox.releaseCalls();
  const failure = page.getByText(/^Your profile wasn’t saved/);
  await expect(failure).toBeVisible();
  await button(page, 'Edit profile').click();
  await expect(failure).toHaveCount(0);
});

test('a sign-in whose answers take long goes on when they have come', async ({ page, sandbox }) => {
  await page.clock.install();
  // The phone's sign-in service sets itself no limit.
  await page.addInitScript(() => {
    AbortSignal.timeout = () => new AbortController().signal;
  });
  await page.goto('/');
  await page.clock.runFor(3_000);
  await button(page, 'Continue with email').click();
  const email = page.getByLabel('Email', { exact: true });
  await email.fill('demo@murn.test');
  await sandbox.failNext({ path: '/sandbox-sign-in/code/send', ...HELD });
  await button(page, 'Send code').click();
  await page.clock.runFor(21_000);
  await email.press('End');
  await email.press('x');
  await expect(email).toHaveValue('demo@murn.test');
  await sandbox.releaseCalls();
  await sandbox.clearFaults();
  await button(page, 'Send code').click();
  await expect(page.getByText('Enter the code we emailed you')).toBeVisible();

  await sandbox.failNext({ path: '/sandbox-sign-in/code/verify', ...HELD });
  await page.keyboard.type('424242');
  await page.clock.runFor(21_000);
  await sandbox.releaseCalls();
  await page.clock.resume();
  await expect(page).toHaveURL(/\/home$/);
});

test('a join and a founding that ended behind another screen lead on from their own', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  const openNotification = await notified(page);
  await openSignedIn('/guilds/join?id=guild-night-shift', ANN);
  await sandbox.failNext({ method: 'PUT', path: '/api/users/*/guilds/*', ...HELD });
  const joined = page.waitForResponse(answerTo('PUT', /\/guilds\/guild-night-shift$/));
  await button(page, 'Join').click();
  await expect(button(page, 'Joining…')).toBeVisible();
  await openNotification();
  await sandbox.releaseCalls();
  await (await joined).finished();
  await page.goBack();
  await expect(page).toHaveURL(/\/guilds\/guild-night-shift$/);
  await expect(page.getByPlaceholder('Your message ...')).toBeVisible();

  await sandbox.clearFaults();
  await page.goto('/guilds/create');
  await page.getByPlaceholder('Guild name').fill('Early Birds');
  await sandbox.failNext({ method: 'POST', path: '/api/guilds', status: 500, ...HELD });
  const refused = page.waitForResponse(answerTo('POST', /\/api\/guilds$/));
  await button(page, 'Create guild').click();
  await expect(button(page, 'Saving…')).toBeVisible();
  await openNotification();
  await sandbox.releaseCalls();
  await (await refused).finished();
  await page.goBack();
  await expect(page.getByText('Could not save. Try again.')).toBeVisible();
  await button(page, 'Create guild').click();
  await expect(page).toHaveURL(/\/guilds\/(?!create)[^/]+$/);
});

test('an owner who can’t leave yet is told at once, and a guild shows that it is being deleted', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const members = { method: 'GET', path: '/api/guilds/*/members' };
  await sandbox.failNext({ ...members, status: 500, ...HELD });
  await openSignedIn('/guilds/guild-otter-club');
  await page.getByRole('tab', { name: 'Info' }).click();
  const leave = button(page, 'Transfer and leave guild');
  await leave.click();
  await sandbox.releaseCalls();
  await expect(page.getByText(/^The member list didn’t load/)).toBeVisible();
  await page.getByRole('tab', { name: 'Members' }).click();
  await expect(button(page, /^Manage /).first()).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await page.getByRole('tab', { name: 'Info' }).click();
  await leave.click();
  await button(page, 'Delete the guild instead').click();
  await sandbox.clearFaults();
  await sandbox.failNext({ method: 'DELETE', path: '/api/guilds/*', ...HELD });
  await button(page, 'Delete').click();
  await expect(button(page, 'Deleting…')).toBeDisabled();
  await sandbox.releaseCalls();
  await expect(page).toHaveURL(/\/community/);
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a trade that goes through behind a notification is not offered once more', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  const openNotification = await notified(page);
  await openSignedIn(`/market/${conditionId}`, ANN);
  const orders = { method: 'POST', path: '/api/agg/orders' };
  const buy = async () => {
    await page
      .getByRole('button', { name: /^Buy Yes/ })
      .first()
      .click();
    await page.getByRole('textbox', { name: 'Amount' }).fill('10');
    await swipe(page, 'Review venues');
    await expect(button(page, 'Confirm trade')).toHaveText('Confirm');
    await button(page, 'Confirm trade').click();
    await expect(page.getByText('Placing trade')).toBeVisible();
    await openNotification();
  };

  await sandbox.failNext({ ...orders, ...HELD, afterWork: true });
  const bought = page.waitForResponse(answerTo('POST', /\/agg\/orders$/));
  await buy();
  await sandbox.releaseCalls();
  await (await bought).finished();
  await expect(page).toHaveURL(/\/notifications$/);
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Trade filled' })).toBeVisible();
  expect(await sandbox.requests(orders)).toHaveLength(1);
});

test('a notification opens from the deposit page, and the next one reads the inbox anew', async ({
  page,
  openSignedIn,
}) => {
  const openNotification = await notified(page);
  await openSignedIn('/setup?view=funds', ANN);
  for (let tap = 0; tap < 2; tap += 1) {
    const read = page.waitForResponse(answerTo('GET', /\/notifications$/));
    await openNotification();
    expect((await read).ok()).toBe(true);
  }
});

test('a sheet makes way for a notification, and keeps what was typed', async ({
  page,
  openSignedIn,
}) => {
  const openNotification = await notified(page);
  await openSignedIn('/profile');
  await button(page, 'Edit profile').click();
  await page.getByLabel('Bio').fill('Half a thought');
  await openNotification();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.goBack();
  await expect(page.getByLabel('Bio')).toHaveValue('Half a thought');
});

test('a report makes way for a notification, and keeps its words', async ({
  page,
  openSignedIn,
}) => {
  const openNotification = await notified(page);
  await openSignedIn('/activity');
  await button(page, 'Safety options for post').first().click();
  await button(page, 'Report post').click();
  await page.getByLabel('Reason for report').fill('Half a thought');
  await openNotification();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await page.goBack();
  await expect(page.getByLabel('Reason for report')).toHaveValue('Half a thought');
});
