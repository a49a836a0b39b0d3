/*
 * Checks that the inbox recovers when its page comes back to the foreground, once after the
 * notification permission changed and once after a failed load.
 */
import { expect, pushRegistration, returnToPage, test } from './murn';

test('notifications that are off can be turned on from the inbox', async ({
  page,
  openSignedIn,
}) => {
  // This runs again on each load of the page, so a reload would set the permission back to
  // refused; the later change is therefore made in the open page.
  await page.addInitScript(() => {
    localStorage.setItem('murn.dev.notifications', 'refused');
    localStorage.setItem('murn.dev.pushToken', 'ExponentPushToken[demo]');
  });
  await openSignedIn('/notifications');
  await expect(page.getByText('Notifications are off')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Open Settings' })).toBeVisible();

  await page.evaluate(() => localStorage.setItem('murn.dev.notifications', 'askable'));
  await returnToPage(page);
  // Listening starts before the click, since an answer that came earlier would be missed.
  const registered = pushRegistration(page);
  await page.getByRole('button', { name: 'Turn on notifications' }).click();
  await expect(page.getByText('Notifications are off')).toBeHidden();
  await registered;
});

test('an inbox that failed is there again when somebody comes back to the app', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const inbox = { path: '/api/users/*/notifications' };
  await sandbox.failNext({ ...inbox, status: 403 });
  await openSignedIn('/notifications');
  const failure = page.getByText('Could not load notifications');
  await expect(failure).toBeVisible();
  await returnToPage(page);
  await expect(failure).toBeHidden();
  expect((await sandbox.requests(inbox)).map(({ status }) => status)).toEqual([403, 200]);
});
