/*
 * Works out a user's rewards from a statement that is rebuilt on each request; no balance is
 * stored. Cashback on orders and the credited guild bonus enter it as positive amounts and payouts
 * as negative ones, so its plain sum is what can still be cashed out. The endpoint reports that
 * sum beside the gross earnings and a limited number of entries.
 */
import type { FastifyInstance } from 'fastify';
import { own } from '../../src/lib/record';
import { callerOf, limitOf } from '../access';
import { isoTime } from '../money/amounts';
import { cashbackOf, feesKnown } from '../money/orderRecord';
import { rankOf } from '../money/rank';
import { operationsOf, walletFor } from '../money/wallet';
import type { Micros } from '../money/world';
import type { Sandbox } from '../sandbox';
import { BONUS } from './bonus';
import type { RewardAccount } from './world';

type Entry = { key: string; refId: string; refType: string; amount: Micros; atMs: number };

export function rewardEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get<{ Querystring: { limit?: string } }>('/api/users/:userId/rewards', (request) => {
    const { userId } = callerOf(request);
    const wallet = walletFor(sandbox, userId);
    const { system, executionProvider } = wallet;
    const rank = rankOf(wallet);
    const accrues = rank.tierVerified;
    const statement = statementOf(sandbox, userId);
    // Both totals run over the whole statement, not just the entries that the limit lets through.
    // With 12 earned and 5 paid out, earned stays 12 and available is 7.
    return {
      userId,
      ...rank,
      earnedAtomic: String(sumOf(statement.filter(({ amount }) => amount > 0))),
      availableAtomic: String(rewardsLeft(sandbox, userId)),
      statement: statement.slice(0, limitOf(request.query.limit, 50, 200)).map((entry) => ({
        userId,
        idempotencyKey: entry.key,
        refId: entry.refId,
        refType: entry.refType,
        amountAtomic: String(entry.amount),
        at: isoTime(entry.atMs),
      })),
      capabilities: {
        rankCoverage: accrues ? 'full' : 'legacy_only',
        executionProvider,
        fundingAuthority: system,
        cashbackAccrual: {
          source: 'agg_fee_observations',
          status: accrues ? 'supported' : 'unavailable',
          reasonCode: accrues ? null : 'AGG_CASHBACK_ACCRUAL_UNAVAILABLE',
        },
      },
    };
  });
}

/**
 * Stores the empty account on first use, so that a payout added to the returned object stays in
 * the world. Even reading a statement can therefore create the record.
 */
export function rewardAccount(sandbox: Sandbox, userId: string): RewardAccount {
  const { rewards } = sandbox.world.social;
  const known = own(rewards, userId);
  if (known) return known;
  const account: RewardAccount = { offers: [], payouts: [] };
  rewards[userId] = account;
  return account;
}

/** What can be cashed out: everything earned, less what was paid or is on its way. */
export const rewardsLeft = (sandbox: Sandbox, userId: string): Micros =>
  sumOf(statementOf(sandbox, userId));

const sumOf = (entries: Entry[]): Micros => entries.reduce((sum, { amount }) => sum + amount, 0);

function statementOf(sandbox: Sandbox, userId: string): Entry[] {
  const cashback = operationsOf(walletFor(sandbox, userId), 'order').flatMap((order) => {
    // Cashback counts as 0 until the order's fees are known, and orders at 0 get no entry at all.
    const amount = feesKnown(order, sandbox.now()) ? cashbackOf(order) : 0;
    const entry = { refId: order.id, refType: 'reward', amount, atMs: order.updatedAt };
    return amount > 0 ? [{ key: `earned-fee:${order.id}`, ...entry }] : [];
  });
  // Null covers both a user without a spot and a spot that is not credited yet; neither adds the
  // bonus.
  const creditedAtMs = own(sandbox.world.social.bonusSpots, userId)?.creditedAtMs ?? null;
  const bonus = {
    key: 'reward:guild-bonus',
    refId: 'guild-bonus',
    refType: 'reward',
    amount: BONUS,
  };
  // A payout lowers the balance from the moment it is recorded, so money on its way cannot be
  // offered twice. Once its stage is not_sent it drops out here, and the amount is available
  // again.
  const payouts = rewardAccount(sandbox, userId)
    .payouts.filter(({ stage }) => stage !== 'not_sent')
    .map(({ id, amount, createdAtMs }) => ({
      key: `reward-payout:${id}`,
      refId: id,
      refType: 'reward_payout',
      amount: -amount,
      atMs: createdAtMs,
    }));
  // Newest first, so that cutting the list to the limit keeps the latest entries.
  return [
    ...cashback,
    ...payouts,
    ...(creditedAtMs === null ? [] : [{ ...bonus, atMs: creditedAtMs }]),
  ].sort((a, b) => b.atMs - a.atMs);
}
