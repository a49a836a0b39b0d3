/*
 * Turns holder records into what the screen shows: holderRow maps one holder to a row, and
 * tradersOf condenses a whole reply into one summary. Both take names, seeds and photos from the
 * same helpers, so a person looks the same in either.
 */
import type { HolderRow } from '../markets/HolderLine';
import type { TradersSummary } from '../markets/types';
import { displayMoney } from '../money/format';
import type { MarketHolder, MarketHolders } from '../server/records/markets';

/**
 * An empty handle or name falls through to the next choice; the address 0x12345678 ends as
 * 0x1234…5678.
 */
const nameOf = ({ murn, name, address }: MarketHolder) =>
  murn?.handle || murn?.displayName || name || `${address.slice(0, 6)}…${address.slice(-4)}`;

const seedOf = ({ murn, address }: MarketHolder) => murn?.userId ?? address;
const photoOf = ({ murn, avatarUrl }: MarketHolder) => murn?.avatarUrl || avatarUrl || undefined;

function profitOf({ unrealizedPnlUsd: usd, unrealizedPnlPct: pct }: MarketHolder) {
  if (typeof usd !== 'number' || !Number.isFinite(usd)) return undefined;
  // The sign is taken from rounded cents, so -0.004 shows as a neutral $0.00 without a minus.
  const cents = Math.round(usd * 100);
  const sign = cents > 0 ? '+' : cents < 0 ? '-' : '';
  const amount = Math.abs(cents / 100).toLocaleString('en-US', {
    minimumFractionDigits: 2,
    maximumFractionDigits: 2,
  });
  const text = `${sign}$${amount}`;
  return {
    usd: text,
    pct: typeof pct === 'number' ? `${pct > 0 ? '+' : ''}${pct.toFixed(2)}%` : undefined,
    positive: cents >= 0,
    neutral: cents === 0,
    accessibilityLabel: `Unrealized P&L: ${text}`,
  };
}

export const holderRow = (holder: MarketHolder): HolderRow => ({
  name: nameOf(holder),
  avatarSeed: seedOf(holder),
  avatarUrl: photoOf(holder),
  isMurn: Boolean(holder.murn),
  valueUsd: displayMoney(holder.sharesUsd),
  pnl: profitOf(holder),
});

/** One line about who holds the market; nothing when nobody is known to. */
export function tradersOf(reply: MarketHolders | undefined): TradersSummary | undefined {
  const seen = new Set<string>();
  // Sorting comes before the filter so that an address found under two outcomes is kept with its
  // larger stake.
  const ranked = (reply?.outcomes ?? [])
    .flatMap(({ holders }) => holders)
    .sort((a, b) => (b.sharesUsd ?? 0) - (a.sharesUsd ?? 0))
    .filter(({ address }) => !seen.has(address) && seen.add(address));
  const [lead] = ranked;
  if (!lead) return undefined;
  // A total of zero or none falls back to the count of distinct addresses.
  const total = reply?.totalHolders || ranked.length;
  return {
    lead: nameOf(lead),
    others: total - 1,
    avatars: ranked.slice(0, 3).map(photoOf),
    avatarSeeds: ranked.slice(0, 3).map(seedOf),
    totalKnown: Boolean(reply?.totalHolders),
  };
}
