/*
 * Walks a new account through the whole app twice, once with clicks and once with taps. It signs
 * up, passes the introduction, buys and sells a position, withdraws money and looks for the
 * withdrawal in the history. Each step relies on the one before: the deposit pays for the trade,
 * and the sale needs the position just bought.
 */
import { expect, test } from './murn';
import { questionAt } from './trade';

// How strangers meet Murn: with the browser's own means, as fast as these go, and nothing of ours.
for (const press of ['click', 'tap'] as const) {
  test(`a stranger’s ${press}s lead from signing up to the wallet’s history`, async ({
    browser,
    place,
  }) => {
    // Money takes its usual time.
    await place.sandbox.reset();
    const { question } = await questionAt(0.52, place.serverUrl);
    // Taps work only in a context that has touch.
    const context = await browser.newContext({ baseURL: place.appUrl, hasTouch: true });
    const page = await context.newPage();
    // The kind of press is chosen by name, so the same steps serve both runs. The exact match
    // counts for strings alone, and patterns match as written.
    const go = (name: string | RegExp) => page.getByRole('button', { name, exact: true })[press]();
    // Drags from the middle of the button 400 pixels to the right. A button at 20 that is 300 wide
    // starts at 170 and ends at 570. The steps in between give the page a movement to follow,
    // where a single jump would give it one event.
    async function swipe(name: string) {
      const box = await page.getByRole('button', { name }).boundingBox();
      if (!box) throw new Error(`Nothing to swipe: ${name}`);
      const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
      await page.mouse.move(x, y);
      await page.mouse.down();
      await page.mouse.move(x + 400, y, { steps: 5 });
      await page.mouse.up();
    }

    await page.goto('/');
    await go('Continue with email');
    // Each run signs up under its own address and name, such as “clicker” for clicks, so the
    // second doesn't meet the first's account.
    await page.getByLabel('Email', { exact: true }).fill(`${press}@murn.test`);
    await go('Send code');
    await page.getByLabel('Code').fill('424242');
    await page.getByLabel('Username').fill(`${press}er`);
    await go('Submit');
    await go('No I don’t');
    await go('Skip for now');

    await go('Get started');
    await page.getByRole('checkbox', { name: 'Crypto' })[press]();
    await go('Continue');
    await go('Follow mara');
    await go('Continue');
    await go('POL');
    await go('Continue');
    await go('I’ve sent it');
    await expect(page.getByText('Deposit received')).toBeVisible();
    await go('Done');
    await go('Continue');
    // Its button has the name of the one before, which a browser still hears for a moment.
    await expect(page.getByText('See your brokers')).toBeVisible();
    await go('Continue');

    await page.getByRole('tab', { name: 'Search' })[press]();
    await page.getByPlaceholder('Search markets, events...').fill(question);
    await page.getByRole('button', { name: question })[press]();
    await go(/^Buy Yes/);
    await page.getByLabel('Amount').fill('10');
    await swipe('Review venues');
    await go('Confirm trade');
    await expect(page.getByText('Trade filled')).toBeVisible();
    await go('View market');
    await go('Sell position');
    await go('Max');
    await swipe('Review sale');
    await go('Confirm trade');
    await expect(page.getByText('Sale completed')).toBeVisible();
    await go('Close order status');

    await page.getByRole('button', { name: 'Back' })[press]();
    await page.getByRole('tab', { name: 'Profile' })[press]();
    await go('Withdraw');
    await page.getByLabel('Withdrawal amount').fill('5');
    await go('Continue');
    await page.getByLabel('Destination address').fill('0x71c7656ec7ab88b098defb751b7401b5f6d8976f');
    await go('Review');
    await go('Withdraw $5.00');
    await expect(page.getByText('Withdrawal sent')).toBeVisible();
    await go('Done');
    await page.getByRole('tab', { name: 'Profile' })[press]();
    await go('Wallet history');
    await go(/^Withdrawals/);
    await expect(page.getByText('To Polygon wallet')).toBeVisible();
    await context.close();
  });
}
