/*
 * Plays the timed up-or-down markets through in a browser: the list of rounds, a round that cannot
 * be loaded, one round from open trading to its end, and the worth of a position in a round. Where
 * a test needs a particular round, it asks the live control for an example of that length and
 * opens the market by its condition id. From there the sandbox clock or the price is moved while
 * the page stays open, and the page has to follow without a reload. Faults and positions are set
 * up before the page opens, so that its first read already meets them.
 */
import { liveControlOf } from '../sandbox/live/control';
import { expect, test } from './murn';

/**
 * The length is part of the label, so the 4-hour card of a coin is only found with '4-hour' as the
 * second argument; left out, the five-minute card is meant.
 */
const card = (coin: string, length = 'five-minute') => `View ${coin} ${length} market`;

test('the rounds of every coin run side by side, and their length is remembered', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/up-or-down');
  await expect(page.getByText('Live 5-minute rounds')).toBeVisible();
  const bitcoin = page.getByRole('button', { name: card('Bitcoin') });
  await expect(bitcoin).toContainText('Live');
  await expect(bitcoin).toContainText(/\d:\d\d left/);
  await expect(bitcoin).toContainText(/\$[\d,.]+ (?:above|below) target/);
  for (const coin of ['Ethereum', 'Solana', 'XRP']) {
    await expect(page.getByRole('button', { name: card(coin) })).toBeAttached();
  }

  await page.getByRole('tab', { name: '4 hours' }).click();
  await expect(page.getByText('Live 4-hour rounds')).toBeVisible();
  // A reload drops all the page held in memory, so the 4-hour heading that follows shows a choice
  // that was kept.
  await page.reload();
  await expect(page.getByText('Live 4-hour rounds')).toBeVisible();
  const long = page.getByRole('button', { name: card('Bitcoin', '4-hour') });
  await expect(long).toContainText('Live');
  await long.click();
  await expect(page.getByRole('heading', { name: /^Bitcoin Up or Down/ })).toBeVisible();
  await expect(page.getByText('4 hr', { exact: true })).toBeVisible();
});

test('a round that cannot be found says so, and waits as long as it was told', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const path = '/api/markets/by-slug/*';
  // The fault has no end, so a retry by the page cannot bring the round up while the texts are
  // being checked.
  await sandbox.failNext({ path, status: 429, times: 'always' });
  await openSignedIn('/up-or-down');
  const bitcoin = page.getByLabel(card('Bitcoin'));
  await expect(bitcoin).toContainText('Offline');
  await expect(bitcoin).toContainText('Live round unavailable. Try again shortly.');
  await expect(bitcoin.getByRole('button', { name: 'Retrying shortly' })).toBeDisabled();
});

test('a round is traded until half a minute before its end, and gives way to the next', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const live = liveControlOf(place.serverUrl);
  const { closesAtMs: firstEndMs } = await live.example('15m');
  // One second past the end of the round just found, the next example is a round that has barely
  // begun. Without this step the test could start within a round's last half minute, when buying
  // is already over.
  await sandbox.setClock(firstEndMs + 1000);
  const { conditionId, closesAtMs } = await live.example('15m');
  await openSignedIn(`/market/${conditionId}`);
  for (const text of ['Price to beat', 'Current price', 'Time left']) {
    await expect(page.getByText(text, { exact: true })).toBeVisible();
  }
  const buys = page.getByRole('button', { name: /^Buy / });
  await expect(buys).toHaveText([/^Buy Down ?\d+¢/, /^Buy Up ?\d+¢/]);
  await expect(buys.first()).toBeEnabled();

  await page.getByRole('tab', { name: 'Odds chart' }).click();
  await expect(page.getByText('Yes · Up')).toBeVisible();
  await page.getByRole('tab', { name: '4-hour rounds' }).click();
  await expect(page.getByText('4 hr', { exact: true })).toBeVisible();
  await expect(page.getByText('Yes · Up')).toBeVisible();
  await page.getByRole('tab', { name: '15-minute rounds' }).click();
  await expect(page.getByText('15 min', { exact: true })).toBeVisible();

  // 29 seconds before the end is one second inside the 30-second limit.
  await sandbox.setClock(closesAtMs - 29_000);
  await expect(
    page.getByText('This round is closing. Buys stop 30 seconds before the end.'),
  ).toBeVisible();
  for (const buy of await buys.all()) await expect(buy).toBeDisabled();

  await sandbox.setClock(closesAtMs + 1000);
  await expect(page.getByText('Ended', { exact: true })).toBeVisible();
  await page.getByRole('link', { name: 'Go to live market' }).click();
  // One second after the end, the next fifteen-minute round has about 14:59 left.
  await expect(page.getByText(/^14:\d\d$/)).toBeVisible();
  await expect(page).not.toHaveURL(new RegExp(conditionId));
});

test('a position in a round is worth what the odds say now', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const live = liveControlOf(place.serverUrl);
  const { conditionId } = await live.example('4h');
  await live.setPrice(conditionId, 0.5);
  const account = 'ann@murn.test';
  await sandbox.addPerson({ email: account, handle: 'ann' });
  const held = { account, conditionId, shares: 40, price: 0.48 };
  await sandbox.givePosition({ ...held, outcomeIndex: 1 });
  await openSignedIn(`/market/${conditionId}`, account);
  const position = page.getByTestId('my-position-card');
  // 40 shares bought at 0.48 cost $19.20. At a price of 0.5 they are worth $20.00, which is $0.80
  // more.
  await expect(position).toContainText('+$0.80');
  // The price set is that of outcome 0, while the position is in outcome 1. At 0.7 the held side
  // stands at 0.3, so 40 shares are worth $12.00, which is $7.20 less than the $19.20 paid.
  await live.setPrice(conditionId, 0.7);
  await expect(position).toContainText('$12.00');
  await expect(position).toContainText('-$7.20');
});
