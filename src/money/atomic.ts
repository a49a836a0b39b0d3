/** Amounts travel as digit texts of millionths of a dollar, so that none passes through a float. */
const ATOMIC = /^(?:0|[1-9]\d{0,77})$/;

export function isAtomicAmount(value: unknown): value is string {
  return typeof value === 'string' && ATOMIC.test(value);
}

export function readAtomic(value: unknown): string {
  if (isAtomicAmount(value)) return value;
  throw new Error('Expected an amount.');
}

export function isPositiveAtomic(value: unknown): value is string {
  return isAtomicAmount(value) && value !== '0';
}

/** Digits past `decimals` are cut, never rounded up: nobody sends more than they typed. */
export function toAtomic(text: string, decimals: number): string | null {
  const match = /^(\d*)(?:\.(\d*))?$/.exec(text.trim());
  const whole = match?.[1] ?? '';
  const fraction = match?.[2] ?? '';
  if (whole + fraction === '') return null;
  const digits = whole + fraction.slice(0, decimals).padEnd(decimals, '0');
  return digits.replace(/^0+/, '') || null;
}

/** An amount in a token's own units, in millionths; finer digits are dropped. */
export function millionthsOf(raw: string, decimals: number): bigint {
  return decimals >= 6
    ? BigInt(raw) / 10n ** BigInt(decimals - 6)
    : BigInt(raw) * 10n ** BigInt(6 - decimals);
}

export function usdToAtomic(dollars: number): string {
  return BigInt(Math.round(dollars * 1_000_000)).toString();
}

/** A recorded amount in whole dollars or shares; null for one that a number can't hold exactly. */
export function recordedAtomicUsd(value: unknown): number | null {
  if (!isAtomicAmount(value) || Number(value) > Number.MAX_SAFE_INTEGER) return null;
  return Number(value) / 1_000_000;
}
