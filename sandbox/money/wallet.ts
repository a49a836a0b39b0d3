/*
 * Holds the rules for wallets that the other money code builds on: finding or creating one,
 * looking up its operations, and working out what is free to spend. Reserved cash and shares are
 * not stored anywhere. They are worked out from the open operations at each reading, so an
 * operation that turns terminal gives up its claim without further bookkeeping.
 */
import { createHash, randomUUID } from 'node:crypto';
import type { FastifyRequest } from 'fastify';
import { own } from '../../src/lib/record';
import { callerOf } from '../access';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { isoTime, usd } from './amounts';
import type { Claim, Micros, MoneyOperation, Position, Wallet, Withdrawal } from './world';

/**
 * Creates the wallet at the first request for it, so even a read can change the world. The stored
 * object itself is returned, and callers change it in place.
 */
export function walletFor(sandbox: Sandbox, userId: string): Wallet {
  const { wallets } = sandbox.world.money;
  const known = own(wallets, userId);
  if (known) return known;
  const wallet: Wallet = {
    userId,
    system: 'agg',
    executionProvider: 'agg',
    tradingAddress: `0x${createHash('sha256').update(userId).digest('hex').slice(0, 40)}`,
    cash: 0,
    positions: [],
    operations: [],
    quotes: [],
    previews: [],
    keys: {},
    gains: [],
    history: [],
  };
  wallets[userId] = wallet;
  sandbox.changed();
  return wallet;
}

export const callerWallet = (sandbox: Sandbox, request: FastifyRequest): Wallet =>
  walletFor(sandbox, callerOf(request).userId);

/** The caller's wallet, refused while the account is in the older money system. */
export function tradingWallet(sandbox: Sandbox, request: FastifyRequest): Wallet {
  const wallet = callerWallet(sandbox, request);
  // Also refuses a wallet whose system is "verifying".
  if (wallet.system !== 'agg') throw new Refusal(409, 'AGG_FUNDING_NOT_ACTIVE');
  return wallet;
}

/**
 * The array is new but the records in it are the wallet's own, in the order they were added, so
 * changing one changes the wallet.
 */
export const operationsOf = <Kind extends MoneyOperation['kind']>(wallet: Wallet, kind: Kind) =>
  wallet.operations.filter(
    (one): one is Extract<MoneyOperation, { kind: Kind }> => one.kind === kind,
  );

/**
 * An "uncertain" operation counts as open and goes on holding its cash or shares.
 */
export const isOpen = (operation: MoneyOperation): boolean => operation.state !== 'terminal';

export function findOperation<Kind extends MoneyOperation['kind']>(
  wallet: Wallet,
  kind: Kind,
  id: string,
) {
  // Searches within one kind, so the id of an order is not found when a withdrawal is asked for.
  const found = operationsOf(wallet, kind).find((one) => one.id === id);
  if (!found) throw new Refusal(404, kind === 'order' ? 'AGG_ORDER_NOT_FOUND' : 'AGG_NOT_FOUND');
  return found;
}

/**
 * Open orders, deposits and migrations don't stand in the way; only a claim or a withdrawal does.
 */
export function refuseWhileMoneyIsOpen(wallet: Wallet): void {
  const open = wallet.operations.some(
    (one) => isOpen(one) && (one.kind === 'redemption' || one.kind === 'withdrawal'),
  );
  if (open) throw new Refusal(409, 'AGG_OPERATION_PENDING');
}

/** Cash that no open order or withdrawal has laid claim to. */
export const availableCash = (wallet: Wallet): Micros =>
  wallet.cash - wallet.operations.filter(isOpen).reduce((sum, one) => sum + reservedCash(one), 0);

function reservedCash(operation: MoneyOperation): Micros {
  if (operation.kind === 'withdrawal') return operation.terms?.amount ?? 0;
  if (operation.kind !== 'order' || operation.quote?.side !== 'buy') return 0;
  // A buy holds back what its fills have not used yet, fees counted: of 10,000,000 quoted, a fill
  // of 4,000,000 with a fee of 100,000 leaves 5,900,000 reserved. A sell reserves shares, not
  // cash.
  const spent = operation.fills.reduce((sum, fill) => sum + fill.subtotal + fill.fee, 0);
  return operation.quote.amount - spent;
}

/**
 * Takes off what open sells have still to deliver from this position. An order's fills stand at
 * the same index as the quote's, so the pairing has to happen before the venue filter moves the
 * places. With 80 shares held and a sell of 60 of which 20 are filled, 40 are promised and 40 are
 * free.
 */
export const availableShares = (wallet: Wallet, position: Position): Micros =>
  position.shares -
  operationsOf(wallet, 'order')
    .filter((order) => isOpen(order) && order.quote?.side === 'sell')
    .filter((order) => order.quote !== null && sameOutcome(order.quote, position))
    .flatMap(({ quote, fills }) =>
      (quote?.fills ?? []).map(({ venue, shares }, index) => ({
        venue,
        left: shares - (fills[index]?.shares ?? 0),
      })),
    )
    .filter(({ venue }) => venue === position.venue)
    .reduce((sum, { left }) => sum + left, 0);

type OutcomeKey = { conditionId: string; outcomeIndex: number };

/**
 * Leaves the venue out, so positions in one outcome on two venues count as the same here;
 * availableShares compares the venue itself.
 */
export const sameOutcome = (one: OutcomeKey, other: OutcomeKey): boolean =>
  one.conditionId === other.conditionId && one.outcomeIndex === other.outcomeIndex;

/**
 * The starting fields of a new operation. Callers spread it first and set their own state over it
 * where it should not be "created".
 */
export function operationBase(sandbox: Sandbox, wallet: Wallet, key: string) {
  const now = sandbox.now();
  return {
    id: randomUUID(),
    userId: wallet.userId,
    key,
    createdAt: now,
    updatedAt: now,
    state: 'created' as const,
    result: null,
    reasonCode: null,
  };
}

/** What the app reads alike of a claim and of a withdrawal. */
export function operationRecord(operation: Claim | Withdrawal) {
  return {
    id: operation.id,
    userId: operation.userId,
    kind: operation.kind,
    idempotencyKey: operation.key,
    state: operation.state,
    terminal: !isOpen(operation),
    ...(operation.reasonCode && { reasonCode: operation.reasonCode }),
    createdAt: isoTime(operation.createdAt),
    updatedAt: isoTime(operation.updatedAt),
  };
}

/**
 * Spread over a new operation, it makes one that is already over, and so reserves nothing.
 */
export const notSent = {
  state: 'terminal',
  result: 'not_sent',
  reasonCode: 'AGG_NOT_SENT',
} as const;

/** The managed trading account, as evidence read at this moment. */
export function tradingAccount(sandbox: Sandbox, wallet: Wallet) {
  const active = wallet.system === 'agg';
  // Tells apart two reasons for not being ready: an account wholly in the older system has yet to
  // be activated, while a mixed or verifying one still has to be reconciled.
  const isUntouched = wallet.system === 'legacy' && wallet.executionProvider === 'legacy';
  const missing = isUntouched ? 'FUNDING_ACTIVATION_REQUIRED' : 'LEGACY_INVENTORY_UNRECONCILED';
  const observedAt = isoTime(sandbox.now());
  // Outside the "agg" system both figures read 0, whatever cash the wallet holds. Inside it, $100
  // with $30 reserved reads as 100 in total and 70 available.
  const totalUsd = active ? usd(wallet.cash) : 0;
  const availableUsd = active ? usd(availableCash(wallet)) : 0;
  return {
    source: 'agg',
    userId: wallet.userId,
    authority: wallet.system,
    ready: active,
    reason: active ? null : missing,
    funds: { verified: active, verifiedAt: observedAt, totalUsd, availableUsd },
    legacyFunds: { positionedUsd: 0 },
    managedFunds: active
      ? {
          basis: 'agg_managed_v1',
          observedAt,
          cashAsOf: observedAt,
          totalUsd,
          availableUsd,
          buyableUsd: availableUsd,
          unclassifiedGroups: 0,
          issues: [],
        }
      : null,
    executionReady: active,
  };
}
