/*
 * Answers where a user can send coins and which deposits have come in, and holds the two steps of
 * a deposit's life. Receiving one appends it to the wallet's operations without touching cash;
 * finishing it closes the record and, when it completed, adds the amount to the cash. Both deposit
 * lists read those same operations, divided by the source that was stamped on receipt, and turn
 * them into two different record shapes.
 */
import type { FastifyInstance } from 'fastify';
import { callerOf, limitOf } from '../access';
import type { Sandbox } from '../sandbox';
import { isoTime, newHash } from './amounts';
import { CHAINS } from './chains';
import { callerWallet, isOpen, operationBase, operationsOf, tradingWallet } from './wallet';
import type { Deposit, Micros, OperationResult, Wallet } from './world';

const SENDER = '0x71c7656ec7ab88b098defb751b7401b5f6d8976f';

type Paged = { Querystring: { limit?: string; cursor?: string } };

export function depositEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get('/api/agg/deposit-addresses', (request) => ({
    ready: true,
    evmAddress: tradingWallet(sandbox, request).tradingAddress,
    svmAddress: callerOf(request).wallets.solana,
    supportedChains: [
      ...CHAINS.map(({ chainId, name, tokens }) => ({
        chainId,
        name,
        tokens,
        withdrawalSupported: true,
      })),
      // Announced before it takes any coin.
      { chainId: 146, name: 'Sonic', withdrawalSupported: true },
    ],
  }));

  app.get<Paged>('/api/agg/deposits', (request) => {
    const wallet = tradingWallet(sandbox, request);
    const limit = limitOf(request.query.limit, 100);
    // The cursor is a plain offset into the newest-first list, and text that is no number falls
    // back to 0. With 250 deposits and a limit of 100 the pages start at 0, 100 and 200; the last
    // one gets a null cursor, as 250 is not above 300.
    const start = Number(request.query.cursor ?? 0) || 0;
    const deposits = depositsOf(wallet, 'agg');
    const hasMore = deposits.length > start + limit;
    return {
      userId: wallet.userId,
      source: 'agg',
      deposits: deposits.slice(start, start + limit).map(aggDeposit),
      hasMore,
      nextCursor: hasMore ? String(start + limit) : null,
    };
  });

  app.get('/api/users/:userId/deposit-addresses', (request) => {
    const { userId, wallets } = callerOf(request);
    // Solana is listed apart: its address comes from another wallet, and its tokens carry theirs
    // as `mint`.
    const evm = CHAINS.filter((chain) => chain.key !== 'solana');
    return {
      userId,
      evm: {
        address: wallets.evm,
        chains: evm.map(({ key, chainId, tokens }) => ({
          chain: key === 'bsc' ? 'bnb' : key,
          chainId,
          assets: tokens,
        })),
      },
      solana: {
        address: wallets.solana,
        assets: CHAINS.filter((chain) => chain.key === 'solana').flatMap(({ tokens }) =>
          tokens.map(({ address, ...token }) => ({ ...token, mint: address })),
        ),
      },
      polymarketDepositWallet: null,
    };
  });

  app.get<Paged>('/api/users/:userId/deposits', (request) => {
    const wallet = callerWallet(sandbox, request);
    const limit = limitOf(request.query.limit, 20, 200);
    const deposits = depositsOf(wallet, 'legacy').slice(0, limit);
    return { userId: wallet.userId, deposits: deposits.map(legacyDeposit) };
  });
}

/**
 * Operations are appended as they happen, so reversing puts the newest first. `filter` has made a
 * new array by then, which keeps the wallet's own order as it is.
 */
const depositsOf = (wallet: Wallet, source: Deposit['source']) =>
  operationsOf(wallet, 'deposit')
    .filter((one) => one.source === source)
    .reverse();

/** Money seen on its way in; it counts once it is confirmed. */
export function receiveDeposit(sandbox: Sandbox, wallet: Wallet, amount: Micros): Deposit {
  const deposit: Deposit = {
    kind: 'deposit',
    ...operationBase(sandbox, wallet, ''),
    source: wallet.system === 'agg' ? 'agg' : 'legacy',
    amount,
    from: SENDER,
    txHash: newHash(),
  };
  wallet.operations.push(deposit);
  sandbox.changed();
  return deposit;
}

/**
 * Call this once for a deposit: it does not look at the earlier state, so a second 'completed'
 * would add the amount again. Any other result closes the deposit and leaves the cash alone.
 */
export function finishDeposit(
  sandbox: Sandbox,
  wallet: Wallet,
  deposit: Deposit,
  result: OperationResult,
): void {
  if (result === 'completed') wallet.cash += deposit.amount;
  Object.assign(deposit, { state: 'terminal', result, updatedAt: sandbox.now() });
}

/**
 * `amountRaw` and `decimals` belong together: 2500000 with 6 decimals reads as 2.5 USDC.
 */
const aggDeposit = (deposit: Deposit) => ({
  userId: deposit.userId,
  type: 'deposit',
  id: deposit.id,
  amountRaw: String(deposit.amount),
  tokenSymbol: 'USDC',
  decimals: 6,
  chainId: '137',
  status: deposit.result === 'completed' ? 'confirmed' : 'pending',
  source: 'external_wallet',
  fromAddress: deposit.from,
  txHash: deposit.txHash,
  createdAt: isoTime(deposit.createdAt),
  updatedAt: isoTime(deposit.updatedAt),
});

/**
 * `confirmedAt` and `expiredAt` appear with their own result; spreading `false` adds no field, so
 * an open deposit has neither.
 */
const legacyDeposit = (deposit: Deposit) => ({
  userId: deposit.userId,
  chain: 'polygon',
  txHash: deposit.txHash,
  logIndex: 0,
  amountAtomic: String(deposit.amount),
  symbol: 'USDC',
  status: isOpen(deposit) ? 'seen' : deposit.result === 'completed' ? 'confirmed' : 'expired',
  seenAt: isoTime(deposit.createdAt),
  ...(deposit.result === 'completed' && { confirmedAt: isoTime(deposit.updatedAt) }),
  ...(deposit.result === 'failed' && { expiredAt: isoTime(deposit.updatedAt) }),
  from: deposit.from,
});
