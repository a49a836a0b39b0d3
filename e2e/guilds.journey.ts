/*
 * Takes guilds through their life in the browser: founding, chatting, managing members, handing
 * over, editing and leaving. Beside the page under test, a second browser context or a signed-in
 * client calling the server directly plays the other people or another phone, so a test can change
 * a guild behind the page's back. Faults in the sandbox hold, drop, double or refuse chosen calls,
 * and the same method and path then serve to count what arrived. A held call has to be released
 * before its outcome can be checked, and a lasting fault cleared before the retry that should
 * succeed.
 */
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { signedIn } from '../sandbox/testClient';
import { bringSession, button, expect, test } from './murn';

const ANN = 'ann@murn.test';
const NIGHT_SHIFT = '/guilds/guild-night-shift';

const field = (page: Page) => page.getByPlaceholder('Your message ...');
/**
 * Fills the field, replacing what was there, and presses send. It does not wait for the message to
 * arrive, so callers check the field or the chat themselves.
 */
const say = async (page: Page, words: string) => {
  await field(page).fill(words);
  await button(page, 'Send message').click();
};

test('a guild is founded under a name of its own, and whoever leaves the form is led nowhere', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/community?tab=guilds');
  await button(page, 'Create a guild').click();
  const create = button(page, 'Create guild');
  const name = page.getByPlaceholder('Guild name');
  await name.fill('ab');
  await create.click();
  await expect(page.getByText('Give your guild a name (3+ characters).')).toBeVisible();
  await name.fill('Night Shift');
  // The complaint must go as soon as the name is long enough, before the form is sent again.
  await expect(page.getByText('Give your guild a name (3+ characters).')).toBeHidden();
  await create.click();
  await expect(page.getByText('That guild name is taken - try another.')).toBeVisible();

  const founding = { method: 'POST', path: '/api/guilds' };
  // Holds the founding on its way, so that the form can be left while the answer is still due.
  await sandbox.failNext({ ...founding, waitMs: 'until released' });
  await name.fill('Slow Burners');
  await create.click();
  await expect(button(page, 'Saving…')).toBeVisible();
  await button(page, 'Cancel').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await sandbox.releaseCalls();
  // Waits until the held founding has succeeded after all. Only then does the next check mean
  // something: a late success must not pull the person into the new guild.
  await expect.poll(async () => (await sandbox.requests(founding)).at(-1)?.status).toBe(200);
  await expect(page).toHaveURL(/\/community/);

  await button(page, 'Create a guild').click();
  const inviting = { method: 'POST', path: '/api/guilds/*/invites' };
  // Founding also asks for an invitation link. With that call held, the guild page must open
  // without waiting for it.
  await sandbox.failNext({ ...inviting, waitMs: 'until released' });
  await name.fill('Early Birds');
  await create.click();
  await expect(page).toHaveURL(/\/guilds\/[^/]+$/);
  await page.getByRole('tab', { name: 'Info' }).click();
  await sandbox.releaseCalls();
  // The link has to appear on the tab that is already open, once its call is let through.
  await expect(page.getByText('Invitation link')).toBeVisible();
  await button(page, 'Back').first().click();
  await expect(page).toHaveURL(/\/community/);
});

test('a guild whose founding went unheard is there on the next try', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/community?tab=guilds');
  await button(page, 'Create a guild').click();
  const founding = { method: 'POST', path: '/api/guilds' };
  // The server founds the guild, but its answer is dropped each time. The page sees a failure
  // where there was none.
  await sandbox.failNext({ ...founding, afterWork: true, drop: true, times: 'always' });
  await page.getByPlaceholder('Guild name').fill('Early Birds');
  await button(page, 'Create guild').click();
  await expect(page.getByText('Could not save. Try again.')).toBeVisible();
  await sandbox.clearFaults();
  // The name now belongs to the guild from the first try. The second must lead into that guild and
  // not complain that the name is taken.
  await button(page, 'Create guild').click();
  await expect(page).toHaveURL(/\/guilds\/[^/]+$/);
  await expect(page.getByText('Early Birds').first()).toBeVisible();
});

test('a guild deleted after an unheard founding is founded anew, not opened again', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/community?tab=guilds');
  // Used twice with the same name, so the second founding looks just like the one whose answer was
  // lost.
  const fill = async () => {
    await button(page, 'Create a guild').click();
    await page.getByPlaceholder('Guild name').fill('Early Birds');
    await button(page, 'Create guild').click();
  };
  const founding = { method: 'POST', path: '/api/guilds' };
  await sandbox.failNext({ ...founding, afterWork: true, drop: true, times: 'always' });
  await fill();
  await expect(page.getByText('Could not save. Try again.')).toBeVisible();
  await sandbox.clearFaults();
  await button(page, 'Cancel').click();
  // A client of its own, so that the guild is deleted without the page having any part in it.
  const demo = await signedIn(place.serverUrl, 'demo@murn.test');
  type Guilds = { guilds: { id: string; name: string }[] };
  const { guilds } = (await demo.call<Guilds>('GET', '/api/guilds')).body;
  const lost = guilds.find(({ name }) => name === 'Early Birds');
  // Also proves that the unheard founding had really made a guild: without one there would be no
  // id to delete.
  expect((await demo.call('DELETE', `/api/guilds/${lost?.id}`)).status).toBe(200);

  await fill();
  await expect(page.getByText('Early Birds').first()).toBeVisible();
  // An answer remembered from the first founding would lead to the deleted guild and show this
  // text.
  await expect(page.getByText('This guild no longer exists.')).toHaveCount(0);
  await expect(field(page)).toBeVisible();
});

test('a message that the network repeats is said once', async ({ page, sandbox, openSignedIn }) => {
  await openSignedIn(NIGHT_SHIFT);
  await expect(page.getByText('A hair is a hair.').first()).toBeVisible();
  const sending = { method: 'POST', path: '/api/users/*/guilds/*/messages' };
  await sandbox.failNext({ ...sending, twice: true });
  await say(page, 'Only once');
  await expect(field(page)).toBeEmpty();
  // Both copies must have arrived before the reload, or a single message would prove nothing.
  await expect.poll(async () => (await sandbox.requests(sending)).length).toBe(2);
  await page.reload();
  // Counted after the reload, so it is the stored chat that holds the message once and not merely
  // the screen.
  await expect(page.getByText('Only once')).toHaveCount(1);
});

test('messages leave one at a time, and one that can’t be sent comes back', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn(NIGHT_SHIFT);
  await expect(page.getByText('A hair is a hair.').first()).toBeVisible();
  const sending = { method: 'POST', path: '/api/users/*/guilds/*/messages' };
  // Keeps the first message under way while the second is typed.
  await sandbox.failNext({ ...sending, waitMs: 'until released' });
  await field(page).click();
  // Typed key by key, because each line break has to act as the Enter key. The first one sends
  // "First"; the second comes while that is still held, so "Second" stays in the field.
  await page.keyboard.type('First\nSecond\n');
  await expect(page.getByText('First')).toBeVisible();
  await expect(field(page)).toHaveValue('Second');
  await expect.poll(async () => (await sandbox.requests(sending)).length).toBe(1);
  await sandbox.releaseCalls();
  await expect(async () => {
    // The answer to the first message may still be on its way back, and a press before it arrives
    // may do nothing. So the press is repeated until the field is empty.
    await button(page, 'Send message').click();
    await expect(field(page)).toBeEmpty({ timeout: 500 });
  }).toPass();

  // Waits for the second message to arrive before the next fault is set, which might otherwise hit
  // it instead of the third.
  await expect.poll(async () => (await sandbox.requests(sending)).length).toBe(2);
  await sandbox.failNext({ ...sending, afterWork: true, drop: true, times: 'always' });
  await say(page, 'Third');
  await expect(page.getByText(/^Message not sent\./)).toBeVisible();
  // The server has the message, but the page cannot know that, so the text comes back for another
  // try.
  await expect(field(page)).toHaveValue('Third');
  await sandbox.clearFaults();
  await button(page, 'Send message').click();
  await expect(field(page)).toBeEmpty();
  await page.reload();
  for (const words of ['First', 'Second', 'Third']) {
    // "Third" was sent again after the server had already taken it, and must still stand there
    // once.
    await expect(page.getByText(words, { exact: true })).toHaveCount(1);
  }
});

test('two people talk in their guild', async ({ page, browser, place, sandbox, openSignedIn }) => {
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  // A context of its own keeps the two sessions apart; two pages in one context would share their
  // storage.
  const context = await browser.newContext({ baseURL: place.appUrl });
  const ann = await context.newPage();
  // The session has to be there before the first visit to the guild.
  await bringSession(ann, place, ANN);
  await ann.goto(`${NIGHT_SHIFT}?member=0`);
  await button(ann, 'Join').first().click();
  await openSignedIn(NIGHT_SHIFT);
  await expect(page.getByText('A hair is a hair.').first()).toBeVisible();

  await say(ann, 'Hello from Ann');
  await expect(field(ann)).toBeEmpty();
  // The sender could see the message twice, once as written and once as delivered. Checked again
  // below, after the reply has come in.
  await expect(ann.getByText('Hello from Ann', { exact: true })).toHaveCount(1);
  await expect(page.getByText('Hello from Ann', { exact: true })).toBeVisible();
  await say(page, 'Hello Ann');
  await expect(ann.getByText('Hello Ann', { exact: true })).toBeVisible();
  await expect(ann.getByText('Hello from Ann', { exact: true })).toHaveCount(1);

  await button(ann, 'Delete message').first().click();
  await expect(ann.getByText('It disappears from the chat for everyone.')).toBeVisible();
  await ann.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(ann.getByText('Hello from Ann', { exact: true })).toHaveCount(0);
  // The other page has not been reloaded: the deletion must reach it by itself.
  await expect(page.getByText('Hello from Ann', { exact: true })).toHaveCount(0);
  await context.close();
});

test('older messages come with the way back, and a refused one returns to its field', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn(NIGHT_SHIFT);
  await expect(page.getByText('A hair is a hair.').first()).toBeVisible();
  // Starts to listen only after the newest messages are shown. Once true it stays true, whatever
  // is requested later.
  let asked = false;
  page.on('request', (request) => {
    asked ||= request.url().includes('/messages?beforeId=');
  });
  // The wheel turns whatever lies under the pointer, so the pointer must be over the chat first.
  await page.getByText('A hair is a hair.').first().hover();
  await expect(async () => {
    // A negative distance scrolls up. Repeated, since one turn may not reach the point where older
    // messages are asked for.
    await page.mouse.wheel(0, -1500);
    expect(asked).toBe(true);
  }).toPass();

  const sending = { method: 'POST', path: '/api/users/*/guilds/*/messages' };
  await sandbox.failNext({ ...sending, status: 429, code: 'RATE_LIMITED' });
  await say(page, 'Too fast');
  await expect(
    page.getByText('You’re sending messages too fast. Wait a moment and try again.'),
  ).toBeVisible();
  await expect(field(page)).toHaveValue('Too fast');
  // One character more than the 500 allowed.
  await say(page, 'x'.repeat(501));
  await expect(page.getByText('Messages can be up to 500 characters.')).toBeVisible();

  await sandbox.failNext({ ...sending, afterWork: true, waitMs: 'until released' });
  // Installed before the message is sent, so that the timer which gives up on it runs on the clock
  // the test controls.
  await page.clock.install();
  await say(page, 'Are you there?');
  // One request for each of the three messages said here. Time may jump only once the last is on
  // its way.
  await expect.poll(async () => (await sandbox.requests(sending)).length).toBe(3);
  // Skips 21 seconds at once; the held call has not answered by then, so the page gives up
  // waiting.
  await page.clock.fastForward(21_000);
  await expect(
    page.getByText('Your message may not have sent. Check the chat before sending it again.'),
  ).toBeVisible();
  // Since the message may have arrived, the page returns the text together with a warning and does
  // not send it again unasked.
  await expect(field(page)).toHaveValue('Are you there?');
  await sandbox.releaseCalls();
});

test('an owner makes an admin, shows two people out, replaces the link and lets them back in', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/guilds/guild-otter-club');
  await page.getByRole('tab', { name: 'Members' }).click();
  await button(page, 'Manage gridline').click();
  await button(page, 'Make admin').click();
  // Two, because longshotlu is an admin as well, as the list for the transfer shows further down.
  await expect(page.getByText(/^Admin\s· /)).toHaveCount(2);
  const removal = { method: 'DELETE', path: '/api/users/*/guilds/*/members/*' };
  // With a removal held, the second person is shown out before the first removal is answered.
  // Neither may return to the list when the answers come in.
  await sandbox.failNext({ ...removal, waitMs: 'until released' });
  for (const name of ['gridline', 'coldbrew']) {
    await button(page, `Manage ${name}`).click();
    await button(page, 'Remove from guild').click();
    await expect(page.getByText(`Remove ${name}?`)).toBeVisible();
    await button(page, 'Remove').click();
  }
  await sandbox.releaseCalls();
  await expect(button(page, /^Manage (gridline|coldbrew)$/)).toHaveCount(0);
  await page.getByRole('tab', { name: 'Info' }).click();

  const replacement = { method: 'POST', path: '/api/guilds/*/invites' };
  await sandbox.failNext({ ...replacement, waitMs: 'until released' });
  await button(page, 'Replace invitation link').click();
  // Without the exact match, "Replace invitation link" would fit this name too.
  await page.getByRole('button', { name: 'Replace', exact: true }).click();
  // While the replacement is under way the old link must not be copied, as it is about to stop
  // working.
  await expect(button(page, 'Copy invitation link')).toBeDisabled();
  await sandbox.releaseCalls();
  await expect(button(page, 'Copy invitation link')).toBeEnabled();

  await button(page, 'Let gridline back in').click();
  await button(page, 'Let coldbrew back in').click();
  await expect(page.getByText('Removed members')).toHaveCount(0);

  await button(page, 'Transfer and leave guild').click();
  // An owner leaves by handing the guild to someone else first, here to the remaining admin.
  await page.getByRole('radio', { name: 'longshotlu, Admin' }).click();
  await button(page, 'Transfer & Leave').click();
  await expect(page.getByRole('tab', { name: 'Activity' })).toBeVisible();
});

test('a replaced invitation link is gone, also where the guild is told without one', async ({
  page,
  openSignedIn,
}) => {
  // Passes the guild's own answer on with its invitation taken out. The question mark keeps the
  // pattern to reads with a query, so the call that replaces the link is not touched.
  await page.route(/\/api\/guilds\/guild-otter-club\?/, async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, json: { ...(await response.json()), invite: null } });
  });
  await openSignedIn('/guilds/guild-otter-club');
  await page.getByRole('tab', { name: 'Info' }).click();
  const link = page.getByText(/\/invite\//);
  // Kept as text before the replacement, because the locator will later find whatever link is
  // shown then.
  const replaced = (await link.textContent()) ?? '';
  // From here on no other can be asked for.
  await page.route('**/api/guilds/*/invites', (route) =>
    route.request().postDataJSON().replace ? route.continue() : route.fulfill({ status: 503 }),
  );
  // Set up before the click so that the read is not missed. That read tells of no invitation, and
  // the page must neither lose the new link over it nor fall back to the old one.
  const rereads = page.waitForResponse(/\/api\/guilds\/guild-otter-club\?/);
  await button(page, 'Replace invitation link').click();
  await page.getByRole('button', { name: 'Replace', exact: true }).click();
  await rereads;
  await expect(button(page, 'Copy invitation link')).toBeEnabled();
  await expect(link).not.toHaveText(replaced);
});

test('an owner hears of who joins, and can hand over to whoever just did', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  // Founds the guild through the server, so the page opens on a guild that has one member and no
  // messages.
  const owner = await signedIn(place.serverUrl);
  const founded = await owner.call<{ guild: { id: string } }>('POST', '/api/guilds', {
    body: { name: 'Early Birds', slug: 'early_birds' },
  });
  const { id } = founded.body.guild;
  // Adds a person, signs them in and lets them join, all without a browser. Returns a function
  // that says something in the guild as that person.
  const join = async (handle: string) => {
    const email = `${handle}@murn.test`;
    await sandbox.addPerson({ email, handle, cashUsd: 50 });
    const { call, home } = await signedIn(place.serverUrl, email);
    await call('PUT', `${home}/guilds/${id}`);
    return (body: string) => call('POST', `${home}/guilds/${id}/messages`, { body: { body } });
  };
  await openSignedIn(`/guilds/${id}`);
  await expect(page.getByText('1 member', { exact: true })).toBeVisible();
  await expect(page.getByText('No messages yet — say hi.')).toBeVisible();
  await join('ann');
  await page.getByRole('tab', { name: 'Info' }).click();
  await button(page, 'Transfer and leave guild').click();
  // The newcomer joined while the guild was open, and must be there to choose without a reload.
  await expect(page.getByRole('radio', { name: 'ann, Member' })).toBeVisible();
  await button(page, 'Cancel').click();

  await page.getByRole('tab', { name: 'Chat' }).click();
  const sayAsBen = await join('ben');
  await sayAsBen('Hello from Ben');
  await expect(page.getByText('Hello from Ben', { exact: true })).toBeVisible();
  // The founder, ann and ben make 3. The count has to follow along with the chat.
  await expect(page.getByText('3 members', { exact: true })).toBeVisible();
});

test('a guild of thousands is shown and handed over', async ({ page, openSignedIn }) => {
  // Makes members numbered from 0, so 5000 of them run from fan0 to fan4999.
  const crowd = (name: string, length: number) =>
    Array.from({ length }, (_, at) => ({
      userId: `${name}-${at}`,
      profile: { handle: `${name}${at}` },
      role: 'member',
    }));
  // The real members stay in front, so the owner is still among them and may manage the others.
  await page.route('**/api/guilds/*/members', async (route) => {
    const { members } = await (await route.fetch()).json();
    await route.fulfill({ json: { members: [...members, ...crowd('fan', 5000)] } });
  });
  await openSignedIn('/guilds/guild-otter-club');
  await page.getByRole('tab', { name: 'Members' }).click();
  // Waited for first, because the count on the next line is taken at once and would also pass on
  // an empty list.
  await expect(button(page, 'Manage fan3')).toBeVisible();
  // Fewer than 60 rows for 5000 fans: the list may draw only the part near the view.
  expect(await button(page, /^Manage fan/).count()).toBeLessThan(60);

  await page.getByRole('tab', { name: 'Info' }).click();
  await button(page, 'Transfer and leave guild').click();
  // The last fan is far down the list, so the search has to bring the row up.
  await page.getByPlaceholder('Search members').fill('fan4999');
  await page.getByRole('radio', { name: 'fan4999, Member' }).click();
  await page.getByPlaceholder('Search members').fill('');
  await expect(page.getByRole('radio', { name: 'fan0, Member' })).toBeVisible();
  // With the search emptied, fan0 is back in view and fan4999 is likely far from it. The choice
  // must outlast that.
  await expect(button(page, 'Transfer & Leave')).toBeEnabled();
});

test('a guild that can’t be read is tried again, and one that is gone says so', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  // An unfamiliar error code must not be taken for a missing guild. The fault is set for the next
  // call, so "Try again" gets through.
  await sandbox.failNext({ path: '/api/guilds/guild-night-shift', status: 400, code: 'ODD' });
  await openSignedIn(NIGHT_SHIFT);
  await expect(page.getByText('Could not load this guild.')).toBeVisible();
  await expect(field(page)).toHaveCount(0);
  await button(page, 'Try again').click();
  await expect(page.getByText('A hair is a hair.').first()).toBeVisible();
  await page.goto('/guilds/no-such-guild');
  await expect(page.getByText('This guild no longer exists.')).toBeVisible();
  // The page must not show the bare id in place of a name it could not find.
  await expect(page.getByText('no-such-guild')).toHaveCount(0);

  // The page for joining reads the guild too and needs the same way out of a failed read.
  await sandbox.failNext({ path: '/api/guilds/guild-base-rates', status: 400, code: 'ODD' });
  await page.goto('/guilds/join?id=guild-base-rates');
  await button(page, 'Try again').click();
  await expect(page.getByRole('button', { name: 'Join', exact: true })).toBeEnabled();
});

test('an edit leaves what another phone has changed, and members leave at once', async ({
  page,
  browser,
  place,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  const club = '/api/guilds/guild-otter-club';
  const owner = await signedIn(place.serverUrl, 'demo@murn.test');
  const ann = await signedIn(place.serverUrl, ANN);
  // Opened first, so that Ann can join without an invitation.
  await owner.call('PATCH', club, { body: { joinPolicy: 'open' } });
  await ann.call('PUT', `${ann.home}/guilds/guild-otter-club`);

  await openSignedIn('/guilds/edit?id=guild-otter-club');
  const description = page.getByPlaceholder(/^Short description/);
  // Waits for the stored description; anything written earlier could be overwritten when it loads.
  await expect(description).not.toBeEmpty();
  await description.fill('Otters only');
  // Left empty on purpose: the saved guild must keep its old name, as the expected result shows.
  await page.getByPlaceholder('Guild name').fill('');
  // Listened for before the click that opens it.
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Choose avatar').click();
  await (await chooser).setFiles(join(__dirname, '..', 'assets', 'app', 'icon.png'));
  const upload = { method: 'PUT', path: '/uploads/*' };
  // Holds the picture's upload, and with it the saving, to leave room for a change from elsewhere.
  await sandbox.failNext({ ...upload, waitMs: 'until released' });
  await button(page, 'Save changes').click();
  // The other change must fall in the middle of the saving, so the test waits until the upload has
  // arrived.
  await expect.poll(async () => (await sandbox.requests(upload)).length).toBe(1);
  await owner.call('PATCH', club, { body: { joinPolicy: 'invite' } });
  await sandbox.releaseCalls();
  type Detail = { guild: { name: string; joinPolicy: string; description: string } };
  // Asks the server anew at each poll, since the saving goes on for a while after the release.
  const saved = async () => (await owner.call<Detail>('GET', club)).body.guild;
  // The description comes from this form and the policy from the other phone. Had the form sent
  // back the policy it loaded, "open" would stand here.
  const edited = { name: 'Otter Club', joinPolicy: 'invite', description: 'Otters only' };
  await expect.poll(saved).toMatchObject(edited);

  const context = await browser.newContext({ baseURL: place.appUrl });
  const member = await context.newPage();
  await bringSession(member, place, ANN);
  await member.goto('/guilds/guild-otter-club');
  await member.getByRole('tab', { name: 'Info' }).click();
  // No question follows for a plain member: this one press must lead out of the guild.
  await button(member, 'Leave guild').click();
  await expect(member.getByRole('tab', { name: 'Activity' })).toBeVisible();
  await context.close();
});

test('whoever is shown out loses the chat at once, and finds it again on coming back', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  // The id is needed for removing the person and for lifting the ban later on.
  const { userId } = await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  const owner = await signedIn(place.serverUrl, 'demo@murn.test');
  const club = '/api/guilds/guild-otter-club';
  await owner.call('PATCH', club, { body: { joinPolicy: 'open' } });
  await openSignedIn('/guilds/guild-otter-club', ANN);
  await button(page, 'Join').first().click();
  await expect(field(page)).toBeVisible();

  // Done outside the page, which has to notice it without a reload and take the message field
  // away.
  await owner.call('DELETE', `${owner.home}/guilds/guild-otter-club/members/${userId}`);
  const shownOut = page.getByText('You’re no longer a member of this guild.');
  await expect(shownOut).toBeVisible();
  await expect(field(page)).toHaveCount(0);

  // The ban is lifted before Join is pressed again, though the guild is open to join.
  await owner.call('DELETE', `${club}/bans/${userId}`);
  await button(page, 'Join').first().click();
  await say(page, 'Back again');
  await expect(field(page)).toBeEmpty();
  await expect(page.getByText('Back again')).toHaveCount(1);
  await page.getByRole('tab', { name: 'Info' }).click();
  await expect(page.getByText('Invitation link')).toBeVisible();
  // The notice from the removal must not linger once the person is a member again.
  await expect(shownOut).toHaveCount(0);
});
