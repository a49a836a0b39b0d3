/*
 * Serves the balance, its history and the withdrawals of the older money system, next to order
 * routes that hold no orders. For a wallet outside 'legacy' the balance reads zero and a new
 * withdrawal is refused, while past withdrawals and history can still be read. A withdrawal is
 * created through `once` and kept among the wallet's operations, from which the list is built.
 */
import type { FastifyInstance } from 'fastify';
import { own } from '../../src/lib/record';
import { bodyOf, limitOf } from '../access';
import { DAY } from '../markets/calendar';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { amountOf, isoTime, usd } from './amounts';
import { chainByKey, validAddress } from './chains';
import { keyOf, once } from './keys';
import { availableCash, callerWallet, operationBase, operationsOf } from './wallet';
import type { Wallet, Withdrawal } from './world';

/**
 * A chain that is known elsewhere but not named here is refused like an unknown one.
 */
const WITHDRAWAL_CHAINS = ['base', 'polygon', 'solana'];
/**
 * 'MAX' has no length and so no entry; the history route lets it pass by name.
 */
const RANGES: Record<string, number> = { '1W': 7 * DAY, '1M': 30 * DAY };

type Limited = { Querystring: { limit?: string } };

/** The older money system. Its balance call also says which system owns an account. */
export function legacyMoneyEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get('/api/users/:userId/balance', (request) => {
    const wallet = callerWallet(sandbox, request);
    const legacy = wallet.system === 'legacy';
    // What is free to spend; the rest is reported as pending. A wallet with 50, of which 20 is
    // tied up, shows 30 as both total and available, and 20 pending.
    const cash = legacy ? availableCash(wallet) : 0;
    return {
      userId: wallet.userId,
      fundingAuthority: wallet.system,
      executionProvider: wallet.executionProvider,
      totalUsd: usd(cash),
      availableUsd: usd(cash),
      venueWalletUsd: 0,
      usdTotal: String(usd(cash)),
      usdTotalAtomic: String(cash),
      pendingAtomic: String(legacy ? wallet.cash - cash : 0),
      balances: legacy ? [{ asset: 'USDC', amountAtomic: String(cash) }] : [],
      lastCreditedAt: null,
    };
  });

  app.get('/api/users/:userId/orders', () => ({ orders: [] }));
  app.get('/api/users/:userId/orders/:orderId', () => {
    throw new Refusal(404, 'ORDER_NOT_FOUND');
  });

  app.get<{ Querystring: { range?: string } }>('/api/users/:userId/balance-history', (request) => {
    const wallet = callerWallet(sandbox, request);
    const range = request.query.range ?? 'MAX';
    const windowEndMs = sandbox.now();
    const length = own(RANGES, range);
    // No length can mean two things: 'MAX', which has no start, or a name that does not exist.
    if (length === undefined && range !== 'MAX') throw new Refusal(400, 'VALIDATION_FAILED');
    const windowStartMs = length === undefined ? null : windowEndMs - length;
    return {
      range,
      userId: wallet.userId,
      fundingAuthority: 'legacy',
      windowStartMs,
      windowEndMs,
      metadata: { source: 'legacy_composite', valuation: 'marked_equity', complete: true },
      points: wallet.history.filter((point) => point.atMs >= (windowStartMs ?? 0)),
    };
  });

  app.post('/api/users/:userId/withdrawals', (request) => {
    const wallet = callerWallet(sandbox, request);
    // A missing or overlong key is refused before the body is looked at.
    const key = keyOf(request);
    const { asset, amountAtomic, chain: chainKey, address } = bodyOf(request);
    // The values are compared as they were sent. Under one key, an amount of "5" and then of 5 is
    // a conflict.
    const asked = [asset, amountAtomic, chainKey, address];
    // All checks are inside the callback, so a repeat hears of its first withdrawal even if the
    // balance is too small by now or the wallet has moved on.
    const withdrawal = once<Withdrawal>(sandbox, wallet, key, ['withdrawal', asked], () => {
      if (wallet.system !== 'legacy') throw new Refusal(409, 'LEGACY_FUNDING_DISABLED');
      const chain = chainByKey(chainKey);
      const known = chain && WITHDRAWAL_CHAINS.includes(chain.key) && asset === 'USDC';
      // `known` is false without a chain, so the address is checked against a real one.
      if (!known || !validAddress(chain, address)) throw new Refusal(400, 'VALIDATION_FAILED');
      const amount = amountOf(amountAtomic);
      // Measured against what is free, not against `wallet.cash`, which this route does not lower.
      if (amount > availableCash(wallet)) throw new Refusal(400, 'INSUFFICIENT_BALANCE');
      return {
        kind: 'withdrawal',
        ...operationBase(sandbox, wallet, key),
        source: 'legacy',
        previewId: null,
        terms: {
          amount,
          fee: 0,
          tokenSymbol: 'USDC',
          chainId: chain.chainId,
          chain: chain.key,
          address,
        },
        received: 0,
        txHash: null,
      };
    });
    return legacyWithdrawal(withdrawal);
  });

  app.get<Limited>('/api/users/:userId/withdrawals', (request) => {
    const wallet = callerWallet(sandbox, request);
    return {
      userId: wallet.userId,
      withdrawals: newest(wallet, limitOf(request.query.limit, 20, 200)),
    };
  });
}

/**
 * Reversed before it is cut, so that the limit drops the oldest.
 */
const newest = (wallet: Wallet, limit: number) =>
  operationsOf(wallet, 'withdrawal')
    .filter((one) => one.source === 'legacy')
    .map(legacyWithdrawal)
    .reverse()
    .slice(0, limit);

/**
 * A withdrawal without terms still gets a record, with an amount of "0". `txHash` is left out
 * until there is one.
 */
const legacyWithdrawal = (withdrawal: Withdrawal) => ({
  userId: withdrawal.userId,
  withdrawalId: withdrawal.id,
  amountAtomic: String(withdrawal.terms?.amount ?? 0),
  asset: 'USDC',
  chain: withdrawal.terms?.chain ?? '',
  address: withdrawal.terms?.address ?? '',
  state: legacyState(withdrawal),
  ...(withdrawal.txHash && { txHash: withdrawal.txHash }),
  createdAt: isoTime(withdrawal.createdAt),
  updatedAt: isoTime(withdrawal.updatedAt),
});

/**
 * Any end other than 'completed' reads 'refunded'. Among the open states, what is neither
 * uncertain nor created reads 'sent'.
 */
function legacyState({ state, result }: Withdrawal): string {
  if (state === 'terminal') return result === 'completed' ? 'confirmed' : 'refunded';
  return state === 'uncertain' ? 'parked_uncertain' : state === 'created' ? 'created' : 'sent';
}
