import { isAbort } from '../lib/abort';
import { migrationTerminal, sameMigrationTerms, validateMigrationStatus } from '../money/migration';
import { getFundingMigration } from '../server/endpoints/funding';
import { readRetryDelay } from '../server/readRetry';
import { lookout } from './lookout';
import {
  clearPendingMigration,
  type PendingMigration,
  readPendingMigration,
} from './pendingMigration';
import { type MoneyEnd, moneySettled } from './tradingAccount';

type Setup = {
  getFundingMigration: typeof getFundingMigration;
  readPendingMigration: typeof readPendingMigration;
  clearPendingMigration: typeof clearPendingMigration;
  moneySettled: (end: MoneyEnd) => void;
  follow: typeof lookout.follow;
};

export const migrationEnd = (migrationId: string): MoneyEnd => `conversion:${migrationId}`;

export function createOpenMigrations(setup: Setup) {
  /** Whoever leaves the screen still hears of the end; `saved` is the request that began it here. */
  function followMigration(migrationId: string, saved: PendingMigration | null): void {
    const end = migrationEnd(migrationId);
    setup.follow(end, async (live) => {
      const { migration } = await setup.getFundingMigration(migrationId).catch((error) => {
        if (!saved || isAbort(error) || readRetryDelay(error, 1) !== null) throw error;
        // A refusal tells nothing of a conversion that was confirmed here.
        return { migration: null };
      });
      // Null for a confirmation that is still on its way.
      if (migration === null || !live()) return false;
      const status = validateMigrationStatus(migration);
      const isOurs = saved === null || sameMigrationTerms(status, saved.preview);
      if (!isOurs || !migrationTerminal(status)) return false;
      if (saved) {
        const { owner, idempotencyKey } = saved;
        await setup.clearPendingMigration(owner, idempotencyKey).catch(() => undefined);
      }
      setup.moneySettled(end);
      return true;
    });
  }

  return {
    followMigration,
    /** The conversion that was on its way when the app was closed. */
    async followSavedMigration(owner: string): Promise<void> {
      const saved = await setup.readPendingMigration(owner).catch(() => null);
      if (saved) followMigration(saved.preview.previewId, saved);
    },
  };
}

export const { followMigration, followSavedMigration } = createOpenMigrations({
  getFundingMigration,
  readPendingMigration,
  clearPendingMigration,
  moneySettled,
  follow: lookout.follow,
});
