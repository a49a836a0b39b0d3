/*
 * Walks through the profile and account settings: editing, privacy, rewards, signing out, deletion
 * and the shared picture. The page acts as one device, while clients from signedIn act beside it
 * as another device or another person, to change data behind its back or to read what the server
 * kept. Faults in the sandbox hold, drop or fail chosen calls, and a test that interrupts a call
 * first waits until the sandbox has logged it. Checks that depend on work still under way are
 * polled.
 */
import { readFile } from 'node:fs/promises';
import { liveControlOf } from '../sandbox/live/control';
import { signedIn } from '../sandbox/testClient';
import { button, expect, pushRegistration, returnToPage, test } from './murn';
import { expectAbove } from './trade';

const ANN = 'ann@murn.test';

/**
 * Rows<'guilds', X> is { guilds: X[] }, the shape of a reply that wraps its list in one named
 * field.
 */
type Rows<Name extends string, Row> = Record<Name, Row[]>;

test('a new username stands on the profile, in a post and on the guild’s list', async ({
  page,
  place,
  openSignedIn,
}) => {
  // A second session beside the page's, used below to change the same profile from elsewhere.
  const demo = await signedIn(place.serverUrl);
  await openSignedIn('/profile');
  await button(page, 'Edit profile').click();
  await page.getByLabel('Username').fill('mara');
  await expect(page.getByText('That username is taken.')).toBeVisible();
  await expect(button(page, 'Save')).toBeDisabled();
  await page.getByLabel('Username').fill('demo_two');
  await expect(page.getByText('✓ Available')).toBeVisible();
  // The keyboard types into whatever has the focus, so the text reaches the bio only if Tab leads
  // there from the username.
  await page.getByLabel('Username').press('Tab');
  await page.keyboard.type('I call elections.');
  await expectAbove(page.getByLabel('Bio'), button(page, 'Save'));
  await page.getByRole('radio', { name: 'star' }).click();
  // Changed on another phone meanwhile, and not to be taken back.
  await demo.call('PUT', `${demo.home}/profile`, { body: { displayName: 'Demo the Second' } });
  // One return to the page may come before the new name can be read, so the whole step is
  // repeated. The short timeout of 500 ms ends a vain look quickly and lets the next return
  // happen.
  await expect(async () => {
    await returnToPage(page);
    await expect(page.getByLabel('Name', { exact: true })).toHaveValue('Demo the Second', {
      timeout: 500,
    });
  }).toPass();
  await button(page, 'Save').click();
  await expect(page.getByText('@demo_two')).toBeVisible();
  await expect(page.getByText('I call elections.')).toBeVisible();

  await demo.call('PUT', `${demo.home}/referral-code`, { body: { code: 'OTHERS' } });
  await button(page, 'Refresh').click();
  await expect(page.getByTestId('referral-code')).toHaveText('OTHERS');

  const { body: profile } = await demo.call('GET', `${demo.home}/profile`);
  // The name wasn't typed on this page, so saving the username and bio must leave the other
  // device's change in place.
  expect(profile.displayName).toBe('Demo the Second');
  const picture = await fetch(String(profile.avatarUrl));
  expect(picture.headers.get('content-type')).toBe('image/png');

  const { body: guilds } = await demo.call<Rows<'guilds', { id: string; viewerRole: string }>>(
    'GET',
    '/api/guilds',
  );
  const own = guilds.guilds.find(({ viewerRole }) => viewerRole === 'owner');
  const { body: list } = await demo.call('GET', `/api/guilds/${own?.id}/members`);
  expect(JSON.stringify(list)).toContain('"demo_two"');

  const { body: activity } = await demo.call<Rows<'items', { trade?: { orderId: string } }>>(
    'GET',
    '/api/profiles/demo_two/activity',
  );
  // Not every activity item has a trade; the first one that does gives the order whose post is
  // opened below.
  const orderId = activity.items.find(({ trade }) => trade)?.trade?.orderId;
  const { body: made } = await demo.call<{ post: { id: string } }>(
    'PUT',
    `${demo.home}/orders/${orderId}/trade-post`,
  );
  await page.goto(`/post/${made.post.id}`);
  await expect(page.getByText('demo_two').first()).toBeVisible();
});

test('rewards stand without the profile, and say so when they can’t be read', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.failNext({ path: '/api/users/*/profile', status: 503, times: 'always' });
  await openSignedIn('/profile');
  await expect(page.getByText('Your profile couldn’t be loaded.')).toBeVisible();
  await expect(page.getByTestId('accrued-rewards')).toBeVisible();
  // The profile fault is still in force, so after the reload both reads fail.
  await sandbox.failNext({ path: '/api/me', status: 503, times: 'always' });
  await page.reload();
  await expect(page.getByText('Your rewards couldn’t be loaded.')).toBeVisible();
});

test('a private profile is closed to others, and opens the way to comments again', async ({
  page,
  place,
  openSignedIn,
}) => {
  const mara = await signedIn(place.serverUrl, 'ben@murn.test');
  const demo = await signedIn(place.serverUrl);
  // A function, so that each poll asks the server anew instead of looking at one old answer.
  const followers = () => mara.call('GET', '/api/profiles/demo/followers');
  await openSignedIn('/settings');
  const visibility = page.getByRole('switch', { name: 'Public profile' });
  await expect(visibility).toBeChecked();
  await visibility.click();
  await expect(page.getByText('Only you see your posts and each of your trades.')).toBeVisible();
  await expect.poll(async () => (await followers()).status).toBe(404);
  const board = () => demo.call<{ viewerJoined: boolean }>('GET', '/api/leaderboard');
  expect((await board()).body.viewerJoined).toBe(true);
  await button(page, 'Leave the leaderboard').click();
  // The leaderboard is read just once afterwards, so the test first waits for the button to go.
  await expect(button(page, 'Leave the leaderboard')).toHaveCount(0);
  expect((await board()).body.viewerJoined).toBe(false);

  await page.goto('/activity');
  // The pattern is tied to the end of the name, so the number of comments before it doesn't
  // matter.
  await button(page, /comments$/)
    .first()
    .click();
  await page.getByRole('textbox').fill('Count me in.');
  await button(page, 'Reply').click();
  await expect(
    page.getByText('Turn on Public profile in Account settings to comment.'),
  ).toBeVisible();
  await button(page, 'Account settings').click();
  await expect(visibility).not.toBeChecked();
  await visibility.click();
  await expect.poll(async () => (await followers()).status).toBe(200);
  await page.goBack();
  // Nothing is typed again: the draft has to outlast the trip to the settings and back. An empty
  // box together with the visible text then shows that it was posted and isn't merely still in the
  // field.
  await button(page, 'Reply').click();
  await expect(page.getByRole('textbox')).toBeEmpty();
  await expect(page.getByText('Count me in.')).toBeVisible();
});

test('rewards whose cash-out lost its answer are paid once', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/profile');
  await button(page, 'Cash out').click();
  await expect(page.getByTestId('cash-out-amount')).toHaveText(/^\$[\d.]+$/);
  const path = '/api/users/*/rewards/payout-admission';
  // The payout is made, but its answer is kept back until releaseCalls, so the page is reloaded
  // without having learned the result.
  await sandbox.failNext({ method: 'POST', path, afterWork: true, waitMs: 'until released' });
  await button(page, 'Cash out').click();
  // Reloading before the request has arrived could cancel it, and then there would be no payout to
  // find.
  await expect.poll(async () => (await sandbox.requests({ method: 'POST', path })).length).toBe(1);
  await page.reload();
  await sandbox.releaseCalls();
  await expect(page.getByTestId('accrued-rewards')).toHaveText('$0.00');

  const demo = await signedIn(place.serverUrl);
  const payouts = async () => {
    const { body } = await demo.call<Rows<'claims', { status: string }>>(
      'GET',
      `${demo.home}/rewards/payouts`,
    );
    return body.claims.map(({ status }) => status);
  };
  // Comparing the whole list proves two things at once: the claim was paid, and there is no second
  // one.
  await expect.poll(payouts).toEqual(['paid']);
  await page.goto('/wallet-history/cashbacks');
  await expect(page.getByText('Rewards cash-out')).toBeVisible();
});

test('whoever signs out sees it under way, and is back at the start without a session', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  // Keeping the answer back holds the sign-out at its middle state, long enough to see the
  // disabled button.
  await sandbox.failNext({ path: '/sandbox-sign-in/logout', waitMs: 'until released' });
  await openSignedIn('/profile');
  await button(page, 'Account settings').click();
  await button(page, 'Sign out').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
  await expect(button(page, 'Signing out…')).toBeDisabled();
  await sandbox.releaseCalls();
  await expect(page).toHaveURL(/\/$/);
  const session = () => page.evaluate(() => localStorage.getItem('murn.dev.session'));
  // The session may be removed a little after the address changes, hence the poll.
  await expect.poll(session).toBeNull();
});

test('a sign-out that the end of the app cut short goes on behind a link', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const logout = { path: '/sandbox-sign-in/logout' };
  await sandbox.failNext({ ...logout, waitMs: 'until released' });
  await openSignedIn('/settings');
  await button(page, 'Sign out').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
  await expect.poll(async () => (await sandbox.requests(logout)).length).toBe(1);
  // Leaves the page while the logout call is unanswered; this test never releases it. The mark
  // that bringSession put in sessionStorage keeps its script from restoring the session on this
  // load, so the sign-in button reflects the app's own state.
  await page.goto('/u/mara');
  await expect(button(page, 'Continue with email')).toBeVisible();
});

test('a sign-out holds without a connection, and ends the pushes later', async ({
  page,
  context,
  sandbox,
  openSignedIn,
}) => {
  await page.addInitScript(() => {
    localStorage.setItem('murn.dev.pushToken', 'ExponentPushToken[demo]');
  });
  // Waiting begins before the screen opens, because the registration may be sent during the first
  // load. It must have succeeded before the connection goes, or there would be no push session to
  // end.
  const registered = pushRegistration(page);
  await openSignedIn('/settings');
  await registered;
  // This cuts off only the browser; the test's own calls to the sandbox still get through.
  await context.setOffline(true);
  await button(page, 'Sign out').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).click();
  await expect(button(page, 'Continue with email')).toBeVisible();

  await context.setOffline(false);
  const revoked = { method: 'DELETE', path: '/api/push/installations/*/sessions/*' };
  await expect.poll(async () => (await sandbox.requests(revoked)).length).toBe(1);
  await page.goto('/');
  await expect(button(page, 'Continue with email')).toBeVisible();
});

test('a deleted account is gone, and its address signs up anew', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  // Fifty dollars is enough for the app to ask for a withdrawal first, while the forty cents set
  // later may be given up.
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  await openSignedIn('/settings', ANN);
  await button(page, 'Delete account').click();
  await expect(button(page, 'Withdraw your balance')).toBeVisible();
  await sandbox.changeAccount(ANN, { cashUsd: 0.4 });
  await button(page, 'Check again').click();
  await expect(page.getByText(/You give up \$0\.40/)).toBeVisible();
  const confirm = page.getByRole('dialog').getByRole('button', { name: 'Delete account' });
  await expect(confirm).toBeDisabled();
  // Lower case is enough: the click on the confirm button below waits until it is enabled.
  await page.getByLabel('Type DELETE to confirm').fill('delete');
  // The answer is lost, and the app finds out for itself.
  const path = '/api/users/*/account-deletion';
  // The deletion is done and the connection dropped without an answer, so the app can't tell from
  // this call alone how it ended.
  await sandbox.failNext({ method: 'POST', path, drop: true, afterWork: true });
  await confirm.click();
  await expect(page.getByText('Your account was deleted.')).toBeVisible();

  // Signing in with the same address works, but the handle is null and no longer 'ann', so this is
  // a new account.
  const { call, home } = await signedIn(place.serverUrl, ANN);
  const { body } = await call('GET', `${home}/profile`);
  expect(body.handle).toBeNull();
});

test('the picture of a winning position is saved whole', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const live = liveControlOf(place.serverUrl);
  const { conditionId } = await live.example('yes/no');
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  await sandbox.givePosition({
    account: ANN,
    conditionId,
    outcomeIndex: 0,
    shares: 40,
    price: 0.4,
  });
  // 40 shares bought at $0.40 cost $16 and are worth $36 at $0.90, which makes the position a
  // winning one.
  await live.setPrice(conditionId, 0.9);
  await openSignedIn('/insights', ANN);
  await button(page, 'Share position').click();
  // Not awaited yet: the listener must be in place before the click that starts the download.
  const saved = page.waitForEvent('download');
  await button(page, 'Save').click();
  const file = await readFile(await (await saved).path());
  await expect(page.getByText('Image saved')).toBeVisible();
  // A PNG tells its size in its first chunk.
  expect(file.subarray(1, 4).toString()).toBe('PNG');
  // Eight bytes of signature, four of length and four of chunk type come first, so the width is at
  // byte 16 and the height at 20. The picture is drawn at double size: 1486 by 986 pixels for a
  // card of 743 by 493.
  expect([file.readUInt32BE(16), file.readUInt32BE(20)]).toEqual([2 * 743, 2 * 493]);
  // A text is cut when its content is wider than its box. Both widths are whole numbers, so one
  // pixel of rounding is allowed: 201 in a box of 200 passes, 202 doesn't.
  const isCut = await page
    .getByTestId('share-card')
    .evaluate((card) =>
      [...card.querySelectorAll('[dir=auto]')].some(
        ({ scrollWidth, clientWidth }) => scrollWidth > clientWidth + 1,
      ),
    );
  expect(isCut).toBe(false);
});
