import { displayMoney } from '../money/format';

export { displayShares as formatShares } from '../markets/shares';

/** A gain or a loss, with its sign: +$12.30. */
export const money = (amount: number): string =>
  Math.abs(amount) < 0.01
    ? displayMoney(amount)
    : `${amount > 0 ? '+' : '-'}${displayMoney(Math.abs(amount))}`;

/** To the cent, as shown: what reads as zero is neither a gain nor a loss. */
export const roundedMoney = (amount: number): number => Math.round(amount * 100) / 100 || 0;

export function atomicUsd(raw: string | null | undefined): number | null {
  if (!raw || !/^\d+$/.test(raw)) return null;
  const dollars = Number(raw) / 1_000_000;
  return Number.isFinite(dollars) ? dollars : null;
}
