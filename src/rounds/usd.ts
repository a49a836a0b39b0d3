import { displayPrice } from '../money/format';

/** A coin's price, or a dash while it isn't known. */
export const usd = (value: number | null | undefined, digits = 2): string =>
  typeof value === 'number' ? displayPrice(value, digits) : '—';
