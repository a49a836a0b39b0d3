import type { Page } from '@playwright/test';
import { liveControlOf } from '../sandbox/live/control';
import { expect, test } from './murn';

async function openMarket(serverUrl: string) {
  const markets = await liveControlOf(serverUrl).markets();
  const market = markets.find(
    ({ kind, status, inLists, question }) =>
      kind === 'binary' && status === 'open' && inLists && question.startsWith('Will'),
  );
  if (!market) throw new Error('The sandbox has no open market.');
  return market;
}

type History = { points: { atMs: number; pct: unknown }[] };

/** Puts other points into what the server says of the past. */
const answerHistory = (page: Page, change: (points: History['points']) => History['points']) =>
  page.route('**/api/markets/*/history?*', async (route) => {
    const response = await route.fetch();
    const history: History = await response.json();
    await route.fulfill({ response, json: { ...history, points: change(history.points) } });
  });

const EMPTY = 'No price history in this range yet';
const ONE_POINT = 'Not enough price history in this range yet';

for (const { name, change, text } of [
  { name: 'no point', change: () => [], text: EMPTY },
  {
    name: 'one bad point',
    change: ([first, ...others]: History['points']) =>
      first ? [{ ...first, pct: 'much' }, ...others] : [],
    text: EMPTY,
  },
  { name: 'one point', change: (points: History['points']) => points.slice(-1), text: ONE_POINT },
]) {
  test(`a history of ${name} says what it lacks`, async ({ page, place, openSignedIn }) => {
    const { conditionId } = await openMarket(place.serverUrl);
    await answerHistory(page, change);
    await openSignedIn(`/market/${conditionId}`);
    await expect(page.getByText(text)).toBeVisible();
  });
}

test('pressing the chart shows the date and the chances of that time', async ({
  page,
  place,
  openSignedIn,
}) => {
  const { conditionId } = await openMarket(place.serverUrl);
  await openSignedIn(`/market/${conditionId}`);
  await expect(page.getByRole('button', { name: /^Buy Yes/ })).toBeVisible();
  const plot = page.getByTestId('chart-plot');
  await expect(plot.locator('path').first()).toBeVisible();
  const box = await plot.boundingBox();
  if (!box) throw new Error('The chart is not on the page.');
  await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2);
  await page.mouse.down();
  const readout = page.getByTestId('chart-scrub');
  await expect(readout).toContainText(/[A-Z][a-z]{2} \d+ \d+:\d\d [AP]M/);
  await expect(readout).toContainText(/\d+%/);
  await page.mouse.up();
  await expect(readout).toBeHidden();
});

test('a market that cannot be read offers another try', async ({ page, place, openSignedIn }) => {
  const { conditionId, question } = await openMarket(place.serverUrl);
  await place.sandbox.failNext({ path: `/api/markets/${conditionId}`, status: 503 });
  await openSignedIn(`/market/${conditionId}`);
  await expect(page.getByText('Couldn’t load this market.')).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('heading', { name: question })).toBeVisible();
});

test('opening an outcome lists its top holders', async ({ page, place, openSignedIn }) => {
  const { conditionId } = await openMarket(place.serverUrl);
  await openSignedIn(`/market/${conditionId}`);
  await page.getByRole('button', { name: /^Yes/ }).click();
  await expect(page.getByText('Top holders', { exact: true })).toBeVisible();
  await expect(page.getByText('Unrealized P&L')).toBeVisible();
});

test('a change of the favourite leaves the buy buttons in their places', async ({
  page,
  place,
  openSignedIn,
}) => {
  const live = liveControlOf(place.serverUrl);
  const { conditionId } = await openMarket(place.serverUrl);
  await live.setPrice(conditionId, 0.9);
  await openSignedIn(`/market/${conditionId}`);
  const buttons = page.getByRole('button', { name: /^Buy / });
  await expect(buttons).toHaveText([/^Buy Yes ~(?:89|9\d)¢/, /^Buy No/]);
  await live.setPrice(conditionId, 0.1);
  await expect(buttons).toHaveText([/^Buy Yes ~(?:9|1\d)¢/, /^Buy No/]);
});

test('a market opened without a connection fills in once it is back', async ({
  page,
  context,
  openSignedIn,
}) => {
  await openSignedIn();
  const card = page.getByRole('button').filter({ hasText: / Vol/ }).first();
  await expect(card).toBeVisible();
  await context.setOffline(true);
  await card.click();
  const failure = page.getByText('Couldn’t load what people say.');
  await expect(failure).toBeVisible();
  await context.setOffline(false);
  await expect(failure).toBeHidden();
  await expect(page.getByText('Market updates are unavailable.')).toBeHidden();
});
