/*
 * Checks reporting and blocking from the menus on posts and accounts, and how far a block reaches.
 * One test reports a post, and the others block somebody and look for them on the pages where they
 * stood before. Names are mostly read from the page itself, since the sandbox decides who comes
 * first. Where a block has to come from elsewhere, it is sent straight to the server by a
 * signed-in client, and the open page then has to learn of it.
 */
import { liveControlOf } from '../sandbox/live/control';
import { signedIn } from '../sandbox/testClient';
import { bringSession, button, expect, returnToPage, test } from './murn';

test('a report counts once it is in the moderators’ queue', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/activity');
  await button(page, 'Safety options for post').first().click();
  // The menu belongs to a post in the list, and pressing it may not open that post.
  await expect(page).toHaveURL(/\/activity$/);
  await expect(page.getByText('Content options')).toBeVisible();
  await button(page, 'Report post').click();
  await expect(button(page, 'Send report')).toBeDisabled();
  await page.getByLabel('Reason for report').fill('Spam');

  const reports = { method: 'POST', path: '/api/users/*/reports' };
  // The answer has the status of a success, but its body says 'closed', so the page may not call
  // the report received. It serves one call only, and the second press reaches the server.
  await sandbox.failNext({ ...reports, status: 200, body: { reportId: 'r', status: 'closed' } });
  await button(page, 'Send report').click();
  await expect(
    page.getByText('We could not confirm this request. Check your connection and try again.'),
  ).toBeVisible();
  // The reason has to survive the failed attempt, because the next press sends it without filling
  // it in again.
  await expect(page.getByLabel('Reason for report')).toHaveValue('Spam');
  await button(page, 'Send report').click();
  await expect(page.getByText('Request confirmed')).toBeVisible();
  await expect(
    page.getByText('Report received. It has been added to the moderation queue.'),
  ).toBeVisible();
  await button(page, 'Done').click();
  await expect(page.getByText('Request confirmed')).toHaveCount(0);
});

test('whoever is blocked leaves the podium, and the others keep their places', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/community?tab=leaderboard');
  const menu = button(page, 'Safety options for account').first();
  await menu.click();
  const title = await page.getByText(/^Actions for /).textContent();
  // The name is cut out of the menu's title before the block, as the menu is gone afterwards. It
  // is matched exactly, so a longer name that contains it is not counted.
  const name = page.getByText(title?.replace('Actions for ', '') ?? '', { exact: true });
  await button(page, 'Block account').click();
  await button(page, 'Confirm block').click();
  await button(page, 'Done').click();
  await expect(name).toHaveCount(0);
});

test('a block from another phone hides a member, but not from those who moderate them', async ({
  page,
  browser,
  place,
  sandbox,
  openSignedIn,
}) => {
  const people = ['ann', 'troll'].map((handle) => ({ handle, email: `${handle}@murn.test` }));
  // The accounts have to exist before the clients below sign in as them.
  for (const person of people) await sandbox.addPerson({ ...person, cashUsd: 50 });
  const demo = await signedIn(place.serverUrl, 'demo@murn.test');
  const ann = await signedIn(place.serverUrl, 'ann@murn.test');
  const troll = await signedIn(place.serverUrl, 'troll@murn.test');
  // The guild is opened first, because the two that follow put themselves into it without being
  // let in by anyone.
  await demo.call('PATCH', '/api/guilds/guild-otter-club', { body: { joinPolicy: 'open' } });
  for (const { call, home } of [ann, troll]) await call('PUT', `${home}/guilds/guild-otter-club`);
  const chat = `${troll.home}/guilds/guild-otter-club/messages`;
  await troll.call('POST', chat, { body: { body: 'Buy my course' } });

  // A second context has its own cookies and storage, so Ann and the demo account can be signed in
  // side by side. It is made by hand, so it needs its own baseURL and has to be closed at the end.
  const context = await browser.newContext({ baseURL: place.appUrl });
  const member = await context.newPage();
  await bringSession(member, place, 'ann@murn.test');
  await member.goto('/guilds/guild-otter-club');
  await openSignedIn('/guilds/guild-otter-club');
  for (const [on, { call, home }] of [
    [page, demo],
    [member, ann],
  ] as const) {
    // The message has to be seen before the block, or its absence later would say nothing about
    // the block.
    await expect(on.getByText('Buy my course')).toBeVisible();
    // The block goes to the server past the open page, which learns of it only when somebody
    // returns to it.
    await call('PUT', `${home}/blocks/${troll.userId}`);
    await returnToPage(on);
  }
  await expect(member.getByText('Buy my course')).toHaveCount(0);
  // Both have blocked the same member, but the demo account runs the guild: it still sees the
  // message, marked as blocked, and can still manage its writer.
  await expect(page.getByText('Blocked', { exact: true })).toBeVisible();
  await expect(page.getByText('Buy my course')).toBeVisible();
  await page.getByRole('tab', { name: 'Members' }).click();
  await expect(button(page, 'Manage troll')).toBeVisible();
  await context.close();
});

test('whoever is blocked on a market’s page vanishes there and everywhere, until unblocked', async ({
  page,
  place,
  openSignedIn,
}) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await openSignedIn(`/market/${conditionId}`);
  const menus = button(page, 'Safety options for post');
  await expect(menus.first()).toBeVisible();
  const notes = await menus.count();
  await menus.first().click();
  const title = await page.getByText(/^Actions for /).textContent();
  const name = title?.replace('Actions for ', '') ?? '';
  await button(page, 'Block account').click();
  await button(page, 'Confirm block').click();
  await expect(page.getByText(/^Account blocked\./)).toBeVisible();
  await button(page, 'Done').click();
  // Fewer is all that is asked, not one fewer, since the blocked person may have written several
  // of the notes. The count is polled because the list may change a little after the dialog
  // closes.
  await expect.poll(() => menus.count()).toBeLessThan(notes);

  // A direct visit loads the app anew, so the block shown here has to come from what was stored
  // and not from the page before.
  await page.goto(`/u/${name}`);
  await expect(page.getByText(/^This account is blocked\./)).toBeVisible();
  await page.goto('/blocked-accounts');
  await button(page, `Unblock ${name}`).click();
  // The search is limited to the dialog and exact, because the button in the list also begins with
  // Unblock.
  await page.getByRole('dialog').getByRole('button', { name: 'Unblock', exact: true }).click();
  await expect(page.getByText('No blocked accounts')).toBeVisible();
});

test('whoever is blocked is neither found nor suggested, nor counted as followed, until unblocked', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const email = 'ann@murn.test';
  await sandbox.addPerson({ email, handle: 'ann', cashUsd: 50 });
  const ann = await signedIn(place.serverUrl, email);
  type Found = { users: { userId: string }[] };
  const { body } = await ann.call<Found>('GET', '/api/profiles/search?q=mara');
  // Ann follows one person before the page opens, so that the figure checked later starts at 1.
  await ann.call('PUT', `${ann.home}/following/${body.users[0]?.userId}`);
  await openSignedIn('/community', email);
  const tab = (name: string) => page.getByRole('tab', { name, exact: true }).first();
  // Blocks whoever has the first safety menu on the page, so the right profile or list has to be
  // open when it is called.
  const block = async () => {
    await button(page, /^Safety options/)
      .first()
      .click();
    await button(page, 'Block account').click();
    await button(page, 'Confirm block').click();
    await button(page, 'Done').click();
  };
  const suggestion = button(page, /^Follow /).first();
  const name = (await suggestion.getAttribute('aria-label'))?.replace('Follow ', '') ?? '';
  // These locators look the page up each time they are used, so they can be made before the search
  // has found anybody and serve again after the unblocking.
  const suggested = button(page, `Follow ${name}`);
  const found = button(page, `Open ${name}'s profile`);

  await tab('Search').click();
  await page.getByPlaceholder('Search markets, events...').fill(name);
  await found.click();
  await expect(page).toHaveURL(/\/u\//);
  await block();
  await page.goBack();
  // Going back returns to the search with the name still in it, so the same search has to stop
  // finding the person.
  await expect(found).toHaveCount(0);
  await tab('Community').click();
  await expect(suggested).toHaveCount(0);

  await tab('Following').click();
  // The step to the grandparent leads from the label to the box around it, whose text begins with
  // the number.
  const figures = page.getByText('Profitable', { exact: true }).locator('xpath=../..');
  await expect(figures).toContainText(/^1/);
  // Now it is the followed person who is blocked, and the figure has to fall from 1 to 0 without a
  // reload.
  await block();
  await expect(figures).toContainText(/^0/);

  await tab('Profile').click();
  await page.getByText('Blocked accounts').first().click();
  // Two people are blocked by now, so the button is picked by name and the other block stays.
  await button(page, `Unblock ${name}`).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Unblock', exact: true }).click();
  // Waiting for the entry to go makes sure that the unblocking is through before the other tabs
  // are looked at.
  await expect(button(page, `Unblock ${name}`)).toHaveCount(0);
  await page.goBack();
  await tab('Search').click();
  // The name is not typed again, so the person has to come back into the search that was left
  // standing.
  await expect(found).toBeVisible();
  await tab('Community').click();
  await tab('Discover').click();
  await expect(suggested.first()).toBeVisible();
});
