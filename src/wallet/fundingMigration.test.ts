/*
 * Drives the conversion flow against a stubbed server, with real pending-request records kept in
 * test storage. The stubs return one shared server object, so a test changes what the next answer
 * says by assigning to its migration field. The clock is faked relative to the offer's expiry,
 * which lets tests stand exactly on that moment. Most cases reach the review phase through
 * atReview, then lose, refuse or delay an answer and look at both the published view and what is
 * left in storage.
 */
import { testOffer, testStatus } from '../money/testMigration';
import { ApiError } from '../server/apiError';
import type { RequestOptions } from '../server/request';
import { createFundingMigration } from './fundingMigration';
import { createLookout } from './lookout';
import { createOpenMigrations } from './openMigration';
import { createPendingMigrations } from './pendingMigration';
import { createTestStorage } from './testStorage';

const EXPIRES_AT = Date.parse(testOffer().expiresAt);
const STILL_CHECKING =
  'Your conversion is still being checked. Check its status before starting another conversion.';

/**
 * Lets promise chains run on by yielding 60 microtask turns. It needs no timer, so it works while
 * the clock is faked.
 */
async function settle() {
  for (let step = 0; step < 60; step++) await null;
}

/**
 * The leftMs argument is the time until the offer expires: with the default, the test starts 60
 * seconds before EXPIRES_AT.
 */
function begin(leftMs = 60_000) {
  jest.useFakeTimers({ now: EXPIRES_AT - leftMs });
  const storage = createTestStorage();
  /** What the server says of the conversion; null when it knows of none. */
  const server: { migration: unknown } = { migration: null };
  const setup = {
    ...createPendingMigrations(storage),
    getFundingMigration: jest.fn(async () => server),
    checkFundingMigration: jest.fn(async () => server),
    previewFundingMigration: async () => ({ preview: testOffer() }),
    confirmFundingMigration: jest.fn(async (_body: unknown, options?: RequestOptions) => {
      // The guard runs before the server's state changes, so a guard that throws leaves the server
      // knowing of no conversion.
      options?.beforeDispatch?.();
      server.migration = testStatus({ state: 'prepared', canCancel: true });
      return server;
    }),
    cancelFundingMigration: async () => server,
    randomUuid: () => 'key',
    serverNow: Date.now,
    moneySettled: jest.fn(),
    followMigration: jest.fn(),
  };
  const flow = createFundingMigration('ann', () => true, setup);
  return { flow, server, setup, storage };
}

/**
 * setActive starts its first read without returning a promise, so the read has to be settled
 * before a review can start.
 */
async function atReview(leftMs?: number) {
  const all = begin(leftMs);
  all.flow.setActive(true);
  await settle();
  expect(all.flow.get()).toMatchObject({ phase: 'ready', busy: false });
  await all.flow.review();
  expect(all.flow.get()).toMatchObject({ phase: 'review', preview: { previewId: 'offer' } });
  return all;
}

it('sends two quick presses once, and can be called off until it is sent', async () => {
  const { flow, server, setup, storage } = await atReview();
  // Both calls see the review phase, but the first takes the operation slot before it awaits
  // anything, so the second returns at once.
  await Promise.all([flow.confirm(), flow.confirm()]);
  expect(setup.confirmFundingMigration).toHaveBeenCalledTimes(1);
  expect(flow.get()).toMatchObject({ phase: 'status', migration: { state: 'prepared' } });
  // A prepared conversion is still open, so this review must do nothing.
  await flow.review();
  expect(flow.get().preview).toBeNull();

  // The id matches but the amount differs from the accepted terms, so the answer is refused and
  // the prepared state stays on view.
  server.migration = testStatus({ state: 'cancelled', receiveAmountAtomic: '1' });
  await flow.cancel();
  expect(flow.get()).toMatchObject({
    migration: { state: 'prepared' },
    error: 'Cancellation could not be confirmed. Check the conversion status.',
  });
  server.migration = testStatus({ state: 'cancelled' });
  await flow.cancel();
  expect(storage.entries.size).toBe(0);
  await flow.review();
  expect(flow.get().phase).toBe('review');

  let whileSent = {};
  // Reads the view right after the guard has passed, to show that the status phase is published
  // before any answer arrives.
  setup.confirmFundingMigration.mockImplementation(async (_body, options) => {
    options?.beforeDispatch?.();
    whileSent = flow.get();
    throw new TypeError('Network request failed');
  });
  await flow.confirm();
  expect(whileSent).toMatchObject({ phase: 'status', migration: null });
  expect(flow.get()).toMatchObject({ phase: 'status', migration: null, error: STILL_CHECKING });
});

it('takes an offer away when it expires, and never confirms it after', async () => {
  const { flow, setup } = await atReview();
  // Moves the clock without firing timers, so confirm meets an offer that is expired but still on
  // view. An offer ending exactly now already counts as expired.
  jest.setSystemTime(EXPIRES_AT);
  await flow.confirm();
  expect(setup.confirmFundingMigration).not.toHaveBeenCalled();
  jest.runOnlyPendingTimers();
  expect(flow.get()).toMatchObject({
    phase: 'ready',
    preview: null,
    error: 'This review expired. Review the current amount again.',
  });
});

it('keeps an offer for as long as it lasts, be it for months', async () => {
  // 5,000,000,000 ms is about 58 days, more than the 2,147,483,647 ms one setTimeout can hold, so
  // the wait has to be made of several timers.
  const { flow } = await atReview(5_000_000_000);
  await jest.advanceTimersByTimeAsync(4_999_999_000);
  expect(flow.get().phase).toBe('review');
  await jest.advanceTimersByTimeAsync(1_000);
  expect(flow.get().phase).toBe('ready');
});

it.each([
  ['the server knows of none', null],
  ['the server tells of another', testStatus({ migrationId: 'other', state: 'completed' })],
])('keeps a request whose answer was lost while %s', async (_case, told) => {
  const { flow, server, setup, storage } = await atReview();
  setup.confirmFundingMigration.mockImplementation(async (_body, options) => {
    options?.beforeDispatch?.();
    // Leaving between dispatch and answer aborts the operation; the saved request is then the only
    // trace the next visit can start from.
    flow.setActive(false);
    throw new TypeError('Network request failed');
  });
  await flow.confirm();
  server.migration = told;
  flow.setActive(true);
  await settle();
  // The offer's preview id serves as the conversion id, which is how a request without an answer
  // can be looked up.
  expect(setup.getFundingMigration).toHaveBeenLastCalledWith('offer', expect.anything());
  expect(flow.get()).toMatchObject({ phase: 'status', error: STILL_CHECKING });
  await flow.review();
  expect(flow.get()).toMatchObject({ phase: 'status', preview: null });
  expect(storage.entries.size).toBe(1);

  // Only a finished answer that matches the saved request removes the record.
  server.migration = testStatus({ state: 'completed', authority: 'agg' });
  await flow.check();
  expect(setup.checkFundingMigration).toHaveBeenCalledWith('offer', expect.anything());
  expect(flow.get()).toMatchObject({ migration: { state: 'completed' }, error: null });
  expect(storage.entries.size).toBe(0);
});

it.each(['the screen was left', 'the app was closed'])(
  'tells of a conversion when %s before its answer',
  async (how) => {
    const { flow, server, setup, storage } = await atReview();
    const lookout = createLookout({ isAppActive: () => true });
    lookout.setPerson('ann');
    // Shares the mocks and the storage with the flow, so the watcher reads the same saved request
    // and reports to the same moneySettled.
    const open = createOpenMigrations({ ...setup, follow: lookout.follow });
    setup.followMigration.mockImplementation(open.followMigration);
    setup.confirmFundingMigration.mockImplementation(async (_body, options) => {
      options?.beforeDispatch?.();
      flow.setActive(false);
      throw new TypeError('Network request failed');
    });
    await flow.confirm();
    // Signing the person out and in again stands for a restart; the watch then has to be rebuilt
    // from the saved request.
    if (how === 'the app was closed') {
      lookout.setPerson(null);
      lookout.setPerson('ann');
      await open.followSavedMigration('ann');
    }
    // One refused read must not end the watch: nothing is reported after the first three seconds,
    // and the next three bring the result, once.
    setup.getFundingMigration.mockRejectedValueOnce(new ApiError(403, 'FORBIDDEN', 'no'));
    await jest.advanceTimersByTimeAsync(3_000);
    expect(setup.moneySettled).not.toHaveBeenCalled();
    server.migration = testStatus({ state: 'completed', authority: 'agg' });
    await jest.advanceTimersByTimeAsync(3_000);
    expect(setup.moneySettled.mock.calls).toEqual([['conversion:offer']]);
    expect(storage.entries.size).toBe(0);
  },
);

it('offers nothing while a saved request can’t be read', async () => {
  const { flow, storage } = begin();
  // Unfinished JSON makes the read fail, which must not be taken for having no saved request.
  await storage.set('murn.funding-migration.00006100006e00006e', '{');
  flow.setActive(true);
  await settle();
  expect(flow.get().phase).toBe('unavailable');
  await flow.review();
  expect(flow.get()).toMatchObject({ phase: 'unavailable', preview: null });
});
