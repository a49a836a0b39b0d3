/*
 * Tests the frame around the screens: what shows when fonts, a screen or the build number stop the
 * app from opening normally, and whether it recovers. The disturbance is put in place before the
 * page loads, the message is checked, and then the cause is removed and the app has to go on. One
 * further test walks through the addresses of the app, and the last opens it with a clock that is
 * wrong.
 */
import { balance, expect, returnToPage, test } from './murn';

test('without its fonts the app says so, and opens once they load', async ({ page }) => {
  await page.route(/\.ttf/, (route) => route.abort());
  await page.goto('/');
  await expect(page.getByRole('heading', { name: 'Murn couldn’t finish loading' })).toBeVisible();
  await expect(
    page.getByText('The app’s fonts could not be loaded. Try again to open Murn.'),
  ).toBeVisible();
  // The block must be lifted before the retry, which would otherwise fail in the same way.
  await page.unroute(/\.ttf/);
  await page.getByRole('button', { name: 'Retry loading Murn' }).click();
  await expect(page.getByText('Continue with email')).toBeVisible();
});

test('a screen that fails says so, and opens again', async ({ page, openSignedIn }) => {
  // A browser whose number formatter fails takes down the first screen with an amount on it.
  await page.addInitScript(() => {
    // A getter decides anew each time the formatter is used, so it can be mended later in the same
    // page, even for formatters that already exist.
    Object.defineProperty(Intl.NumberFormat.prototype, 'format', {
      configurable: true,
      get() {
        if (!('mended' in globalThis)) throw new Error('No formatter');
        return (value: number) => value.toFixed(2);
      },
    });
  });
  await openSignedIn('/home');
  await expect(page.getByRole('heading', { name: 'Something went wrong' })).toBeVisible();
  await expect(
    page.getByText(
      'Murn ran into a problem and couldn’t show this screen. Try again to reopen it.',
    ),
  ).toBeVisible();
  // The mark lives in the running page and would be lost on a reload, so the screen has to reopen
  // through its own button.
  await page.evaluate(() => Object.assign(globalThis, { mended: true }));
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('tab', { name: 'Home', selected: true })).toBeVisible();
});

test('a build below the minimum is covered until the minimum drops', async ({ page, place }) => {
  await place.sandbox.setMinimumBuild(42);
  // Build 41 is one below the minimum of 42. Later the minimum drops to 41, and a build equal to
  // the minimum is let in.
  await page.addInitScript(() => localStorage.setItem('murn.dev.build', '41'));
  await page.goto('/');
  const title = page.getByRole('heading', { name: 'Update Murn' });
  await expect(title).toBeVisible();
  await expect(
    page.getByText(
      'This version of Murn is out of date. Download the new version to keep using Murn.',
    ),
  ).toBeVisible();
  await expect(page.getByRole('button', { name: 'Download update' })).toBeVisible();

  // With the server gone, the reloaded page cannot ask for the minimum again, so the cover has to
  // come from what was kept before.
  await place.stopServer();
  await page.reload();
  await expect(title).toBeVisible();

  await place.startServer();
  await place.sandbox.setMinimumBuild(41);
  await returnToPage(page);
  await expect(title).toBeHidden();
});

test('every screen of the app opens by its address', async ({ page, openSignedIn }) => {
  // Triples the time limit, as 35 addresses are opened one after another.
  test.slow();
  const errors: string[] = [];
  // Gathers uncaught errors from before the first page to the end, so an error counts even on a
  // screen that looks right.
  page.on('pageerror', (error) => errors.push(error.message));
  await openSignedIn('/home');
  const screens = [
    '/search',
    '/community',
    '/insights',
    '/profile',
    '/setup',
    '/coinbase-deposit',
    '/stripe-deposit',
    '/funding-migration',
    '/market/0x1',
    '/markets',
    '/up-or-down',
    '/activity',
    '/blocked-accounts',
    '/followers/ana',
    '/notifications',
    '/post/1',
    '/u/ana',
    '/bonus-guilds',
    '/guilds',
    '/guilds/1',
    '/guilds/create',
    '/guilds/edit',
    '/guilds/join',
    '/guilds/lobby',
    '/settings',
    '/stories',
    '/stories/create',
    '/trade/buy',
    '/trade/sell',
    '/trade/redeem',
    '/trade/routing',
    '/trade/result',
    '/wallet-history',
    '/wallet-history/deposits',
    '/withdraw',
  ];
  // These two addresses lead to another screen; all others must keep their own path. Only the path
  // is compared, so a query that gets added does not matter.
  const leadOn: Record<string, string> = {
    '/guilds': '/community',
    '/guilds/lobby': '/community',
  };
  for (const screen of screens) {
    await page.goto(screen);
    const title = page.getByRole('heading');
    // A page whose subject does not exist has no title, but a way back, and a list may stand in a tab.
    const wayBack = page.getByRole('button', { name: /^(Back|Close)/ });
    const tab = page.getByRole('tab', { selected: true });
    // Passing the address as the message makes a failure name the screen it happened on.
    await expect(title.or(wayBack).or(tab).first(), screen).toBeVisible();
    await expect(title.filter({ hasText: 'Something went wrong' }), screen).toBeHidden();
    await expect(page, screen).toHaveURL(({ pathname }) => pathname === (leadOn[screen] ?? screen));
  }
  expect(errors).toEqual([]);
});

test('a phone whose clock is an hour off still shows the balance', async ({
  page,
  openSignedIn,
}) => {
  // 3,600,000 milliseconds are one hour. The clock is set before the app opens, so the sign-in and
  // the first reads already run with the wrong time.
  await page.clock.install({ time: Date.now() + 3_600_000 });
  await openSignedIn();
  await expect(balance(page)).toBeVisible();
});
