/*
 * Checks that screens catch up with money and positions that change while nobody is looking at the
 * sheet that caused it. Each test starts an operation from a known $50.00, closes its sheet while
 * the operation or its answer is still held, then lets it go and follows the result over the other
 * screens. The helpers look at visible elements only, as the tests move through several screens on
 * which the same names and texts occur.
 */
import type { Page } from '@playwright/test';
import { liveControlOf } from '../sandbox/live/control';
import { button, expect, test } from './murn';
import { swipe } from './trade';

const ANN = 'ann@murn.test';
/**
 * For changes that arrive on their own after the server has moved on, not in direct answer to a
 * press.
 */
const SOON = { timeout: 10_000 };
/**
 * Limits a search to what can be seen. A count of 0 with this filter therefore means that none is
 * visible, not that none exists in the document.
 */
const shown = { visible: true };
const shownButton = (page: Page, name: string | RegExp) => button(page, name).filter(shown);
const tab = (page: Page, name: string) =>
  page.getByRole('tab', { name, exact: true }).filter(shown);
const text = (page: Page, wanted: string | RegExp) => page.getByText(wanted).filter(shown);

test('a sale that ends behind a closed sheet shows on every screen', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const { conditionId, question } = await liveControlOf(place.serverUrl).example('yes/no');
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  const held = { conditionId, outcomeIndex: 0, shares: 40, venue: 'polymarket' } as const;
  await sandbox.givePosition({ account: ANN, ...held });
  await openSignedIn('/home', ANN);
  await expect(text(page, '$50.00').first()).toBeVisible();
  await tab(page, 'Insights').click();
  await text(page, question).first().click();

  await shownButton(page, 'Sell position').first().click();
  await shownButton(page, 'Max').click();
  await swipe(page, 'Review sale');
  // Held before the press, so the sheet can be closed while the order is still open.
  await sandbox.holdOperations(true);
  await shownButton(page, 'Confirm trade').click();
  await shownButton(page, 'Close order status').click();
  await expect(shownButton(page, 'Sell position').first()).toBeVisible();
  await sandbox.advance({ kind: 'order', to: 'completed' });
  // Nothing is pressed between the completion and this check; the button has to go by itself.
  await expect(shownButton(page, 'Sell position')).toHaveCount(0, SOON);

  await shownButton(page, /^Buy No/)
    .first()
    .click();
  // $50 and the proceeds of 40 shares must land between $60 and $69.99, which fits any price from
  // 25 to just under 50 cents a share.
  await expect(text(page, /^Available \$6\d\.\d\d$/)).toBeVisible(SOON);
  await shownButton(page, 'Close').first().click();
  await shownButton(page, 'Back').first().click();
  await expect(text(page, 'No open positions')).toBeVisible(SOON);
  await expect(shownButton(page, 'Check previous trade')).toHaveCount(0);
});

test('a payout that arrives behind a closed sheet is no longer owed', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  await sandbox.givePosition({ account: ANN, conditionId, outcomeIndex: 0, shares: 40 });
  // Decided for outcome 0, the side Ann holds, before the app is opened, so the position is
  // already closed when Insights lists it.
  await sandbox.decideMarket(conditionId, 0);
  await openSignedIn('/home', ANN);
  await expect(text(page, '$50.00').first()).toBeVisible();
  await tab(page, 'Insights').click();
  await shownButton(page, /Change list$/).click();
  await page.getByRole('menuitem', { name: 'Closed' }).click();
  await shownButton(page, 'Review payout').click();
  await sandbox.holdOperations(true);
  const claims = { method: 'POST', path: '/api/agg/redemptions' };
  // A second hold beside the one above: this keeps the answer to the claim back until the calls
  // are released, while the payout itself stays open until it is advanced.
  await sandbox.failNext({ ...claims, waitMs: 'until released' });
  await swipe(page, 'Swipe to claim payout');
  // The sheet may be closed only after the claim has left the page, or there would be nothing
  // under way to come back to.
  await expect.poll(async () => (await sandbox.requests(claims)).length).toBe(1);
  await shownButton(page, 'Close').first().click();
  await expect(shownButton(page, 'Check saved payout')).toBeVisible();
  await sandbox.releaseCalls();
  await expect(text(page, /^Payout is processing\./)).toBeVisible(SOON);
  await expect(shownButton(page, 'Review payout')).toHaveCount(0);

  await sandbox.advance({ kind: 'redemption', to: 'completed' });
  await expect(shownButton(page, 'Check saved payout')).toHaveCount(0, SOON);
  // Forty winning shares pay a dollar each, so $50 becomes $90.
  await expect(text(page, '90.00').first()).toBeVisible(SOON);
});

test('after a purchase Home never shows the money from before it', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  await openSignedIn('/home', ANN);
  await expect(text(page, '$50.00').first()).toBeVisible();
  await page.goto(`/market/${conditionId}`);
  await shownButton(page, /^Buy Yes/)
    .first()
    .click();
  await page.getByRole('textbox', { name: 'Amount' }).fill('10');
  await swipe(page, 'Review venues');
  // Both reads are held from before the purchase, so no fresh sum can reach the page. It has to
  // show that it is loading, and not the $50 it knew.
  for (const path of ['/api/users/*/balance', '/api/agg/account']) {
    await sandbox.failNext({ path, times: 'always', waitMs: 'until released' });
  }
  await shownButton(page, 'Confirm trade').click();
  await shownButton(page, 'Close order status').click();
  await shownButton(page, 'Back').first().click();
  const loading = page.getByLabel('Loading balance').filter(shown);
  await expect(loading).toBeVisible();
  // The reload shows that a stored copy does not bring the old sum back either.
  await page.reload();
  await expect(loading).toBeVisible();
  await expect(text(page, /50\.00/)).toHaveCount(0);
  await sandbox.releaseCalls();
  // About $10 of the $50 is spent. The pattern takes $39 or $40 with any cents, so the cost may
  // differ a little from the ten typed.
  await expect(text(page, /^\$(39|40)\.\d\d$/)).toBeVisible(SOON);
});
