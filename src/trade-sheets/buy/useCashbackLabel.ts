import { useEffect, useState } from 'react';
import { isRecord } from '../../lib/record';
import { getRewards } from '../../server/endpoints/rewards';

function labelOf(reply: unknown, userId: string): string | null {
  const { capabilities } = isRecord(reply) && reply.userId === userId ? reply : {};
  const owned =
    isRecord(capabilities) &&
    capabilities.executionProvider === 'agg' &&
    capabilities.fundingAuthority === 'agg';
  const accrual = owned ? capabilities.cashbackAccrual : null;
  if (!isRecord(accrual) || accrual.source !== 'agg_fee_observations') return 'Unavailable';
  const { status, reasonCode } = accrual;
  if (status === 'supported' && reasonCode === null) return 'Based on collected fees';
  const isOff = status === 'unavailable' && reasonCode === 'AGG_CASHBACK_ACCRUAL_UNAVAILABLE';
  return isOff ? null : 'Unavailable';
}

/** Whether the account earns cashback on fees; null where that is no matter of it. */
export function useCashbackLabel(identity: string | null, userId: string | null): string | null {
  const key = JSON.stringify([identity, userId]);
  const [known, setKnown] = useState<{ key: string; label: string | null } | null>(null);

  useEffect(() => {
    if (identity === null || userId === null) return;
    let live = true;
    const say = (label: string | null) => {
      if (live) setKnown({ key, label });
    };
    getRewards(userId).then(
      (reply) => say(labelOf(reply, userId)),
      () => say('Unavailable'),
    );
    return () => {
      live = false;
    };
  }, [identity, key, userId]);

  if (identity === null || userId === null) return 'Unavailable';
  return known?.key === key ? known.label : 'Checking…';
}
