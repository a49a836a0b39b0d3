/*
 * Walks an older balance through its conversion in the browser, from the review to the ready
 * balance, always with the same account. Before each test the sandbox holds its operations, so a
 * conversion stays prepared until the test advances it. The tests share two steps, the longer of
 * which contains the shorter, and differ in what comes next: a cancel, a restart, a cut connection
 * or a lost answer. Where it matters how often a confirmation went out, the sandbox is asked, not
 * the page.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './murn';

const LEGACY = 'legacy@murn.test';
/**
 * Used as the filter for counting requests and, spread into a fault, as the call to break, so both
 * mean the same request.
 */
const CONFIRM = { method: 'POST', path: '/api/agg/funding/migration/confirm' };

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const seesHeading = (page: Page, name: string) =>
  expect(page.getByRole('heading', { name, exact: true })).toBeVisible();

/**
 * Ends with the review open and nothing confirmed. The amounts are the same on both sides, 640.00
 * for 640.00.
 */
async function review(page: Page) {
  await press(page, 'Review conversion');
  await seesHeading(page, 'Review your conversion');
  await expect(page.getByText('640.00 mUSD')).toBeVisible();
  await expect(page.getByText('640.00 USDC.e')).toBeVisible();
}

async function convert(page: Page) {
  await review(page);
  await press(page, 'Convert and activate');
  await seesHeading(page, 'Conversion prepared');
}

test.beforeEach(async ({ sandbox, openSignedIn }) => {
  // Held before the page opens, so nothing moves on by itself between two checks.
  await sandbox.holdOperations(true);
  await openSignedIn('/funding-migration', LEGACY);
});

test('an older balance is moved once and followed to its end', async ({ page, sandbox }) => {
  await convert(page);
  await sandbox.advance({ kind: 'migration', to: 'completed' });
  await press(page, 'Check status');
  await seesHeading(page, 'Your balance is ready');
  await expect(page.getByText('Transaction', { exact: true })).toBeVisible();
  expect(await sandbox.requests(CONFIRM)).toHaveLength(1);
  await press(page, 'Continue to Add Funds');
  await expect(page).toHaveURL(/\/setup\?view=funds/);
});

test('a conversion is called off before it is sent, and reviewed anew', async ({ page }) => {
  await review(page);
  await press(page, 'Convert and activate');
  await press(page, 'Cancel conversion');
  await seesHeading(page, 'Conversion cancelled');
  // The review must open straight from the cancelled page, without a reload.
  await review(page);
});

test('who waits for a conversion after a restart goes on when it is over', async ({
  page,
  sandbox,
}) => {
  await convert(page);
  await page.goto('/withdraw');
  await expect(page.getByText(/^We couldn’t verify your withdrawal account\./)).toBeVisible();
  // No reload follows: the open page has to notice the end by itself.
  await sandbox.advance({ kind: 'migration', to: 'completed' });
  await expect(page.getByLabel('Withdrawal amount')).toBeVisible();
});

test('a conversion is followed also after a start without a connection', async ({
  page,
  place,
  sandbox,
}) => {
  await convert(page);
  const server = `${place.serverUrl}/**`;
  // Cuts off the server only; the page itself still loads.
  await page.route(server, (route) => route.abort());
  await page.goto('/withdraw');
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible();
  // The app asks for a sign of life once the connection has been gone for a while.
  await page.waitForRequest('**/app-version');
  await page.unroute(server);
  // Nobody presses "Try again": the page must find the connection again by itself.
  await expect(page.getByText(/^We couldn’t verify your withdrawal account\./)).toBeVisible();
  await sandbox.advance({ kind: 'migration', to: 'completed' });
  await expect(page.getByLabel('Withdrawal amount')).toBeVisible();
});

test('a confirmation whose answer was lost is found again after a restart', async ({
  page,
  sandbox,
}) => {
  await review(page);
  // A browser sends a request again by itself where the line broke.
  await sandbox.failNext({ ...CONFIRM, drop: true, afterWork: true, times: 'always' });
  await press(page, 'Convert and activate');
  await expect(page.getByText(/^Your conversion is still being checked\./)).toBeVisible();
  // A second review offered here could start a second conversion while the first is still
  // undecided.
  await expect(page.getByRole('button', { name: 'Review conversion' })).toHaveCount(0);
  await sandbox.clearFaults();

  await page.reload();
  await seesHeading(page, 'Conversion prepared');
  await sandbox.advance({ kind: 'migration', to: 'completed' });
  await press(page, 'Check status');
  await seesHeading(page, 'Your balance is ready');
  const sent = await sandbox.requests(CONFIRM);
  // How often it was sent is left open, since the browser may repeat it. Three sends under one key
  // give a set of 1; a fresh key after the reload would give 2.
  expect(new Set(sent.map(({ key }) => key)).size).toBe(1);
});
