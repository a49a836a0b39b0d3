/*
 * Picks the newer of two earlier cash readings, the latest trading account snapshot and the stored
 * balance, and returns it with its time and a label. Both must pass the same `counts` test before
 * their times are compared; null means that neither did, or that the newest has no amount.
 */
import { isStaleCash, spendableBalance } from '../money/evidence';
import { serverNow } from '../server/serverClock';
import { lastKnownBalance, lastKnownLabel } from '../wallet/lastKnownBalance';
import { latestTradingAccount, tradingCashMovedAt } from '../wallet/tradingAccount';

export type EarlierBalance = { availableUsd: number; asOf: number; label: string };

/** What other reads of the person's account last found, as long as their money hasn't moved since. */
export function earlierBalance(
  identity: string | null,
  userId: string | null,
): EarlierBalance | null {
  if (identity === null) return null;
  const movedAt = tradingCashMovedAt(identity);
  const snapshot = latestTradingAccount(identity);
  const stored = lastKnownBalance(identity);
  // A reading from the very moment of the move is refused: with `movedAt` 100, 100 fails and 101
  // passes. A null `userId` skips the owner check.
  const counts = (owner: string, at: number) =>
    (movedAt === null || at > movedAt) && (userId === null || owner === userId);
  const readings = [
    snapshot && !isStaleCash(snapshot.account) && counts(snapshot.userId, snapshot.at)
      ? { availableUsd: spendableBalance(snapshot.account, snapshot.at), asOf: snapshot.at }
      : null,
    stored?.source === 'agg' && counts(stored.murnUserId, stored.asOf)
      ? { availableUsd: stored.availableUsd, asOf: stored.asOf }
      : null,
  ].filter((reading) => reading !== null);
  // On equal times the first entry, the snapshot, stays.
  const newest = readings.reduce<(typeof readings)[number] | null>(
    (best, reading) => (best && best.asOf >= reading.asOf ? best : reading),
    null,
  );
  if (!newest || newest.availableUsd === null) return null;
  const { availableUsd, asOf } = newest;
  return { availableUsd, asOf, label: lastKnownLabel(asOf, serverNow()) };
}
