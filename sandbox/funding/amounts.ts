import { Refusal } from '../refusal';

/** Dollars as people write them, between the limits of a checkout. */
export function centsOf(value: unknown, leastUsd: number, mostUsd: number): number {
  const text = typeof value === 'string' && /^\d{1,9}(\.\d{1,2})?$/.test(value) ? value : '';
  const cents = Math.round(Number(text || 'x') * 100);
  if (!(cents >= leastUsd * 100 && cents <= mostUsd * 100)) {
    throw new Refusal(400, 'VALIDATION_FAILED');
  }
  return cents;
}

export const dollars = (cents: number): string => (cents / 100).toFixed(2);
