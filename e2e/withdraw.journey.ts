import type { Page } from '@playwright/test';
import { signedIn } from '../sandbox/testClient';
import { expect, test } from './murn';
import { expectAbove } from './trade';

const ADDRESS = '0x71c7656ec7ab88b098defb751b7401b5f6d8976f';

async function typeAmount(page: Page, amount: string) {
  await page.getByLabel('Withdrawal amount').fill(amount);
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page.getByRole('heading', { name: 'Withdrawal address' })).toBeVisible();
}

async function pasteAddress(page: Page, text = ADDRESS) {
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.evaluate((address) => navigator.clipboard.writeText(address), text);
  await page.getByRole('button', { name: 'Paste' }).click();
}

/** The server has the withdrawal once the card is past its first step. */
const expectTaken = (page: Page) =>
  expect(page.getByTestId('withdraw-status-steps')).not.toContainText('Request received');

/** What the server holds in the end: one withdrawal, and the money gone once. */
async function expectOneWithdrawal(
  serverUrl: string,
  email: string,
  before: number,
  spent: number,
) {
  const person = await signedIn(serverUrl, email);
  const { body } = await person.call('GET', '/api/agg/withdrawals');
  expect(body.withdrawals).toHaveLength(1);
  const account = await person.call<{ managedFunds: { totalUsd: number } }>(
    'GET',
    '/api/agg/account',
  );
  expect(account.body.managedFunds.totalUsd).toBeCloseTo(before - spent, 2);
}

test.beforeEach(({ sandbox }) =>
  sandbox.addPerson({ email: 'ann@murn.test', handle: 'ann', cashUsd: 50 }),
);

test('a withdrawal is reviewed, sent once and followed to its end', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.holdOperations(true);
  await openSignedIn('/withdraw', 'ann@murn.test');
  await typeAmount(page, '5');
  await pasteAddress(page);
  for (const text of ['Leaves your balance', 'Estimated receive', 'Estimated total fee']) {
    await expect(page.getByText(text, { exact: true })).toBeVisible();
  }
  await expect(page.getByText(/^Quote refreshes in \d+s$/)).toBeVisible();
  await page.getByRole('button', { name: 'Withdraw $5.00' }).click();
  await expect(page.getByRole('heading', { name: 'Sending your USDC' })).toBeVisible();
  await expect(page.getByText('This page updates by itself.')).toBeVisible();

  await expectTaken(page);
  await sandbox.advance({ kind: 'withdrawal', to: 'completed' });
  await expect(page.getByRole('heading', { name: 'Withdrawal sent' })).toBeVisible();
  await expect(page.getByText('Your USDC arrived in your wallet.')).toBeVisible();
  await expectOneWithdrawal(place.serverUrl, 'ann@murn.test', 50, 5);
});

test('an address that its network can’t take is told of, and a pasted amount’s spaces are not', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/withdraw', 'ann@murn.test');
  await typeAmount(page, ' 5.00 ');
  const address = page.getByLabel('Destination address');
  const misfit = page.getByText(/^This address doesn’t fit \w+\.$/);
  const review = page.getByRole('button', { name: 'Review' });
  await pasteAddress(page, ADDRESS.slice(0, -1));
  await expect(misfit).toBeVisible();
  await expect(review).toBeDisabled();
  // Nothing is said while it is typed.
  await address.fill(ADDRESS.slice(0, -2));
  await expect(misfit).toBeHidden();
  await expect(review).toBeDisabled();
  await address.fill(ADDRESS);
  await expect(misfit).toBeHidden();
  await expect(review).toBeEnabled();
});

test('a send whose answer is lost is found again, and never repeated', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.holdOperations(true);
  await sandbox.failNext({
    method: 'POST',
    path: '/api/agg/withdrawals',
    drop: true,
    afterWork: true,
    // A browser may send a request again by itself, on each line that it still held open.
    times: 7,
  });
  await openSignedIn('/withdraw', 'ann@murn.test');
  await typeAmount(page, '5');
  await pasteAddress(page);
  await page.getByRole('button', { name: 'Withdraw $5.00' }).click();
  await expect(page.getByRole('heading', { name: 'Sending your USDC' })).toBeVisible();
  await expect(
    page.getByText(
      'We’re confirming whether it was sent. Don’t start another withdrawal. This takes up to about a minute and a half.',
    ),
  ).toBeVisible();
  await sandbox.clearFaults();

  await page.reload();
  const found = page.getByRole('heading', { name: /Checking your withdrawal|is on its way/ });
  await expect(found).toBeVisible();
  await sandbox.advance({ kind: 'withdrawal', to: 'completed' });
  await expect(page.getByText('Your withdrawal of 5.00 USDC was sent.')).toBeVisible();
  await expect(page.getByLabel('Withdrawal amount')).toBeVisible();
  const sent = await sandbox.requests({ method: 'POST', path: '/api/agg/withdrawals' });
  expect(new Set(sent.map(({ key }) => key)).size).toBe(1);
  await expectOneWithdrawal(place.serverUrl, 'ann@murn.test', 50, 5);
});

test('an account of the older money system withdraws without a quote', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.holdOperations(true);
  await openSignedIn('/withdraw', 'legacy@murn.test');
  await expect(page.getByRole('button', { name: 'BASE' })).toBeVisible();
  await typeAmount(page, '12.5');
  await pasteAddress(page);
  await expect(page.getByText('Free — gas sponsored', { exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Withdraw $12.5' }).click();
  await expect(page.getByRole('heading', { name: 'Sending your USDC' })).toBeVisible();
  await expectTaken(page);
  await sandbox.advance({ kind: 'withdrawal', to: 'completed' });
  await expect(page.getByRole('heading', { name: 'Withdrawal sent' })).toBeVisible();
  expect(await sandbox.requests({ method: 'POST', path: '/api/users/*/withdrawals' })).toHaveLength(
    1,
  );
});

test('the wallet history counts what moved, and gives every detail to copy', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await sandbox.holdOperations(true);
  for (const dollars of [20, 30]) {
    await sandbox.receiveDeposit('ann@murn.test', dollars);
    await sandbox.advance({ kind: 'deposit', to: 'completed' });
  }
  await sandbox.receiveDeposit('ann@murn.test', 25);
  await openSignedIn('/wallet-history', 'ann@murn.test');
  await expect(page.getByRole('heading', { name: 'Your wallet activity' })).toBeVisible();
  await expect(page.getByTestId('wallet-history-deposits')).toContainText(
    '3 transactions · 1 pending',
  );

  await page.getByRole('button', { name: 'Deposits', exact: true }).click();
  const row = page.getByRole('button', { name: /\+\$25\.00, Pending/ });
  await expect(row).toBeVisible();
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await row.click();
  await page.getByRole('button', { name: 'Copy Transaction ID' }).click();
  await expect(page.getByText('Copied to clipboard')).toBeVisible();
});

test('why nothing can be sent stands above the button, also on a small phone', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await page.setViewportSize({ width: 360, height: 640 });
  await openSignedIn('/withdraw', 'ann@murn.test');
  await page.getByRole('button', { name: 'Max' }).click();
  await page.getByRole('button', { name: 'Continue' }).click();
  await pasteAddress(page);
  const send = page.getByRole('button', { name: 'Withdraw max' });
  await expect(send).toBeEnabled();
  await sandbox.changeAccount('ann@murn.test', { cashUsd: 30 });
  await send.click();
  const reason = page.getByText('That is more than your current available balance.');
  await expectAbove(reason, send);
});
