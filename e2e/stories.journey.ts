/*
 * Takes a story from a chosen photo to its deletion, and checks what a poster and a viewer see on
 * the way. The poster has a browser context of its own, the viewer uses the test's page, and a
 * direct client reads the feed from the server. Uploading the picture and posting the story are
 * separate calls, and each is held or failed in turn to show what a retry repeats.
 */
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import sharp from 'sharp';
import { signedIn } from '../sandbox/testClient';
import { bringSession, button, expect, test } from './murn';

const ANN = 'ann@murn.test';
const PHOTO = join(__dirname, '..', 'assets', 'murn', 'tile2-sports.jpg');

/**
 * Only the parts of the feed's answer that are read here.
 */
type Feed = { authors: { userId: string; allSeen: boolean; stories: { mediaUrl: string }[] }[] };

const choosePhoto = async (page: Page) => {
  // The wait starts before the press and is awaited after it, as the event could otherwise pass
  // unnoticed.
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Choose a photo').click();
  await (await chooser).setFiles(PHOTO);
};

test('a story survives a broken line, is told once, watched by others, and taken back', async ({
  page,
  place,
  sandbox,
  browser,
  openSignedIn,
}) => {
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  const { userId } = await signedIn(place.serverUrl, ANN);
  const context = await browser.newContext({ baseURL: place.appUrl });
  const ann = await context.newPage();
  await bringSession(ann, place, ANN);
  // Each upload leaves its authorization header here, or undefined if it had none, so the list
  // both counts the uploads and shows that no token went with them.
  const uploadTokens: (string | undefined)[] = [];
  ann.on('request', (request) => {
    if (request.method() === 'PUT') uploadTokens.push(request.headers().authorization);
  });

  await ann.goto('/stories/create');
  await choosePhoto(ann);
  await button(ann, 'Write a caption').click();
  await ann.getByLabel('Caption').fill('Game night');
  await ann.getByRole('radio', { name: 'Lime' }).click();
  await button(ann, 'Done').click();

  const posting = { method: 'POST', path: '/api/users/*/stories' };
  await sandbox.failNext({ method: 'PUT', path: '/uploads/*', waitMs: 'until released' });
  await button(ann, 'Share story').click();
  // The upload has to be under way before it is given up, or there would be nothing to stop.
  await expect.poll(() => uploadTokens.length).toBe(1);
  await button(ann, 'Back').click();
  await expect(ann.getByText('Sharing…')).toHaveCount(0);
  await sandbox.releaseCalls();

  await sandbox.failNext({ method: 'PUT', path: '/uploads/*', status: 500 });
  await button(ann, 'Share story').click();
  await expect(ann.getByText(/Your story wasn’t shared/)).toBeVisible();
  await expect(ann.getByText('Game night')).toBeVisible();
  // Neither the upload given up nor the failed one may lead to a post.
  expect(await sandbox.requests(posting)).toHaveLength(0);
  // The story is stored although the answer is an error, so the next try has to end with the same
  // single story.
  await sandbox.failNext({ ...posting, status: 504, afterWork: true });
  await button(ann, 'Try again').click();
  await expect(ann.getByText(/Your story wasn’t shared/)).toBeVisible();
  await button(ann, 'Try again').click();
  await expect(ann).toHaveURL(/\/community$/);
  // Three uploads were made: one given up, one failed and one that worked. The last try adds none,
  // so it used the picture already uploaded.
  expect(uploadTokens).toEqual([undefined, undefined, undefined]);

  const demo = await signedIn(place.serverUrl);
  // Finds the poster's entry in the feed as the other account gets it, or undefined when there is
  // none.
  const told = async () => {
    const { body } = await demo.call<Feed>('GET', '/api/stories/feed');
    return body.authors.find((author) => author.userId === userId);
  };
  const stories = (await told())?.stories ?? [];
  expect(stories).toHaveLength(1);
  const picture = await fetch(stories[0]?.mediaUrl ?? '');
  expect(await sharp(await picture.arrayBuffer()).metadata()).toMatchObject({
    format: 'jpeg',
    width: 1080,
    height: 1920,
  });

  await openSignedIn('/community');
  await button(page, "View ann's story").click();
  await expect(page.getByRole('img', { name: 'Story of ann, 1 of 1' })).toBeVisible();
  await expect.poll(async () => (await told())?.allSeen).toBe(true);

  await button(ann, 'View your story').click();
  // A running story would move on by itself and take its delete button along.
  await button(ann, 'Pause').click();
  await button(ann, 'Delete story').click();
  await ann.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(button(ann, 'Delete story')).toHaveCount(0);
  expect(await told()).toBeUndefined();
  // The last story leads back by itself, and would take the next address with it.
  await expect(page).toHaveURL(/\/community$/);
  await page.goto(`/stories?author=${userId}`);
  await expect(page.getByText('This story is over')).toBeVisible();
  await context.close();
});

test('a story given up too late says so, and leaves the caption that is being written', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/stories/create');
  await choosePhoto(page);
  const posting = { method: 'POST', path: '/api/users/*/stories' };
  await sandbox.failNext({ ...posting, waitMs: 'until released' });
  await button(page, 'Share story').click();
  // The call has to have reached the server before going back, or the story could still be stopped
  // in time.
  await expect.poll(async () => (await sandbox.requests(posting)).length).toBe(1);
  // The second tap isn't for the “Back” that leaves the studio.
  await button(page, 'Back').dblclick();
  await button(page, 'Write a caption').click();
  await page.getByLabel('Caption').fill('Half a thought');
  // The answer arrives while the caption is open, which is when it could wrongly close or clear
  // it.
  await sandbox.releaseCalls();
  await expect(page.getByText('It was too late to stop it: your story is up.')).toBeVisible();
  await button(page, 'Done').click();
  await expect(page.getByText('Half a thought')).toBeVisible();
});
