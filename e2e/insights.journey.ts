import type { Page } from '@playwright/test';
import { liveControlOf } from '../sandbox/live/control';
import { signedIn } from '../sandbox/testClient';
import { quotingVenues } from '../src/money/venueNames';
import { expect, test } from './murn';
import { questionAt, swipe } from './trade';

const INSIGHTS = '/api/agg/insights';

/** From Home, as people come: by then the app knows which money system is theirs. */
async function openInsights(page: Page) {
  await expect(page.getByText(/^\$?[1-9][\d,]*\.\d\d$/).first()).toBeVisible();
  await page.getByRole('tab', { name: 'Insights' }).click();
  await expect(page.getByText('All-time P&L')).toBeVisible();
}

async function choose(page: Page, picker: RegExp, option: string) {
  await page.getByRole('button', { name: picker }).click();
  await page.getByRole('menuitem', { name: option }).click();
}

test('how somebody is doing, in four periods', async ({ page, sandbox, openSignedIn }) => {
  await openSignedIn();
  await openInsights(page);
  await expect(page.getByText('Before fees')).toBeVisible();
  const reads = await sandbox.requests({ path: INSIGHTS });

  await choose(page, /Change period/, 'Past 7 days');
  await expect(page.getByText(/^7D P&L · since /)).toBeVisible();
  await choose(page, /Change period/, 'Past day');
  await expect(page.getByText(/^1D P&L · since /)).toBeVisible();
  expect(await sandbox.requests({ path: INSIGHTS })).toHaveLength(reads.length);

  await page.getByRole('tab', { name: 'Stats' }).click();
  await expect(page.getByRole('heading', { name: 'P&L by day' })).toBeVisible();
  const cash = page.getByText('Cash balance').locator('xpath=following-sibling::*[1]');
  await expect(cash).toHaveText(/^\$[\d,]+\.\d\d$/);
  const shown = (await cash.textContent())?.replace('$', '') ?? '';
  await expect(page.getByText(shown, { exact: true })).toBeVisible();

  await page.getByRole('tab', { name: 'Analytics' }).click();
  await expect(page.getByText('Venue allocation')).toBeVisible();
  await expect(page.getByText('Portfolio exposure')).toBeVisible();

  await page.getByRole('button', { name: /^P&L before venue and app fees/ }).click();
  await expect(page.getByText('About this P&L')).toBeVisible();
});

test('offline, the figures stay and say that they are old', async ({
  page,
  context,
  openSignedIn,
}) => {
  await openSignedIn();
  await openInsights(page);
  const positions = page.getByText('Current value');
  const held = await positions.count();
  expect(held).toBeGreaterThan(0);

  await context.setOffline(true);
  await page.getByRole('button', { name: 'Refresh', exact: true }).click();
  await expect(
    page.getByText('Insights could not be refreshed. Showing the last loaded data.'),
  ).toBeVisible();
  await expect(positions).toHaveCount(held);

  await context.setOffline(false);
  await page.getByRole('button', { name: 'Refresh', exact: true }).click();
  await expect(page.getByText('Insights could not be refreshed.')).toHaveCount(0);
});

test('a position is sold from here, and every figure agrees with the receipt', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const ann = 'ann@murn.test';
  const { conditionId } = await questionAt(0.6, place.serverUrl);
  await sandbox.addPerson({ email: ann, handle: 'ann', cashUsd: 50 });
  await sandbox.givePosition({
    account: ann,
    conditionId,
    outcomeIndex: 0,
    shares: 40,
    price: 0.3,
  });
  await openSignedIn('/home', ann);
  await openInsights(page);
  await page.getByRole('button', { name: /^Sell / }).click();
  await page.getByRole('button', { name: 'Max' }).click();
  await swipe(page, 'Review sale');
  await page.getByRole('button', { name: 'Confirm trade' }).click();
  await expect(page.getByRole('heading', { name: 'Sale completed' })).toBeVisible();
  const realized = page.getByText(/^(Est\. realized|Realized) P&L$/);
  const earned = await realized.locator('xpath=following-sibling::*[1]').textContent();
  expect(earned).toMatch(/^[+-]\$\d/);

  await page.getByRole('button', { name: 'Close' }).first().click();
  await expect(page.getByText('No open positions')).toBeVisible();
  await choose(page, /Change list/, 'Closed');
  // Once as the account's profit and once as the position's.
  await expect(page.getByText(earned ?? '', { exact: true })).toHaveCount(2);
});

test('a holding at ten venues is sold eight venues at a time', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const account = 'ann@murn.test';
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await sandbox.addPerson({ email: account, handle: 'ann', cashUsd: 50 });
  expect(quotingVenues).toHaveLength(10);
  const held = { account, conditionId, outcomeIndex: 0, shares: 40 } as const;
  for (const venue of quotingVenues) await sandbox.givePosition({ ...held, venue });
  await openSignedIn('/home', account);
  await openInsights(page);
  for (const venues of [8, 2]) {
    await page.getByRole('button', { name: /^Sell / }).click();
    await swipe(page, 'Review sale');
    await page.getByRole('button', { name: 'Confirm trade' }).click();
    await expect(page.getByText(`Sold across ${venues} venues`)).toBeVisible();
    await page.getByRole('button', { name: 'Close' }).first().click();
  }
  await expect(page.getByText('No open positions')).toBeVisible();
});

test('a holding that the sell sheet finds gone is no longer listed', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const email = 'ann@murn.test';
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await sandbox.addPerson({ email, handle: 'ann', cashUsd: 50 });
  await sandbox.givePosition({ account: email, conditionId, outcomeIndex: 0, shares: 40 });
  await openSignedIn('/home', email);
  await openInsights(page);
  const sell = page.getByRole('button', { name: /^Sell / });
  await expect(sell).toBeVisible();

  const ann = await signedIn(place.serverUrl, email);
  const sale = { conditionId, outcomeIndex: 0, side: 'sell', venue: 'all' };
  const quote = await ann.call('POST', '/api/agg/quotes', {
    body: { ...sale, amountAtomic: '40000000' },
  });
  const order = { quoteId: quote.body.quoteId };
  const headers = { 'Idempotency-Key': 'on another phone' };
  await ann.call('POST', '/api/agg/orders', { body: order, headers });

  await sell.click();
  await expect(page.getByText(/^You no longer hold shares in this position\./)).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).first().click();
  await expect(page.getByText('No open positions')).toBeVisible();
});

test('a lost position shows and shares no gain while the loss is on its way', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const ann = 'ann@murn.test';
  const { conditionId } = await questionAt(0.6, place.serverUrl);
  await sandbox.addPerson({ email: ann, handle: 'ann', cashUsd: 50 });
  const held = { account: ann, conditionId, outcomeIndex: 0, shares: 40, price: 0.3 } as const;
  await sandbox.givePosition(held);
  await openSignedIn('/home', ann);
  await openInsights(page);
  const gain = page.getByText(/^\+\$\d/);
  // Once as the account's profit and once as the position's.
  await expect(gain).toHaveCount(2);
  await page.getByRole('button', { name: 'Share position' }).click();
  await expect(page.getByText('Share your PnL')).toBeVisible();

  await sandbox.failNext({ path: INSIGHTS, waitMs: 'until released', times: 'always' });
  await sandbox.decideMarket(conditionId, 1);
  await expect(page.getByText('P&L unavailable')).toBeVisible();
  await expect(page.getByText('Share your PnL')).toBeHidden();
  await expect(page.getByRole('button', { name: 'Share position' })).toBeHidden();
  await expect(gain).toHaveCount(0);

  await sandbox.releaseCalls();
  await expect(page.getByText('No open positions')).toBeVisible();
  await expect(page.getByText('-$12.00')).toBeVisible();
});
