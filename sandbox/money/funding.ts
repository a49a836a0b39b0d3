/*
 * Moves a wallet from the older money system to the managed one, first as an offer and then as an
 * operation. A preview stores an offer under a new id; confirming it in time creates a migration
 * with that same id and sets the wallet to 'verifying'. `finishMigration` then puts the wallet on
 * 'agg' or back on 'legacy'. Status and cancel calls look for a migration before they look for an
 * offer, so one id serves from preview to end.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { own } from '../../src/lib/record';
import { bodyOf, callerOf, textOf } from '../access';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { isoTime, newHash } from './amounts';
import { once } from './keys';
import {
  callerWallet,
  isOpen,
  operationBase,
  operationsOf,
  refuseWhileMoneyIsOpen,
  tradingAccount,
} from './wallet';
import type { Migration, MigrationOffer, OperationResult, Wallet } from './world';

/**
 * Two minutes. Confirming is refused from the very millisecond of `expiresAt` on.
 */
const OFFER_LIFE_MS = 120_000;

type ById = { Params: { id: string } };

/** The managed trading account, and the way into it from the older money system. */
export function fundingEndpoints(app: FastifyInstance, sandbox: Sandbox): void {
  app.get('/api/agg/account', (request) => tradingAccount(sandbox, callerWallet(sandbox, request)));

  app.post('/api/agg/funding/verify', (request) => {
    const wallet = callerWallet(sandbox, request);
    // A wallet on 'agg' or 'verifying' is just read, so the call can be repeated.
    if (wallet.system === 'legacy') {
      // An older balance stays where it is until its owner moves it.
      wallet.executionProvider = 'agg';
      // An empty wallet has nothing to migrate, and the preview refuses a balance of zero, so it
      // changes over here.
      if (wallet.cash === 0) wallet.system = 'agg';
      sandbox.changed();
    }
    return tradingAccount(sandbox, wallet);
  });

  app.post('/api/agg/funding/migration/preview', (request) => {
    const wallet = callerWallet(sandbox, request);
    if (wallet.system !== 'legacy' || wallet.cash === 0) {
      throw new Refusal(409, 'FUNDING_MIGRATION_UNAVAILABLE');
    }
    refuseWhileMoneyIsOpen(wallet);
    const previewId = randomUUID();
    const expiresAt = sandbox.now() + OFFER_LIFE_MS;
    // The amount is fixed now: confirming takes it from the offer, not from the cash of that later
    // moment. The wallet itself stays unchanged, so a preview can be abandoned.
    const offer = { userId: wallet.userId, amount: wallet.cash, expiresAt, canceled: false };
    sandbox.world.money.offers[previewId] = offer;
    sandbox.changed();
    const terms = migrationTerms(callerOf(request).wallets.evm, wallet, wallet.cash);
    return { preview: { ...terms, previewId, expiresAt: isoTime(expiresAt) } };
  });

  app.post('/api/agg/funding/migration/confirm', (request) => {
    const wallet = callerWallet(sandbox, request);
    const { previewId, idempotencyKey } = bodyOf(request);
    const id = textOf(previewId) ?? '';
    const key = textOf(idempotencyKey);
    if (!key) throw new Refusal(400, 'VALIDATION_FAILED');
    // The offer's id is part of what is compared, so the same key with another preview is a
    // conflict. The checks sit inside the callback: a true repeat gets its migration back even
    // when the offer has expired since.
    const migration = once<Migration>(sandbox, wallet, key, ['migration', id], () => {
      const offer = offerFor(sandbox, wallet, id);
      if (!offer || offer.canceled || offer.expiresAt <= sandbox.now()) {
        throw new Refusal(409, 'AGG_PREVIEW_EXPIRED');
      }
      // Several offers can be alive at once. After one is confirmed the wallet is 'verifying', and
      // confirming another stops here.
      if (wallet.system !== 'legacy') throw new Refusal(409, 'AGG_OPERATION_PENDING');
      refuseWhileMoneyIsOpen(wallet);
      // Changed after the checks, so that a refused request leaves the wallet as it was.
      wallet.system = 'verifying';
      const base = operationBase(sandbox, wallet, key);
      return { kind: 'migration', ...base, id, amount: offer.amount, txHash: null };
    });
    return { migration: migrationStatus(callerOf(request).wallets.evm, wallet, migration) };
  });

  app.get('/api/agg/funding/migration', (request) => {
    const wallet = callerWallet(sandbox, request);
    const latest = operationsOf(wallet, 'migration').at(-1);
    const source = callerOf(request).wallets.evm;
    return { migration: latest ? migrationStatus(source, wallet, latest) : null };
  });

  // Handles both the status and the check route and gives cancel its answer. An unknown id yields
  // a null migration, not an error.
  const named = (request: FastifyRequest<ById>) => {
    const wallet = callerWallet(sandbox, request);
    const { id } = request.params;
    const source = callerOf(request).wallets.evm;
    const known = operationsOf(wallet, 'migration').find((one) => one.id === id);
    if (known) return { migration: migrationStatus(source, wallet, known) };
    const offer = offerFor(sandbox, wallet, id);
    return { migration: offer && offerStatus(source, wallet, id, offer) };
  };
  app.get<ById>('/api/agg/funding/migration/:id', named);
  app.post<ById>('/api/agg/funding/migration/:id/check', named);

  app.post<ById>('/api/agg/funding/migration/:id/cancel', (request) => {
    const wallet = callerWallet(sandbox, request);
    const { id } = request.params;
    const migration = operationsOf(wallet, 'migration').find((one) => one.id === id);
    const offer = offerFor(sandbox, wallet, id);
    // A migration can be called off while it is 'created'. In a later state it passes through all
    // three branches untouched, and the answer tells how it stands. A canceled offer stays in the
    // table, so that it can still be shown and confirming it is refused.
    if (migration?.state === 'created') finishMigration(sandbox, wallet, migration, 'canceled');
    else if (!migration && offer) offer.canceled = true;
    else if (!migration) throw new Refusal(404, 'AGG_NOT_FOUND');
    sandbox.changed();
    return named(request);
  });
}

/**
 * Another user's offer looks the same as one that does not exist.
 */
function offerFor(sandbox: Sandbox, wallet: Wallet, id: string): MigrationOffer | null {
  const offer = own(sandbox.world.money.offers, id);
  return offer?.userId === wallet.userId ? offer : null;
}

/**
 * Ends the 'verifying' state whatever the result: 'completed' leads to 'agg', anything else back
 * to 'legacy'. The cash is not touched, since the same wallet record serves both systems. The hash
 * stays null unless the move completed.
 */
export function finishMigration(
  sandbox: Sandbox,
  wallet: Wallet,
  migration: Migration,
  result: OperationResult,
): void {
  const done = result === 'completed';
  wallet.system = done ? 'agg' : 'legacy';
  if (done) {
    wallet.executionProvider = 'agg';
    migration.txHash = newHash();
  }
  Object.assign(migration, { state: 'terminal', result, updatedAt: sandbox.now() });
}

/**
 * Both amounts come from one value, so a migration costs nothing. Callers pass the amount of the
 * offer or migration, as the wallet's cash may have changed since.
 */
const migrationTerms = (sourceWallet: string, wallet: Wallet, amount: number) => ({
  chainId: 137,
  sourceWallet,
  destinationWallet: wallet.tradingAddress,
  sourceToken: 'mUSD',
  destinationToken: 'USDC.e',
  amountAtomic: String(amount),
  receiveAmountAtomic: String(amount),
});

/**
 * `authority` follows from this migration and not from `wallet.system`: one that failed goes on
 * reading 'legacy' even after a later one has succeeded.
 */
const migrationStatus = (sourceWallet: string, wallet: Wallet, migration: Migration) => ({
  ...migrationTerms(sourceWallet, wallet, migration.amount),
  migrationId: migration.id,
  state: migrationState(migration),
  authority: isOpen(migration) ? 'verifying' : migration.result === 'completed' ? 'agg' : 'legacy',
  txHash: migration.txHash,
  reason: migration.reasonCode,
  canCancel: migration.state === 'created',
});

/** An offer that nobody has confirmed, as far as the server knows. */
const offerStatus = (sourceWallet: string, wallet: Wallet, id: string, offer: MigrationOffer) => ({
  ...migrationTerms(sourceWallet, wallet, offer.amount),
  migrationId: id,
  state: offer.canceled ? 'cancelled' : 'preview',
  authority: wallet.system,
  txHash: null,
  reason: null,
  canCancel: !offer.canceled,
});

/**
 * Past the three open states the result alone decides, and whatever is neither completed nor
 * canceled reads 'failed'. The answer spells 'cancelled' with two l's, the stored result with one.
 */
function migrationState({ state, result }: Migration): string {
  if (state === 'created') return 'prepared';
  if (state === 'pending') return 'submitted';
  if (state === 'uncertain') return 'uncertain';
  return result === 'completed' ? 'completed' : result === 'canceled' ? 'cancelled' : 'failed';
}
