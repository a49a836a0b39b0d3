/** @jest-environment node */
import { controlOf } from '../../sandbox/control';
import type { Fault } from '../../sandbox/control/types';
import { listingsAt } from '../../sandbox/markets/catalogue';
import { finish } from '../../sandbox/money/progress';
import { isOpen, walletFor } from '../../sandbox/money/wallet';
import type { Wallet } from '../../sandbox/money/world';
import { type SandboxServer, startSandbox } from '../../sandbox/server';
import { isActive } from '../../sandbox/social/payouts';
import { rewardAccount } from '../../sandbox/social/rewards';
import { venueOutcomeId } from '../../sandbox/venueOutcome';
import { table, text } from '../lib/reader';
import { isRecord } from '../lib/record';
import { closedUnsent, type PendingTrade } from '../money/pendingTrade';
import { redemptionOutcome } from '../money/redemptions';
import type { RewardPublicClaim } from '../money/rewardClaim';
import { readRewardOffer, rewardPayoutOutcome } from '../money/rewardPayout';
import { type PendingWithdrawal, withdrawalOutcome } from '../money/withdrawals';
import type { RequestOptions } from '../server/request';
import type { MigrationView } from './fundingMigration';

const DOLLARS = 1_000_000;
const ADDRESS = `0x${'ab'.repeat(20)}`;
const SHORTEST_LIMIT_MS = 1_000;

type Account = { email: string; userId: string; token: string; wallet: Wallet };
type Device = Map<string, string>;

let server: SandboxServer;
let control: ReturnType<typeof controlOf>;
let clockAheadMs = 0;
let passedMs = 0;
let sent = 0;

/** What happens to the app at a step of its own. */
const textsOf = table(text);
const on = { post: () => {}, write: () => {} };

beforeAll(async () => {
  server = await startSandbox({ port: 0, dataFile: null });
  control = controlOf(server.url);
  await control.holdOperations(true);
  const deviceClock = Date.now.bind(Date);
  jest.spyOn(Date, 'now').mockImplementation(() => deviceClock() + clockAheadMs);
  jest.spyOn(console, 'info').mockImplementation(() => {});
});
afterAll(() => server.close());
beforeEach(() => {
  server.sandbox.shiftClock(-passedMs);
  clockAheadMs = passedMs = 0;
  on.post = on.write = () => {};
});
afterEach(() => control.clearFaults());

async function newAccount(system: 'agg' | 'legacy'): Promise<Account> {
  const email = `money${++sent}@murn.test`;
  const reply = await fetch(`${server.url}/sandbox-sign-in/code/verify`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email, code: '424242' }),
  });
  const { accessToken, user } = await reply.json();
  const wallet = walletFor(server.sandbox, user.id);
  Object.assign(wallet, { system, executionProvider: system, cash: 100 * DOLLARS });
  return { email, userId: user.id, token: accessToken, wallet };
}

function passTime(ms: number): void {
  server.sandbox.shiftClock(ms);
  passedMs += ms;
  clockAheadMs += ms;
}

/** Starts the app afresh: only what the device keeps outlives the start before. */
function startApp(device: Device, token: string, impatient = false) {
  jest.resetModules();
  jest.doMock('../server/releaseProfile', () => ({ API_BASE: server.url }));
  jest.doMock('../platform/secureStore', () => ({
    secureStore: {
      get: async (key: string) => device.get(key) ?? null,
      set: async (key: string, value: string) => {
        on.write();
        device.set(key, value);
      },
      remove: async (key: string) => {
        on.write();
        device.delete(key);
      },
    },
  }));
  jest.doMock('../server/request', () => {
    const actual = jest.requireActual('../server/request');
    return {
      ...actual,
      request: (path: string, options: RequestOptions = {}) => {
        if (options.method !== 'POST') return actual.request(path, options);
        on.post();
        const timeoutMs = impatient ? SHORTEST_LIMIT_MS : options.timeoutMs;
        return actual.request(path, { ...options, timeoutMs });
      },
    };
  });
  const { setAccessTokenReader } =
    jest.requireActual<typeof import('../server/request')>('../server/request');
  setAccessTokenReader(async () => token);
  return {
    claims: jest.requireActual<typeof import('./redemptions')>('./redemptions'),
    withdrawals: jest.requireActual<typeof import('./withdrawals')>('./withdrawals'),
    trades: jest.requireActual<typeof import('./pendingTrade')>('./pendingTrade'),
    payouts: jest.requireActual<typeof import('./rewardPayouts')>('./rewardPayouts'),
    rewards: jest.requireActual<typeof import('../server/endpoints/rewards')>(
      '../server/endpoints/rewards',
    ),
    conversions: {
      ...jest.requireActual<typeof import('./fundingMigration')>('./fundingMigration'),
      ...jest.requireActual<typeof import('./pendingMigration')>('./pendingMigration'),
      ...jest.requireActual<typeof import('../server/endpoints/funding')>(
        '../server/endpoints/funding',
      ),
    },
    endpoints: jest.requireActual<typeof import('../server/endpoints/trading')>(
      '../server/endpoints/trading',
    ),
  };
}

type App = ReturnType<typeof startApp>;

/** One money operation: what its first request is, and how a person sends it and looks after it. */
type Operation = {
  path: string;
  key: string;
  send: (app: App, live?: () => boolean) => Promise<string>;
  recover: (app: App) => Promise<string>;
};

const CONDITION = `0x${'1'.repeat(64)}`;
const HELD = { venue: 'polymarket', conditionId: CONDITION, outcomeIndex: 0 };

function openMarket(): string {
  const now = Date.now();
  const lasting = listingsAt(now).find(
    ({ market }) => market?.kind === 'binary' && market.closesAtMs > now + 86_400_000,
  );
  return lasting?.market?.conditionId ?? '';
}

/** Five shares of Yes that cost two dollars. */
const position = (
  change: Partial<Wallet['positions'][number]> = {},
): Wallet['positions'][number] => ({
  ...HELD,
  question: 'Will it rain?',
  outcome: 'Yes',
  imageUrl: null,
  shares: 5 * DOLLARS,
  cost: 2 * DOLLARS,
  boughtShares: 5 * DOLLARS,
  boughtCost: 2 * DOLLARS,
  realized: 0,
  openedAt: 0,
  result: null,
  resultAt: null,
  claimed: false,
  ...change,
});

const operations: Record<string, (account: Account, app: App) => Promise<Operation>> = {
  async 'payout claim'({ userId, wallet }) {
    wallet.positions.push(position({ result: 'won', resultAt: 0 }));
    const claim = {
      userId,
      venueMarketOutcomeIds: [venueOutcomeId(HELD)],
      idempotencyKey: `redeem-${userId.slice(-20)}`,
      createdAt: Date.now(),
    };
    return {
      path: '/api/agg/redemptions',
      key: claim.idempotencyKey,
      send: async ({ claims }, live) =>
        redemptionOutcome(await claims.submitRedemption(claim, live)),
      recover: async ({ claims }) =>
        redemptionOutcome(await claims.resolvePendingRedemption(userId)),
    };
  },

  async 'agg withdrawal'({ userId }, { endpoints }) {
    const request = {
      amountAtomic: String(20 * DOLLARS),
      tokenSymbol: 'USDC',
      destinationChainId: 137,
      destinationAddress: ADDRESS,
    };
    const { previewId = '', expiresAt = '' } = textsOf(
      await endpoints.previewAggWithdrawal(request),
    );
    return withdrawal('/api/agg/withdrawals', {
      source: 'agg',
      userId,
      idempotencyKey: `withdraw-${userId.slice(-20)}`,
      createdAt: Date.now(),
      previewId,
      expiresAt,
      request,
    });
  },

  async 'legacy withdrawal'({ userId }) {
    return withdrawal(`/api/users/${encodeURIComponent(userId)}/withdrawals`, {
      source: 'legacy',
      userId,
      idempotencyKey: `withdraw-${userId.slice(-20)}`,
      createdAt: Date.now(),
      request: {
        asset: 'USDC',
        amountAtomic: String(20 * DOLLARS),
        chain: 'polygon',
        address: ADDRESS,
      },
    });
  },

  async 'reward cash-out'({ userId }, { rewards }) {
    server.sandbox.world.social.bonusSpots[userId] = {
      guildId: '',
      number: 1,
      claimedAtMs: 0,
      installId: null,
      creditedAtMs: 0,
    };
    const { offerId, amountAtomic } = readRewardOffer(
      await rewards.getRewardPayoutOffer(userId),
      userId,
    );
    const payout = {
      userId,
      offerId,
      amountAtomic,
      idempotencyKey: `reward-${userId.slice(-20)}`,
      createdAt: Date.now(),
    };
    return {
      path: `/api/users/${encodeURIComponent(userId)}/rewards/payout-admission`,
      key: payout.idempotencyKey,
      send: async ({ payouts }, live) => outcomeOf(await payouts.submitRewardPayout(payout, live)),
      recover: async ({ payouts }) => outcomeOf(await payouts.resumeRewardPayout(userId)),
    };
  },

  async 'balance conversion'({ userId }, app) {
    const key = `convert-${userId.slice(-20)}`;
    let isHere = () => true;
    const flow = await openConversion(app, userId, key, () => isHere());
    await flow.review();
    return {
      path: '/api/agg/funding/migration/confirm',
      key,
      async send(_app, live = isHere) {
        isHere = live;
        await flow.confirm();
        const outcome = conversionOutcome(flow.get());
        flow.setActive(false);
        return outcome;
      },
      async recover(later) {
        const found = await openConversion(later, userId, 'never sent');
        await found.check();
        // The server never heard of it, and the person calls it off.
        if (found.get().migration?.state === 'preview') await found.cancel();
        return conversionOutcome(found.get());
      },
    };
  },

  async trade({ userId }, { endpoints }) {
    const outcome = { conditionId: openMarket(), outcomeIndex: 0, venue: 'all' } as const;
    const { quoteId = '' } = textsOf(await endpoints.getBuyQuote({ ...outcome, amountUsd: '10' }));
    return order('/api/agg/orders', {
      ...outcome,
      userId,
      quoteId,
      idempotencyKey: `trade-${userId.slice(-20)}`,
      side: 'buy',
      amountAtomic: String(10 * DOLLARS),
      createdAt: Date.now(),
    });
  },

  async 'position exit'({ userId, wallet }, { endpoints }) {
    const held = { ...HELD, conditionId: openMarket() };
    wallet.positions.push(position(held));
    const sale = {
      conditionId: held.conditionId,
      outcomeIndex: 0,
      venue: held.venue,
      side: 'sell',
      venueMarketOutcomeId: venueOutcomeId(held),
    } as const;
    const wanted = { ...sale, positionExit: true, amountUsd: '5' };
    const { quoteId = '' } = textsOf(await endpoints.getBuyQuote(wanted));
    return order('/api/agg/position-exits', {
      ...sale,
      kind: 'position-exit',
      userId,
      quoteId,
      idempotencyKey: `exit-${userId.slice(-20)}`,
      amountAtomic: String(5 * DOLLARS),
      createdAt: Date.now(),
    });
  },
};

function outcomeOf(claim: RewardPublicClaim | null): string {
  const outcome = claim && rewardPayoutOutcome(claim);
  return outcome === 'paid' ? 'confirmed' : String(outcome);
}

function rewardsOf({ userId }: Account) {
  return rewardAccount(server.sandbox, userId).payouts;
}

async function openConversion({ conversions }: App, owner: string, key: string, live = () => true) {
  const flow = conversions.createFundingMigration(owner, live, {
    ...conversions,
    randomUuid: () => key,
    serverNow: () => server.sandbox.now(),
    moneySettled: () => {},
    followMigration: () => {},
  });
  flow.setActive(true);
  while (flow.get().busy) await new Promise((resolve) => setTimeout(resolve, 5));
  return flow;
}

function conversionOutcome({ phase, migration }: MigrationView): string {
  if (migration?.state === 'completed') return 'confirmed';
  if (migration?.state === 'cancelled') return 'not_sent';
  if (migration) return 'pending';
  return phase === 'ready' ? 'surely not sent' : 'being confirmed';
}

function order(path: string, trade: PendingTrade): Operation {
  const send = async ({ trades, endpoints }: App, live?: () => boolean) => {
    const { orderId } = await trades.submitAggTrade(trade, live);
    const reply = await endpoints.getAggOrder(orderId);
    if (reply.order.terminal) await trades.clearPendingTrade(trade.userId, orderId);
    if (closedUnsent(reply.order, orderId)) return 'not_sent';
    return reply.order.terminal ? 'confirmed' : 'pending';
  };
  return { path, key: trade.idempotencyKey, send, recover: (later) => send(later) };
}

const withdrawal = (path: string, pending: PendingWithdrawal): Operation => ({
  path,
  key: pending.idempotencyKey,
  send: async ({ withdrawals }, live) =>
    withdrawalOutcome(await withdrawals.submitWithdrawal(pending, live)),
  recover: async ({ withdrawals }) =>
    withdrawalOutcome(await withdrawals.recoverWithdrawal(pending.userId)),
});

/** What the person is told: an outcome, or what the failure says about the money. */
async function told(answer: Promise<string>): Promise<string> {
  try {
    return await answer;
  } catch (error) {
    if (!isRecord(error)) throw error;
    if (error.redemptionNotSent || error.withdrawalNotSent || error.rewardNotSent)
      return 'surely not sent';
    if (error.withdrawalConfirming) return 'being confirmed';
    if (error.withdrawalRefused) return 'refused';
    return String(error.code ?? error.name);
  }
}

const executed = (account: Account): number =>
  account.wallet.operations.filter((one) => one.result !== 'not_sent').length +
  rewardsOf(account).filter((one) => one.stage !== 'not_sent').length;

function finishAll(account: Account): void {
  for (const open of account.wallet.operations.filter(isOpen)) {
    finish(server.sandbox, account.wallet, open, 'completed');
  }
  for (const payout of rewardsOf(account).filter(isActive)) {
    Object.assign(payout, { stage: 'paid', signature: '2'.repeat(87) });
  }
}

const FAULTS: Record<string, Omit<Fault, 'path'>> = {
  'dropped before the server took it': { drop: true },
  'dropped after': { drop: true, afterWork: true },
  'cut off midway': { afterWork: true, status: 200, body: '{"withdrawal":{"id":"wd' },
  'answered by nothing': { afterWork: true, status: 200, body: '' },
  'answered after the time limit': { afterWork: true, waitMs: 'until released' },
  'answered 429': { status: 429, code: 'RATE_LIMITED' },
  'answered 503': { status: 503, code: 'AGG_EXECUTION_UNAVAILABLE' },
  'answered 408': { status: 408, code: 'REQUEST_TIMEOUT' },
  'refused for good': { status: 409 },
  'cut off by a restart of the app': { afterWork: true, waitMs: 'until released' },
};
const REFUSALS: Record<string, Omit<Fault, 'path'>> = {
  'payout claim': { status: 409, code: 'AGG_REDEMPTION_INELIGIBLE' },
  'agg withdrawal': { status: 409, code: 'AGG_INSUFFICIENT_FUNDS' },
  'legacy withdrawal': { status: 400, code: 'INSUFFICIENT_BALANCE' },
  'reward cash-out': { status: 409, code: 'REWARD_OFFER_EXPIRED' },
  'balance conversion': { status: 409, code: 'AGG_PREVIEW_EXPIRED' },
  trade: { status: 409, code: 'AGG_QUOTE_EXPIRED' },
  'position exit': { status: 409, code: 'AGG_QUOTE_EXPIRED' },
};

// What is said at first, what it comes to, and how often the server did the work.
type Cell = [operation: string, fault: string, said: string, end: string | null, times: 0 | 1];
const cells: Cell[] = [
  ['payout claim', 'dropped before the server took it', 'TypeError', 'not_sent', 0],
  ['payout claim', 'dropped after', 'TypeError', 'confirmed', 1],
  ['payout claim', 'answered after the time limit', 'REQUEST_TIMEOUT', 'confirmed', 1],
  ['payout claim', 'answered 429', 'surely not sent', null, 0],
  ['payout claim', 'answered 503', 'AGG_EXECUTION_UNAVAILABLE', 'not_sent', 0],
  ['payout claim', 'refused for good', 'surely not sent', null, 0],
  ['payout claim', 'cut off by a restart of the app', '', 'confirmed', 1],
  ['agg withdrawal', 'dropped before the server took it', 'being confirmed', 'not_sent', 0],
  ['agg withdrawal', 'dropped after', 'being confirmed', 'confirmed', 1],
  ['agg withdrawal', 'answered after the time limit', 'being confirmed', 'confirmed', 1],
  ['agg withdrawal', 'answered 429', 'refused', 'not_sent', 0],
  ['agg withdrawal', 'answered 503', 'being confirmed', 'not_sent', 0],
  ['agg withdrawal', 'answered 408', 'being confirmed', 'not_sent', 0],
  ['agg withdrawal', 'refused for good', 'refused', 'not_sent', 0],
  ['agg withdrawal', 'cut off by a restart of the app', '', 'confirmed', 1],
  ['legacy withdrawal', 'dropped before the server took it', 'TypeError', 'confirmed', 1],
  ['legacy withdrawal', 'dropped after', 'TypeError', 'confirmed', 1],
  ['legacy withdrawal', 'answered after the time limit', 'REQUEST_TIMEOUT', 'confirmed', 1],
  ['legacy withdrawal', 'answered 429', 'RATE_LIMITED', 'confirmed', 1],
  ['legacy withdrawal', 'answered 503', 'AGG_EXECUTION_UNAVAILABLE', 'confirmed', 1],
  ['legacy withdrawal', 'refused for good', 'surely not sent', null, 0],
  ['legacy withdrawal', 'cut off by a restart of the app', '', 'confirmed', 1],
  ['reward cash-out', 'dropped before the server took it', 'TypeError', 'not_sent', 0],
  ['reward cash-out', 'dropped after', 'TypeError', 'confirmed', 1],
  ['reward cash-out', 'answered after the time limit', 'REQUEST_TIMEOUT', 'confirmed', 1],
  ['reward cash-out', 'answered 429', 'surely not sent', null, 0],
  ['reward cash-out', 'answered 503', 'AGG_EXECUTION_UNAVAILABLE', 'not_sent', 0],
  ['reward cash-out', 'answered 408', 'REQUEST_TIMEOUT', 'not_sent', 0],
  ['reward cash-out', 'refused for good', 'surely not sent', null, 0],
  ['reward cash-out', 'cut off by a restart of the app', '', 'confirmed', 1],
  ['balance conversion', 'dropped before the server took it', 'being confirmed', 'not_sent', 0],
  ['balance conversion', 'dropped after', 'being confirmed', 'confirmed', 1],
  ['balance conversion', 'answered after the time limit', 'being confirmed', 'confirmed', 1],
  ['balance conversion', 'answered 429', 'being confirmed', 'not_sent', 0],
  ['balance conversion', 'answered 503', 'being confirmed', 'not_sent', 0],
  ['balance conversion', 'refused for good', 'being confirmed', 'not_sent', 0],
  ['balance conversion', 'cut off by a restart of the app', '', 'confirmed', 1],
  ['trade', 'dropped before the server took it', 'not_sent', null, 0],
  ['trade', 'dropped after', 'pending', 'confirmed', 1],
  ['trade', 'answered after the time limit', 'pending', 'confirmed', 1],
  ['trade', 'answered 429', 'RATE_LIMITED', null, 0],
  ['trade', 'answered 503', 'not_sent', null, 0],
  ['trade', 'refused for good', 'AGG_QUOTE_EXPIRED', null, 0],
  ['trade', 'cut off by a restart of the app', '', 'confirmed', 1],
  ['position exit', 'dropped before the server took it', 'not_sent', null, 0],
  ['position exit', 'dropped after', 'pending', 'confirmed', 1],
  ['position exit', 'answered after the time limit', 'pending', 'confirmed', 1],
  ['position exit', 'refused for good', 'AGG_QUOTE_EXPIRED', null, 0],
  ['position exit', 'cut off by a restart of the app', '', 'confirmed', 1],
];

/** However an answer is lost, the server has done the work and the app has to find out. */
const lostCells = ['cut off midway', 'answered by nothing'].flatMap((fault) =>
  cells
    .filter((cell) => cell[1] === 'dropped after')
    .map(([operation, , ...rest]): Cell => [operation, fault, ...rest]),
);

const LEGACY = ['legacy withdrawal', 'balance conversion'];

async function begin(name: string, impatient = false) {
  const account = await newAccount(LEGACY.includes(name) ? 'legacy' : 'agg');
  const device: Device = new Map();
  const app = startApp(device, account.token, impatient);
  const make = operations[name];
  if (!make) throw new Error(name);
  return { account, device, app, operation: await make(account, app) };
}

it.each([...cells, ...lostCells])('%s, %s', async (name, fault, said, end, times) => {
  let { account, device, app, operation } = await begin(name, fault.includes('time limit'));
  const { path, key } = operation;
  const planned = fault === 'refused for good' ? REFUSALS[name] : FAULTS[fault];
  await control.failNext({ method: 'POST', path, ...planned });

  const answer = told(operation.send(app));
  if (fault.includes('restart')) {
    while ((await control.requests({ key })).length === 0 || executed(account) === 0) {
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
    // What the dead app would still have written is lost with it.
    device = new Map(device);
    app = startApp(device, account.token);
    await control.releaseCalls();
    await answer;
  } else {
    expect(await answer).toBe(said);
  }
  expect(device.size).toBe(end === null ? 0 : 1);

  for (const open of account.wallet.operations.filter(isOpen)) open.state = 'pending';
  if (times === 1 && executed(account) === 1) {
    expect(await told(operation.recover(app))).toBe('pending');
    expect(device.size).toBe(1);
  }
  passTime(120_000);
  let last: string | null = null;
  for (let look = 0; look < 2 && device.size > 0; look++) {
    finishAll(account);
    last = await told(operation.recover(app));
  }
  expect(last).toBe(end);
  expect(device.size).toBe(0);
  expect(executed(account)).toBe(times);
});

describe('a lost legacy withdrawal whose repeat is refused', () => {
  it.each([
    ['was done: the listed one is taken up', { afterWork: true }, false, 'pending', 1],
    ['was done before the clock was set back', { afterWork: true }, false, 'pending', 1, 3_600_000],
    ['was never done: the person may start anew', {}, false, 'surely not sent', 0],
    ['can’t be looked up: it is kept', {}, true, 'Error', 1],
  ])('%s', async (_case, work, listFails, said, kept, aheadMs = 0) => {
    clockAheadMs = aheadMs;
    const { device, app, operation } = await begin('legacy withdrawal');
    const { path } = operation;
    await control.failNext({ method: 'POST', path, drop: true, ...work });
    await told(operation.send(app));
    clockAheadMs = 0;

    await control.failNext({ method: 'POST', path, status: 409, code: 'LEGACY_FUNDING_DISABLED' });
    if (listFails) await control.failNext({ method: 'GET', path, status: 503 });
    expect(await told(operation.recover(app))).toBe(said);
    expect(device.size).toBe(kept);
  });
});

it.each(Object.keys(operations))('%s, done while the device can’t save it', async (name) => {
  const { account, device, app, operation } = await begin(name);
  on.write = () => {
    if (executed(account) > 0) throw new Error('Keystore: -25299');
  };
  expect(await told(operation.send(app))).toMatch(/^(pending|confirmed)$/);
  expect(device.size).toBe(1);

  on.write = () => {};
  finishAll(account);
  for (let look = 0; look < 2 && device.size > 0; look++) {
    expect(await told(operation.recover(app))).toBe('confirmed');
  }
  expect(device.size).toBe(0);
  expect(executed(account)).toBe(1);
});

// A legacy withdrawal that is still saved would be sent by its next check.
describe.each([
  ['payout claim', 'not_sent'],
  ['agg withdrawal', 'not_sent'],
  ['legacy withdrawal', null],
  ['reward cash-out', 'not_sent'],
  ['balance conversion', null],
  ['trade', 'not_sent'],
  ['position exit', 'not_sent'],
])('%s, when the person leaves', (name, end) => {
  it.each(['write', 'post'] as const)('at its first %s', async (step) => {
    const { account, device, app, operation } = await begin(name);
    let here = true;
    on[step] = () => {
      here = false;
    };
    await told(operation.send(app, () => here));
    expect(await control.requests({ key: operation.key })).toEqual([]);
    expect(device.size).toBe(end === null ? 0 : 1);

    passTime(120_000);
    let last: string | null = null;
    for (let look = 0; look < 2 && device.size > 0; look++) {
      last = await told(operation.recover(app));
    }
    expect(last).toBe(end);
    expect(executed(account)).toBe(0);
  });
});

test('no withdrawal is sent while the device can’t tell of an earlier one', async () => {
  const { device, app, operation } = await begin('agg withdrawal');
  device.get = () => {
    throw new Error('Keystore: -25299');
  };
  expect(await told(operation.send(app))).toBe('surely not sent');
  expect(await control.requests({ key: operation.key })).toEqual([]);
});

test('a phone three hours slow learns in time that a withdrawal was never sent', async () => {
  clockAheadMs = -3 * 3_600_000;
  const { device, app, operation } = await begin('agg withdrawal');
  await control.failNext({ method: 'POST', path: operation.path, drop: true });
  expect(await told(operation.send(app))).toBe('being confirmed');
  passTime(120_000);
  expect(await told(operation.recover(app))).toBe('not_sent');
  expect(device.size).toBe(0);
});

test('a withdrawal is told apart from the earlier one that was answered in its place', async () => {
  const { account, app, operation } = await begin('legacy withdrawal');
  await control.failNext({ method: 'POST', path: operation.path, drop: true, afterWork: true });
  await told(operation.send(app));

  const next: PendingWithdrawal = {
    source: 'legacy',
    userId: account.userId,
    idempotencyKey: 'another',
    createdAt: Date.now(),
    request: {
      asset: 'USDC',
      amountAtomic: String(30 * DOLLARS),
      chain: 'polygon',
      address: ADDRESS,
    },
  };
  const { submitWithdrawal } = app.withdrawals;
  const onEarlier = jest.fn();
  const submit = () => submitWithdrawal(next, undefined, onEarlier);
  const answers = await Promise.all([submit(), submit()]);
  expect(answers).toMatchObject(Array(2).fill({ row: { amountAtomic: String(20 * DOLLARS) } }));
  expect(onEarlier).toHaveBeenCalledTimes(2);
  expect(executed(account)).toBe(1);
});
