export { displayShares as formatShares } from '../markets/shares';
export { signedMoney as money } from '../money/format';

/** To the cent, as shown: what reads as zero is neither a gain nor a loss. */
export const roundedMoney = (amount: number): number => Math.round(amount * 100) / 100 || 0;

export function atomicUsd(raw: unknown): number | null {
  if (typeof raw !== 'string' || !/^\d+$/.test(raw)) return null;
  const dollars = Number(raw) / 1_000_000;
  return Number.isFinite(dollars) ? dollars : null;
}
