/*
 * Takes deposits through the app's card and Apple Pay screens, above all the path with Stripe:
 * connect Link, choose a card, pay. A flag in the browser's storage turns the card component on,
 * and has to be there before the app starts. The longer tests lose or refuse the answer to the
 * checkout call, start the app anew or try again, and watch whether the app resumes the deposit.
 * Requests counted on the server show whether a second payment was begun.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './murn';

const ANN = 'ann@murn.test';
const CHECKOUTS = '/api/users/*/fiat/stripe/sessions/*/checkout';

/**
 * exact keeps “Pay” from also matching “Pay $26.03”, the button of the step before.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const seesHeading = (page: Page, name: string) =>
  expect(page.getByRole('heading', { name, exact: true })).toBeVisible();

/**
 * An init script runs again at each page load, so the flag holds after page.goto too. It has to be
 * added before openSignedIn loads the first page.
 */
const withCardComponent = (page: Page) =>
  page.addInitScript(() => localStorage.setItem('murn.dev.onramp', 'on'));

/**
 * The address must already be filled in from the account, as nobody types it here.
 */
async function connectLink(page: Page) {
  await seesHeading(page, 'Connect with Link');
  await expect(page.getByLabel('Email address')).toHaveValue(ANN);
  await press(page, 'Continue with Link');
  await press(page, 'Allow');
}

/**
 * Follows connectLink, and ends at the review, where the payment can be started.
 */
async function chooseCard(page: Page) {
  await seesHeading(page, 'Choose your card');
  await press(page, 'Choose a card');
  await press(page, 'Visa 4242');
  await seesHeading(page, 'Review your deposit');
}

test.beforeEach(async ({ sandbox }) => {
  await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
  // Operations stay unfinished until a test moves them on, so a deposit doesn't settle halfway
  // through a test.
  await sandbox.holdOperations(true);
});

test('a build without the card component says so', async ({ page, openSignedIn }) => {
  // The flag of withCardComponent is left out on purpose here.
  await openSignedIn('/setup?view=funds&method=card', ANN);
  await expect(page.getByRole('radio', { name: 'Stripe' })).toContainText('Currently unavailable');
  await page.goto('/stripe-deposit?amount=25.00');
  await expect(
    page.getByText(
      'Stripe checkout is not available in this app build. Please update the app or choose another provider.',
    ),
  ).toBeVisible();

  await page.goto('/coinbase-deposit?amount=25.00');
  await expect(
    page.getByText(
      'Apple Pay deposits are available on iPhone. Please choose another payment method.',
    ),
  ).toBeVisible();
});

test('an iPhone goes on to Apple Pay', async ({ page, openSignedIn }) => {
  await page.addInitScript(() => localStorage.setItem('murn.dev.applePay', 'on'));
  await openSignedIn('/setup?view=funds&method=card&amount=25', ANN);
  await page.getByRole('radio', { name: 'Apple Pay' }).click();
  await press(page, 'Continue with Apple Pay');
  await expect(page.getByText('$25.00 USD', { exact: true })).toBeVisible();
});

test('what came of a card checkout stands beside the button that would start another', async ({
  page,
  openSignedIn,
}) => {
  await page.setViewportSize({ width: 390, height: 844 });
  await openSignedIn('/setup?view=funds&method=card&amount=50', ANN);
  const result = page.getByRole('alert');
  // The second turn starts with the first one's result still on screen, so the refusal has to give
  // way to the new text. A second alert beside it would fail the check too, which takes exactly
  // one element.
  for (const [end, text] of [
    ['Fail', 'The card was declined.'],
    ['Finish', /^If you completed checkout, your balance will update/],
  ] as const) {
    await press(page, 'Continue with Coinbase');
    await press(page, end);
    await expect(result).toHaveText(text);
    await expect(result).toBeInViewport({ ratio: 1 });
    // Nothing lies over it.
    await result.click({ trial: true });
  }
});

test('a card deposit is reviewed, paid once and told of afterwards', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await withCardComponent(page);
  await openSignedIn('/setup?view=funds&method=card', ANN);
  await page.getByRole('radio', { name: 'Stripe' }).click();
  await page.getByLabel('Amount to spend in USD').fill('25');
  await press(page, 'Continue with Stripe');
  await connectLink(page);
  await chooseCard(page);
  // 25 was typed and 26.03 is to be paid: the 1.03 on top has to show before the payment.
  await expect(page.getByText('$26.03 USD')).toBeVisible();
  await press(page, 'Pay $26.03');
  await press(page, 'Pay');
  await seesHeading(page, 'Payment submitted');
  await press(page, 'Done');
  await expect(page.getByText(/^If you completed checkout, your balance will/)).toBeVisible();

  // Asking for the same amount again must lead to the earlier payment, and the count below must
  // stay at one.
  await page.goto('/stripe-deposit?amount=25.00');
  await seesHeading(page, 'Previous payment submitted');
  const paid = await sandbox.requests({ method: 'POST', path: CHECKOUTS });
  expect(paid).toHaveLength(1);
});

test('a payment whose answer was lost is resumed after a restart, and never repeated', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await withCardComponent(page);
  // A browser sends a request again by itself where the line broke.
  await sandbox.failNext({
    method: 'POST',
    path: CHECKOUTS,
    drop: true,
    afterWork: true,
    times: 'always',
  });
  // The fault above lets the server do its work and then breaks the line, so the app can't know
  // whether the payment was taken.
  await openSignedIn('/stripe-deposit?amount=25.00', ANN);
  await connectLink(page);
  await chooseCard(page);
  await press(page, 'Pay $26.03');
  await press(page, 'Pay');
  await seesHeading(page, 'Your payment needs confirmation');
  // From here on calls are answered again, and Stripe is reported as still waiting for the
  // payment, so there is something to resume.
  await sandbox.clearFaults();
  await sandbox.reportStripe(ANN, 'requires_payment');

  const account = { path: '/api/users/*/balance', times: 'always' } as const;
  // Holds back the balance, so that resuming has to work before the account has been read.
  await sandbox.failNext({ ...account, waitMs: 'until released' });
  // The 80 in the address must not win over the unfinished deposit, which is still shown with its
  // $25.
  await page.goto('/stripe-deposit?amount=80.00');
  await expect(page.getByText(/^Resume previous deposit/)).toBeVisible();
  await expect(page.getByText('$25.00 USD')).toBeVisible();
  await connectLink(page);
  await seesHeading(page, 'Your payment needs confirmation');

  // The provider wants a photo ID first; an expired quote after that still starts no second payment.
  await press(page, 'Resume this payment');
  await press(page, 'Ask for a photo ID');
  await press(page, 'Verify with Stripe');
  await press(page, 'Done');
  await press(page, 'Resume this payment');
  await press(page, 'Quote expired');
  await seesHeading(page, 'Your payment needs confirmation');

  // The account is read at last, behind the provider's sheet.
  await press(page, 'Resume this payment');
  // The waiting starts before the release, since a response that came sooner would be missed.
  // finished then lets the whole body arrive while the provider's sheet is open.
  const read = page.waitForResponse(/\/balance$/);
  await sandbox.releaseCalls();
  await (await read).finished();
  await press(page, 'Pay');
  await seesHeading(page, 'Payment submitted');
  await expect(page.getByText(/^Resume previous deposit/)).toBeHidden();
  // Sessions are counted here, not checkouts: however often the payment was resumed, it must have
  // stayed within one session.
  const made = await sandbox.requests({
    method: 'POST',
    path: '/api/users/*/fiat/stripe/sessions',
  });
  expect(made).toHaveLength(1);
});

test('a payment that the server refuses says why, and is not taken for one under way', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await withCardComponent(page);
  // A refusal is a clear answer, unlike a lost one, so the app can give the reason and offer
  // another try. The fault hits one call, and the second “Pay” goes through.
  const body = { error: 'STRIPE_REFUSED', stripeCode: 'transaction_limit_reached' };
  await sandbox.failNext({ method: 'POST', path: CHECKOUTS, status: 422, body });
  await openSignedIn('/stripe-deposit?amount=25.00', ANN);
  await connectLink(page);
  await chooseCard(page);
  await press(page, 'Pay $26.03');
  await press(page, 'Pay');
  await expect(page.getByText('This deposit exceeds your Stripe transaction limit.')).toBeVisible();
  await expect(page.getByText(/may still be processing|authorized/)).toHaveCount(0);
  await press(page, 'Try again');
  await press(page, 'Pay');
  await seesHeading(page, 'Payment submitted');
});
