/*
 * Reads cashback credits and reward cash-outs as two independent sources and joins them into one
 * history. Each source checks the owner and shape of its reply before making items, so a bad reply
 * fails that source and leaves the other standing. The joined items then go through the shared
 * sorting and trimming. The cash-out side also reconciles a separately reported active claim with
 * the listed ones.
 */
import { fieldsOf, isRecord, type UnknownRecord } from '../../lib/record';
import { isShortText, recordOf, unique, valid } from '../../money/history/checks';
import { cashback, payout } from '../../money/history/rewards';
import { getRewardPayoutHistory, getRewards } from '../../server/endpoints/rewards';
import {
  finish,
  listOf,
  MOST_AGG_RECORDS,
  MOST_ITEMS,
  type Options,
  ownReply,
  readSources,
  type Source,
  type WalletHistoryResult,
} from './sources';

export async function readCashbacks(
  userId: string,
  options: Options,
): Promise<WalletHistoryResult> {
  const { items, note } = await readSources(
    [
      {
        label: 'Earned cashback history',
        async read() {
          const reply = await getRewards(userId, { limit: MOST_ITEMS, ...options });
          const statement = listOf(ownReply(reply, userId).statement, MOST_ITEMS);
          // Entries for which `cashback` gives null or undefined are skipped, as the statement can
          // hold other rewards.
          const credits = statement.flatMap((entry) => cashback(entry, userId) ?? []);
          unique(credits);
          // Measured on the statement and not on the credits: 200 entries with 3 cashbacks among
          // them still means that older cashbacks may lie beyond the limit.
          const full = statement.length === MOST_ITEMS;
          return {
            items: credits,
            note: full
              ? `Cashback credits are drawn from your ${MOST_ITEMS} most recent reward records.`
              : '',
          };
        },
      },
      {
        label: 'Reward cash-out history',
        read: async () =>
          payoutSource(
            await getRewardPayoutHistory(userId, { limit: MOST_AGG_RECORDS, ...options }),
            userId,
          ),
      },
    ],
    options,
  );
  // Put first and always present, so a cashback result has a notice even when it has no items.
  const about = 'Earned cashback and reward cash-outs. Cash-outs may include other rewards.';
  return finish(items, [about, note], options);
}

/**
 * Reduces a claim to one comparable string. JSON writes undefined in an array as null, so a field
 * that is absent on one side and null on the other counts as equal.
 */
const agreeing = (claim: UnknownRecord) => {
  const version = fieldsOf(claim.publicVersion);
  const { status, amountAtomic, recipient, signature } = claim;
  const { lifecycleRevision, dispatchPhase } = version;
  return JSON.stringify([
    status,
    amountAtomic,
    recipient,
    signature,
    lifecycleRevision,
    dispatchPhase,
  ]);
};

function payoutSource(value: unknown, userId: string): Source {
  const reply = ownReply(value, userId);
  const claims = listOf(reply.claims, MOST_AGG_RECORDS);
  valid(reply.version === 1);
  valid(reply.nextCursor === null || isShortText(reply.nextCursor));
  const items = claims.map((claim) => payout(claim, userId));
  unique(items);
  // The active claim must be pending. If it is listed too, both copies must agree and the listed
  // one is kept; if not, it is added, so 100 listed claims can give 101 items.
  if (reply.activeClaim !== null) {
    const active = recordOf(reply.activeClaim);
    const item = payout(active, userId);
    valid(item.pending);
    const listed = claims.find((claim) => isRecord(claim) && claim.claimId === active.claimId);
    if (isRecord(listed)) valid(agreeing(listed) === agreeing(active));
    else items.push(item);
  }
  // Shown only when a next cursor says that there are more claims than this page holds.
  const note = 'Showing the 100 most recent reward cash-outs, plus any active cash-out.';
  return { items, note: reply.nextCursor === null ? '' : note };
}
