/*
 * Follows an order from its placing to its receipt, including partial fills, cancellation and
 * reads that fail. Ann gets her cash before each test; an order is then made either through the
 * screens or by placeOrder, which talks to the server directly and returns the id that the page's
 * address needs. Holding operations keeps an order open so that the test can move it on step by
 * step, and without a hold it fills by itself. Faults on the order's path stand for a server that
 * can't answer, and clearing them lets the page recover.
 */
import { liveControlOf } from '../sandbox/live/control';
import { signedIn } from '../sandbox/testClient';
import { expect, test } from './murn';
import { swipe } from './trade';

const ANN = 'ann@murn.test';

// Asking for the sandbox fixture also resets it, so Ann is added to a fresh one each time.
test.beforeEach(({ sandbox }) => sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 500 }));

/** Buys Yes for fifty dollars, without the app. */
async function placeOrder(serverUrl: string) {
  const { conditionId, question } = await liveControlOf(serverUrl).example('yes/no');
  const ann = await signedIn(serverUrl, ANN);
  // The amount is a string in millionths of a dollar: 50000000 / 1000000 = 50.
  const asked = { conditionId, outcomeIndex: 0, side: 'buy', amountAtomic: '50000000' };
  // Slippage is in basis points, so 100 allows one percent.
  const body = { ...asked, venue: 'all', slippageBps: 100 };
  const quote = await ann.call<{ quoteId: string }>('POST', '/api/agg/quotes', { body });
  // The order names only the quote, which therefore has to be made first. The key is built from
  // the quote's id, so sending the same quote again would carry the same key.
  const order = await ann.call<{ orderId: string }>('POST', '/api/agg/orders', {
    body: { quoteId: quote.body.quoteId },
    headers: { 'Idempotency-Key': `trade-${quote.body.quoteId}` },
  });
  return { orderId: order.body.orderId, question };
}

test('more of a position shows it before and after', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  const held = { account: ANN, conditionId, outcomeIndex: 0, shares: 40, price: 0.3 } as const;
  await sandbox.givePosition({ ...held, venue: 'polymarket' });
  await openSignedIn(`/market/${conditionId}`, ANN);
  await page.getByRole('button', { name: /^Buy more/ }).click();
  await page.getByRole('textbox', { name: 'Amount' }).fill('25');
  await swipe(page, 'Review venues');
  // The button's accessible name is longer than the text it shows, so the two are checked
  // separately.
  await expect(page.getByRole('button', { name: 'Confirm trade' })).toHaveText('Confirm');
  await page.getByRole('button', { name: 'Confirm trade' }).click();

  await expect(page.getByRole('heading', { name: 'Position updated' })).toBeVisible();
  // The pattern leaves room for an amount that differs from the $25 typed: anything from $20.00 to
  // $29.99 passes.
  await expect(page.getByText(/^Added \$2\d\.\d\d to your Yes position$/)).toBeVisible();
  await expect(page.getByLabel(/^Before: 40\.00 shares, average price \$0\.30/)).toBeVisible();
  await expect(page.getByText('Total payout if Yes wins')).toBeVisible();
  await page.getByRole('button', { name: 'View position' }).click();
  await expect(page).toHaveURL(new RegExp(`/market/${conditionId}`));
});

test('an order is followed until it ends, and its receipt can be shared', async ({
  page,
  context,
  place,
  sandbox,
  openSignedIn,
}) => {
  // Without these permissions the test couldn't read back what Share put on the clipboard.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  // The hold comes before the order, which could otherwise be filled before the waiting text and
  // the cancel button are seen.
  await sandbox.holdOperations(true);
  const { orderId, question } = await placeOrder(place.serverUrl);
  await openSignedIn(`/trade/routing?provider=agg&orderId=${orderId}`, ANN);
  await expect(page.getByText('Waiting for confirmation from the venue.')).toBeVisible();
  await expect(page.getByText('Market buy')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Cancel order' })).toBeVisible();

  // The page is already open and isn't reloaded, so the warning appears only if it keeps asking
  // for the order. The fault has to be cleared before the next step, or the partial fill couldn't
  // be read.
  await sandbox.failNext({ path: '/api/agg/orders/*', status: 503, times: 'always' });
  await expect(page.getByText(/avoid placing a second order\.$/)).toBeVisible();
  await sandbox.clearFaults();
  await sandbox.advance({ kind: 'order', to: 'filling', share: 0.5 });
  await expect(page.getByText('Order partially filled')).toBeVisible();

  await sandbox.advance({ kind: 'order', to: 'completed' });
  await expect(page.getByRole('heading', { name: 'Trade filled' })).toBeVisible();
  await expect(page.getByText(question)).toBeVisible();
  await page.getByRole('button', { name: 'Share' }).click();
  // Writing to the clipboard takes a moment after the click, so its text is polled.
  await expect
    .poll(() => page.evaluate(() => navigator.clipboard.readText()))
    .toContain(`Murn · Trade filled\n${question}\nSide: Yes`);
  // Fees come a moment later, and the receipt learns of them by itself.
  await page.getByRole('button', { name: 'Trade details' }).click();
  await expect(page.getByText(/ venue fee$/).first()).toBeVisible();
});

test('a cancelled order says what was filled', async ({ page, place, sandbox, openSignedIn }) => {
  await sandbox.holdOperations(true);
  const { orderId } = await placeOrder(place.serverUrl);
  // The title in the address is a word of the test's own, so seeing it shows that the page took it
  // from there.
  await openSignedIn(`/trade/routing?provider=agg&orderId=${orderId}&title=Weather`, ANN);
  await expect(page.getByText('Weather')).toBeVisible();
  // Only the next cancel call fails, so the second click on the same button gets through.
  await sandbox.failNext({ method: 'POST', path: '/api/agg/orders/*/cancel', status: 503 });
  await page.getByRole('button', { name: 'Cancel order' }).click();
  const answer = page.getByText(/^Cancellation is not confirmed\./);
  // A ratio of 1 asks for the whole message to be on screen, since a user who has to scroll for it
  // might miss that the order is still open.
  await expect(answer).toBeInViewport({ ratio: 1 });
  await page.getByRole('button', { name: 'Cancel order' }).click();
  await expect(page.getByRole('heading', { name: 'Order canceled' })).toBeVisible();
  await page.getByRole('button', { name: 'Done' }).click();
  await expect(page).toHaveURL(/\/home/);
});

test('an order that can’t be read offers another look', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  // Nothing is held here, so the order fills by itself and the retry below can find it completed.
  const { orderId } = await placeOrder(place.serverUrl);
  await sandbox.failNext({ path: '/api/agg/orders/*', status: 404, times: 'always' });
  await openSignedIn(`/trade/result?provider=agg&orderId=${orderId}`, ANN);
  await expect(page.getByText('Trade status unavailable')).toBeVisible();
  await sandbox.clearFaults();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('heading', { name: 'Trade filled' })).toBeVisible();

  // As a path segment '..' means the parent and names no order, so the page offers the way home
  // and not another try.
  await page.goto('/trade/result?provider=agg&orderId=..');
  await expect(page.getByRole('heading', { name: 'Trade unavailable' })).toBeVisible();
  await page.getByRole('button', { name: 'Back to Home' }).click();
  await expect(page).toHaveURL(/\/home/);
});
