/*
 * Drives the app in a browser through its feed, posts, comments, follows and profiles. Tests open
 * a signed-in screen, act through its visible controls, and then reload, go back or open another
 * screen to see whether the result lasted. Faults set in the sandbox fail, hold or drop calls:
 * they have to be set before the press that sends the call, and lasting ones cleared before the
 * press that should succeed. A second person, where one is needed, is added to the sandbox before
 * signing in.
 */
import type { Page } from '@playwright/test';
import { signedIn } from '../sandbox/testClient';
import { button, expect, test } from './murn';

const ANN = 'ann@murn.test';

/**
 * Counts in hidden parts of the page are left out, so the first match is one that a reader sees.
 */
const likes = (page: Page) => page.getByTestId('like-feedback-count').filter({ visible: true });

test('a like made in the feed stands on the post’s page and after a reload, and goes back from there', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/home');
  await button(page, /^Activity/).click();
  await expect(page.getByText('Posts and trades from people you follow')).toBeVisible();
  await expect(button(page, 'Like').first()).toBeVisible();
  // The count is read from the page, so the test holds for whatever number is there: from 4 it
  // expects 5 after the like, and 4 again once the like is taken back.
  const before = Number(await likes(page).first().textContent());
  await button(page, 'Like').first().click();
  await expect(button(page, 'Unlike')).toHaveCount(1);
  await expect(likes(page).first()).toHaveText(String(before + 1));

  await page.reload();
  await expect(button(page, 'Unlike')).toHaveCount(1);
  await button(page, /comments$/)
    .first()
    .click();
  await expect(page).toHaveURL(/\/post\//);
  await button(page, 'Unlike').click();
  await expect(button(page, 'Unlike')).toHaveCount(0);
  await page.goBack();
  await expect(page).toHaveURL(/\/activity$/);
  await expect(button(page, 'Like').first()).toBeVisible();
  // The like was taken back on the post's page, so the feed beneath has to follow without a
  // reload.
  await expect(button(page, 'Unlike')).toHaveCount(0);
  await expect(likes(page).first()).toHaveText(String(before));
});

test('a page of the feed that fails is not asked for over and over, and comes after a press', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/activity');
  await expect(button(page, 'Like').first()).toBeVisible();
  const feed = { method: 'GET', path: '/api/users/*/feed' };
  await sandbox.failNext({ ...feed, status: 500, times: 'always' });
  // Requests made while the screen opened are dropped from the record, so the count below covers
  // only what the scrolling asks for.
  await sandbox.forgetRequests();
  const failure = page.getByText('More activity could not be loaded.');
  const more = button(page, /^Load more/);
  // How far the end of the list lies isn't known, so the scrolling is repeated until the failure
  // message is in the window.
  await expect(async () => {
    await page.mouse.move(195, 400);
    await page.mouse.wheel(0, 4000);
    // A list that is drawn late may not have noticed its end.
    if (await more.isVisible()) await more.click({ timeout: 500 }).catch(() => {});
    await expect(failure).toBeInViewport({ timeout: 500 });
  }).toPass();
  // Leaving the end of the list and coming back would set off another load if the failure didn't
  // stop it. The fixed waits give such calls time to show up, since their absence can't be waited
  // for.
  await page.mouse.wheel(0, -600);
  await page.waitForTimeout(1_000);
  await page.mouse.wheel(0, 4000);
  await page.waitForTimeout(1_000);
  expect((await sandbox.requests(feed)).length).toBeLessThanOrEqual(2);

  // The fault lasts until it is cleared, so a press before this would only fail again.
  await sandbox.clearFaults();
  await button(page, 'Try again').click();
  await expect(failure).toHaveCount(0);
});

test('a feed opened without a connection comes with it', async ({
  page,
  context,
  openSignedIn,
}) => {
  await openSignedIn('/home');
  await expect(button(page, 'Like').first()).toBeVisible();
  await context.setOffline(true);
  // The screen is reached by a press inside the loaded app, as loading an address would itself
  // need the connection.
  await button(page, /^Activity/).click();
  await expect(page.getByText('Activity could not be loaded.')).toBeVisible();
  await context.setOffline(false);
  // Nothing is pressed after the connection returns, so the feed has to load by itself.
  await expect(button(page, 'Like').first()).toBeVisible();
});

test('whoever follows nobody is told what belongs there, until the first follow', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  await openSignedIn('/home', ANN);
  // The locator is looked up anew at each use, so it serves both the home screen and the activity
  // screen.
  const nothing = page.getByText('Nothing here yet').filter({ visible: true });
  await expect(nothing).toBeVisible();
  await button(page, /^Activity/).click();
  await expect(page).toHaveURL(/\/activity$/);
  await expect(nothing).toBeVisible();

  await page.goBack();
  await page.getByRole('tab', { name: 'Search' }).click();
  await page.getByRole('textbox').filter({ visible: true }).fill('mara');
  await button(page, "Open mara's profile").click();
  await expect(page).toHaveURL(/\/u\/mara$/);
  const profile = { path: '/api/profiles/*/activity*' };
  await expect(button(page, 'Follow')).toBeVisible();
  // The posts of the profile have to be there before the follow, so that their one request is
  // already made and a second could only come from following.
  await expect(button(page, /^Safety options for post/).first()).toBeVisible();
  await button(page, 'Follow').click();
  await expect(button(page, 'Unfollow')).toBeVisible();
  await page.goBack();
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(button(page, 'Like').first()).toBeVisible();
  await button(page, /^Activity/).click();
  await expect(page.getByText('Posts and trades from people you follow')).toBeVisible();
  await expect(nothing).toHaveCount(0);
  // One request in the whole test means that following, and the screens visited afterwards, didn't
  // load the profile's activity again.
  expect(await sandbox.requests(profile)).toHaveLength(1);
});

test('a post is called gone only by the server, and otherwise tried again', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/activity');
  await sandbox.failNext({ path: '/api/posts/*', drop: true, times: 'always' });
  await button(page, /comments$/)
    .first()
    .click();
  const failure = page.getByText('This post could not be loaded.');
  await expect(failure).toBeVisible();
  // A lost connection says nothing about the post, so the words for a missing one must not appear
  // here. The unknown address at the end gets them from the server's answer.
  await expect(page.getByText('Post unavailable')).toHaveCount(0);
  await sandbox.clearFaults();
  await button(page, 'Try again').click();
  await expect(page.getByPlaceholder('Add a comment…')).toBeVisible();
  await expect(failure).toHaveCount(0);
  await page.goto('/post/nothing-of-the-kind');
  await expect(page.getByText('It may have been deleted or made private.')).toBeVisible();
});

test('of a thousand comments only those near the window are drawn, and one’s own is shown', async ({
  page,
  openSignedIn,
}) => {
  // The pattern ends after the post's id, so it catches the post itself and not longer addresses
  // such as those of its comments.
  await page.route(/\/api\/posts\/[^/]+$/, async (route) => {
    const response = await route.fetch();
    const detail = await response.json();
    // The bodies differ in length so that the rows differ in height: number 0 has no extra words,
    // number 8 has eight helpings, and number 9 starts again with none.
    const more = Array.from({ length: 1000 }, (_, at) => ({
      id: `more-${at}`,
      postId: detail.post.id,
      userId: 'somebody',
      body: `Number ${at}. ${'A few words more. '.repeat(at % 9)}`,
      createdAt: detail.post.createdAt,
    }));
    await route.fulfill({ json: { ...detail, comments: [...more, ...detail.comments] } });
  });
  await openSignedIn('/activity');
  await button(page, /comments$/)
    .first()
    .click();
  const drawn = page.getByText(/^Number \d+\./);
  await expect(drawn.first()).toBeVisible();
  // The wheel acts on what lies under the pointer, so the pointer is put over the list first.
  await page.mouse.move(195, 400);
  for (let turn = 0; turn < 8; turn++) {
    await page.mouse.wheel(0, 1500);
    // The last drawn comment has to lie outside the window after each turn, which shows that the
    // list is drawn ahead of the scrolling and doesn't run into a blank.
    await expect(drawn.filter({ visible: true }).last()).not.toBeInViewport();
  }
  // A count of zero means that the first comment has left the page altogether and isn't merely out
  // of sight.
  await expect(page.getByText(/^Number 0\./)).toHaveCount(0);

  await page.getByPlaceholder('Add a comment…').fill('The last word');
  await button(page, 'Reply').click();
  await expect(page.getByText('The last word')).toBeInViewport();
  // Number 999 is the last of the added comments, so its presence shows that the list has moved to
  // its end. The limit below shows that it got there without drawing everything between.
  await expect(page.getByText(/^Number 999\./)).toBeAttached();
  expect(await drawn.count()).toBeLessThan(60);
});

test('one’s own name leads from a post to the tabs as they were left', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/search');
  const field = page.getByRole('textbox').filter({ visible: true });
  await field.fill('will it rain');
  await page.getByRole('tab', { name: 'Home' }).click();
  await button(page, /^Activity/).click();
  await button(page, /comments$/)
    .first()
    .click();
  await page.getByPlaceholder('Add a comment…').fill('Count me in.');
  await button(page, 'Reply').click();
  // The name must match exactly, or longer texts that contain it would be found as well.
  await page.getByText('demo', { exact: true }).filter({ visible: true }).first().click();
  await expect(page).toHaveURL(/\/profile$/);
  await page.getByRole('tab', { name: 'Search' }).click();
  // The words typed before the visits to the feed, the post and the profile are still in the
  // field, so the search tab was kept and not built anew.
  await expect(field).toHaveValue('will it rain');
});

test('a comment is answered, and its answer outlives it', async ({ page, openSignedIn }) => {
  await openSignedIn('/activity');
  await button(page, /comments$/)
    .first()
    .click();
  const field = page.getByPlaceholder('Add a comment…');
  // The field is found by its role because its placeholder changes when a comment is being
  // answered. Waiting for it to empty keeps the next step from starting before the comment has
  // been accepted.
  const write = async (words: string) => {
    await page.getByRole('textbox').fill(words);
    await button(page, 'Reply').click();
    await expect(page.getByRole('textbox')).toBeEmpty();
  };
  await expect(field).toBeVisible();
  await write('What was your exit?');
  // The post's own button comes first, and the last one belongs to the comment just written. The
  // placeholder checked next proves that the answer goes to that comment.
  await button(page, /comments$/)
    .last()
    .click();
  await expect(page.getByPlaceholder('Reply to @demo…')).toBeFocused();
  await write('Never mind, found it.');
  await expect(page.getByText('Replying to @demo')).toHaveCount(1);

  await button(page, 'Delete comment').click();
  await expect(page.getByText('Delete comment?')).toBeVisible();
  await expect(
    page.getByText('Your message will be removed. Replies to it will remain.'),
  ).toBeVisible();
  // The search is kept to the dialog, away from the delete button of the comment behind it.
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('What was your exit?')).toHaveCount(0);
  await expect(page.getByText('Replying to an unavailable comment')).toBeVisible();
  // After a reload the thread comes from the server, so the answer and its notice don't rest on
  // what the page remembered.
  await page.reload();
  await expect(page.getByText('Never mind, found it.')).toBeVisible();
  await expect(page.getByText('Replying to an unavailable comment')).toBeVisible();
});

test('an answer to a comment that has just been deleted can stand on its own', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  // This second person acts on the server directly and needs no browser.
  const ann = await signedIn(place.serverUrl, ANN);
  await openSignedIn('/activity');
  await button(page, /comments$/)
    .first()
    .click();
  await expect(page.getByPlaceholder('Add a comment…')).toBeVisible();
  // The post's id is the last part of the address, so /post/abc gives abc. The wait above makes
  // sure that the post's page is open before the address is read.
  const comments = `${ann.home}/posts/${page.url().split('/').at(-1)}/comments`;
  const body = { body: 'Soon gone' };
  const written = await ann.call<{ comment: { id: string } }>('POST', comments, { body });
  // The comment was written behind the page's back, and a reload brings it in.
  await page.reload();
  await expect(page.getByText('Soon gone')).toBeVisible();
  await button(page, /comments$/)
    .last()
    .click();
  await page.getByPlaceholder('Reply to @ann…').fill('Well said');
  // The deletion has to fall between opening the answer and sending it, so that the page still
  // aims at a comment the server no longer has.
  await ann.call('DELETE', `${ann.home}/comments/${written.body.comment.id}`);
  await button(page, 'Reply').click();
  await expect(page.getByText('Could not post your comment. Try again.')).toBeVisible();
  await expect(page.getByText('Soon gone')).toHaveCount(0);
  // The words aren't typed again: the first press failed but kept them, and this one sends them
  // without the comment they answered.
  await button(page, 'Reply').click();
  await expect(page.getByRole('textbox')).toBeEmpty();
  await expect(page.getByText('Well said')).toBeVisible();
});

test('a comment that the network repeats, or whose answer is lost, stands once', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/activity');
  await button(page, /comments$/)
    .first()
    .click();
  const field = page.getByPlaceholder('Add a comment…');
  const commenting = { method: 'POST', path: '/api/users/*/posts/*/comments' };
  await sandbox.failNext({ ...commenting, twice: true });
  await field.fill('Sent twice');
  await button(page, 'Reply').click();
  await expect(field).toBeEmpty();

  // The server does its work and only the answer is lost, so the comment exists although the page
  // reports a failure. Pressing again with the field untouched must not add a second.
  await sandbox.failNext({ ...commenting, afterWork: true, drop: true, times: 'always' });
  await field.fill('Never heard of');
  await button(page, 'Reply').click();
  await expect(page.getByText('Could not post your comment. Try again.')).toBeVisible();
  await sandbox.clearFaults();
  await button(page, 'Reply').click();
  await expect(field).toBeEmpty();

  // The counts are taken after a reload, so they tell what the server holds.
  await page.reload();
  await expect(page.getByText('Sent twice')).toHaveCount(1);
  await expect(page.getByText('Never heard of')).toHaveCount(1);
});

test('the same words written anew after a lost answer are another comment', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/activity');
  await button(page, /comments$/)
    .first()
    .click();
  const field = page.getByPlaceholder('Add a comment…');
  const commenting = { method: 'POST', path: '/api/users/*/posts/*/comments' };
  await sandbox.failNext({ ...commenting, afterWork: true, drop: true, times: 'always' });
  await field.fill('gm all');
  await button(page, 'Reply').click();
  await expect(page.getByText('Could not post your comment. Try again.')).toBeVisible();
  await sandbox.clearFaults();
  // Emptying the field is what separates this from the test above: there the untouched words are
  // sent again and stand once, here they are written anew and stand twice.
  await field.fill('');
  await field.fill('gm all');
  await button(page, 'Reply').click();
  await expect(field).toBeEmpty();
  await page.reload();
  await expect(page.getByText('gm all')).toHaveCount(2);
});

test('a follow is confirmed before it shows, and then shows on every screen', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/u/mara');
  // The list is opened first so that it lies behind the profile, and going back can show whether
  // it learned of the follow.
  await button(page, /Open followers list$/).click();
  await expect(button(page, 'Follow Priya Raman')).toBeVisible();
  await button(page, "Open Priya Raman's profile").click();
  await expect(page).toHaveURL(/\/u\/pollwatcher$/);

  const count = button(page, /^\d+ followers\. Open followers list$/);
  // The parse stops at the first character that is no digit, so “12 followers. Open followers
  // list” gives 12, and the label expected later starts with 13.
  const before = Number.parseInt((await count.getAttribute('aria-label')) ?? '', 10);
  await sandbox.failNext({
    method: 'PUT',
    path: '/api/users/*/following/*',
    afterWork: true,
    waitMs: 'until released',
  });
  await button(page, 'Follow').click();
  // This state lasts only while the answer is held, so it has to be seen before the release.
  await expect(page.getByText('Updating…')).toBeVisible();
  await sandbox.releaseCalls();
  await expect(button(page, 'Unfollow')).toBeVisible();
  await expect(button(page, `${before + 1} followers. Open followers list`)).toBeVisible();
  await page.goBack();
  await expect(button(page, 'Unfollow Priya Raman')).toBeVisible();
});

test('a profile says when it is private, and when a follow could not be confirmed', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/u/nobody');
  await expect(page.getByText('Private profile')).toBeVisible();
  await page.goto('/u/mara');
  await sandbox.failNext({ method: 'DELETE', path: '/api/users/*/following/*', status: 500 });
  await button(page, 'Unfollow').click();
  await expect(
    page.getByText(
      'We could not confirm your following preference. Retry loading this profile before trying again.',
    ),
  ).toBeVisible();
  // Until the profile is loaded again the page doesn't know which state holds, so it offers
  // neither guess nor button.
  await expect(button(page, 'Unfollow')).toHaveCount(0);
  await button(page, 'Retry').click();
  await expect(button(page, 'Unfollow')).toBeVisible();
});

test('a profile opened without a connection comes by itself, and shares its follow with the post', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/activity');
  await button(page, /comments$/)
    .first()
    .click();
  // The space after the word picks a button that also names the author, and not the plain one on a
  // profile.
  const pill = button(page, /^(Unfollow|Follow) /).first();
  await pill.click();
  await expect(pill).toHaveText('Follow');
  // The second word of the label is the name, so “Follow mara” gives “mara”.
  const [, author = ''] = (await pill.getAttribute('aria-label'))?.split(' ') ?? [];

  await page.context().setOffline(true);
  await page.getByText(author, { exact: true }).filter({ visible: true }).first().click();
  await expect(page.getByText('This profile could not be loaded. Please try again.')).toBeVisible();
  await page.context().setOffline(false);
  await button(page, 'Follow').click();
  await expect(button(page, 'Unfollow')).toBeVisible();
  await page.goBack();
  // The post was left open behind the profile, and its button has to show the follow made there.
  await expect(pill).toHaveText('Unfollow');
});
