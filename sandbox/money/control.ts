/*
 * Lets tests and tools steer the sandbox's money: hold operations open, push one to its next step,
 * bring in a deposit or change an account. It also keeps money moving by itself, on a timer and
 * before requests are handled. All of it works on the wallets that the public endpoints read, so a
 * change shows in their next answer.
 */
import type { FastifyInstance } from 'fastify';
import { isRecord } from '../../src/lib/record';
import { bodyOf, textOf } from '../access';
import { namedAccount } from '../control/endpoints';
import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { micros } from './amounts';
import { receiveDeposit } from './deposits';
import { fillOrder, PARTIAL_SHARE } from './orders';
import { finish, moveMoneyOn } from './progress';
import { isOpen, walletFor } from './wallet';
import type { OperationResult } from './world';

const SYSTEMS = ['agg', 'legacy', 'verifying'] as const;
const PROVIDERS = ['agg', 'legacy'] as const;
const RESULTS: OperationResult[] = ['completed', 'partial', 'failed'];

export function moneyControl(app: FastifyInstance, sandbox: Sandbox): void {
  sandbox.every(250, () => moveMoneyOn(sandbox));
  // Brings operations up to date before a handler reads them, so an answer doesn't depend on when
  // the timer last ran.
  app.addHook('preHandler', async () => moveMoneyOn(sandbox));

  app.post('/sandbox/operations/hold', (request) => {
    sandbox.world.money.ending = bodyOf(request).held === true ? 'when told' : 'at once';
    sandbox.changed();
    return {};
  });

  // Moves the operation of this kind that was created last, among the open ones of all wallets,
  // unless an id picks another. Finished ones are not found, so ending the same operation twice
  // gives 404.
  app.post('/sandbox/operations/advance', (request) => {
    const { kind, id, to, reasonCode, extra, share } = bodyOf(request);
    const found = Object.values(sandbox.world.money.wallets)
      .flatMap((wallet) => wallet.operations.map((operation) => ({ wallet, operation })))
      .filter(({ operation }) => operation.kind === kind && isOpen(operation))
      .filter(({ operation }) => id === undefined || operation.id === id)
      .sort((one, other) => one.operation.createdAt - other.operation.createdAt)
      .at(-1);
    if (!found) throw new Refusal(404, 'OPERATION_NOT_FOUND');
    const { wallet, operation } = found;
    operation.reasonCode = textOf(reasonCode) ?? operation.reasonCode;
    if (isRecord(extra)) operation.extra = { ...operation.extra, ...extra };
    const part = typeof share === 'number' ? share : undefined;
    const result = RESULTS.find((one) => one === to);
    if (result) finish(sandbox, wallet, operation, result, part);
    else if (to === 'filling' && operation.kind === 'order') {
      // A part is filled but the order stays open, unlike with the result 'partial', which ends
      // it.
      operation.state = 'pending';
      fillOrder(sandbox, wallet, operation, part ?? PARTIAL_SHARE);
    } else if (to === 'pending' || to === 'uncertain') operation.state = to;
    else throw new Refusal(400, 'STEP_UNKNOWN');
    sandbox.changed();
    return { id: operation.id };
  });

  app.post('/sandbox/deposits', (request) => {
    const wallet = walletFor(sandbox, namedAccount(sandbox, request).userId);
    return { id: receiveDeposit(sandbox, wallet, micros(Number(bodyOf(request).amountUsd))).id };
  });

  // Changes just the fields that are given with a usable value. A null handle removes the handle,
  // while a missing one leaves it alone.
  app.post('/sandbox/accounts/change', (request) => {
    const account = namedAccount(sandbox, request);
    const wallet = walletFor(sandbox, account.userId);
    const { change } = bodyOf(request);
    if (!isRecord(change)) throw new Refusal(400, 'CHANGE_MISSING');
    if (typeof change.restricted === 'boolean') account.restricted = change.restricted;
    if (change.handle === null || typeof change.handle === 'string') account.handle = change.handle;
    // Replaces the cash instead of adding to it: 25.5 leaves 25500000 millionths, whatever was
    // there.
    if (typeof change.cashUsd === 'number') wallet.cash = micros(change.cashUsd);
    // An unknown name keeps the present system.
    wallet.system = SYSTEMS.find((one) => one === change.moneySystem) ?? wallet.system;
    wallet.executionProvider =
      PROVIDERS.find((one) => one === change.executionProvider) ?? wallet.executionProvider;
    sandbox.changed();
    return { userId: account.userId };
  });
}
