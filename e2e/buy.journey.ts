/*
 * Drives the buy sheet from the typed amount to the receipt, and through what can go wrong between
 * them: a price that moves under the thumb, a quote that expires, a round that closes, storage
 * that refuses, an answer that never comes. The usual path opens the sheet for one market, gets to
 * Confirm through review, and has the sandbox hold, fail or drop a call. Such a fault has to be
 * set before the press that makes the call. What the page says is then held against the orders and
 * requests that the server counted.
 */
import type { Page } from '@playwright/test';
import { liveControlOf } from '../sandbox/live/control';
import { signedIn } from '../sandbox/testClient';
import { clickAgain, expect, test } from './murn';
import { expectAbove, lockKeyStore, NOT_SAVED, questionAt, swipe } from './trade';

const ANN = 'ann@murn.test';
const ORDERS = { method: 'POST', path: '/api/agg/orders' };
const RESOLVE = { method: 'POST', path: '/api/agg/order-intents/resolve' };

// The amounts below rest on these $50: 25 can be bought, 80 can't.
test.beforeEach(({ sandbox }) => sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 }));

/** Opens the buy sheet for Yes at 52¢ from the market's page. */
async function openBuySheet(page: Page, serverUrl: string, open: OpenSignedIn) {
  const market = await questionAt(0.52, serverUrl);
  await open(`/market/${market.conditionId}`, ANN);
  await page.getByRole('button', { name: /^Buy Yes/ }).click();
  await expect(page.getByRole('heading', { name: 'Place trade' })).toBeVisible();
  return market;
}

type OpenSignedIn = (path?: string, email?: string) => Promise<void>;

/**
 * fill replaces what the field holds, so a second amount needs no clearing first.
 */
const typeAmount = (page: Page, amount: string) =>
  page.getByRole('textbox', { name: 'Amount' }).fill(amount);

const confirm = (page: Page) => page.getByRole('button', { name: 'Confirm trade' });

/**
 * Takes an open sheet to a quote that can be confirmed. The wait for the text matters: while the
 * quote is being fetched, the same button reads “Finding a venue…”.
 */
async function review(page: Page, amount: string) {
  await typeAmount(page, amount);
  await swipe(page, 'Review venues');
  await expect(confirm(page)).toHaveText('Confirm');
}

/**
 * Asks the server over a sign-in of its own, so the answer doesn't depend on a page that is
 * waiting or has been left.
 */
const ordersOf = async (serverUrl: string) => {
  const { orders } = (await (await signedIn(serverUrl, ANN)).call('GET', '/api/agg/orders')).body;
  return orders as { orderId: string; submissionAccepted?: boolean }[];
};

test('buys on Auto, from the first digit to the receipt', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await openBuySheet(page, place.serverUrl, openSignedIn);
  await expect(page.getByText('Available $50.00')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Enter amount' })).toBeVisible();

  await typeAmount(page, '25');
  await expect(page.getByText('Estimated · prices may change until confirmed')).toBeVisible();
  // Holds the quote back, so that the state between the swipe and the answer lasts long enough to
  // be read and pressed.
  await sandbox.failNext({ path: '/api/agg/quotes', waitMs: 'until released' });
  await swipe(page, 'Review venues');
  await expect(page.getByText('Scanning venues')).toBeVisible();
  await expect(confirm(page)).toHaveText('Finding a venue…');
  await confirm(page).hover();
  await clickAgain(page, 1);
  await sandbox.releaseCalls();

  await expect(confirm(page)).toHaveText('Confirm');
  // Both holds come before the press. The first keeps the order call waiting, for “Placing trade”;
  // the second keeps the order itself from completing, for “Order in progress”.
  await sandbox.failNext({ ...ORDERS, waitMs: 'until released' });
  await sandbox.holdOperations(true);
  await expect(confirm(page)).toBeEnabled();
  await confirm(page).hover();
  await clickAgain(page);
  await expect(page.getByText('Placing trade')).toBeVisible();
  await expect(page.getByText('Submitting your order. This can take a moment.')).toBeVisible();
  await expect(page.getByText('Maximum spend')).toBeVisible();
  await expect(page.getByText('$25.00', { exact: true })).toBeVisible();
  await sandbox.releaseCalls();

  await expect(page.getByText('Order in progress')).toBeVisible();
  await sandbox.advance({ kind: 'order', to: 'completed' });
  await expect(page.getByText(/^(Trade filled|Position updated)$/)).toBeVisible();
  // One request in all: neither the press before there was a quote nor the repeated press on
  // Confirm has sent another order.
  expect(await sandbox.requests(ORDERS)).toHaveLength(1);
});

test('a price that leaps under a thumb buys nothing, and a small step stops nobody', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const { conditionId } = await openBuySheet(page, place.serverUrl, openSignedIn);
  await review(page, '25');
  const shares = page.getByText(/^[\d.]+ shares$/).first();
  // Keeps the button pressed while the price changes. mouse.down acts wherever the pointer is, so
  // the trial click first brings it over the button without confirming. The release waits until
  // the share count has changed, which puts the new price on screen before the thumb lifts.
  async function pressWhileItBecomes(price: number) {
    await confirm(page).click({ trial: true });
    await page.mouse.down();
    const before = (await shares.textContent()) ?? '';
    await liveControlOf(place.serverUrl).setPrice(conditionId, price);
    await expect(shares).not.toHaveText(before);
    await page.mouse.up();
  }
  await pressWhileItBecomes(0.8);
  // Time for what must not happen.
  await page.waitForTimeout(700);
  // From 52¢ to 80¢ is a leap of 28¢, so the release must send nothing, and the sheet has to offer
  // Confirm again at the new price.
  expect(await sandbox.requests(ORDERS)).toHaveLength(0);
  await expect(confirm(page)).toHaveText('Confirm');

  // The starting point is 80¢ by now, so this is a step of one cent, and the same press goes
  // through.
  await pressWhileItBecomes(0.81);
  await expect(page.getByText(/^(Trade filled|Position updated)$/)).toBeVisible();
  expect(await sandbox.requests(ORDERS)).toHaveLength(1);
});

test('tells right above “Confirm” how little a thin market sells', async ({
  page,
  place,
  openSignedIn,
}) => {
  // Fetches the server's quote and changes three sums in it: 4.95 + 0.05 in fees = 5.00, against
  // the 25.00 asked for. The route is in place before the sheet opens, so that no quote slips by
  // unchanged.
  await page.route('**/api/agg/quotes', async (route) => {
    const response = await route.fetch();
    const answer = await response.json();
    Object.assign(answer.quote, { subtotalUsd: 4.95, venueFeesUsd: 0.05, totalUsd: 5 });
    await route.fulfill({ response, json: answer });
  });
  await openBuySheet(page, place.serverUrl, openSignedIn);
  await page.setViewportSize({ width: 360, height: 640 });
  await review(page, '25');
  const note = page.getByRole('alert').filter({ hasText: 'Only $5.00 of $25.00 can be bought' });
  await expectAbove(note, confirm(page));
});

test('shows where a split order goes, and what that saved, also after a restart', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const { conditionId } = await openBuySheet(page, place.serverUrl, openSignedIn);
  // Set before review, because the saving is told with the quote that review brings.
  await sandbox.setSaving(conditionId, 'kalshi', 2.3);
  await review(page, '25');
  await expect(page.getByText('Auto routing', { exact: true }).first()).toBeVisible();
  await expect(page.getByText('Where your shares go')).toBeVisible();
  await expect(page.getByText('Saves $2.30 vs Kalshi alone')).toBeVisible();
  await page.getByText('How?').click();
  await expect(page.getByText('You save')).toBeVisible();

  await confirm(page).click();
  await expect(page.getByText('Filled across 2 venues')).toBeVisible();
  const saved = page.getByRole('button', { name: 'Saved $2.30 versus Kalshi alone, at quote' });
  await expect(saved).toBeVisible();
  // A reload drops what the page held in memory, so the saving has to come back from somewhere
  // that lasts.
  await page.reload();
  await expect(saved).toBeVisible();
});

test('what a trade saved is told, also to somebody who left while it was sent', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const { conditionId } = await openBuySheet(page, place.serverUrl, openSignedIn);
  await sandbox.setSaving(conditionId, 'kalshi', 2.3);
  await review(page, '25');
  await expect(page.getByText('Saves $2.30 vs Kalshi alone')).toBeVisible();
  // With afterWork the server makes the order and then keeps its answer back, which leaves a gap
  // for the person to go away in.
  await sandbox.failNext({ ...ORDERS, afterWork: true, waitMs: 'until released' });
  await confirm(page).click();
  // Going back waits until the order exists, so the answer that is released later finds the sheet
  // already left.
  await expect.poll(() => ordersOf(place.serverUrl)).toHaveLength(1);
  await page.goBack();
  await sandbox.releaseCalls();
  // Runs inside the browser, so it can use nothing from the test around it. The key is waited for
  // because the page.goto below would throw away whatever the app has not stored yet.
  const isKept = () => Object.keys(localStorage).some((key) => key.includes('murn.agg.saving.'));
  await expect.poll(() => page.evaluate(isKept)).toBe(true);

  const [order] = await ordersOf(place.serverUrl);
  await page.goto(`/trade/result?provider=agg&orderId=${order?.orderId}`);
  await expect(page.getByRole('button', { name: /^Saved \$2\.30 versus Kalshi/ })).toBeVisible();
});

test('a trade that the phone can’t save is not sent, and nothing is pending', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await openBuySheet(page, place.serverUrl, openSignedIn);
  await review(page, '25');
  // Locked after the quote and before the press, so review goes through undisturbed and the
  // refusal meets the confirmation.
  await lockKeyStore(page);
  await confirm(page).click();
  await expect(page.getByRole('alert').filter({ hasText: NOT_SAVED })).toBeInViewport({ ratio: 1 });
  await page.getByRole('button', { name: 'Cancel trade review' }).click();
  await expect(page.getByRole('button', { name: 'Review venues' })).toBeVisible();
  const amount = page.getByRole('textbox', { name: 'Amount' });
  await expect(amount).not.toBeFocused();
  // The field held 25 before. Typing 7 must leave 7, not 257.
  await amount.click();
  await page.keyboard.type('7');
  await expect(amount).toHaveValue('7');
  expect(await sandbox.requests({ method: 'POST', path: '/api/agg/order*' })).toHaveLength(0);
  expect(await sandbox.requests({ path: '/api/users/*/rewards' })).toHaveLength(1);
});

test('says which amounts it takes', async ({ page, place, openSignedIn }) => {
  await openBuySheet(page, place.serverUrl, openSignedIn);
  // One amount for each half of the rule: 1.234 has three decimals, and 250000 is above $100,000.
  for (const amount of ['1.234', '250000']) {
    await typeAmount(page, amount);
    await expect(page.getByRole('button', { name: 'Check amount' })).toBeVisible();
    const text = 'Enter an amount up to $100,000 with at most 2 decimal places.';
    await expect(page.getByText(text)).toBeVisible();
  }
});

test('offers funds where the balance is too small', async ({ page, place, openSignedIn }) => {
  await openBuySheet(page, place.serverUrl, openSignedIn);
  await expect(page.getByText('Available $50.00')).toBeVisible();
  await typeAmount(page, '80');
  await expect(page.getByText('Not enough funds')).toBeVisible();
  await expect(page.getByText('Balance $50.00')).toBeVisible();
  await page.getByRole('button', { name: 'Add funds' }).click();
  await expect(page).toHaveURL(/\/setup\?view=funds/);
});

test('a quote that ran out sends nothing, and the next one can be confirmed', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await openBuySheet(page, place.serverUrl, openSignedIn);
  await review(page, '25');
  // Without times the fault hits a single call, so the second Confirm gets through to the server.
  await sandbox.failNext({ ...ORDERS, status: 409, code: 'AGG_QUOTE_EXPIRED' });
  await confirm(page).click();
  const text = 'That quote ran out before it was sent. Nothing was traded. Check the new price.';
  await expect(page.getByText(text)).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Place trade' })).toBeVisible();

  await swipe(page, 'Review venues');
  await expect(confirm(page)).toHaveText('Confirm');
  await confirm(page).click();
  await expect(page.getByText(/^(Trade filled|Position updated)$/)).toBeVisible();
});

test('stops buying half a minute before a round ends', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const round = await liveControlOf(place.serverUrl).example('5m');
  const { conditionId, closesAtMs } = round;
  // 280 seconds before the end is 20 seconds into a round of five minutes, well clear of the stop
  // at 30. The 29 used further down lies one second inside it.
  await sandbox.setClock(closesAtMs - 280_000);
  const address = new URLSearchParams({
    market: conditionId,
    outcome: 'Up',
    side: 'yes',
    onlyVenue: 'polymarket',
    roundEndMs: String(closesAtMs),
  });
  await openSignedIn(`/trade/buy?${address}`, ANN);
  await typeAmount(page, '25');
  // With one venue fixed in the address, the button says “Review trade” where the other tests meet
  // “Review venues”.
  await expect(page.getByRole('button', { name: 'Review trade' })).toBeVisible();
  const refresh = page.getByText('Refresh funds');
  // Tries the whole step again until it passes. Each try sets the clock to 29 seconds before the
  // end anew, so a slow try before it can't have carried the round past its end. A refresh button
  // that disappears before the click is no failure.
  await expect(async () => {
    await sandbox.setClock(closesAtMs - 29_000);
    // The leap in time can make the balance too old to trade on.
    if (await refresh.isVisible()) await refresh.click({ timeout: 500 }).catch(() => {});
    const closing = page.getByRole('button', { name: 'Round closing' });
    await expect(closing).toBeVisible({ timeout: 3_000 });
  }).toPass();
  const note = 'This round is closing. Buys stop 30 seconds before the end.';
  await expect(page.getByText(note)).toBeVisible();
});

test.describe('a trade whose answer was lost', () => {
  const CHECK_NOTE =
    'Checking resolves the previous trade. If it was never sent, it will be closed so you can request a new quote.';

  /** Confirms a trade that the server keeps silent about, and leaves it there. */
  async function interrupt(page: Page, arrive: () => Promise<unknown>) {
    await review(page, '25');
    // The fault comes after review, which needs its quote undisturbed, and before the press whose
    // call it is meant for.
    await arrive();
    await confirm(page).click();
    await expect(page.getByText('Placing trade')).toBeVisible();
  }

  test('that the server took is found again, once', async ({
    page,
    place,
    sandbox,
    openSignedIn,
  }) => {
    await sandbox.holdOperations(true);
    const { question } = await openBuySheet(page, place.serverUrl, openSignedIn);
    await interrupt(page, () =>
      sandbox.failNext({ ...ORDERS, afterWork: true, waitMs: 'until released' }),
    );
    // The order has to exist before page.goto breaks off the waiting call, or there would be
    // nothing to find again.
    await expect.poll(() => ordersOf(place.serverUrl)).toHaveLength(1);

    // Opens another market on purpose. The unfinished trade must come up there too, and the
    // question shown at the end is still that of the first market.
    const other = (await liveControlOf(place.serverUrl).example('ladder')).outcomes[0]?.id;
    await page.goto(`/trade/buy?market=${other}&side=no`);
    await expect(page.getByText(CHECK_NOTE)).toBeVisible();
    await sandbox.failNext({ ...RESOLVE, waitMs: 'until released' });
    await swipe(page, 'Check previous trade');
    await expect(page.getByText('Checking trade', { exact: true })).toBeVisible();
    await expect(page.getByText('Checking your previous order before continuing.')).toBeVisible();
    await sandbox.releaseCalls();
    await expect(page.getByText('Order in progress')).toBeVisible();
    await sandbox.advance({ kind: 'order', to: 'completed' });
    await expect(page.getByText(/^(Trade filled|Position updated)$/)).toBeVisible();
    await expect(page.getByText(question)).toBeVisible();

    expect(await ordersOf(place.serverUrl)).toHaveLength(1);
    const calls = [...(await sandbox.requests(ORDERS)), ...(await sandbox.requests(RESOLVE))];
    // The order and the check carry one and the same key, so the check asks after the first trade
    // instead of making another.
    expect(new Set(calls.map(({ key }) => key)).size).toBe(1);
  });

  test('that never arrived is closed, and the way is free', async ({
    page,
    place,
    sandbox,
    openSignedIn,
  }) => {
    const { conditionId } = await openBuySheet(page, place.serverUrl, openSignedIn);
    await page.setViewportSize({ width: 360, height: 640 });
    await review(page, '25');
    // A browser tries a dropped call once more by itself.
    for (const call of [ORDERS, RESOLVE]) {
      // Without afterWork the call is lost before the server acts, so no order comes about. The
      // check is dropped as well, which keeps the app from settling the matter before the button
      // is pressed.
      await sandbox.failNext({ ...call, drop: true, times: 'always' });
    }
    await confirm(page).click();
    const check = page.getByRole('button', { name: 'Check previous trade' });
    await expectAbove(page.getByText(CHECK_NOTE), check);
    await sandbox.clearFaults();

    await swipe(page, 'Check previous trade');
    await expect(page.getByText('Trade not sent')).toBeVisible();
    // The same market takes a new review, so nothing of the closed trade stands in its way.
    await page.goto(`/trade/buy?market=${conditionId}&side=yes`);
    await review(page, '10');
  });

  test('stays with the account that made it', async ({ page, place, sandbox, openSignedIn }) => {
    const { conditionId } = await openBuySheet(page, place.serverUrl, openSignedIn);
    await interrupt(page, () =>
      sandbox.failNext({ ...ORDERS, afterWork: true, waitMs: 'until released' }),
    );
    // Ann's session is kept aside, to be put back later without signing in again.
    const session = await page.evaluate(() => localStorage.getItem('murn.dev.session'));
    await sandbox.addPerson({ email: 'bob@murn.test', handle: 'bob', cashUsd: 50 });
    await signInAs(page, place.serverUrl, 'bob@murn.test');
    await page.goto(`/trade/buy?market=${conditionId}&side=yes`);
    // The balance shows that the page has loaded. Before that, the note would count as hidden
    // merely because nothing was drawn yet.
    await expect(page.getByText('Available $50.00')).toBeVisible();
    await expect(page.getByText(CHECK_NOTE)).toBeHidden();

    await page.evaluate((text) => localStorage.setItem('murn.dev.session', text ?? ''), session);
    await page.reload();
    await expect(page.getByText(CHECK_NOTE)).toBeVisible();
  });
});

/**
 * Changes the account of a page that is already open: it signs in from the test and stores the
 * text of the reply as the session. The running app is not told, so the caller has to load a page
 * afterwards.
 */
async function signInAs(page: Page, serverUrl: string, email: string) {
  const reply = await fetch(`${serverUrl}/sandbox-sign-in/code/verify`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email, code: '424242' }),
  });
  const text = await reply.text();
  await page.evaluate((session) => localStorage.setItem('murn.dev.session', session), text);
}
