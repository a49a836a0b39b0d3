/*
 * Takes users through signing in and out: by e-mail code or by a provider, on to a username and a
 * face for newcomers, and back to the ways in when a session ends. Two helpers do the e-mail part,
 * and the tests add faults around them to check what can be tried again and what the next user may
 * see. Faults without a limit stay until they are cleared, and held calls wait until they are
 * released, so a state in between can be looked at in peace. What was saved is read from the
 * sandbox's record of requests.
 */
import type { Page } from '@playwright/test';
import { balance, button, expect, pushRegistration, returnToPage, test } from './murn';

/**
 * Stops once the code is asked for and expects nothing of the answer, so it also serves the test
 * in which sending fails.
 */
async function askForCode(page: Page, email: string) {
  await button(page, 'Continue with email').click();
  await expect(page.getByText('What’s your email?')).toBeVisible();
  await page.getByLabel('Email', { exact: true }).fill(email);
  await button(page, 'Send code').click();
}

/**
 * Types the code without choosing a field, so it relies on the code field having the focus by
 * itself. The sandbox takes 424242; another test shows 111111 being refused.
 */
async function signIn(page: Page, email: string) {
  await askForCode(page, email);
  await expect(page.getByText('Enter the code we emailed you')).toBeVisible();
  await page.keyboard.type('424242');
}

test('a newcomer signs in by e-mail, takes a username and a face, and goes on to set up', async ({
  page,
  sandbox,
}) => {
  // Every read of the profile is held, so that "Opening your account…" stays long enough to be
  // seen.
  await sandbox.failNext({
    path: '/api/users/*/profile',
    method: 'GET',
    waitMs: 'until released',
    times: 'always',
  });
  await page.goto('/');
  await signIn(page, 'nora@murn.test');
  await expect(page.getByText('Opening your account…')).toBeVisible();
  await sandbox.releaseCalls();

  await expect(page.getByText('What do we call you?')).toBeVisible();
  const username = page.getByLabel('Username');
  // The hyphen is what breaks the rule here; the length of five is within 3 to 20.
  await username.fill('no-ra');
  await expect(page.getByText('Use 3–20 letters, numbers or underscores.')).toBeVisible();
  await username.fill('demo');
  await expect(page.getByText('That username is taken.')).toBeVisible();
  await expect(button(page, 'Submit')).toBeDisabled();
  await page.setViewportSize({ width: 320, height: 700 });
  // Exactly 20 characters, the longest name allowed, on a screen 320 wide. The field must show it
  // whole: its content may not be wider than the field itself.
  await username.fill('silverfoxtrader_2026');
  await expect
    .poll(() => username.evaluate((field) => field.scrollWidth <= field.clientWidth))
    .toBe(true);
  await username.fill('Nora_1');
  await expect(page.getByText('✓ Available')).toBeVisible();
  // The switch starts out on, so one press turns it off, and the save below carries
  // publicVisibility false.
  await page.getByRole('switch', { name: 'Show my trades on Community' }).click();
  await button(page, 'Submit').click();

  await expect(page.getByText('Do you have a referral code?')).toBeVisible();
  // The list must match in length too, so exactly one save was sent: the names tried before went
  // no further than the check.
  expect(await sandbox.requests({ method: 'PUT', path: '/api/users/*/profile' })).toMatchObject([
    { body: { handle: 'Nora_1', publicVisibility: false } },
  ]);
  // Three characters, one short of the minimum of four.
  await page.getByLabel('Referral code').fill('abc');
  await button(page, 'Submit').click();
  await expect(
    page.getByText('Enter a referral code with 4–12 characters, or continue without one.'),
  ).toBeVisible();
  // The second tap must not reach what comes up under the finger.
  await button(page, 'No I don’t').dblclick();

  await expect(page.getByText('Lets give you a face')).toBeVisible();
  await page.getByRole('radio', { name: 'whale' }).click();
  await button(page, 'Continue').click();
  // The chosen name and face travel on in the address, which is where setup takes them from.
  await expect(page).toHaveURL(/\/setup\?name=Nora_1&avatar=whale$/);
  // The face goes with the newcomer, as a picture.
  await expect
    .poll(() => sandbox.requests({ method: 'PUT', path: '/api/users/*/profile' }))
    .toContainEqual(expect.objectContaining({ body: { avatarUrl: expect.any(String) } }));
});

test('a code that can not be sent, and a wrong one, can be tried again', async ({
  page,
  sandbox,
}) => {
  await page.goto('/');
  // Set after the page has loaded and only for sending the code, so the ways in are offered as
  // usual.
  await sandbox.failNext({ path: '/sandbox-sign-in/code/send', drop: true, times: 'always' });
  await askForCode(page, 'demo@murn.test');
  await expect(page.getByText('The code could not be sent. Please try again.')).toBeVisible();
  await expect(page.getByLabel('Email', { exact: true })).toHaveValue('demo@murn.test');

  await sandbox.clearFaults();
  await button(page, 'Send code').click();
  await expect(page.getByText('Enter the code we emailed you')).toBeVisible();
  await page.keyboard.type('111111');
  await expect(page.getByText('Verification could not finish. Please try again.')).toBeVisible();
  // The field has to be emptied after a wrong code, because the next one is typed straight in
  // without clearing.
  await expect(page.locator('input')).toHaveValue('');
  await page.keyboard.type('424242');
  await expect(page).toHaveURL(/\/home$/);
});

test('a username that was not saved can be submitted again', async ({ page, sandbox }) => {
  await page.goto('/');
  await signIn(page, 'nora@murn.test');
  await page.getByLabel('Username').fill('nora');
  // Meets the first save only, so the second press, with the name still in the field, goes
  // through.
  await sandbox.failNext({ path: '/api/users/*/profile', method: 'PUT', status: 500 });
  await button(page, 'Submit').click();
  await expect(
    page.getByText('Your username was not saved. Check your connection and try again.'),
  ).toBeVisible();
  await button(page, 'Submit').click();
  await expect(page.getByText('Do you have a referral code?')).toBeVisible();
});

test('a session refused at the first read leads back to the ways in', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  // Marked const so that 'always' keeps its literal type when the object is passed on or spread.
  const refused = { path: '/api/me', status: 401, code: 'UNAUTHORIZED', times: 'always' } as const;
  const note = page.getByText('Your session expired. Sign in again to continue.');
  await sandbox.failNext(refused);
  await openSignedIn('/');
  await expect(note).toBeVisible();
  await expect(button(page, 'Continue with Google')).toBeVisible();
  // A refused session is not a lost connection: the user gets the ways to sign in, and no offer to
  // retry.
  await expect(button(page, 'Retry')).toBeHidden();

  // The same thing again is told again.
  await sandbox.clearFaults();
  // The second refusal is held back so that the note is seen to go away first. Answered at once,
  // it could return before its absence was noticed.
  await sandbox.failNext({ ...refused, waitMs: 'until released' });
  await button(page, 'Continue with Google').click();
  await expect(note).toBeHidden();
  await sandbox.releaseCalls();
  await expect(note).toBeVisible();

  await sandbox.clearFaults();
  await button(page, 'Continue with Twitter').click();
  await expect(page.getByText('What do we call you?')).toBeVisible();
});

test('a session that ends elsewhere leaves nobody on a private screen, and no pushes', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await page.addInitScript(() => {
    localStorage.setItem('murn.dev.pushToken', 'ExponentPushToken[demo]');
  });
  // Watching begins before the app opens, because the registration may be sent during the first
  // load.
  const registered = pushRegistration(page);
  await openSignedIn('/home');
  await expect(balance(page)).toBeVisible();
  await registered;
  // Only the renewal is refused, and only after Home is up and the device is registered, so there
  // is something to withdraw when the session ends.
  await sandbox.failNext({ path: '/sandbox-sign-in/refresh', status: 401, times: 'always' });
  // An hour later the access token has to be renewed.
  await page.clock.install({ time: Date.now() + 3_600_000 });
  // Coming back to the page makes it look at its session again. The access token has run out by
  // the new clock, and the renewal is refused.
  await returnToPage(page);
  await expect(page.getByText('Your session expired. Sign in again to continue.')).toBeVisible();
  await expect(button(page, 'Continue with email')).toBeVisible();
  const revoked = { method: 'DELETE', path: '/api/push/installations/*/sessions/*' };
  // Polled because the withdrawal is a call of its own and may follow after the sign-in sheet has
  // appeared.
  await expect.poll(async () => (await sandbox.requests(revoked)).length).toBe(1);
});

test('whoever signs in next finds nothing of the one before', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: 'ann@murn.test', handle: 'ann', cashUsd: 50 });
  // Reads the current value of every input in the document, shown or not. That is how the search
  // text is found while the settings are on top.
  const typed = () =>
    page
      .locator('input')
      .evaluateAll((fields) => fields.map((field) => Reflect.get(field, 'value')));
  await openSignedIn('/search');
  await page.getByRole('textbox').fill('will it rain');
  await page.getByRole('tab', { name: 'Profile' }).click();
  await button(page, 'Account settings').click();
  // Makes sure the words are still there before signing out; without this, their absence
  // afterwards would prove nothing.
  expect(await typed()).toContain('will it rain');
  await button(page, 'Sign out').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
  await expect(button(page, 'Continue with email')).toBeVisible();
  // An empty list means that there is no input left at all, not merely an empty one.
  expect(await typed()).toEqual([]);
  await signIn(page, 'ann@murn.test');
  await expect(page).toHaveURL(/\/home$/);
  // Going back is the way in which a screen of the former user could come up again.
  await page.goBack();
  expect(await typed()).not.toContain('will it rain');
});

test('a save left behind by one user does not lock the next one out', async ({ page, sandbox }) => {
  await page.goto('/');
  await signIn(page, 'nora@murn.test');
  await page.getByLabel('Username').fill('nora');
  // Holds Nora's save and never releases it, so it is still open when the next user arrives.
  await sandbox.failNext({
    path: '/api/users/*/profile',
    method: 'PUT',
    waitMs: 'until released',
  });
  await button(page, 'Submit').click();
  await expect(button(page, 'Saving…')).toBeVisible();

  // Drags the sheet down from near its top to leave it. The move is split into steps so that the
  // page sees a drag and not a single jump.
  await page.mouse.move(195, 60);
  await page.mouse.down();
  await page.mouse.move(195, 400, { steps: 8 });
  await page.mouse.up();
  await signIn(page, 'olga@murn.test');
  await expect(page.getByText('What do we call you?')).toBeVisible();
  // Editable and empty: neither the "Saving…" state nor the name of the first user may carry over.
  await expect(page.getByLabel('Username')).toBeEditable();
  await expect(page.getByLabel('Username')).toHaveValue('');
  await page.getByLabel('Username').fill('olga');
  // The held fault was used up by the first save, so this one is answered normally.
  await button(page, 'Submit').click();
  await expect(page.getByText('Do you have a referral code?')).toBeVisible();
});

test('a link opened while signed out is reached after sign-in', async ({ page }) => {
  // 32 times 'ab' makes the 64 hex digits of a well-formed id.
  const market = `/market/0x${'ab'.repeat(32)}`;
  await page.goto(market);
  await signIn(page, 'demo@murn.test');
  await expect(page).toHaveURL(new RegExp(`${market}$`));

  // Removes the stored session, so the next address is again opened signed out. That one has a
  // query, which must survive the sign-in as well.
  await page.evaluate(() => localStorage.removeItem('murn.dev.session'));
  await page.goto('/guilds/join?code=XY');
  await signIn(page, 'demo@murn.test');
  await expect(page).toHaveURL(/\/guilds\/join\?code=XY$/);
});

test('while the sign-in service is away the sheet says so', async ({ page, sandbox }) => {
  // Set before the page opens, because the app turns to the sign-in service as it starts.
  await sandbox.failNext({ path: '/sandbox-sign-in/*', drop: true, times: 'always' });
  await page.goto('/');
  await expect(page.getByText('Still connecting. Check your internet connection.')).toBeVisible();
  // The service has to be back before the press, or the retry would be dropped as well.
  await sandbox.clearFaults();
  await button(page, 'Retry').click();
  await expect(button(page, 'Continue with email')).toBeVisible();
});
