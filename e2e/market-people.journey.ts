/*
 * Checks what a signed-in person does on a market's page: holding and selling positions, writing
 * and deleting notes, liking, and reading what others did. The hook adds Ann before each test, and
 * most tests then call holdYes to find a market and give her shares of it. Faults from the sandbox
 * are often held until released, so that the state between a press and its answer can be looked
 * at. A fault without 'always' is used up by one call, which is why a second press can succeed.
 */
import type { controlOf } from '../sandbox/control';
import { liveControlOf } from '../sandbox/live/control';
import { button, expect, test } from './murn';

const ANN = 'ann@murn.test';

// Positions are given to this account by its email, so it has to exist before a test calls
// holdYes.
test.beforeEach(({ sandbox }) => sandbox.addPerson({ email: ANN, handle: 'ann', cashUsd: 50 }));

/**
 * Taken from the parameter of givePosition, so a change there is caught by the type check here. It
 * is partial because holdYes fills in whatever a test leaves out.
 */
type Held = Partial<Parameters<Sandbox['givePosition']>[0]>;
type Sandbox = ReturnType<typeof controlOf>;

/** Lets Ann hold some of an ordinary market. */
async function holdYes(place: { serverUrl: string; sandbox: Sandbox }, ...parts: Held[]) {
  const { conditionId } = await liveControlOf(place.serverUrl).example('yes/no');
  // One position is given for each part. Without any part the loop does nothing, and the caller
  // gets the id of a market in which Ann was given nothing; an empty object gives her the
  // defaults, 10 shares of outcome 0 at 0.4.
  for (const part of parts) {
    const held = { account: ANN, conditionId, outcomeIndex: 0 as const, price: 0.4, shares: 10 };
    // The part is spread last so that it wins over the defaults: { outcomeIndex: 1 } gives 10
    // shares at 0.4 of the other side.
    await place.sandbox.givePosition({ ...held, ...part });
  }
  return conditionId;
}

test('a position is shown with its figures, and sells its own shares', async ({
  page,
  place,
  openSignedIn,
}) => {
  const conditionId = await holdYes(place, { shares: 40 });
  await openSignedIn(`/market/${conditionId}`, ANN);

  const card = page.getByTestId('my-position-card');
  await expect(card).toContainText('My position');
  // 40 shares at the default price of 0.4 cost 40 × 0.4 = $16.00. Labels and figures stand in the
  // pattern without spaces, because the texts of neighbouring elements run together.
  await expect(card).toContainText(/Invested\$16\.00Shares40\.00Avg entry40¢/);
  await expect(page.getByLabel(/^My Pick, .*entry 40¢$/)).toBeVisible();
  await button(page, 'Sell position').click();
  await expect(page).toHaveURL(/\/trade\/sell\?.*shares=40\b/);
  expect(new URL(page.url()).searchParams.get('market')).toBe(conditionId);
});

test('what is held comes first as soon as it is known', async ({ page, place, openSignedIn }) => {
  const conditionId = await holdYes(place, { outcomeIndex: 1 });
  // This makes Yes the favourite at 70¢ while Ann holds No. An order by price alone would put Yes
  // first, so No in front can only come from the holding.
  await liveControlOf(place.serverUrl).setPrice(conditionId, 0.7);
  await openSignedIn('/insights?section=positions', ANN);
  await button(page, / · 40¢ entry/).click();
  await expect(button(page, /^(?:Yes|No)\b/)).toHaveText([/^No/, /^Yes/]);
});

test('a lost position shows and shares no gain while the loss is on its way', async ({
  page,
  place,
  sandbox,
  openSignedIn,
}) => {
  const conditionId = await holdYes(place, { shares: 40, price: 0.3 });
  await liveControlOf(place.serverUrl).setPrice(conditionId, 0.6);
  await openSignedIn(`/market/${conditionId}`, ANN);
  const card = page.getByTestId('my-position-card');
  // The gain is 40 × (0.6 − 0.3) = $12.00. It has to be seen first, or its absence later would
  // prove nothing.
  await expect(card).toContainText('+$12.00');
  await button(page, 'Share position').click();
  await expect(page.getByText('Share your PnL')).toBeVisible();

  const insights = { path: '/api/agg/insights', times: 'always' } as const;
  // The answer with the new figures is held back before the market is decided. Otherwise the short
  // time in which the page knows the result but not the loss could pass unseen.
  await sandbox.failNext({ ...insights, waitMs: 'until released' });
  // Outcome 1 wins and Ann holds outcome 0, so her shares are lost.
  await sandbox.decideMarket(conditionId, 1);
  await expect(card).toContainText('Unavailable');
  await expect(card).not.toContainText('+$');
  // The sheet was opened while there was a gain, so it has to close by itself and not go on
  // offering the old figure.
  await expect(page.getByText('Share your PnL')).toBeHidden();
  await expect(button(page, 'Share position')).toBeHidden();
  await sandbox.releaseCalls();
  await expect(card).toBeHidden();
});

test('a position at two venues tells them apart and sells at both', async ({
  page,
  place,
  openSignedIn,
}) => {
  // Kalshi is given first and yet expected second below, so the order on the page is not the order
  // of giving.
  const conditionId = await holdYes(
    place,
    { shares: 0.1, venue: 'kalshi' },
    { shares: 0.2, venue: 'polymarket' },
  );
  await openSignedIn(`/market/${conditionId}`, ANN);
  const card = page.getByTestId('my-position-card');
  await expect(card).toContainText('on Polymarket and Kalshi');
  await expect(card).toContainText(/Polymarket0\.20 sh.*Kalshi0\.10 sh/);
  await button(page, 'Sell position').click();
  await expect(page).toHaveURL(/\/trade\/sell/);
  const { searchParams } = new URL(page.url());
  // In floating point 0.1 + 0.2 is 0.30000000000000004, so the plain 0.3 shows that the sum is
  // tidied before it enters the link.
  expect(searchParams.get('shares')).toBe('0.3');
  // The legs have to match in number and order, but each may carry further fields.
  expect(JSON.parse(searchParams.get('legs') ?? '')).toMatchObject([
    { venue: 'polymarket', shares: 0.2 },
    { venue: 'kalshi', shares: 0.1 },
  ]);
});

test('someone who holds both sides is asked which one they mean', async ({
  page,
  place,
  openSignedIn,
}) => {
  const ladder = await liveControlOf(place.serverUrl).example('ladder');
  // Each rung of a ladder can be held by its own id. The position goes on the first rung, while
  // the page is opened by the id of the whole ladder.
  const conditionId = ladder.outcomes[0]?.id ?? '';
  for (const outcomeIndex of [0, 1] as const) {
    await place.sandbox.givePosition({ account: ANN, conditionId, outcomeIndex, shares: 20 });
  }
  await openSignedIn(`/market/${ladder.conditionId}`, ANN);

  const row = page.getByTestId('my-positions-row');
  await expect(row).toContainText('1 of 3');
  await row.getByRole('button', { name: 'Next position' }).first().click();
  await expect(row).toContainText('2 of 3');

  const dialog = page.getByRole('dialog');
  await button(page, 'Buy more').click();
  // Buying offers each side with its price in cents, while selling below offers each with an
  // amount in dollars. The choices follow one another without spaces, as the texts of the elements
  // do.
  await expect(dialog).toContainText(/Buy more of which\?.*Yes \d+¢No \d+¢Cancel/);
  await dialog.getByText('Cancel').click();
  await expect(dialog).toBeHidden();
  await button(page, 'Sell position').click();
  await expect(dialog).toContainText(/Sell which bet\?.*Yes · \$[\d.]+No · \$[\d.]+Cancel/);
  await dialog.getByText(/^No · /).click();
  // The choice made in the dialog has to travel on into the trade, or the wrong side would be
  // sold.
  await expect(page).toHaveURL(/\/trade\/sell\?.*outcome=No/);
});

test('a note rides on a trade, and leaves when its writer deletes it', async ({
  page,
  place,
  openSignedIn,
}) => {
  // No part is passed, so Ann holds nothing yet and the second press below can be refused for want
  // of a position.
  const conditionId = await holdYes(place);
  await openSignedIn(`/market/${conditionId}?section=comments`, ANN);
  await button(page, 'What’s your prediction?').click();
  const field = page.getByRole('textbox', { name: 'Your note' });
  const post = button(page, 'Post note');
  await post.click();
  await expect(page.getByText('Write your note first.')).toBeVisible();
  await field.fill('The votes are there.');
  await post.click();
  await expect(page.getByText('Take a position first — notes ride your trades.')).toBeVisible();

  // The position is given while the page stays open with the words in the field, so the next press
  // has to find it without a reload.
  await holdYes(place, {});
  await place.sandbox.failNext({
    method: 'PUT',
    path: '/api/users/*/trade-post',
    status: 400,
    code: 'CONTENT_NOT_ALLOWED',
  });
  await post.click();
  await expect(page.getByText(/^This has words that aren’t allowed/)).toBeVisible();
  // Refused words stay in the field, so the writer can change them. The fault is used up by then,
  // and the same words pass on the next press.
  await expect(field).toHaveValue('The votes are there.');
  await post.click();
  const note = page.getByText('The votes are there.');
  await expect(field).toBeHidden();
  await expect(note).toBeVisible();

  // Its answer is lost, and the browser's own repetition too.
  const deleting = { method: 'DELETE', path: '/api/users/*/posts/*/note' };
  // With afterWork the deletion is done before its answer is dropped. The second remove()
  // therefore asks for a note that is already gone, and that has to end as a success. It lasts
  // because a single fault would let the browser's repetition through.
  await place.sandbox.failNext({ ...deleting, afterWork: true, drop: true, times: 'always' });
  const remove = async () => {
    await button(page, 'Delete note').click();
    const dialog = page.getByRole('dialog', { name: 'Delete your note?' });
    // The match has to be exact, because the dialog's title contains the word Delete too.
    await dialog.getByText('Delete', { exact: true }).click();
  };
  await remove();
  await expect(page.getByText('Could not delete your note. Try again.')).toBeVisible();
  await place.sandbox.clearFaults();
  await remove();
  await expect(note).toBeHidden();
});

test('a second note asks before it replaces the first, and words typed meanwhile stay', async ({
  page,
  place,
  openSignedIn,
}) => {
  const conditionId = await holdYes(place, {});
  await openSignedIn(`/market/${conditionId}?section=comments`, ANN);
  const open = button(page, 'What’s your prediction?');
  const field = page.getByRole('textbox', { name: 'Your note' });
  const post = button(page, 'Post note');
  const posting = { method: 'PUT', path: '/api/users/*/trade-post' };
  await open.click();
  await field.fill('The votes are there.');
  // The note is written but its answer never arrives, so the page reports a failure for something
  // the server already has.
  await place.sandbox.failNext({ ...posting, afterWork: true, drop: true, times: 'always' });
  await post.click();
  await expect(page.getByText('Could not post your note. Try again.')).toBeVisible();
  await place.sandbox.clearFaults();
  // It stands there already: the same words replace nothing.
  await place.sandbox.failNext({ ...posting, waitMs: 'until released' });
  await post.click();
  await expect.poll(async () => (await place.sandbox.requests(posting)).length).toBeGreaterThan(1);
  // This is typed while the answer to the earlier words is still held. When that answer comes, it
  // may not empty the field of words that were never sent.
  await field.fill('On second thought, they aren’t.');
  await place.sandbox.releaseCalls();
  const first = page.getByText('The votes are there.');
  await expect(first).toBeVisible();
  await expect(field).toHaveValue('On second thought, they aren’t.');

  const dialog = page.getByRole('dialog', { name: 'Replace your note?' });
  await post.click();
  // Declining has to change nothing: the new words stay in the field and the first note stays on
  // the page.
  await dialog.getByText('Keep it').click();
  await expect(dialog).toBeHidden();
  await expect(field).toHaveValue('On second thought, they aren’t.');
  await expect(first).toBeVisible();
  await post.click();
  await dialog.getByText('Replace', { exact: true }).click();
  await expect(field).toBeHidden();
  await expect(first).toBeHidden();
  await expect(page.getByText('On second thought, they aren’t.')).toBeVisible();
});

test('notes keep their order while another can’t be read, and a new one joins a failed list', async ({
  page,
  place,
  openSignedIn,
}) => {
  // Kept as one object because it is used twice, once held until released and once failing at
  // once. Without the const assertion, times would widen to a plain string.
  const notes = { path: '/api/markets/*/notes*', status: 503, times: 'always' } as const;
  const conditionId = await holdYes(place, {});
  await openSignedIn(`/market/${conditionId}?section=comments`, ANN);
  await expect(button(page, 'Most liked')).toBeVisible();
  // Set only after the first list has loaded, so there are notes on the page to keep while the
  // other order is being read.
  await place.sandbox.failNext({ ...notes, waitMs: 'until released' });
  await button(page, 'Most liked').click();
  await expect(page.getByText('Loading notes…')).toBeVisible();
  await expect(button(page, 'Like').first()).toBeVisible();
  await place.sandbox.releaseCalls();
  await expect(page.getByText('Loading notes…')).toBeHidden();
  await expect(button(page, 'Like').first()).toBeVisible();
  await place.sandbox.clearFaults();
  // The button still has its old name after the failed read, so the same press can be repeated; it
  // turns to 'Newest' once the read succeeds.
  await button(page, 'Most liked').click();
  await expect(button(page, 'Newest')).toBeVisible();

  await place.sandbox.failNext(notes);
  // A reload drops the notes shown before, so this time the failure leaves nothing to fall back
  // on.
  await page.reload();
  await expect(page.getByText('Couldn’t load what people say.')).toBeVisible();
  await place.sandbox.clearFaults();
  await button(page, 'What’s your prediction?').click();
  await page.getByRole('textbox', { name: 'Your note' }).fill('Late, but sure.');
  await button(page, 'Post note').click();
  // Nobody pressed for another try, so the note has to appear although the list it belongs to had
  // failed.
  await expect(page.getByText('Late, but sure.')).toBeVisible();
});

test('a like shows at once, and goes when the server refuses it', async ({
  page,
  place,
  openSignedIn,
}) => {
  const conditionId = await holdYes(place);
  await openSignedIn(`/market/${conditionId}?section=comments`, ANN);
  // Holding the refusal leaves time to see the like that the page shows before it has an answer.
  await place.sandbox.failNext({
    method: 'PUT',
    path: '/api/users/*/likes/*',
    status: 503,
    waitMs: 'until released',
  });
  await button(page, 'Like').first().click();
  await expect(button(page, 'Unlike')).toBeVisible();
  await place.sandbox.releaseCalls();
  await expect(button(page, 'Unlike')).toBeHidden();
});

test('a like taken back in the thread is gone from the market’s page', async ({
  page,
  place,
  openSignedIn,
}) => {
  const conditionId = await holdYes(place);
  await openSignedIn(`/market/${conditionId}?section=comments`, ANN);
  await button(page, 'Like').first().click();
  await expect(button(page, 'Unlike')).toBeVisible();
  // The page must not learn of it by reading again.
  await place.sandbox.failNext({ path: '/api/markets/*/notes*', status: 503, times: 'always' });
  await button(page, /^Reply, /)
    .first()
    .click();
  await expect(page).toHaveURL(/\/post\//);
  // Only visible buttons count, since a button of the page left behind may still be in the
  // document, hidden.
  await button(page, /^Unlike/)
    .filter({ visible: true })
    .first()
    .click();
  await expect(button(page, /^Unlike/).filter({ visible: true })).toHaveCount(0);
  // Going back keeps the running app and what it remembers, where a fresh load would have to read
  // the notes again and fail.
  await page.goBack();
  await expect(button(page, 'Like').first()).toBeVisible();
  await expect(button(page, 'Unlike')).toHaveCount(0);
});

test('trades that can’t be read are not called missing', async ({ page, place, openSignedIn }) => {
  const conditionId = await holdYes(place);
  await place.sandbox.failNext({ path: '/api/markets/*/activity*', status: 503, times: 'always' });
  await place.sandbox.failNext({ path: '/api/markets/*/notes*', status: 503, times: 'always' });
  await openSignedIn(`/market/${conditionId}?section=comments`, ANN);
  await expect(page.getByText('Couldn’t load what people say.')).toBeVisible();
  await page.getByRole('tab', { name: 'Activity' }).click();
  await expect(page.getByText('Couldn’t load the latest trades.')).toBeVisible();
  // Clearing the faults alone is not enough here: the test presses for another try before it
  // expects trades.
  await place.sandbox.clearFaults();
  await button(page, 'Try again').click();
  await expect(page.getByText(/^Bought (?:Yes|No) on /).first()).toBeVisible();
});
