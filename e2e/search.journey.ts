/*
 * Covers finding markets and people: typing a search, narrowing and ordering its results, browsing
 * by category, paging through a full list, and recovering from failed reads. Market cards are
 * recognised by the volume text on them, and the checks then look at which category or figures the
 * cards show. Where the number of reads matters, the sandbox's record of requests is consulted
 * besides the page. Faults are set once the first results are there, so that only the later read
 * fails.
 */
import { expect, test } from './murn';

test('a search answers while one types, and is narrowed on the spot', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/search');
  await expect(page.getByRole('button', { name: 'Closing soon' })).toBeVisible();
  const field = page.getByRole('textbox');
  await field.press('w');
  await expect(page.getByText('Enter at least 2 characters to search.')).toBeVisible();
  await field.fill('will');
  await expect(page.getByText(/^\d+\+? results$/)).toBeVisible();
  // One request in all: the single letter stays under the two-character minimum and asks nothing,
  // and the filled word asks once.
  expect(await sandbox.requests({ path: '/api/markets/search*' })).toHaveLength(1);

  const cards = page.getByRole('button').filter({ hasText: / Vol/ });
  // Turns the volume on each card into a plain number, so that "$1.5M" becomes 1500000, "$20k"
  // becomes 20000 and "$300" stays 300. A text without such a figure gives NaN instead of
  // throwing.
  const volumes = async () =>
    (await cards.getByText(/ Vol$/).allInnerTexts()).map((text) => {
      const [, figure, unit] = text.match(/\$([\d.]+)([kM]?)/) ?? [];
      return Number(figure) * (unit === 'M' ? 1_000_000 : unit === 'k' ? 1000 : 1);
    });
  const before = await volumes();
  await page.getByRole('button', { name: 'Filter by' }).click();
  // The search page has a button of this name before the filter is opened, so the last match is
  // taken to reach the one that came with the filter.
  await page.getByRole('button', { name: 'Closing soon' }).last().click();
  await page.getByRole('button', { name: 'Active' }).click();
  await page.getByRole('button', { name: 'Apply' }).click();
  await expect(page.getByRole('button', { name: '2 filters applied' })).toBeVisible();
  // Sorted alike on both sides, the figures must be the same set, so no card came or went. The
  // next check, unsorted, then shows that their order did change. The default sort compares as
  // text, which does no harm as both sides go through it.
  expect([...(await volumes())].sort()).toEqual([...before].sort());
  expect(await volumes()).not.toEqual(before);

  await page.getByRole('tab', { name: 'Crypto' }).click();
  await expect(cards.filter({ hasNotText: 'Crypto' })).toHaveCount(0);
  // Clearing the words must leave the chosen category in force.
  await page.getByRole('button', { name: 'Clear search' }).click();
  await expect(cards.first()).toContainText('Crypto');
});

test('a category is listed in Search and in full, page by page', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/search?cat=sports');
  const cards = page.getByRole('button').filter({ hasText: / Vol/ });
  await expect(cards.first()).toContainText('Sports');
  await page.getByRole('tab', { name: 'Home' }).click();
  await page.getByRole('tab', { name: 'Politics' }).click();
  await page.getByRole('button', { name: 'Popular', exact: true }).click();
  await expect(page).toHaveURL(/\/markets\?section=popular&category=politics$/);
  await expect(page.getByText('Politics markets')).toBeVisible();
  await expect(cards.filter({ hasText: 'Politics' }).last()).toBeVisible();

  await page.goto('/markets?section=volume');
  await expect(page.getByText('All categories')).toBeVisible();
  const more = page.getByRole('button', { name: 'Load more' });
  await expect(more).toBeVisible();
  // The pattern needs a cursor in the address, so the first page loads normally and only the read
  // for more is refused, once.
  await sandbox.failNext({ path: '/api/markets/list?*cursor=*', status: 429 });
  await more.click();
  await expect(page.getByText('More markets could not be loaded.')).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText('More markets could not be loaded.')).toBeHidden();
  const reads = await sandbox.requests({ path: '/api/markets/list?*cursor=*' });
  // Exactly two reads, the refused one and the one behind "Try again"; a silent repeat in between
  // would add a third.
  expect(reads.map(({ status }) => status)).toEqual([429, 200]);
});

test('a banner opens Search on Sports, also another time, and a lost connection mends itself', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn();
  const banner = page.getByRole('button', { name: 'Predict NBA matches now!' });
  const cards = page.getByRole('button').filter({ hasText: / Vol/ });
  await banner.click();
  await page.getByRole('tab', { name: 'Crypto' }).click();
  await page.getByRole('tab', { name: 'Home' }).click();
  // Crypto was chosen since the first press, so the second one has to set Sports anew and not
  // merely reopen Search as it was left.
  await banner.click();
  await expect(page.getByRole('tab', { name: 'Sports', selected: true })).toBeVisible();
  await expect(cards.last()).toContainText('Sports');

  await page.context().setOffline(true);
  await page.getByRole('tab', { name: 'Politics' }).click();
  await expect(page.getByText('Markets could not be loaded. Try again.')).toBeVisible();
  await page.context().setOffline(false);
  // Nothing is pressed after the connection returns, so the list has to read again by itself.
  await expect(cards.last()).toContainText('Politics');
});

test('whom a search found stays when reading it again fails', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/search');
  await page.getByRole('textbox').fill('longshot');
  await page.getByText('longshotlu').click();
  // Set only after the person was found, and without end, so the first search succeeds and all
  // later ones fail. What is still listed after going back must therefore come from the first
  // answer.
  await sandbox.failNext({ path: '/api/profiles/search*', status: 503, times: 'always' });
  await page.getByRole('button', { name: 'Follow', exact: true }).filter({ visible: true }).click();
  await page.goBack();
  await expect(page.getByText(/^People results could not load\./)).toBeVisible();
  await expect(page.getByText('longshotlu').filter({ visible: true })).toBeVisible();
});
