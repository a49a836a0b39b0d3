/*
 * Brings money into the balance in the ways the funds page offers: a crypto deposit, a card
 * checkout, and another coin that is converted on arrival. The sandbox plays the outside world: it
 * receives deposits, breaks calls and moves held operations on, while the tests read the result
 * from the page. Since operations are held before each test, a stage lasts until a test advances
 * it; one test resets the sandbox to let money take its own time. Where a stage must show after
 * such a step, the tests either return to the page until it does or expect the page to change
 * unaided.
 */
import type { Page } from '@playwright/test';
import { button, expect, returnToPage, test } from './murn';

const ANN = 'ann@murn.test';
const title = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });

/** Coming back to the page makes it look at once. */
const lookUntil = (page: Page, name: string) =>
  expect(async () => {
    // Part of the repeated block, so each round makes the page look again. The limit of 2000 ms
    // ends a round that saw nothing, so that the next can begin.
    await returnToPage(page);
    await expect(title(page, name)).toBeVisible({ timeout: 2000 });
  }).toPass();

test.beforeEach(async ({ sandbox }) => {
  // Starting from 0, the balance after a deposit of 25 must read exactly $25.00.
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 0 });
  await sandbox.holdOperations(true);
});

test('a crypto deposit is followed from its address into the balance', async ({
  page,
  context,
  sandbox,
  openSignedIn,
}) => {
  // Without these grants the browser may refuse to let the test read the clipboard.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await openSignedIn('/setup?view=funds', ANN);
  await button(page, 'POL').click();
  await button(page, 'Continue').click();

  await expect(title(page, 'Deposit address')).toBeVisible();
  await expect(page.getByText('Send your USDC on Polygon network to this address')).toBeVisible();
  await button(page, 'Copy address').click();
  await expect(button(page, 'Copied')).toBeVisible();
  // Taken from the clipboard and then looked for on the page, which shows that what was copied is
  // the address on screen.
  const address = await page.evaluate(() => navigator.clipboard.readText());
  await expect(page.getByText(address, { exact: true })).toBeVisible();
  await button(page, 'I’ve sent it').click();

  await expect(title(page, 'Watching for your USDC')).toBeVisible();
  await sandbox.receiveDeposit(ANN, 25);
  await lookUntil(page, 'Confirming your deposit');
  // Only reading the deposits fails from here on; the deposit itself stays where it was. The page
  // must then say that it does not know, not that the deposit failed.
  await sandbox.failNext({ path: '/api/agg/deposits*', status: 500, times: 'always' });
  await lookUntil(page, 'Not confirmed yet');
  await sandbox.clearFaults();
  await sandbox.advance({ kind: 'deposit', to: 'completed' });
  await lookUntil(page, 'Deposit received');
  await expect(page.getByText('Step 4 of 4 · all done')).toBeVisible();
  await expect(page.getByText('Murn balance $25.00')).toBeVisible();
  await button(page, 'Done').click();
  await expect(page).toHaveURL(/\/home$/);
});

test('a deposit that is left half way is still there on the next visit', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  // Leads from the form to the waiting page. It is needed again after the reload, which brings the
  // form back and not the waiting page.
  const wait = async () => {
    await button(page, 'Continue').click();
    await button(page, 'I’ve sent it').click();
    await expect(title(page, 'Watching for your USDC')).toBeVisible();
  };
  await openSignedIn('/setup?view=funds', ANN);
  await wait();
  await sandbox.receiveDeposit(ANN, 25);
  await lookUntil(page, 'Confirming your deposit');

  await page.reload();
  await wait();
  // The deposit from before the reload stands apart from the new one that the page now waits for.
  await expect(title(page, 'Earlier deposit')).toBeVisible();
  await expect(page.getByLabel(/^\+\$25\.00, From .*, Polygon, confirming$/)).toBeVisible();
  await sandbox.advance({ kind: 'deposit', to: 'completed' });
  await expect(async () => {
    await returnToPage(page);
    const received = page.getByLabel(/^\+\$25\.00, From .*, Polygon, received$/);
    await expect(received).toBeVisible({ timeout: 2000 });
  }).toPass();
  // The arrival of the earlier deposit must not be taken for the one being waited for.
  await expect(title(page, 'Watching for your USDC')).toBeVisible();
});

test('a card checkout can be left, and says what comes next when it was finished', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/setup?view=funds&method=card&amount=20', ANN);
  await expect(page.getByLabel('USDC to buy')).toHaveValue('20');
  await expect(page.getByText('Currently unavailable')).toBeVisible();
  await page.getByRole('radio', { name: 'Stripe' }).click();
  // An unavailable provider can be chosen, but not continued with.
  await expect(button(page, 'Continue with Stripe')).toBeDisabled();
  await page.getByRole('radio', { name: 'MoonPay' }).click();
  // Replaces the 20 from the address, so the checkout further down must say 50.
  await button(page, '50').click();

  // Without a deposit address there is nothing for the checkout to pay into, so the page has to
  // stop here and say why.
  await sandbox.failNext({ path: '/api/agg/deposit-addresses', drop: true, times: 'always' });
  await button(page, 'Continue with MoonPay').click();
  await expect(page.getByText(/^The connection to Murn was lost\./)).toBeVisible();
  await sandbox.clearFaults();

  // A locator is looked up anew at each check, so this one serves both while the note is hidden
  // and once it shows.
  const note = page.getByText('If you completed checkout, your balance will update');
  await button(page, 'Continue with MoonPay').click();
  await expect(page.getByText('Buy 50 USDC')).toBeVisible();
  await button(page, 'Cancel').click();
  await expect(button(page, 'Continue with MoonPay')).toBeEnabled();
  // A cancelled checkout must not leave a note about a completed one.
  await expect(note).toBeHidden();
  await button(page, 'Continue with MoonPay').click();
  await button(page, 'Fail').click();
  await expect(page.getByText('The card was declined.')).toBeVisible();
  await button(page, 'Continue with MoonPay').click();
  await button(page, 'Finish').click();
  await expect(note).toBeVisible();
});

test('what a newcomer buys by card or sends comes by itself', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  // Money then takes its own time, as under `npm start`.
  await sandbox.reset();
  // Added again because the reset comes after the common set-up, and this time without a stated
  // cash amount.
  await sandbox.addPerson({ email: ANN, handle: 'ann' });
  await openSignedIn('/setup?view=funds&method=card&amount=20', ANN);
  await button(page, 'Continue with Coinbase').click();
  await button(page, 'Finish').click();
  await expect(page.getByText(/^If you completed checkout/)).toBeVisible();
  await page.getByText('Crypto', { exact: true }).click();
  await button(page, 'Continue').click();
  await button(page, 'I’ve sent it').click();
  // Neither an advance nor a return to the page comes before this: the deposit has to show by
  // itself.
  await expect(title(page, 'Deposit received')).toBeVisible();
  await expect(page.getByText('Murn balance $70.00')).toBeVisible();
  // Once for what was there before, and once more: nobody waits for a second look.
  expect(await sandbox.requests({ path: '/api/agg/deposits*' })).toHaveLength(2);
});

test('an older account sends another coin to an address that converts it', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/setup?view=funds&network=ethereum', 'legacy@murn.test');
  // A click needs a single match, and last() settles which one it is if several buttons answer to
  // the name.
  await button(page, 'ETH').last().click();
  await button(page, 'Continue').click();
  await expect(page.getByText('Enter how much ETH you will send.')).toBeVisible();
  // The decimal comma is meant: "0,5" must be read as 0.5, as the address page then repeats.
  await page.getByLabel('Deposit amount').fill('0,5');
  // Listened for before the click, or a quick answer could pass unnoticed.
  const asked = page.waitForResponse('**/deposits/relay-intents*');
  await button(page, 'Continue').click();
  await asked;
  await expect(title(page, 'One-time deposit address')).toBeVisible();
  await expect(page.getByText(/^Send exactly 0\.5 ETH on Ethereum network/)).toBeVisible();
  await button(page, 'I’ve sent it').click();
  await expect(page.getByText('Converting to USDC ...')).toBeVisible();
});

test('a one-time address that has had its coins is not offered again', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  // Asks for a one-time address and returns the intent from the server's answer, once its address
  // is on screen. The caller needs its requestId to move this very deposit on.
  const address = async () => {
    await button(page, 'ETH').last().click();
    await page.getByLabel('Deposit amount').fill('0.5');
    const asked = page.waitForResponse('**/deposits/relay-address');
    await button(page, 'Continue').click();
    const { intent } = await (await asked).json();
    await expect(page.getByText(intent.depositAddress, { exact: true })).toBeVisible();
    return intent;
  };
  await openSignedIn('/setup?view=funds&network=ethereum', 'legacy@murn.test');
  const first = await address();
  await button(page, 'I’ve sent it').click();
  await expect(title(page, 'Watching for your ETH')).toBeVisible();
  await sandbox.advanceRelay(first.requestId, 'refund');
  await expect(title(page, 'Deposit refunded')).toBeVisible();
  await expect(page.getByText('Stopped at step 3 of 4')).toBeVisible();
  await button(page, 'Back').click();
  // The form comes back without a chosen coin and hence without an amount, which is why the helper
  // starts by choosing ETH again.
  await expect(page.getByLabel('Deposit amount')).toBeHidden();

  // The coins may come while the address is still on screen.
  const second = await address();
  // The first address has had its coins, so the same form must now lead to another one.
  expect(second.depositAddress).not.toBe(first.depositAddress);
  await sandbox.advanceRelay(second.requestId, 'success');
  await expect(title(page, 'One-time deposit address')).toBeHidden();
  await button(page, 'Back').click();
  await expect(button(page, 'Continue')).toBeVisible();
});
