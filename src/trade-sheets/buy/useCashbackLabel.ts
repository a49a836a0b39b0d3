/*
 * Turns an account's rewards reply into a short label on cashback. `labelOf` judges the reply, and
 * the hook adds what to say while there is none or the read has failed.
 */
import { isRecord } from '../../lib/record';
import { getRewards } from '../../server/endpoints/rewards';
import { createReading } from '../../ui/reading';
import { useReading } from '../../ui/useReading';

function labelOf(reply: unknown, userId: string): string | null {
  // A reply for another user is treated as an empty one and ends as 'Unavailable'.
  const { capabilities } = isRecord(reply) && reply.userId === userId ? reply : {};
  const owned =
    isRecord(capabilities) &&
    capabilities.executionProvider === 'agg' &&
    capabilities.fundingAuthority === 'agg';
  const accrual = owned ? capabilities.cashbackAccrual : null;
  if (!isRecord(accrual) || accrual.source !== 'agg_fee_observations') return 'Unavailable';
  const { status, reasonCode } = accrual;
  if (status === 'supported' && reasonCode === null) return 'Based on collected fees';
  // Only this pair of status and reason gives null; every other unsupported answer is told as
  // 'Unavailable'.
  const isOff = status === 'unavailable' && reasonCode === 'AGG_CASHBACK_ACCRUAL_UNAVAILABLE';
  return isOff ? null : 'Unavailable';
}

const cashbackLabel = createReading('cashback', async (userId: string, signal) =>
  labelOf(await getRewards(userId, { signal }), userId),
);

/** Whether the account earns cashback on fees; null where that is no matter of it. */
export function useCashbackLabel(identity: string | null, userId: string | null): string | null {
  const { value, error } = useReading(cashbackLabel, userId);
  if (identity === null || userId === null) return 'Unavailable';
  // Null is an answer too, so only undefined means that nothing has been read yet.
  if (value !== undefined) return value;
  return error === undefined ? 'Checking…' : 'Unavailable';
}
