import type { AggQuote } from '../money/quote';
import { sellPositionAmount, tradeAmountAtomic } from '../money/tradeAmounts';

const UNIT = 1_000_000n;
/** A hundredth of a share. */
const HUNDREDTH = 10_000n;
export const MAX_SELL_SHARES = 100_000n * UNIT;

const smaller = (a: bigint, b: bigint) => (a < b ? a : b);

/** Millionths of a share, exactly; null for what is no positive amount. */
export function shareAtomic(shares: unknown): bigint | null {
  const atomic = tradeAmountAtomic(sellPositionAmount(shares) ?? '');
  return atomic === null ? null : BigInt(atomic);
}

/** The steps in which a venue takes shares. */
export const shareStep = (venue: string): bigint => (venue === 'polymarket' ? HUNDREDTH : 1n);

const floorToStep = (atomic: bigint, venue: string): bigint => atomic - (atomic % shareStep(venue));

export function plainShares(atomic: bigint): string {
  const fraction = String(atomic % UNIT)
    .padStart(6, '0')
    .replace(/0+$/, '');
  return `${atomic / UNIT}${fraction && `.${fraction}`}`;
}

/** As the venue writes it; null when no whole step is left. */
export function venueShares(atomic: bigint, venue: string): string | null {
  const shares = floorToStep(atomic, venue);
  if (shares <= 0n) return null;
  if (venue !== 'polymarket') return plainShares(shares);
  return `${shares / UNIT}.${String((shares % UNIT) / HUNDREDTH).padStart(2, '0')}`;
}

export function executableSellShares(held: unknown, venue: string): string | null {
  return percentSellShares(held, venue, 100);
}

export function percentSellShares(held: unknown, venue: string, percent: number): string | null {
  const atomic = shareAtomic(held);
  if (atomic === null) return null;
  return venueShares(smaller((atomic * BigInt(percent)) / 100n, MAX_SELL_SHARES), venue);
}

/** What stays behind when everything is sold. */
export function sellDustShares(held: unknown, venue: string): string | null {
  const atomic = shareAtomic(held);
  if (atomic === null) return null;
  return plainShares(atomic - (shareAtomic(executableSellShares(held, venue)) ?? 0n));
}

/** How many shares the market can take, learned from quotes that fill less than was asked. */
export function pricedShareCap(
  cap: string | null,
  preview: Pick<AggQuote, 'amountAtomic' | 'quote'> | null,
): string | null {
  const amountAtomic = preview?.amountAtomic ?? '';
  const estimate = shareAtomic(preview?.quote?.estimatedShares);
  if (estimate === null || !/^\d+$/.test(amountAtomic)) return cap;
  if (estimate < BigInt(amountAtomic)) return plainShares(estimate);
  const known = shareAtomic(cap);
  return known !== null && estimate > known ? null : cap;
}

export function maxSellRemainder(
  held: unknown,
  venue: string,
  cap?: string | null,
): { sold: string; remainder: string; short: boolean } | null {
  const atomic = shareAtomic(held);
  const capAtomic = shareAtomic(cap);
  if (atomic === null || (cap != null && capAtomic === null)) return null;
  const executable = shareAtomic(executableSellShares(held, venue)) ?? 0n;
  const sold = capAtomic === null ? executable : smaller(executable, floorToStep(capAtomic, venue));
  const remainder = atomic - sold;
  return {
    sold: plainShares(sold),
    remainder: plainShares(remainder),
    short: sold < executable && remainder >= HUNDREDTH,
  };
}
