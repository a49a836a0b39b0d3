/*
 * Follows the claim of a won position from the swipe to its confirmation, and through answers that
 * are refused, lost or never given. Each test starts with openClaim, which makes a winner in the
 * sandbox, opens the claim screen as her and hands back a client for asking the server directly.
 * Operations are held and claim faults set before the swipe that should meet them. Text on the
 * page shows what the user is told, while the sandbox's request log and the list of redemptions
 * show what was really done.
 */
import { liveControlOf } from '../sandbox/live/control';
import { signedIn } from '../sandbox/testClient';
import { test as base, expect } from './murn';
import { expectAbove, swipe } from './trade';

const ANN = 'ann@murn.test';
/**
 * Serves both as the pattern for a fault and as the filter for counting requests, so the two can't
 * drift apart.
 */
const CLAIMS = { method: 'POST', path: '/api/agg/redemptions' };

type Ann = Awaited<ReturnType<typeof signedIn>>;
type Positions = { positions: { venues: { venueMarketOutcomeId: string }[] }[] };

/**
 * The fixture gives a function and doesn't open the screen itself, so a test can first set the
 * window size or a fault that the first load must meet.
 */
const test = base.extend<{ openClaim: () => Promise<Ann> }>({
  /** The claim for Ann's forty shares that won. */
  openClaim: async ({ place, sandbox, openSignedIn }, use) => {
    await use(async () => {
      // The order counts: the person must exist before she gets shares, and she holds them before
      // the market is decided. Outcome 0 is both held and declared the winner, so 40 shares at a
      // dollar each make the $40.00 seen on the screen.
      const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
      await sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 });
      await sandbox.givePosition({ account: ANN, conditionId, outcomeIndex: 0, shares: 40 });
      await sandbox.decideMarket(conditionId, 0);
      const ann = await signedIn(place.serverUrl, ANN);
      const { body } = await ann.call<Positions>('GET', '/api/agg/insights?timeframe=lifetime');
      const ids = body.positions.flatMap(({ venues }) =>
        venues.map(({ venueMarketOutcomeId }) => venueMarketOutcomeId),
      );
      // The ids travel as a JSON array in one parameter, and URLSearchParams escapes its quotes
      // and brackets.
      const params = new URLSearchParams({ outcomeIds: JSON.stringify(ids) });
      await openSignedIn(`/trade/redeem?${params}`, ANN);
      return ann;
    });
  },
});

test('claims a payout and tells when it is there', async ({ page, sandbox, openClaim }) => {
  await openClaim();
  await expect(page.getByRole('heading', { name: 'Claim payout' })).toBeVisible();
  await expect(page.getByText('$40.00')).toBeVisible();
  // Without the hold the payout could complete at once, and the status heading might be gone
  // before it is looked for.
  await sandbox.holdOperations(true);
  await swipe(page, 'Swipe to claim payout');
  await expect(page.getByRole('heading', { name: 'Payout status' })).toBeVisible();
  await sandbox.advance({ kind: 'redemption', to: 'completed' });
  await expect(page.getByRole('heading', { name: 'Payout confirmed' })).toBeVisible();
  const note =
    'The payout was confirmed. Available cash is verified separately when your balance refreshes.';
  await expect(page.getByText(note)).toBeVisible();
  expect(await sandbox.requests(CLAIMS)).toHaveLength(1);
});

test('what is paid, or why nothing is, stands above the swipe where texts are large', async ({
  page,
  sandbox,
  openClaim,
}) => {
  await page.setViewportSize({ width: 300, height: 480 });
  await openClaim();
  const knob = page.getByRole('button', { name: 'Swipe to claim payout' });
  await expectAbove(page.getByText('$40.00'), knob);
  // Set after the screen has opened, so that the swipe's own POST is what gets the 429.
  await sandbox.failNext({ ...CLAIMS, status: 429, code: 'RATE_LIMITED' });
  await swipe(page, 'Swipe to claim payout');
  const reason = page.getByText(/^Too many requests right now\./);
  await expectAbove(reason, page.getByRole('button', { name: 'Done' }));
});

test('an account that could not be read is not taken for one without trading', async ({
  page,
  sandbox,
  openClaim,
}) => {
  // Set before the screen opens, to hit its first read of the account. It stays until clearFaults,
  // so a retry by the app can't end the failure early.
  await sandbox.failNext({ path: '/api/agg/account*', times: 'always', status: 503 });
  await openClaim();
  await expect(page.getByText(/^Your trading account could not be loaded\./)).toBeVisible();
  await expect(page.getByText(/^Trading activation is required/)).toBeHidden();
  await sandbox.clearFaults();
  // There is no reload here: the open screen has to read the account again by itself.
  await expect(page.getByRole('button', { name: 'Swipe to claim payout' })).toBeEnabled();
});

test('a saved payout is no longer there to check once it is paid', async ({
  page,
  sandbox,
  openClaim,
}) => {
  await openClaim();
  await sandbox.holdOperations(true);
  await swipe(page, 'Swipe to claim payout');
  await expect(page.getByRole('heading', { name: 'Payout status' })).toBeVisible();
  // A full load drops what the app held in memory, so the saved payout must be found again from
  // outside it.
  await page.goto('/insights?section=positions');
  const check = page.getByRole('button', { name: 'Check saved payout' });
  await expect(check).toBeVisible();
  await sandbox.advance({ kind: 'redemption', to: 'completed' });
  await expect(check).toBeHidden();
});

test('a refused claim says that nothing was sent, and can be tried again', async ({
  page,
  sandbox,
  openClaim,
}) => {
  await openClaim();
  await sandbox.failNext({ ...CLAIMS, status: 409, code: 'AGG_POSITION_CHANGED' });
  await swipe(page, 'Swipe to claim payout');
  await expect(page.getByRole('heading', { name: 'No claim was sent' })).toBeVisible();
  const text = 'Your position changed just now, so nothing was sent. Refresh and try again.';
  await expect(page.getByText(text)).toBeVisible();
  await expect(page.getByRole('button', { name: 'Done' })).toBeVisible();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('button', { name: 'Swipe to claim payout' })).toBeVisible();
});

test('a claim whose answer was lost is paid once', async ({ page, sandbox, openClaim }) => {
  const ann = await openClaim();
  await sandbox.holdOperations(true);
  // With afterWork the claim is carried out and only its answer is a 503, so a second claim would
  // pay twice.
  await sandbox.failNext({ ...CLAIMS, status: 503, afterWork: true });
  await swipe(page, 'Swipe to claim payout');
  const text = 'We could not confirm this payout. Check its status before trying another claim.';
  await expect(page.getByText(text)).toBeVisible();
  await page.reload();
  await expect(page.getByText(/^Your request is saved\./)).toBeVisible();
  await swipe(page, 'Swipe to check status');
  await expect(page.getByText('Confirmation pending')).toBeVisible();
  const { body } = await ann.call<{ redemptions: unknown[] }>('GET', '/api/agg/redemptions');
  // Counts redemptions on the server and not requests, because asking again is fine as long as one
  // payout results.
  expect(body.redemptions).toHaveLength(1);
});

test('a claim that never arrived is closed, and can be made anew', async ({
  page,
  sandbox,
  openClaim,
}) => {
  await openClaim();
  const resolve = { method: 'POST', path: '/api/agg/redemption-intents/resolve' };
  // Both calls are dropped, since a resolve that got through could settle the claim before the
  // unconfirmed message is seen.
  for (const call of [CLAIMS, resolve]) {
    await sandbox.failNext({ ...call, drop: true, times: 'always' });
  }
  await swipe(page, 'Swipe to claim payout');
  await expect(page.getByText(/^We could not confirm this payout\./)).toBeVisible();
  await sandbox.clearFaults();

  await swipe(page, 'Swipe to check status');
  await expect(page.getByText(/No money moved, so you can claim this payout now\.$/)).toBeVisible();
  await page.getByRole('button', { name: 'Claim payout' }).click();
  await expect(page.getByRole('heading', { name: 'Claim payout' })).toBeVisible();
  await swipe(page, 'Swipe to claim payout');
  // Operations aren't held in this test, so the payout may be confirmed already when the page is
  // looked at; either heading will do.
  await expect(page.getByText(/^Payout (status|confirmed)$/)).toBeVisible();
});
