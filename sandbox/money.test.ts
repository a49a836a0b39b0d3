/** @jest-environment node */
import { LEGACY_EMAIL } from './accounts/seed';
import { controlOf } from './control';
import { liveControlOf } from './live/control';
import { listingsAt } from './markets/catalogue';
import { tradedOutcome } from './markets/trading';
import { type SandboxServer, startSandbox } from './server';
import { recordOf } from './social/records';
import { signedIn } from './testClient';

type Person = Awaited<ReturnType<typeof signedIn>>;
type Send = { path: string; body: Record<string, unknown>; resolve: string };
type Cash = { funds: { totalUsd: number; availableUsd: number } };

let server: SandboxServer;
let control: ReturnType<typeof controlOf>;

// Operations are held before a test starts, so an order, claim or withdrawal stays open until the
// test ends it with `control.advance`. Without that hold the checks on open operations would have
// nothing to look at.
beforeEach(async () => {
  // Its clock stands still: on a busy machine an order would be taken up between two calls.
  const startedAt = Date.now();
  server = await startSandbox({ port: 0, dataFile: null, now: () => startedAt });
  control = controlOf(server.url);
  await control.holdOperations(true);
});
afterEach(() => server.close());

const cashOf = async (person: Person) =>
  (await person.call<Cash>('GET', '/api/agg/account')).body.funds;

/**
 * Finds the first listed market whose side 0 can be bought below 0.9 and that stays open longer
 * than `lastsMs`. Several tests call this again after `buying` and count on getting the same
 * outcome, which the standing clock makes possible.
 */
const openOutcome = (lastsMs = 3_600_000) => {
  const now = server.sandbox.now();
  for (const { market } of listingsAt(now)) {
    const outcome = tradedOutcome(server.sandbox, market.conditionId, 0);
    // A missing outcome counts as closing at 0, so it can't pass as lasting.
    const lasting = (outcome?.closesAtMs ?? 0) > now + lastsMs;
    if (outcome?.tradeable && lasting && outcome.ask && outcome.ask < 0.9) return outcome;
  }
  throw new Error('no open market');
};

/**
 * Gets a quote for 10 dollars (10000000 millionths) and returns the order for it unsent. The
 * caller decides when to send it, under which key, and whether to resolve it instead.
 */
async function buying(person: Person, wanted = openOutcome()): Promise<Send> {
  const { conditionId, outcomeIndex } = wanted;
  const asked = { conditionId, outcomeIndex, side: 'buy', amountAtomic: '10000000', venue: 'all' };
  const { body } = await person.call('POST', '/api/agg/quotes', { body: asked });
  return {
    path: '/api/agg/orders',
    body: { quoteId: body.quoteId },
    resolve: '/api/agg/order-intents/resolve',
  };
}

/**
 * Takes the first position that can be paid out and names its outcome at all its venues. With no
 * such position the ids are undefined, which `outcomesAsked` refuses with 400, so a test can't
 * pass by claiming nothing.
 */
async function claiming(person: Person): Promise<Send> {
  type Positions = { positions: { payoutEligible: boolean; venues: Record<string, string>[] }[] };
  const { body } = await person.call<Positions>('GET', '/api/agg/positions');
  const won = body.positions.find((position) => position.payoutEligible);
  return {
    path: '/api/agg/redemptions',
    body: { venueMarketOutcomeIds: won?.venues.map((leg) => leg.venueMarketOutcomeId) },
    resolve: '/api/agg/redemption-intents/resolve',
  };
}

/**
 * Previews a withdrawal of 50 USDC (50000000 at six decimals) to Polygon. The address is 0x and 40
 * hex digits, the form that `validAddress` wants for this chain.
 */
async function withdrawing(person: Person): Promise<Send> {
  const asked = {
    amountAtomic: '50000000',
    tokenSymbol: 'USDC',
    destinationChainId: 137,
    destinationAddress: `0x${'ab'.repeat(20)}`,
  };
  const { body } = await person.call('POST', '/api/agg/withdrawals/preview', { body: asked });
  return {
    path: '/api/agg/withdrawals',
    body: { previewId: body.previewId },
    resolve: '/api/agg/withdrawal-intents/resolve',
  };
}

/**
 * The number is what the total balance changes by once the operation completes. A won share pays
 * one dollar, so 40 stands for 40 shares claimed; a withdrawal costs exactly 50, so a network fee
 * added on top would fail the test.
 */
const kinds = [
  ['order', buying, -10],
  ['redemption', claiming, 40],
  ['withdrawal', withdrawing, -50],
] as const;

describe.each(kinds)('%s', (kind, prepare, change) => {
  const headers = { 'Idempotency-Key': 'key-one-of-a-kind' };

  test('runs once under its key, although the reply was lost', async () => {
    const person = await signedIn(server.url);
    const before = await cashOf(person);
    const { path, body, resolve } = await prepare(person);
    // The reply is dropped after the work is done, so the operation exists although the caller
    // sees an error. Dropped any earlier, the next call would be a plain first run and prove
    // nothing about repeats.
    await control.failNext({ method: 'POST', path, drop: true, afterWork: true });
    await expect(person.call('POST', path, { body, headers })).rejects.toThrow();

    // Sending again and resolving must both find the operation of the lost call and tell the same
    // about it, status and body alike.
    const again = await person.call('POST', path, { body, headers });
    const resolved = await person.call('POST', resolve, { body, headers });
    expect([again.status, resolved]).toEqual([200, again]);
    // The same key with a changed request is a conflict, not a repeat. The first field gets
    // another value but keeps its shape: a list of ids stays a list, an id stays a string.
    const [[name, value] = ['', '']] = Object.entries(body);
    const other = { [name]: Array.isArray(value) ? ['other'] : 'other' };
    const conflict = await person.call('POST', path, { body: other, headers });
    expect(conflict).toEqual({ status: 409, body: { error: 'AGG_MONEY_CONFLICT' } });

    await control.advance({ kind, to: 'completed' });
    // A second open operation of this kind would be found and completed here. That none is left
    // shows that the repeated calls made one operation between them.
    await expect(control.advance({ kind, to: 'completed' })).rejects.toThrow('OPERATION_NOT_FOUND');
    const after = await cashOf(person);
    expect(after.totalUsd - before.totalUsd).toBeCloseTo(change);
    // Available and total agree again, so nothing is still set aside for the finished operation.
    expect(after.availableUsd).toBe(after.totalUsd);
  });

  test('never runs once its key was closed as not sent', async () => {
    const person = await signedIn(server.url);
    const before = await cashOf(person);
    const { path, body, resolve } = await prepare(person);
    // Resolving a key that was not used before closes it for good. The late send must then get
    // this closed record back instead of starting the operation, and no money may be set aside.
    const closed = await person.call('POST', resolve, { body, headers });
    expect(JSON.stringify(closed.body)).toContain('AGG_NOT_SENT');
    expect(await person.call('POST', path, { body, headers })).toEqual(closed);
    expect((await cashOf(person)).availableUsd).toBe(before.availableUsd);
  });
});

test('an open withdrawal keeps its money and holds up every other operation', async () => {
  const person = await signedIn(server.url);
  const before = await cashOf(person);
  // The order and the claim are prepared before the withdrawal is sent, so the refusals below come
  // from sending them and not from asking for a quote.
  const order = await buying(person);
  const claim = await claiming(person);
  const { path, body } = await withdrawing(person);
  await person.call('POST', path, { body, headers: { 'Idempotency-Key': 'withdrawal-1' } });
  expect((await cashOf(person)).availableUsd).toBeCloseTo(before.availableUsd - 50);

  const refused = { status: 409, body: { error: 'AGG_OPERATION_PENDING' } };
  for (const send of [order, claim]) {
    const headers = { 'Idempotency-Key': `later ${send.path}` };
    expect(await person.call('POST', send.path, { body: send.body, headers })).toEqual(refused);
  }
  await control.advance({ kind: 'withdrawal', to: 'failed' });
  // A failed withdrawal gives the whole 50 back, hence the exact comparison.
  expect((await cashOf(person)).availableUsd).toBe(before.availableUsd);
  // This is the key that the order was refused under above. The refusal must not use it up: key
  // and quote go through unchanged once the withdrawal has ended.
  const headers = { 'Idempotency-Key': `later ${order.path}` };
  const sent = await person.call('POST', order.path, { body: order.body, headers });
  expect(sent.status).toBe(200);
});

test('a position sold in full leaves no shares and no cost behind, and its profit before fees', async () => {
  const person = await signedIn(server.url);
  const order = await buying(person);
  const bought = { 'Idempotency-Key': 'buy' };
  const { body } = await person.call('POST', order.path, { body: order.body, headers: bought });
  // A partial fill leaves a position smaller than the quote asked for, so the sale below must go
  // by what is held.
  await control.advance({ kind: 'order', to: 'partial' });
  // The server runs in this process, so this is its own wallet and not a copy. `position` below
  // changes along with the sale, while `shares`, `cost` and `realized` keep their values from
  // before it.
  const wallet = server.sandbox.world.money.wallets[person.userId];
  const { conditionId, outcomeIndex } = openOutcome();
  const position = wallet?.positions.findLast((one) => one.conditionId === conditionId);
  const { shares = 0, cost = 0, realized = 0 } = position ?? {};
  expect(body.orderId).toBeTruthy();
  expect(shares).toBeGreaterThan(0);

  const ask = (amount: number) =>
    person.call('POST', '/api/agg/quotes', {
      body: { conditionId, outcomeIndex, side: 'sell', venue: 'all', amountAtomic: String(amount) },
    });
  // One millionth of a share more than is held is already too much.
  expect((await ask(shares + 1)).body).toMatchObject({ providerStatus: 'insufficient_position' });
  const quote = await ask(shares);
  await person.call('POST', '/api/agg/orders', {
    body: { quoteId: quote.body.quoteId },
    headers: { 'Idempotency-Key': 'sell' },
  });
  // While the sale is open its shares are spoken for, so even a millionth can't be quoted again.
  expect((await ask(1)).status).toBe(409);
  await control.advance({ kind: 'order', to: 'completed' });
  const sale = wallet?.operations.at(-1);
  const fills = sale?.kind === 'order' ? sale.fills : [];
  const proceeds = fills.reduce((sum, { subtotal }) => sum + subtotal, 0);
  // Profit is the subtotals of the fills less the cost, added to what was realized before. With a
  // cost of 5000000 and subtotals of 4900000, `realized` falls by 100000; fees stay out of it.
  expect(position).toMatchObject({ shares: 0, cost: 0, realized: realized + proceeds - cost });
});

test('what was bought last is listed first, and rankings count the volume and the profit that Insights tells', async () => {
  const person = await signedIn(server.url);
  type Figure = { value: number };
  type Periods = Record<string, { volumeUsd: Figure; realizedPnlUsd: Figure }>;
  type Position = { id: string; status: string; winner: boolean | null };
  type Insights = { positions: Position[]; pnl: { periods: Periods } };
  const read = async () =>
    (await person.call<Insights>('GET', '/api/agg/insights?contract=2')).body;
  const { positions } = await read();
  // The list runs from the latest purchase back, so the last open position in it was bought
  // longest ago. Buying more of it must bring it to the front, which a new position would do
  // anyway and so could not prove.
  const oldest = positions.findLast(({ status, winner }) => status === 'active' && winner === null);
  const [conditionId = '', side] = oldest?.id.split(':') ?? [];
  const outcome = tradedOutcome(server.sandbox, conditionId, Number(side));
  if (!outcome) throw new Error('nothing held');
  const order = await buying(person, outcome);
  const headers = { 'Idempotency-Key': 'buy' };
  await person.call('POST', order.path, { body: order.body, headers });
  await control.advance({ kind: 'order', to: 'completed' });

  const body = await read();
  expect(body.positions[0]?.id).toBe(oldest?.id);
  for (const window of ['7d', '30d', 'lifetime'] as const) {
    const { volumeUsd, pnlUsd } = recordOf(server.sandbox, person.userId, window);
    const period = body.pnl.periods[window];
    expect(period?.volumeUsd.value).toBe(volumeUsd);
    // Volumes must match exactly, profits to within five cents.
    expect(period?.realizedPnlUsd.value).toBeCloseTo(pnlUsd, 1);
  }
});

type Figures = {
  realizedPnlUsd: { value: number };
  unrealizedPnlUsd: { value: number };
  points: { usd: number }[];
};
type Bundle = { pnl: { periods: Record<string, Figures> } };

// The 40 shares cost 12 dollars at 0.3. Two days later they are worth 20 at 0.5, a gain of 8 for
// the lifetime and for seven days, which both reach back to the purchase. A day ago they stood at
// 0.6 and were worth 24, so the last day lost 4.
test('a period counts what was gained in it, and not what positions had gained before', async () => {
  const account = 'ann@murn.test';
  // The market has to outlast the two days that the clock is moved by.
  const { conditionId } = openOutcome(4 * 86_400_000);
  const live = liveControlOf(server.url);
  await live.setPrice(conditionId, 0.6);
  await control.addPerson({ email: account, handle: 'ann' });
  await control.givePosition({ account, conditionId, outcomeIndex: 0, shares: 40, price: 0.3 });
  await control.shiftClock(2 * 86_400_000);
  // Set after the clock has moved, so that 0.6 still holds at the start of the last day.
  await live.setPrice(conditionId, 0.5);

  const person = await signedIn(server.url, account);
  const { body } = await person.call<Bundle>('GET', '/api/agg/insights?contract=2');
  for (const [period, gained] of Object.entries({ lifetime: 8, '7d': 8, '1d': -4 })) {
    const { unrealizedPnlUsd, points } = body.pnl.periods[period] ?? {};
    expect(unrealizedPnlUsd?.value).toBeCloseTo(gained);
    expect(points?.at(-1)?.usd).toBeCloseTo(gained);
  }
});

test('an older account is led on to move its balance, which is no profit then', async () => {
  const person = await signedIn(server.url, LEGACY_EMAIL);
  type Answer = { reason?: string; preview?: { previewId: string } };
  const post = (path: string, body = {}) =>
    person.call<Answer>('POST', `/api/agg/funding/${path}`, { body });
  const standing = async () => (await person.call('GET', '/api/agg/account')).body.reason;
  expect(await standing()).toBe('FUNDING_ACTIVATION_REQUIRED');
  expect((await post('verify')).body.reason).toBe('LEGACY_INVENTORY_UNRECONCILED');
  expect((await person.call('GET', `${person.home}/balance`)).body.executionProvider).toBe('agg');

  const { preview } = (await post('migration/preview')).body;
  // Here the key travels in the body, not in a header as with orders.
  const asked = { previewId: preview?.previewId, idempotencyKey: 'move' };
  await post('migration/confirm', asked);
  await control.advance({ kind: 'migration', to: 'completed' });
  expect(await standing()).toBeNull();
  const { body } = await person.call<Bundle>('GET', '/api/agg/insights?contract=2');
  // The balance that was moved over must not appear as a gain: nothing is realized and the chart
  // has no points.
  expect(body.pnl.periods.lifetime).toMatchObject({ realizedPnlUsd: { value: 0 }, points: [] });
});

test('a result ends every quote, and shares on sale are not paid out as well', async () => {
  const person = await signedIn(server.url);
  const { conditionId, outcomeIndex, venues } = openOutcome();
  const send = (path: string, body: unknown, key: string) =>
    person.call('POST', path, { body, headers: { 'Idempotency-Key': key } });
  const bought = await buying(person);
  await send(bought.path, bought.body, 'buy');
  await control.advance({ kind: 'order', to: 'completed' });
  // This quote is taken before the result and sent after it. The clock hasn't moved in between, so
  // the result alone makes it expire.
  const late = await buying(person);
  const asked = { conditionId, outcomeIndex, side: 'sell', amountAtomic: '1000000', venue: 'all' };
  const { body } = await person.call('POST', '/api/agg/quotes', { body: asked });
  // Puts one share on sale and leaves the order open, as operations are held. The claim at the end
  // has to be refused because of it.
  await send('/api/agg/orders', { quoteId: body.quoteId }, 'sell');

  await control.decideMarket(conditionId, outcomeIndex);
  const expired = { status: 409, body: { error: 'AGG_QUOTE_EXPIRED' } };
  expect(await send(late.path, late.body, 'late')).toEqual(expired);
  const venueMarketOutcomeIds = [`${venues[0]}:${conditionId}:${outcomeIndex}`];
  const pending = { status: 409, body: { error: 'AGG_OPERATION_PENDING' } };
  expect(await send('/api/agg/redemptions', { venueMarketOutcomeIds }, 'claim')).toEqual(pending);
});

test('legacy withdrawals: once under a key, refused beyond the balance', async () => {
  const person = await signedIn(server.url, LEGACY_EMAIL);
  const path = `${person.home}/withdrawals`;
  const send = (amountAtomic: string, key: string) =>
    person.call('POST', path, {
      body: { asset: 'USDC', amountAtomic, chain: 'base', address: `0x${'cd'.repeat(20)}` },
      headers: { 'Idempotency-Key': key },
    });
  expect((await send('9000000000', 'too-much')).body).toEqual({ error: 'INSUFFICIENT_BALANCE' });
  const first = await send('100000000', 'one');
  expect(await send('100000000', 'one')).toEqual(first);
  // Plain objects inherit a property of this name, so a store that looks keys up carelessly could
  // find something that was never put there, or lose what was. The second call must still find the
  // first.
  expect(await send('1000000', '__proto__')).toEqual(await send('1000000', '__proto__'));
  // From here on operations end without being told, and the minute gives both withdrawals time to
  // do so.
  await control.holdOperations(false);
  await control.shiftClock(60_000);
  const { body } = await person.call('GET', `${person.home}/balance`);
  // A repeat that ran twice would show here: 439 if the 100 had left twice, 538 if the 1 had.
  expect(body).toMatchObject({ fundingAuthority: 'legacy', availableUsd: 539 });
});
