/*
 * Turns a wallet's orders into a rank. The fill subtotals, buys and sells alike, add up to a
 * dollar volume, which picks a tier; the way covered towards the next tier picks a level.
 */
import { twoDecimals, usd } from './amounts';
import { operationsOf } from './wallet';
import type { Order, Wallet } from './world';

const TIERS: [name: string, fromUsd: number][] = [
  ['Novice', 0],
  ['Casual', 250],
  ['Seasoned', 2500],
  ['Veteran', 10_000],
  ['Elite', 50_000],
  ['Master', 250_000],
  ['Oracle', 1_000_000],
];
const LEVELS = ['I', 'II', 'III', 'IV', 'V'];

export const tradedUsd = (orders: Order[]): number =>
  twoDecimals(
    usd(orders.flatMap(({ fills }) => fills).reduce((sum, { subtotal }) => sum + subtotal, 0)),
  );

/** The older money system counts no progress, and names the tier alone. */
export function rankOf(wallet: Wallet) {
  const volumeUsd = tradedUsd(operationsOf(wallet, 'order'));
  // Takes the last threshold reached, so TIERS must stay in rising order.
  const place = TIERS.findLastIndex(([, fromUsd]) => volumeUsd >= fromUsd);
  const [tier, fromUsd] = TIERS[place] ?? ['Novice', 0];
  const next = TIERS[place + 1];
  const done = next ? (volumeUsd - fromUsd) / (next[1] - fromUsd) : 1;
  if (wallet.system !== 'agg' || wallet.executionProvider !== 'agg') {
    return { tier, tierVerified: false };
  }
  // $1,000 is Casual: done is 750 / 2250, and 1 + floor(1.67) gives level II. In the top tier done
  // is 1, which would give 6, so the cap holds it at V.
  const level = Math.min(LEVELS.length, 1 + Math.floor(done * LEVELS.length));
  return {
    tier: `${tier} ${LEVELS[level - 1]}`,
    tierVerified: true,
    progression: {
      verified: true,
      tier,
      level,
      volumeUsd,
      tierFromUsd: fromUsd,
      nextTier: next ? { tier: next[0], fromUsd: next[1] } : null,
    },
  };
}
