/*
 * Checks when `createViewerRun` looks for positions, what it publishes and when it calls the
 * result fresh. The run is real, while the position load, the guard and the person lookup are
 * mocks, so counting calls to `load` shows whether a read of the market led to a new look.
 */
import { testHolding } from '../../markets/testHolding';
import { capturePushAuth, isCurrentPushGuard } from '../../push/session';
import { getMe } from '../../server/endpoints/accounts';
import { readMarketDetail } from '../../server/records/markets';
import { loadViewerPosition, type ViewerPosition } from './viewerPosition';
import { createViewerRun } from './viewerRun';

jest.mock('../../push/session', () => ({
  capturePushAuth: jest.fn(),
  isCurrentPushGuard: jest.fn(),
}));
jest.mock('../../server/endpoints/accounts', () => ({ getMe: jest.fn() }));
jest.mock('./viewerPosition', () => ({
  loadViewerPosition: jest.fn(),
  // No account is read ahead, so the looks here start without one.
  readViewerAccount: () => null,
  onlyWhile: () => ({}),
}));

const ANN = 'did:privy:ann';
const guard = { authEpoch: 1, identity: ANN, version: 1 };
const holding = testHolding({ kalshi: 3 });
const held: ViewerPosition = { userId: ANN, guard, position: holding, positions: [holding] };
const nothing: ViewerPosition = { userId: ANN, guard, position: null, positions: [] };

const market = (change: object = {}) =>
  readMarketDetail('0xab')({ conditionId: '0xab', outcomes: [], ...change });

const load = jest.mocked(loadViewerPosition);

beforeEach(() => {
  load.mockReset();
  jest.mocked(capturePushAuth).mockReturnValue(guard);
  // A run without a fresh answer passes null, and this mock then reports it as not current.
  jest.mocked(isCurrentPushGuard).mockImplementation((asked) => asked !== null);
  jest.mocked(getMe).mockResolvedValue({ userId: ANN });
});

test('only what the server has just told may be sold', async () => {
  const publish = jest.fn();
  const run = createViewerRun({ isCurrent: () => true, publish });
  expect(run.isFresh()).toBe(false);

  load.mockResolvedValueOnce(held);
  await run.read(market(), Date.now());
  expect(run.isFresh()).toBe(true);
  expect(publish).toHaveBeenLastCalledWith({
    userId: ANN,
    found: { position: holding, positions: [holding] },
  });

  // A stale answer publishes the person alone, so positions shown before are left standing.
  load.mockResolvedValueOnce({ ...nothing, stale: true });
  await run.read(market(), Date.now());
  expect(run.isFresh()).toBe(false);
  expect(publish).toHaveBeenLastCalledWith({ userId: ANN });

  // After a failed load the person still comes through, by way of `getMe`.
  load.mockRejectedValueOnce(new Error('Offline'));
  await run.read(market(), Date.now());
  expect(run.isFresh()).toBe(false);
  expect(publish).toHaveBeenLastCalledWith({ userId: ANN });
});

test('who holds nothing is asked about once, and again when the game’s lines are known', async () => {
  load.mockResolvedValue(nothing);
  const run = createViewerRun({ isCurrent: () => true, publish: () => {} });
  const game = market({ sports: { gameKey: 'nba-gsw-lal' } });
  await run.read(game, Date.now());
  // The first read had a game but no lines, so its empty result wasn't final. This one has them,
  // if only an empty list, and settles it; the third read is skipped.
  await run.read(game, Date.now(), []);
  await run.read(game, Date.now(), []);
  expect(load).toHaveBeenCalledTimes(2);
});

test('nothing held is looked for again once money settled, trading resumed, or the record was an old one', async () => {
  load.mockResolvedValue(nothing);
  const run = createViewerRun({ isCurrent: () => true, publish: () => {} });
  const looksFor = async (change: object, readAt = Date.now()) => {
    // Clears the count but keeps the resolved answer.
    load.mockClear();
    await run.read(market(change), readAt);
    return load.mock.calls.length;
  };
  // A record begun 30 seconds ago lies before the run's five-second allowance, so finding nothing
  // in it isn't remembered and the next read looks again.
  expect(await looksFor({ tradeable: false }, Date.now() - 30_000)).toBe(1);
  expect(await looksFor({ tradeable: false })).toBe(1);
  expect(await looksFor({ tradeable: false })).toBe(0);
  // `tradeable` differs from the record in which nothing was found, which calls for a new look.
  expect(await looksFor({ tradeable: true })).toBe(1);
  expect(await looksFor({ tradeable: true })).toBe(0);

  // What a look under way finds may be from before the end.
  load.mockClear();
  run.again();
  // Arrives while the first look is under way: no second loop starts, but the turn has moved on,
  // so the first result isn't kept and the same loop looks once more.
  run.again();
  // Lets the pending promise steps of both looks finish before counting.
  await new Promise(process.nextTick);
  expect(load).toHaveBeenCalledTimes(2);
  expect(await looksFor({ tradeable: true })).toBe(0);
});

test('a look that ended tells nothing', async () => {
  let isCurrent = true;
  load.mockImplementation(async () => {
    // The page moves on while the load is still answering, so the run has to check again after the
    // wait and before it publishes.
    isCurrent = false;
    return held;
  });
  const publish = jest.fn();
  await createViewerRun({ isCurrent: () => isCurrent, publish }).read(market(), Date.now());
  expect(publish).not.toHaveBeenCalled();
});
