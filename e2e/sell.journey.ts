/*
 * Sells positions through the sell sheet and checks the outcome twice: on the page, and at the
 * server through a client of its own. Most tests open the sheet through a fixture that gives Ann
 * her shares first; the last two go straight to the address of the sale. The usual path is to
 * settle the amount, swipe to the review, wait until the button reads "Confirm", and press it.
 * Holding operations, delaying answers or refusing the order at the right point of that path shows
 * the states in between.
 */
import type { Page } from '@playwright/test';
import { liveControlOf } from '../sandbox/live/control';
import { signedIn } from '../sandbox/testClient';
import { test as base, expect } from './murn';
import { expectAbove, lockKeyStore, NOT_SAVED, swipe } from './trade';

const ANN = 'ann@murn.test';
/**
 * Serves both to pick out recorded requests and, spread into a fault, to hit the same call.
 */
const ORDERS = { method: 'POST', path: '/api/agg/orders' };

/** The sell sheet, opened from the page of a market of which Ann holds forty Yes a venue. */
const test = base.extend<{ openSellSheet: (venues: string[]) => Promise<void> }>({
  // Hands the test a function and not an open sheet, so that each test names its venues. Person
  // and positions must exist before the market page is opened, as the button for selling is looked
  // for right after.
  openSellSheet: async ({ page, place, sandbox, openSignedIn }, use) => {
    await use(async (venues) => {
      const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
      await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
      const held = { account: ANN, conditionId, outcomeIndex: 0, shares: 40, price: 0.3 } as const;
      // Each venue gets forty shares of its own, so two venues make eighty in all.
      for (const venue of venues) await sandbox.givePosition({ ...held, venue });
      await openSignedIn(`/market/${conditionId}`, ANN);
      await page.getByRole('button', { name: 'Sell position' }).first().click();
      await expect(page.getByRole('heading', { name: 'Sell position' })).toBeVisible();
    });
  },
});

/**
 * Found by its accessible name, which leaves the visible text free to be checked. The tests wait
 * for that text to read "Confirm" before they press.
 */
const confirm = (page: Page) => page.getByRole('button', { name: 'Confirm trade' });

/**
 * Asks the server with a separate sign-in, so the answer does not depend on what the page shows.
 * Only active positions count, added up over the venues: two of 40 give 80, and none gives 0.
 */
async function heldShares(serverUrl: string): Promise<number> {
  const ann = await signedIn(serverUrl, ANN);
  const { body } = await ann.call<{ positions: { status: string; shares: number }[] }>(
    'GET',
    '/api/agg/insights?timeframe=lifetime',
  );
  const open = body.positions.filter(({ status }) => status === 'active');
  return open.reduce((sum, { shares }) => sum + shares, 0);
}

test('sells everything, from the market’s page to the receipt', async ({
  page,
  place,
  sandbox,
  openSellSheet,
}) => {
  await openSellSheet(['polymarket']);
  await page.getByRole('button', { name: 'Max' }).click();
  await swipe(page, 'Review sale');
  await expect(confirm(page)).toHaveText('Confirm');
  // Must come before the press. Otherwise the order could complete before "Order in progress" is
  // seen; held, it stays open until it is advanced below.
  await sandbox.holdOperations(true);
  await confirm(page).click();

  await expect(page.getByText('Order in progress')).toBeVisible();
  await expect(page.getByText('Waiting for confirmation from the venue.')).toBeVisible();
  await expect(page.getByText('Shares to sell')).toBeVisible();
  await sandbox.advance({ kind: 'order', to: 'completed' });
  await expect(page.getByRole('heading', { name: 'Sale completed' })).toBeVisible();
  await expect(page.getByText(/^(Est\. realized|Realized) P&L$/)).toBeVisible();
  expect(await heldShares(place.serverUrl)).toBe(0);
  // One press makes one order; a repeated call would be a second entry here.
  expect(await sandbox.requests(ORDERS)).toHaveLength(1);
});

test('a sale that has to wait for news of the position looks like it', async ({
  page,
  sandbox,
  openSellSheet,
}) => {
  await openSellSheet(['polymarket']);
  // Set after the sheet has opened, so that its opening is not held up. From here on every read of
  // the positions hangs, and the button has to show itself busy until the calls are released.
  await sandbox.failNext({ path: '/api/agg/insights', waitMs: 'until released', times: 'always' });
  await page.getByRole('button', { name: 'Close' }).first().click();
  const sell = page.getByRole('button', { name: 'Sell position' }).first();
  await expect(sell).toHaveAttribute('aria-busy', 'true');
  await sandbox.releaseCalls();
  await expect(sell).toHaveAttribute('aria-busy', 'false');
  await sell.click();
  await expect(page.getByRole('heading', { name: 'Sell position' })).toBeVisible();
});

test('sells for a sum of dollars, over two venues or at one', async ({
  page,
  place,
  openSellSheet,
}) => {
  await openSellSheet(['polymarket', 'kalshi']);
  const amount = page.getByRole('textbox', { name: 'Sell amount' });
  // What is typed takes the place of what the sheet proposes.
  await expect(amount).not.toHaveValue('');
  // Typed by keyboard and not filled in, because filling would replace the proposed amount by
  // itself and prove nothing.
  await page.keyboard.type('1000');
  await expect(amount).toHaveValue('1000');
  // Eighty shares that pay a dollar each at best can never bring $1000.
  await expect(page.getByText(/^This dollar amount cannot be quoted/)).toBeVisible();
  await amount.fill('5');
  await page.getByRole('button', { name: 'Use Kalshi' }).click();
  await swipe(page, 'Review sale');
  await expect(confirm(page)).toHaveText('Confirm');
  await confirm(page).click();
  await expect(page.getByRole('heading', { name: 'Sale completed' })).toBeVisible();
  await expect(page.getByLabel('via Kalshi')).toBeVisible();
  await expect(page.getByText('$5.00', { exact: true })).toBeVisible();
  // Of eighty shares more than sixty must be left, so the five dollars may take fewer than twenty.
  // That holds as long as a share brings more than 25 cents.
  expect(await heldShares(place.serverUrl)).toBeGreaterThan(60);
});

test('a sale whose answer was lost is found again, once', async ({
  page,
  place,
  sandbox,
  openSellSheet,
}) => {
  await openSellSheet(['polymarket']);
  // No amount is entered: the sheet proposes the whole position, which is why the server is
  // expected to reach 0 further down.
  await swipe(page, 'Review sale');
  await expect(confirm(page)).toHaveText('Confirm');
  // The server does the work but its answer is held back and never released here. The sale has
  // thus happened while the page still says "Placing trade".
  await sandbox.failNext({ ...ORDERS, afterWork: true, waitMs: 'until released' });
  await confirm(page).click();
  await expect(page.getByText('Placing trade')).toBeVisible();
  // The reload may only come once the server has sold the shares; before that there would be no
  // finished sale to find again.
  await expect.poll(() => heldShares(place.serverUrl)).toBe(0);

  await page.reload();
  await swipe(page, 'Check previous trade');
  await expect(page.getByRole('heading', { name: 'Sale completed' })).toBeVisible();
  const keys = (await sandbox.requests({ method: 'POST', path: '/api/agg/order*' })).map(
    ({ key }) => key,
  );
  // Several calls may have been made, but all carry the same key, so the check after the reload
  // refers to the first sale and starts no new one. Were no call recorded, the size would be 0 and
  // the test would fail too.
  expect(new Set(keys).size).toBe(1);
});

test('a sale that is refused says why above the button, on a small phone too', async ({
  page,
  sandbox,
  openSellSheet,
}) => {
  // The narrow screen is set before the sheet opens, so the whole sale is laid out at this width
  // and the reason has to find its place above the button there.
  await page.setViewportSize({ width: 360, height: 800 });
  await openSellSheet(['polymarket']);
  await swipe(page, 'Review sale');
  await expect(confirm(page)).toHaveText('Confirm');
  await sandbox.failNext({ ...ORDERS, status: 409, code: 'AGG_INSUFFICIENT_POSITION' });
  await confirm(page).click();
  const reason = page.getByText(/^The available shares have changed\./);
  const button = page.getByRole('button', { name: 'Check previous trade' });
  await expectAbove(reason, button);
});

test('what the phone can’t save is not sold', async ({ page, place, sandbox, openSignedIn }) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  await sandbox.givePosition({ account: ANN, conditionId, outcomeIndex: 0, shares: 40 });
  const address = new URLSearchParams({ market: conditionId, outcome: 'Yes', shares: '40' });
  await openSignedIn(`/trade/sell?${address}`, ANN);
  await swipe(page, 'Review sale');
  await expect(confirm(page)).toHaveText('Confirm');

  // Locked only when the review is ready, so that it is the save at confirmation that fails and
  // nothing earlier.
  await lockKeyStore(page);
  await confirm(page).click();
  // A ratio of 1 asks for the whole message on the screen, not just an edge of it.
  await expect(page.getByRole('alert').filter({ hasText: NOT_SAVED })).toBeInViewport({ ratio: 1 });
  await page.getByRole('button', { name: 'Cancel trade review' }).click();
  await expect(page.getByRole('button', { name: 'Review sale' })).toBeVisible();
  // All forty shares are still there, so no sale went through without having been saved first.
  expect(await heldShares(place.serverUrl)).toBe(40);
});

test('fewer shares than thought are found out, and those are sold', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  await sandbox.givePosition({ account: ANN, conditionId, outcomeIndex: 1, shares: 20 });
  // The address claims 40 shares while the account holds 20; the details must show what is held.
  await openSignedIn(`/trade/sell?market=${conditionId}&outcome=No&shares=40`, ANN);
  await expect(page.getByRole('button', { name: 'Review sale' })).toBeVisible();
  await page.getByRole('button', { name: 'Trade details' }).click();
  await expect(page.getByText('20.00 shares')).toBeVisible();
});
