/*
 * Removes double entries when the earlier and the current deposit records describe the same
 * transfer. Both sides are reduced to a key of chain, transaction hash and token, and receipts are
 * compared with observations only under an equal key. The outcome is a set of item ids to leave
 * out, so the raw records passed in must be the ones that the items were made from.
 */
import { groupBy } from '../../lib/groupBy';
import type { UnknownRecord } from '../../lib/record';
import { chainKeyOf, normalisedHash } from '../../money/history/chains';
import { aggDepositDecimals, aggDepositId, legacyDepositId } from '../../money/history/deposits';
import type { WalletHistoryItem } from '../../money/history/item';

const OVERLAP_NOTE =
  'Some current deposit receipts overlap earlier observations and could not be matched. Earlier transaction records are shown for those transfers.';

export const legacyId = ({ chain, txHash, logIndex }: UnknownRecord): string =>
  legacyDepositId(String(chain), String(txHash), logIndex);

/**
 * A chain id without a known key becomes `chain-<id>`, so its receipts still group among
 * themselves.
 */
const aggKey = ({ chainId, txHash, tokenSymbol }: UnknownRecord): string =>
  `${chainKeyOf(Number(chainId)) ?? `chain-${chainId}`}:${normalisedHash(String(txHash))}:${tokenSymbol}`;

const legacyKey = ({ chain, txHash, symbol }: UnknownRecord): string =>
  `${chain}:${normalisedHash(String(txHash))}:${symbol}`;

/**
 * Compares amounts without division, by scaling each side with the other's precision; earlier
 * amounts count as 6 decimals. For 1.5 tokens with 18 current decimals, 1500000 × 10^18 equals
 * 1500000000000000000 × 10^6. Unknown decimals or a missing sender mean no match.
 */
function isSameTransfer(agg: UnknownRecord, legacy: UnknownRecord): boolean {
  const { tokenSymbol, chainId } = agg;
  const decimals = aggDepositDecimals({ decimals: agg.decimals, tokenSymbol, chainId });
  return (
    decimals !== null &&
    typeof legacy.from === 'string' &&
    normalisedHash(legacy.from) === normalisedHash(String(agg.fromAddress)) &&
    BigInt(String(legacy.amountAtomic)) * 10n ** BigInt(decimals) ===
      BigInt(String(agg.amountRaw)) * 10n ** 6n
  );
}

/**
 * Shows a deposit once that both money systems saw while the account moved between them. The readers
 * have checked the records already.
 */
export function mergeDepositObservations(
  items: readonly WalletHistoryItem[],
  legacy: readonly UnknownRecord[],
  agg: readonly UnknownRecord[],
): { items: WalletHistoryItem[]; note: string } {
  const seenBefore = groupBy(
    legacy.filter(({ redemption }) => redemption !== true),
    legacyKey,
  );
  const dropped = new Set<string>();
  let note = '';
  for (const [key, receipts] of groupBy(agg, aggKey)) {
    const observations = seenBefore.get(key);
    if (!observations) continue;
    const [receipt] = receipts;
    const [observation] = observations;
    // Only a one-to-one pair is matched. With two receipts in one transaction there is no telling
    // which belongs to which observation.
    const single = receipts.length === 1 && observations.length === 1;
    if (single && receipt && observation && isSameTransfer(receipt, observation)) {
      // The current receipt stays and the earlier observation goes.
      dropped.add(legacyId(observation));
    } else {
      // Without a sure match the choice turns round: each receipt under this key goes and the
      // earlier observations stay, so that money isn't listed twice.
      for (const { id } of receipts) dropped.add(aggDepositId(id));
      note = OVERLAP_NOTE;
    }
  }
  return { items: items.filter(({ id }) => !dropped.has(id)), note };
}
