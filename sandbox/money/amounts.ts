import { randomBytes } from 'node:crypto';
import { Refusal } from '../refusal';
import type { Micros } from './world';

export const usd = (amount: Micros): number => amount / 1_000_000;

export const micros = (amount: number): Micros => Math.round(amount * 1_000_000);

/** The hundredths of a share that every venue trades in, so that all that was bought can be sold. */
const STEP: Micros = 10_000;

export const wholeSteps = (shares: number): Micros => Math.floor(shares / STEP) * STEP;

export const nearestStep = (shares: number): Micros => Math.round(shares / STEP) * STEP;

export const twoDecimals = (value: number): number => Math.round(value * 100) / 100;

/** A whole number of millionths above zero, as the app writes it. */
export function amountOf(value: unknown): Micros {
  const amount = typeof value === 'string' && /^[1-9]\d{0,14}$/.test(value) ? Number(value) : 0;
  if (amount === 0) throw new Refusal(400, 'VALIDATION_FAILED');
  return amount;
}

export const isoTime = (at: number): string => new Date(at).toISOString();

export const newHash = (): string => `0x${randomBytes(32).toString('hex')}`;
