import { isFigure } from '../lib/shape';
import { isAtomicAmount } from './atomic';
import { floorCents } from './tradeAmounts';

export const REWARD_CASH_OUT_MIN_ATOMIC = 10_000n;

const MISSING = '—';
const ATOMIC_PER_CENT = 10_000;
const ATOMIC_PER_DOLLAR = 1_000_000;
const DECIMALS = 6;

/** One locale for every figure of money: a comma must never be a point elsewhere on the screen. */
const LOCALE = 'en-US';
const formats = new Map<string, Intl.NumberFormat>();

/** The platform's formatter rounds the decimal text, so that 1.005 gives 1.01 and not 1.00. */
function written(amount: number, decimals: number, useGrouping: boolean, least = decimals): string {
  const key = `${least}${decimals}${useGrouping}`;
  let format = formats.get(key);
  if (!format) {
    format = new Intl.NumberFormat(LOCALE, {
      minimumFractionDigits: least,
      maximumFractionDigits: decimals,
      useGrouping,
    });
    formats.set(key, format);
  }
  return format.format(amount);
}

/** 1234.5 as 1,234.50. */
export const groupedAmount = (amount: number, decimals = 2): string =>
  written(amount, decimals, true);

/** 1234.5 as 1,234.5: a count or a level, with no more decimals than it has. */
export const groupedNumber = (value: number, most = 3): string => written(value, most, true, 0);

/** 1234.5 as $1,234.50. Amounts of the user's own money are written by `displayMoney`. */
export const displayPrice = (dollars: number, decimals = 2): string =>
  `${dollars < 0 ? '-' : ''}$${groupedAmount(Math.abs(dollars), decimals)}`;

/** With its sign, which nothing has that reads as zero. */
export function displayChange(dollars: number, decimals = 2): string {
  const size = groupedAmount(Math.abs(dollars), decimals);
  const sign = /[1-9]/.test(size) ? (dollars > 0 ? '+' : '-') : '';
  return `${sign}$${size}`;
}

/** Dollars where room is short: $950, $12k, $1.1M. */
export function fmtUsd(dollars: number | null | undefined): string {
  if (typeof dollars !== 'number' || !Number.isFinite(dollars)) return MISSING;
  if (dollars >= 1_000_000) return `$${Math.round(dollars / 100_000) / 10}M`;
  if (dollars >= 1000) return `$${Math.round(dollars / 1000)}k`;
  return `$${Math.round(dollars)}`;
}

export function displayMoney(amount: number | null | undefined): string {
  if (typeof amount !== 'number' || !Number.isFinite(amount)) return MISSING;
  if (amount === 0) return '$0.00';
  if (Math.abs(amount) < 0.01) return amount > 0 ? '<$0.01' : '>-$0.01';
  return `${amount < 0 ? '-' : ''}$${written(Math.abs(amount), 2, false)}`;
}

/** A gain or a loss of the user's own money, with its sign: +$12.30. */
export const signedMoney = (amount: number): string =>
  amount >= 0.01 ? `+${displayMoney(amount)}` : displayMoney(amount);

/** Rounded down: nobody can spend a cent that is only nearly there. */
export const spendableMoney = (amount: number | null | undefined): string =>
  displayMoney(typeof amount === 'number' ? floorCents(amount) : amount);

/** The same with its thousands parted, as a balance is written. */
export const spendablePrice = (dollars: number | null): string =>
  dollars === null ? MISSING : displayPrice(floorCents(dollars));

/** Where fee and total are shown in cents too, the principal is what makes the three add up. */
export function displayReceiptPrincipal(
  principal: number | null | undefined,
  fee: number | null | undefined,
  total: number | null | undefined,
  side: 'buy' | 'sell' = 'buy',
): string {
  const plain = displayMoney(principal);
  const isSale = side === 'sell';
  const amounts = [principal, fee, total].map((amount) =>
    isFigure(amount) && amount >= 0 ? Math.round(amount * ATOMIC_PER_DOLLAR) : Number.NaN,
  );
  const [principalUnits = Number.NaN, feeUnits = Number.NaN, totalUnits = Number.NaN] = amounts;
  const agrees = principalUnits + (isSale ? -feeUnits : feeUnits) === totalUnits;
  if (!agrees || feeUnits < ATOMIC_PER_CENT || totalUnits < ATOMIC_PER_CENT) return plain;
  const cents = toCents(totalUnits) + (isSale ? toCents(feeUnits) : -toCents(feeUnits));
  return cents > 0 ? displayMoney(cents / 100) : plain;
}

function toCents(units: number): number {
  return Math.floor((units + ATOMIC_PER_CENT / 2) / ATOMIC_PER_CENT);
}

const isAtomicText = (value: unknown): value is string =>
  typeof value === 'string' && /^(?:0|[1-9]\d*)$/.test(value);

/** Whole numbers of any size, which the platform's formatter can't be trusted with everywhere. */
const groupedDigits = (whole: bigint): string => String(whole).replace(/\B(?=(\d{3})+$)/g, ',');

/** An amount in its own unit, with the decimals that it has: 1,234.5 or 1.00. */
export function atomicLabel(atomic: unknown): string {
  if (!isAtomicAmount(atomic)) return MISSING;
  const digits = atomic.padStart(DECIMALS + 1, '0');
  const fraction = digits.slice(-DECIMALS).replace(/0+$/, '') || '00';
  return `${groupedDigits(BigInt(digits.slice(0, -DECIMALS)))}.${fraction}`;
}

export function payoutLabel(atomic: unknown): string {
  if (!isAtomicAmount(atomic) || !Number.isSafeInteger(Number(atomic))) return 'Amount pending';
  const dollars = Number(atomic) / ATOMIC_PER_DOLLAR;
  return dollars > 0 && dollars < 0.01 ? 'Less than $0.01' : displayPrice(dollars);
}

export function displayRewardCents(atomic: unknown): string {
  if (!isAtomicText(atomic)) return MISSING;
  const cents = BigInt(atomic) / BigInt(ATOMIC_PER_CENT);
  return `$${groupedDigits(cents / 100n)}.${String(cents % 100n).padStart(2, '0')}`;
}

export function rewardCashable(atomic: unknown): boolean {
  return isAtomicText(atomic) && BigInt(atomic) >= REWARD_CASH_OUT_MIN_ATOMIC;
}

export function displaySharePrice(
  price: number | null | undefined,
  mode: 'average' | 'exact' = 'average',
): string {
  if (typeof price !== 'number' || !Number.isFinite(price) || price <= 0) return MISSING;
  let units = Math.round(price * ATOMIC_PER_DOLLAR);
  if (units <= 0) return MISSING;
  if (units === ATOMIC_PER_DOLLAR && price !== 1) units += price < 1 ? -1 : 1;

  const rounded = (decimals: number) => {
    const step = 10 ** (DECIMALS - decimals);
    return Math.floor((units + step / 2) / step) * step;
  };
  // A price that isn't exactly $1 must never read $1.00, nor a small one $0.00.
  const misleads = (shown: number) =>
    shown === 0 || (shown === ATOMIC_PER_DOLLAR && units !== ATOMIC_PER_DOLLAR);
  let decimals = mode === 'exact' ? DECIMALS : 2;
  while (decimals < DECIMALS && misleads(rounded(decimals))) decimals++;

  const shown = rounded(decimals);
  const fraction = String(shown % ATOMIC_PER_DOLLAR).padStart(DECIMALS, '0');
  return `$${Math.floor(shown / ATOMIC_PER_DOLLAR)}.${fraction.slice(0, 2)}${fraction.slice(2).replace(/0+$/, '')}`;
}
