/*
 * Checks a market's page from its chart and prices to its result, for plain yes/no markets,
 * ladders and odder kinds. Most tests ask the live control for an example of a kind and open it by
 * its conditionId; others come from a list, so that the page starts with what the list knew.
 * Prices, results and faults are changed from outside, before the page opens or while it stands
 * open. In the latter case the assertions wait for the page to catch up without a reload.
 */
import type { Page } from '@playwright/test';
import { DEMO_EMAIL } from '../sandbox/accounts/seed';
import { liveControlOf } from '../sandbox/live/control';
import { expect, test } from './murn';

/**
 * The type of pct is left open because one test puts a word where a number belongs.
 */
type History = { points: { atMs: number; pct: unknown }[] };

/** Puts other points into what the server says of the past. */
const answerHistory = (page: Page, change: (points: History['points']) => History['points']) =>
  page.route('**/api/markets/*/history?*', async (route) => {
    // The real answer is fetched first and only its points are exchanged, so status, headers and
    // the other fields stay the server's. The route has to be in place before the page opens, or
    // the first history would pass unchanged.
    const response = await route.fetch();
    const history: History = await response.json();
    await route.fulfill({ response, json: { ...history, points: change(history.points) } });
  });

/** A list that has yes/no markets among its first at any time of the year. */
const ECONOMY = '/markets?section=popular&category=economy';
/**
 * The s flag lets the pattern run across line breaks between the question and its volume. Cards
 * whose text has no 'Will' before 'Vol' are passed over.
 */
const firstQuestion = (page: Page) =>
  page
    .getByRole('button')
    .filter({ hasText: /Will .*Vol/s })
    .first();

const EMPTY = 'No price history in this range yet';
const ONE_POINT = 'Not enough price history in this range yet';

// Each entry becomes a test of its own. Taking slice(-1) keeps just the last point, which is too
// little to draw a line, and the page has to word that differently from having none.
for (const { name, change, text } of [
  { name: 'no point', change: () => [], text: EMPTY },
  { name: 'one point', change: (points: History['points']) => points.slice(-1), text: ONE_POINT },
]) {
  test(`a history of ${name} says what it lacks`, async ({ page, place, openSignedIn }) => {
    const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
    await answerHistory(page, change);
    await openSignedIn(`/market/${conditionId}`);
    await expect(page.getByText(text)).toBeVisible();
  });
}

test('a history with a bad point is none, and is asked for again', async ({
  page,
  place,
  openSignedIn,
}) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  // Only the first point is spoiled and the others stay good, so one bad value has to be enough to
  // refuse the whole history. An empty history has nothing to spoil and stays empty.
  await answerHistory(page, ([first, ...others]) =>
    first ? [{ ...first, pct: 'much' }, ...others] : [],
  );
  await openSignedIn(`/market/${conditionId}`);
  await expect(page.getByText('Price history unavailable')).toBeVisible();
  // From here on the server's own answer gets through. Nothing is pressed or reloaded, so the page
  // has to ask again by itself.
  await page.unrouteAll();
  await expect(page.getByText('Price history unavailable')).toBeHidden();
  await expect(page.getByTestId('chart-plot').locator('path').first()).toBeVisible();
});

test('pressing the chart shows the date and the chances of that time', async ({
  page,
  place,
  openSignedIn,
}) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await openSignedIn(`/market/${conditionId}`);
  await expect(page.getByRole('button', { name: /^Buy Yes/ })).toBeVisible();
  const plot = page.getByTestId('chart-plot');
  // The chart's box is measured once, so the buttons and the line have to be there first; content
  // arriving later could move the chart from under the mouse.
  await expect(plot.locator('path').first()).toBeVisible();
  const box = await plot.boundingBox();
  if (!box) throw new Error('The chart is not on the page.');
  // The middle of the chart is pressed, and the button stays down during the checks because the
  // readout disappears on release.
  await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2);
  await page.mouse.down();
  const readout = page.getByTestId('chart-scrub');
  await expect(readout).toContainText(/[A-Z][a-z]{2} \d+ \d+:\d\d [AP]M/);
  await expect(readout).toContainText(/\d+%/);
  await page.mouse.up();
  await expect(readout).toBeHidden();
});

test('a market that cannot be read offers another try', async ({ page, place, openSignedIn }) => {
  const { conditionId, question } = await liveControlOf(place.serverUrl).example('yes/no');
  // The fault serves one call, so the page fails at first and the press on 'Try again' reaches the
  // server.
  await place.sandbox.failNext({ path: `/api/markets/${conditionId}`, status: 503 });
  await openSignedIn(`/market/${conditionId}`);
  await expect(page.getByText('Couldn’t load this market.')).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('heading', { name: question })).toBeVisible();
});

test('opening an outcome lists its top holders', async ({ page, place, openSignedIn }) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await openSignedIn(`/market/${conditionId}`);
  // The name has to begin with Yes, which leaves out the button that begins with Buy.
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
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await live.setPrice(conditionId, 0.9);
  await openSignedIn(`/market/${conditionId}`);
  const buttons = page.getByRole('button', { name: /^Buy / });
  // The pattern takes 89¢ to 99¢, with or without the ~, so a small movement around 0.9 does not
  // fail the test. The list also fixes the order and the number of buttons.
  await expect(buttons).toHaveText([/^Buy Yes ~?(?:89|9\d)¢/, /^Buy No/]);
  await live.setPrice(conditionId, 0.1);
  // At 0.1 the favourite is No, and yet Yes has to stay first. A button that changed places under
  // a finger would buy the other side.
  await expect(buttons).toHaveText([/^Buy Yes ~?(?:9|1\d)¢/, /^Buy No/]);
});

test('a market opened without a connection shows what the list knew, and fills in once it is back', async ({
  page,
  context,
  openSignedIn,
}) => {
  await openSignedIn(ECONOMY);
  const card = firstQuestion(page);
  await expect(card).toBeVisible();
  // The connection is cut after the card is there and before it is pressed, so the page can draw
  // only on what was already loaded.
  await context.setOffline(true);
  await card.click();
  await expect(page.getByRole('button', { name: /^Buy / }).first()).toBeVisible();
  const failure = page.getByText('Market updates are unavailable.');
  await expect(failure).toBeVisible();
  await context.setOffline(false);
  // Once the connection is back, the notice has to go without any press.
  await expect(failure).toBeHidden();
});

test('a yes/no market tells its odds, its prices and its rules', async ({
  page,
  place,
  context,
  openSignedIn,
}) => {
  const live = liveControlOf(place.serverUrl);
  const { conditionId, question } = await live.example('yes/no');
  await live.setPrice(conditionId, 0.52);
  // Silence is set before the page opens, so the buttons show their prices with a ~. Once the
  // silence ends the sign has to go, while 0.52 still reads as 52¢ and 100 − 52 = 48¢.
  await live.conduct({ silent: true });
  // The browser needs these permissions for the test to read back what the page has copied.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await openSignedIn(`/market/${conditionId}`);
  await expect(page.getByRole('heading', { name: question })).toBeVisible();
  await expect(page.getByText('Odds', { exact: true })).toBeVisible();
  for (const range of ['1W', '1M', '3M', 'Max']) {
    await expect(page.getByRole('tab', { name: range })).toBeVisible();
  }
  const buttons = page.getByRole('button', { name: /^Buy / });
  await expect(buttons).toHaveText(['Buy Yes ~52¢', 'Buy No ~48¢']);
  await live.conduct({ silent: false });
  await expect(buttons).toHaveText(['Buy Yes 52¢', 'Buy No 48¢']);

  await expect(page.getByText('Total volume')).toBeVisible();
  await expect(page.getByText('Resolves', { exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Read rules' }).click();
  const rules = page.getByRole('dialog');
  await expect(rules.getByText('Rules', { exact: true })).toBeVisible();
  await rules.getByRole('button', { name: 'Close' }).click();

  await page.getByRole('button', { name: 'Copy market link' }).click();
  await expect(page.getByText('The market link is ready to paste.')).toBeVisible();
  // The copied link has the app's own scheme, not the web address of the page.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(
    `murn://market/${conditionId}`,
  );
});

test('a ladder shows five rungs, then all, and who holds one', async ({
  page,
  place,
  openSignedIn,
}) => {
  const { conditionId, outcomes } = await liveControlOf(place.serverUrl).example('ladder');
  // The counts below rest on this: of 7 rungs 5 are shown, which leaves the 2 named in 'Show more
  // (2)'.
  expect(outcomes).toHaveLength(7);
  await openSignedIn(`/market/${conditionId}`);
  // The viewer may hold one of them.
  const rungs = page.getByRole('button', { name: /^Buy (?:more|Yes)/ });
  await expect(rungs).toHaveCount(5);
  await page.getByRole('button', { name: 'Show more (2)' }).click();
  await expect(rungs).toHaveCount(7);
  const [first] = outcomes;
  await page.getByRole('button', { name: first?.name }).first().click();
  await expect(page.getByText('Top holders', { exact: true })).toBeVisible();
  await page.getByRole('tab', { name: 'On Murn' }).click();
  await expect(page.getByRole('tab', { name: 'All' })).toBeVisible();
  await page.getByRole('button', { name: 'Show less' }).click();
  // The list has to shrink to five again even though a rung was opened in the meantime.
  await expect(rungs).toHaveCount(5);
});

test('a result that arrives ends the trading on an open page', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await openSignedIn(`/market/${conditionId}`);
  const buttons = page.getByRole('button', { name: /^Buy / });
  // Both buttons have to be seen first, or their absence at the end could be that of a page not
  // yet loaded.
  await expect(buttons).toHaveCount(2);
  await sandbox.decideMarket(conditionId, 0);
  await expect(page.getByText('Outcome: Yes')).toBeVisible();
  await expect(page.getByRole('group', { name: 'Yes: Won' })).toBeVisible();
  await expect(page.getByRole('group', { name: 'No: Lost' })).toBeVisible();
  await expect(buttons).toHaveCount(0);
});

test('a disputed result is told as such', async ({ page, place, openSignedIn }) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('disputed');
  await openSignedIn(`/market/${conditionId}`);
  await expect(page.getByText('Result disputed').first()).toBeVisible();
  await expect(page.getByRole('group', { name: 'Yes: Under review' })).toBeVisible();
});

test('a limit on the chart is counted down, and waited out by whoever comes back', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const path = '/api/markets/*/history*';
  // The limit asks for 600 seconds, which is ten minutes. The countdown may read 10m at first and
  // 9m 59s or 9m shortly after, so the pattern takes all three forms.
  await sandbox.failNext({ path, times: 'always', status: 429, retryAfter: 600 });
  await openSignedIn(ECONOMY);
  const card = firstQuestion(page);
  const limit = page.getByText(
    /^Chart updates are temporarily limited\. Next retry in (?:10m|\dm \d+s|\dm)\. You can keep/,
  );
  await card.click();
  await expect(limit).toBeVisible();
  // Counted before leaving the page. The same number after coming back shows that the return did
  // not ask again while the limit still runs.
  const asked = (await sandbox.requests({ path })).length;
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(card).toBeVisible();
  await page.goForward();
  await expect(limit).toBeVisible();
  expect(await sandbox.requests({ path })).toHaveLength(asked);
});

test('a link to the comments opens the page there', async ({ page, place, openSignedIn }) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  await openSignedIn(`/market/${conditionId}?section=comments`);
  // The whole prompt has to be in view and the heading of the odds out of it, which together show
  // that the page has moved down to the comments.
  await expect(page.getByText('What’s your prediction?')).toBeInViewport({ ratio: 1 });
  await expect(page.getByText('Odds', { exact: true })).not.toBeInViewport();
});

test('two quick presses on a buy button open one sheet', async ({ page, place, openSignedIn }) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('strike');
  await openSignedIn(`/market/${conditionId}`);
  // Both clicks run in one call inside the page, so nothing can happen between them. Two separate
  // clicks from the test would leave the page time to react to the first.
  await page.getByRole('button', { name: /^Buy Yes/ }).evaluate((button: HTMLElement) => {
    button.click();
    button.click();
  });
  await expect(page.getByText('Place trade')).toHaveCount(1);
});

test('markets that lists tell little of open all the same', async ({
  page,
  place,
  openSignedIn,
}) => {
  const live = liveControlOf(place.serverUrl);
  await openSignedIn('/search');
  // The const assertion keeps the kinds as literals, so that example() and the comparison below
  // are checked against exact names.
  for (const sort of ['bare card', 'answer without id', 'coin’s day'] as const) {
    const { question, outcomes } = await live.example(sort);
    await page.getByRole('textbox').fill(question);
    await page.getByRole('button').filter({ hasText: question }).click();
    await expect(page.getByRole('heading', { name: question })).toBeVisible();
    const buttons = page.getByRole('button', { name: /^Buy / });
    // A market of the one kind has two buttons for each outcome, so 3 outcomes would make 6; the
    // other two kinds have a single pair.
    await expect(buttons).toHaveCount(sort === 'answer without id' ? 2 * outcomes.length : 2);
    // The next round needs the search field again, so each round ends by going back to it.
    await page.getByRole('button', { name: 'Back' }).click();
  }
});

test('of two answers of one name, the held one is sold', async ({ page, place, openSignedIn }) => {
  const { conditionId, outcomes } = await liveControlOf(place.serverUrl).example('equal answers');
  const [, second] = outcomes;
  // The second of the equal names is held, so a page that went by name could take the first for
  // it. The demo account gets the shares because the page is opened below without naming a person.
  await place.sandbox.givePosition({
    account: DEMO_EMAIL,
    conditionId: second?.id ?? '',
    outcomeIndex: 0,
    shares: 20,
  });
  await openSignedIn(`/market/${conditionId}`);
  await expect(page.getByRole('button', { name: 'Sell position' })).toHaveCount(1);
  // The held answer offers 'Buy more' in place of 'Buy Yes', which leaves one button less than
  // there are outcomes.
  await expect(page.getByRole('button', { name: /^Buy Yes/ })).toHaveCount(outcomes.length - 1);
  await page.getByRole('button', { name: /^Buy more/ }).click();
  // Only the id can tell the two answers apart, so the link has to carry the second one's.
  await expect(page).toHaveURL(new RegExp(`market=${second?.id}`));
});
