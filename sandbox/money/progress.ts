import { Refusal } from '../refusal';
import type { Sandbox } from '../sandbox';
import { newHash } from './amounts';
import { finishClaim } from './claims';
import { finishDeposit } from './deposits';
import { hasEnded } from './ending';
import { finishMigration } from './funding';
import { finishOrder } from './orders';
import { markResults } from './results';
import { isOpen } from './wallet';
import { finishWithdrawal } from './withdrawals';
import type { MoneyOperation, OperationResult, Wallet } from './world';

const ACCEPTED_AFTER_MS = 300;
const DONE_AFTER_MS: Record<MoneyOperation['kind'], number> = {
  order: 1500,
  redemption: 4000,
  withdrawal: 6000,
  deposit: 6000,
  migration: 4000,
};

/** Lets time do its work: operations are taken up, and end by themselves unless they wait to be told. */
export function moveMoneyOn(sandbox: Sandbox): void {
  const { ending, wallets } = sandbox.world.money;
  for (const wallet of Object.values(wallets)) {
    for (const operation of wallet.operations) {
      if (!isOpen(operation) || operation.state === 'uncertain' || isResting(operation)) continue;
      const age = sandbox.now() - operation.createdAt;
      // A conversion can be cancelled until it is taken up, so one that waits to be told stays as it was made.
      const taken =
        age >= ACCEPTED_AFTER_MS && !(ending === 'when told' && operation.kind === 'migration');
      if (operation.state === 'created' && taken) {
        operation.state = 'pending';
        if (operation.kind === 'withdrawal') operation.txHash = newHash();
        sandbox.changed();
      }
      if (hasEnded(sandbox, operation.createdAt, DONE_AFTER_MS[operation.kind])) {
        finish(sandbox, wallet, operation, 'completed');
      }
    }
    markResults(sandbox, wallet);
  }
}

const isResting = (operation: MoneyOperation): boolean =>
  operation.kind === 'order' && operation.resting === true;

/** `share`: how much of an order is filled that ends in part. */
export function finish(
  sandbox: Sandbox,
  wallet: Wallet,
  operation: MoneyOperation,
  result: OperationResult,
  share?: number,
): void {
  if (!isOpen(operation)) throw new Refusal(409, 'ALREADY_FINAL');
  if (operation.kind === 'order') finishOrder(sandbox, wallet, operation, result, share);
  if (operation.kind === 'redemption') finishClaim(sandbox, wallet, operation, result);
  if (operation.kind === 'withdrawal') finishWithdrawal(sandbox, wallet, operation, result);
  if (operation.kind === 'deposit') finishDeposit(sandbox, wallet, operation, result);
  if (operation.kind === 'migration') finishMigration(sandbox, wallet, operation, result);
  sandbox.changed();
}
