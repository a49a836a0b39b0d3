import type { Page } from '@playwright/test';
import { liveControlOf } from '../sandbox/live/control';
import type { DiscoverLists } from '../src/server/records/markets';
import { expect, test } from './murn';

/** Opens Home and gives a card on it whose market has one book of its own. */
async function openCard(page: Page, openHome: () => Promise<void>) {
  const reply = page.waitForResponse(/\/api\/markets\/discover$/);
  await openHome();
  const { trending, popular = [] }: DiscoverLists = await (await reply).json();
  const inView = [trending, popular].flatMap((markets) => markets.slice(0, 4));
  const lasting = Date.now() + 3_600_000;
  const market = inView.find(
    ({ kind, closesAtMs }) => kind !== 'multi' && (closesAtMs ?? 0) > lasting,
  );
  if (!market) throw new Error('Home shows no market with a book of its own.');
  const card = page.getByRole('button').filter({ hasText: market.question }).first();
  await expect(card).toBeVisible();
  return { card, market };
}

test('a card follows the book, and says so while the socket is closed', async ({
  page,
  place,
  openSignedIn,
}) => {
  const live = liveControlOf(place.serverUrl);
  const { card, market } = await openCard(page, openSignedIn);
  await live.setPrice(market.conditionId, 0.55);
  await expect(card).toContainText(/5\d(\.\d)?%/);
  await live.setPrice(market.conditionId, 0.94);
  await expect(card).toContainText(/9\d(\.\d)?%/);

  await live.conduct({ welcome: false });
  await live.close();
  await expect(card).toContainText('Catalog prices · Live unavailable');
  await live.conduct({ welcome: true });
  await expect(card).not.toContainText('Catalog prices', { timeout: 60_000 });

  await card.click();
  await expect(page).toHaveURL(new RegExp(`/market/${market.conditionId}$`));
});

test('a card says so when the server has been silent for too long', async ({
  page,
  place,
  openSignedIn,
}) => {
  const live = liveControlOf(place.serverUrl);
  const { card, market } = await openCard(page, openSignedIn);
  await live.setPrice(market.conditionId, 0.94);
  await expect(card).toContainText(/9\d(\.\d)?%/);

  await live.conduct({ silent: true });
  await expect(card).toContainText('Catalog prices · Live observation aged', { timeout: 60_000 });
  await live.conduct({ silent: false });
  await expect(card).not.toContainText('Catalog prices');
});
