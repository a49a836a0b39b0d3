/*
 * Checks the page of a match, whose many lines are markets of their own. Each test takes a fitting
 * market by its kind from the live control, arranges holdings or failures through the sandbox, and
 * then reads the page as a user would. What the first reading has to meet is arranged before the
 * page is opened; what has to reach an open page is done afterwards.
 */
import { liveControlOf } from '../sandbox/live/control';
import { signedIn } from '../sandbox/testClient';
import type { MatchBoard } from '../src/server/records/markets';
import { expect, test } from './murn';

const ANN = 'ann@murn.test';

test('a game shows its lines, the held one first, and each buys itself', async ({
  page,
  place,
  openSignedIn,
}) => {
  const live = liveControlOf(place.serverUrl);
  const { conditionId } = await live.example('game');
  const { call } = await signedIn(place.serverUrl);
  const { body: detail } = await call<{ sports: { gameKey: string } }>(
    'GET',
    `/api/markets/${conditionId}`,
  );
  // The gameKey comes from the market's own answer, so the expected title and spread are the
  // server's and not written down here.
  const { body: board } = await call<MatchBoard>('GET', `/api/matches/${detail.sports.gameKey}`);
  const [spread] = board.spreads;
  if (!spread) throw new Error('The game has no spread.');
  await place.sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  // The position is put on the spread's own conditionId, which need not be the one the page is
  // opened by.
  await place.sandbox.givePosition({
    account: ANN,
    conditionId: spread.conditionId,
    outcomeIndex: 0,
    shares: 20,
  });

  await openSignedIn(`/market/${conditionId}`, ANN);
  await expect(page.getByRole('heading', { name: board.title })).toBeVisible();
  await expect(page.getByText('Starts in')).toBeVisible();
  await expect(page.getByTestId('my-position-card')).toContainText('My position');
  await expect(page.getByTestId('held-line-dot')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Sell position' })).toBeVisible();

  // Another number of the same spread is not held.
  await page.getByRole('button', { name: 'Next line' }).first().click();
  await expect(page.getByRole('button', { name: 'Sell position' })).toBeHidden();

  // No reload follows, so the new text has to reach the page while it stands open.
  await live.decideBook(conditionId, 0);
  await expect(page.getByText('Settles after the match')).toBeVisible();

  await page.getByRole('tab', { name: 'Player Props' }).click();
  await page.getByRole('button', { name: /^Buy / }).first().click();
  await expect(page).toHaveURL(/\/trade\/buy\?/);
  // A prop that carried the id of the opened page into the trade would buy the wrong line.
  expect(new URL(page.url()).searchParams.get('market')).not.toBe(conditionId);
});

test('a game whose lines can’t be read says so, and keeps its page', async ({
  page,
  place,
  openSignedIn,
}) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('game');
  await place.sandbox.failNext({ path: '/api/matches/*', status: 503 });
  await openSignedIn(`/market/${conditionId}`);
  await expect(page.getByText('Lines are unavailable for this match right now.')).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Comments' })).toBeVisible();

  // Opened from a list, it stands on what that knew.
  await page.goto('/markets');
  const game = page.getByRole('button', { name: / vs\. / }).first();
  await expect(game).toBeVisible();
  // Both faults last, so no repeated read can fill the page in. They are set only after the list
  // has shown its game, because that list is all the page has left to draw on.
  await place.sandbox.failNext({ path: '/api/markets/0x*', status: 503, times: 'always' });
  await place.sandbox.failNext({ path: '/api/matches/*', status: 503, times: 'always' });
  await game.click();
  await expect(page.getByText('Lines are unavailable for this match right now.')).toBeVisible();
});

test('a game that was called off tells what was paid, and awaits nothing', async ({
  page,
  place,
  openSignedIn,
}) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('cancelled');
  await openSignedIn(`/market/${conditionId}`);
  // Both sides are paid alike, so exactly two groups have to end in the same sum.
  await expect(page.getByRole('group', { name: /: Paid 50¢$/ })).toHaveCount(2);
  await expect(page.getByText('50/50 · each share paid 50¢').first()).toBeVisible();
  await expect(page.getByText('Awaiting result')).toBeHidden();
});
