import { tradedOutcome } from '../markets/trading';
import type { Sandbox } from '../sandbox';
import { availableShares } from './wallet';
import type { Wallet } from './world';

/** Notes which positions a decided market has ended; a lost one ends with its cost as the loss. */
export function markResults(sandbox: Sandbox, wallet: Wallet): void {
  for (const position of wallet.positions) {
    if (position.result !== null || position.shares === 0) continue;
    const outcome = tradedOutcome(sandbox, position.conditionId, position.outcomeIndex);
    if (!outcome) {
      if (availableShares(wallet, position) < position.shares) continue;
      // The sandbox slept for so long that the market is gone: the purchase is undone.
      wallet.cash += position.cost;
      Object.assign(position, { shares: 0, cost: 0 });
      sandbox.changed();
      continue;
    }
    if (outcome.won === null) continue;
    position.result = outcome.won ? 'won' : 'lost';
    position.resultAt = sandbox.now();
    if (!outcome.won) {
      wallet.gains.push({ at: position.resultAt, amount: -position.cost });
      position.realized -= position.cost;
      position.cost = 0;
    }
    sandbox.changed();
  }
}
