/*
 * Leads a new user through the setup steps in their order: greeting, topics, people to follow,
 * funds, contacts, brokers and notifications. The first test goes the whole way and then asks the
 * server, through a client of its own, what was saved; the second shows that failed suggestions
 * and refused contacts can be had later. Device answers such as permissions and the push token are
 * put into local storage before the app starts.
 */
import { signedIn } from '../sandbox/testClient';
import { button, expect, pushRegistration, returnToPage, test } from './murn';

test('a newcomer is led from the greeting to Home', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  // An init script runs ahead of the page's own scripts on each load, so the app finds these
  // values when it first looks.
  await page.addInitScript(() => {
    localStorage.setItem('murn.dev.notifications', 'askable');
    localStorage.setItem('murn.dev.pushToken', 'ExponentPushToken[nora]');
  });
  await openSignedIn('/setup?name=Nora&avatar=whale', 'nora@murn.test');
  await expect(page.getByText('Hi Nora!')).toBeVisible();
  await expect(page.getByText('Lets personalize your account')).toBeVisible();
  await button(page, 'Get started').click();

  await expect(page.getByText('Pick topics to personalize your feed.')).toBeVisible();
  const topic = (name: string) => page.getByRole('checkbox', { name });
  await expect(topic('Sports')).toBeChecked();
  await topic('Tech').click();
  await topic('Sports').click();
  await topic('Crypto').click();
  // Sports starts out checked, is taken off and is picked again after Crypto. It moves to the end,
  // and the saved order is that of picking: Tech, kept as 'science', then crypto, then sports.
  await topic('Sports').click();
  await button(page, 'Continue').click();

  await expect(page.getByText('Suggested')).toBeVisible();
  // Fails one follow only. The button for mara must fall back to "Follow", while the next follow
  // succeeds, so the server lists deepvalue alone at the end.
  await sandbox.failNext({ method: 'PUT', path: '/api/users/*/following/*', status: 500 });
  await button(page, 'Follow mara').click();
  await expect(button(page, 'Follow mara')).toBeVisible();
  await button(page, 'Follow deepvalue').click();
  await expect(button(page, 'Following deepvalue')).toBeVisible();
  await button(page, 'Continue').click();

  await expect(page.getByText('Add Funds')).toBeVisible();
  await expect(page.getByText('Network')).toBeVisible();
  await button(page, 'Skip').click();

  await expect(page.getByText('Invite your friends!')).toBeVisible();
  await button(page, 'Sync contacts').click();
  await expect(button(page, 'Invite Ada Moss')).toBeVisible();
  await button(page, 'Continue').click();

  await expect(page.getByText('See your brokers')).toBeVisible();
  await button(page, 'Continue').click();
  // Watching starts before the press, since the registration may be over by the time Home has
  // opened; it is awaited only after that.
  const registered = pushRegistration(page);
  await button(page, 'Turn on notifications').click();
  await expect(page).toHaveURL(/\/home$/);
  await registered;

  const nora = await signedIn(place.serverUrl, 'nora@murn.test');
  const me = await nora.call('GET', `/api/users/${nora.userId}/profile`);
  expect(me.body).toMatchObject({ topics: ['science', 'crypto', 'sports'] });
  const { body } = await nora.call('GET', `/api/users/${nora.userId}/following`);
  expect(body).toMatchObject({ following: [{ handle: 'deepvalue' }] });
});

test('suggestions and contacts that can not be had now can be had later', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await page.addInitScript(() => localStorage.setItem('murn.dev.contacts', 'denied'));
  const path = '/api/users/*/suggested-follows*';
  // Without end, so the page cannot recover by retrying before the faults are cleared.
  await sandbox.failNext({ path, status: 429, times: 'always' });
  await openSignedIn('/setup', 'nora@murn.test');
  await button(page, 'Get started').click();
  await button(page, 'Skip').click();
  await expect(page.getByText('Couldn’t load suggestions')).toBeVisible();
  await sandbox.clearFaults();
  await button(page, 'Try again').click();
  await expect(button(page, 'Follow mara')).toBeVisible();
  await button(page, 'Skip').click();
  await expect(page.getByText('Network')).toBeVisible();
  await button(page, 'Skip').click();

  await button(page, 'Sync contacts').click();
  await expect(button(page, 'Open Settings')).toBeVisible();
  // Stands for a permission granted outside the app, which the page notices on return. A reload
  // would not do here, as the init script would write 'denied' again.
  await page.evaluate(() => localStorage.removeItem('murn.dev.contacts'));
  await returnToPage(page);
  await button(page, 'Sync contacts').click();
  await expect(button(page, 'Invite Ada Moss')).toBeVisible();
});
