import { createHash, randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { bodyOf, callerOf, textOf } from '../access';
import { isoTime, micros, usd } from '../money/amounts';
import { chainById } from '../money/chains';
import { receiveDeposit } from '../money/deposits';
import { walletFor } from '../money/wallet';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import type { RelayIntent } from './world';

const LEAST_USD = 2;
const SHARE_LEFT = 0.995;

type RelayAsset = { symbol: string; address: string; decimals: number; native: boolean };

const NATIVE_COINS: Record<number, [symbol: string, usd: number, decimals: number]> = {
  1: ['ETH', 3400, 18],
  8453: ['ETH', 3400, 18],
  137: ['POL', 0.5, 18],
  56: ['BNB', 640, 18],
  792703809: ['SOL', 170, 9],
};
const NATIVE_ADDRESS = '0x0000000000000000000000000000000000000000';
const STATUSES = ['pending', 'success', 'failure', 'refund'] as const;

/** One-time addresses that turn other coins into USDC. */
export function relayEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get<{ Querystring: { chainId?: string } }>(
    '/api/users/:userId/deposits/relay-assets',
    ({ query }) => {
      const assets = relayAssets(Number(query.chainId));
      return { available: assets.length > 0, assets };
    },
  );

  app.post('/api/users/:userId/deposits/relay-address', (request) => {
    const { userId } = callerOf(request);
    const { originChainId, originCurrency, amountAtomic } = bodyOf(request);
    const chainId = Number(originChainId);
    const asset = relayAssets(chainId).find(({ address }) => address === originCurrency);
    const atomic = textOf(amountAtomic) ?? '';
    if (!asset || !/^[1-9]\d{0,40}$/.test(atomic)) throw new Refusal(400, 'VALIDATION_FAILED');
    const amount = Number(atomic) / 10 ** asset.decimals;
    const value = amount * (asset.native ? (NATIVE_COINS[chainId]?.[1] ?? 0) : 1);
    if (value < LEAST_USD) {
      throw new Refusal(400, 'AMOUNT_TOO_SMALL', { detail: `send at least $${LEAST_USD}` });
    }
    const requestId = randomUUID();
    const intent: RelayIntent = {
      requestId,
      userId,
      depositAddress: `0x${createHash('sha256').update(requestId).digest('hex').slice(0, 40)}`,
      symbol: asset.symbol,
      amountIn: String(amount),
      amountOut: micros(value * SHARE_LEFT),
      createdAtMs: sandbox.now(),
      status: 'pending',
    };
    sandbox.world.funding.relayIntents.push(intent);
    sandbox.changed();
    return { intent: intentRecord(intent) };
  });

  app.get<{ Querystring: { limit?: string } }>(
    '/api/users/:userId/deposits/relay-intents',
    (request) => {
      const { userId } = callerOf(request);
      const own = sandbox.world.funding.relayIntents.filter((intent) => intent.userId === userId);
      const newest = own.reverse().slice(0, Number(request.query.limit ?? 10));
      return { intents: newest.map(intentRecord) };
    },
  );

  /** A test says what became of the coins. */
  app.post('/sandbox/relay/advance', (request) => {
    const { requestId, to } = bodyOf(request);
    const intent = sandbox.world.funding.relayIntents.find((one) => one.requestId === requestId);
    const status = STATUSES.find((known) => known === to);
    if (!intent || !status) throw new Refusal(404, 'RELAY_INTENT_NOT_FOUND');
    advanceRelay(sandbox, intent, status);
    return intentRecord(intent);
  });
}

export function advanceRelay(
  sandbox: Sandbox,
  intent: RelayIntent,
  status: RelayIntent['status'],
): void {
  if (status === 'success' && intent.status !== 'success') {
    receiveDeposit(sandbox, walletFor(sandbox, intent.userId), intent.amountOut);
  }
  intent.status = status;
  sandbox.changed();
}

function relayAssets(chainId: number): RelayAsset[] {
  const native = NATIVE_COINS[chainId];
  if (!native) return [];
  const [symbol, , decimals] = native;
  const tokens = chainById(chainId)?.tokens.filter((token) => token.symbol === 'USDT') ?? [];
  return [
    { symbol, address: NATIVE_ADDRESS, decimals, native: true },
    ...tokens.map((token) => ({ ...token, native: false })),
  ];
}

const intentRecord = (intent: RelayIntent) => ({
  requestId: intent.requestId,
  depositAddress: intent.depositAddress,
  amountInFormatted: intent.amountIn,
  amountOutFormatted: usd(intent.amountOut).toFixed(2),
  originSymbol: intent.symbol,
  createdAt: isoTime(intent.createdAtMs),
  live: { status: intent.status },
});
