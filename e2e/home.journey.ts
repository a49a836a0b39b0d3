import type { Page } from '@playwright/test';
import type { DiscoverLists } from '../src/server/records/markets';
import { balance, expect, test } from './murn';

/** Opens Home and gives a market on it that stays open for the journey. */
async function openHome(page: Page, open: () => Promise<void>) {
  const reply = page.waitForResponse(/\/api\/markets\/discover$/);
  await open();
  const { trending }: DiscoverLists = await (await reply).json();
  const lasting = Date.now() + 3_600_000;
  const market = trending.slice(0, 4).find(({ closesAtMs }) => (closesAtMs ?? 0) > lasting);
  if (!market) throw new Error('No trending market stays open.');
  return { market, card: page.getByRole('button').filter({ hasText: market.question }).first() };
}

test('Home shows the money, the markets, the rounds and the friends, and opens a market', async ({
  page,
  openSignedIn,
}) => {
  const { market, card } = await openHome(page, openSignedIn);
  await expect(page.getByText('Your balance')).toBeVisible();
  await expect(balance(page)).toBeVisible();
  for (const title of ['Trending', 'Popular', 'Up or Down', 'Activity']) {
    await expect(page.getByRole('button', { name: title, exact: true })).toBeVisible();
  }
  await expect(page.getByText('Price to beat').first()).toBeVisible();
  await expect(page.getByRole('button', { name: /^Unlike|^Like/ }).first()).toBeVisible();

  await card.click();
  await expect(page).toHaveURL(new RegExp(`/market/${market.conditionId}$`));
});

test('a first start without markets says so, and "Try again" reads at once', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.failNext({ path: '/api/markets/discover', status: 429, times: 'always' });
  await openSignedIn();
  await expect(page.getByText('Markets could not be loaded.').first()).toBeVisible();
  await sandbox.clearFaults();
  await page.getByRole('button', { name: 'Try again' }).first().click();
  await expect(page.getByRole('button', { name: /Open comments$/ }).first()).toBeVisible();
  await expect(page.getByText('Markets could not be loaded.')).toHaveCount(0);
});

test('Home opens without a network, with what it showed last', async ({
  page,
  place,
  openSignedIn,
}) => {
  const { card } = await openHome(page, openSignedIn);
  await expect(card).toBeVisible();
  const money = await balance(page).innerText();
  await place.stopServer();
  await page.reload();
  await expect(card).toBeVisible();
  await expect(page.getByText(money).first()).toBeVisible();
  await expect(page.getByText('Markets could not be loaded.')).toHaveCount(0);
});
