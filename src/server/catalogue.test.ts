/** @jest-environment node */
import { controlOf } from '../../sandbox/control';
import { type SandboxServer, startSandbox } from '../../sandbox/server';
import * as accounts from './endpoints/accounts';
import * as funding from './endpoints/funding';
import * as markets from './endpoints/markets';
import * as trading from './endpoints/trading';
import { getCryptoPriceHistory, getMarketHistory } from './history';
import { API_BASE } from './releaseProfile';
import { setAccessTokenReader } from './request';
import { serverClockOffsetMs } from './serverClock';

jest.mock('./releaseProfile', () => ({
  API_BASE: `http://127.0.0.1:${20_000 + (process.pid % 12_000)}`,
}));

let server: SandboxServer;
let userId: string;

beforeAll(async () => {
  // The phone's fetch has no phone here; Node's own was put aside for it.
  const nodeFetch = Reflect.get(globalThis, 'originalfetch');
  if (nodeFetch) globalThis.fetch = nodeFetch;
  jest.spyOn(console, 'info').mockImplementation(() => {});
  server = await startSandbox({ port: Number(new URL(API_BASE).port), dataFile: null });
  const signIn = await fetch(`${server.url}/sandbox-sign-in/code/verify`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ email: 'demo@murn.test', code: '424242' }),
  });
  const session = await signIn.json();
  userId = session.user.id;
  setAccessTokenReader(async () => session.accessToken);
});
afterAll(() => server.close());

async function firstMarket() {
  const { trending } = await markets.getDiscover();
  const market = trending.find(({ kind, tradeable }) => kind === 'binary' && tradeable);
  if (!market) throw new Error('The sandbox lists no open market.');
  return market;
}

test('accounts', async () => {
  expect((await accounts.getMe()).userId).toBe(userId);
  expect(serverClockOffsetMs()).not.toBeNull();
  expect(await accounts.checkHandle('a b')).toMatchObject({ reason: 'INVALID_FORMAT' });
  await accounts.updateProfile(userId, { handle: 'quiet_otter' });
  expect(await accounts.getProfile(userId)).toMatchObject({ userId, handle: 'quiet_otter' });
  await expect(accounts.getProfile('someone-else')).rejects.toMatchObject({ status: 403 });
});

test('markets', async () => {
  const { conditionId, slug, question } = await firstMarket();
  expect(await markets.getMarket(conditionId)).toMatchObject({ conditionId, slug });
  expect((await markets.getMarketBySlug(slug)).conditionId).toBe(conditionId);
  const page = await markets.listMarketCatalog({ limit: 2 });
  const next = await markets.listMarketCatalog({ limit: 2, cursor: page.nextCursor });
  expect(next.markets[0]?.conditionId).not.toBe(page.markets[0]?.conditionId);
  const found = await markets.searchMarketCatalog(question);
  expect(found.markets.map((market) => market.conditionId)).toContain(conditionId);
  expect((await markets.getMarketActivity(conditionId)).items).toEqual(expect.any(Array));
  expect((await markets.getMarketHolders(conditionId)).outcomes).toEqual(expect.any(Array));
  expect((await markets.getMarketNotes(conditionId)).notes).toEqual(expect.any(Array));
  for (const range of ['1W', '1M', '3M', 'MAX']) {
    const { points } = await getMarketHistory(conditionId, range);
    expect(points.length).toBeGreaterThan(1);
  }
  expect(await markets.getCryptoSpot('BTC')).toMatchObject({ usd: expect.any(Number) });
  const coin = await getCryptoPriceHistory('BTC', '1W');
  expect(coin.points.length).toBeGreaterThan(1);
});

test('a trade from its quote to its end', async () => {
  const { conditionId } = await firstMarket();
  const selection = { conditionId, outcomeIndex: 0 as const, amountUsd: '5', venue: 'all' };
  const quote = await trading.getBuyQuote(selection);
  expect(quote).toMatchObject({ conditionId, amountAtomic: '5000000' });
  expect(await trading.getVenueComparisons(selection)).toEqual(expect.anything());
  const sent = await trading.placeAggOrder(quote.quoteId ?? '', 'trade-catalogue');
  const again = await trading.placeAggOrder(quote.quoteId ?? '', 'trade-catalogue');
  expect(again.orderId).toBe(sent.orderId);
  const control = controlOf(server.url);
  await control.advance({ kind: 'order', id: sent.orderId, to: 'completed' });
  expect((await trading.getAggOrder(sent.orderId)).order.terminal).toBe(true);
  expect((await trading.getAggOrders()).orders.length).toBeGreaterThan(0);
  await trading.getAggInsights();
  expect(trading.positionSnapshotsFor(userId)).toHaveLength(1);
});

test('balances, claims, withdrawals and deposits', async () => {
  const account = await trading.refreshAggFunding(userId);
  expect(account).toMatchObject({ authority: 'agg', executionReady: true });
  expect((await trading.getAggRedemptions()).redemptions).toEqual(expect.any(Array));
  const preview = await trading.previewAggWithdrawal({
    amountAtomic: '2000000',
    tokenSymbol: 'USDC',
    destinationChainId: 8453,
    destinationAddress: `0x${'ab'.repeat(20)}`,
  });
  const { withdrawal } = await trading.createAggWithdrawal(preview.previewId, 'withdraw-1');
  expect((await trading.getAggWithdrawal(withdrawal.id)).withdrawal.id).toBe(withdrawal.id);
  expect((await funding.getAggDepositAddresses()).ready).toBe(true);
  expect((await funding.getAggDeposits()).deposits).toEqual(expect.any(Array));
  expect(await funding.getFundingMigration()).toHaveProperty('migration');
});
