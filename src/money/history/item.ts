import { isAtomicAmount } from '../atomic';
import { isShortText, isWhole, valid } from './checks';

export type HistoryTone = 'success' | 'pending' | 'danger' | 'neutral';
export type HistoryDetail = { label: string; value: string; copyable?: true };

/** One row of the wallet history, whichever money system it comes from. */
export type WalletHistoryItem = {
  id: string;
  title: string;
  amount: string;
  at: string;
  status: string;
  tone: HistoryTone;
  pending: boolean;
  details: HistoryDetail[];
  explorerUrl?: string;
  explorerUrls?: string[];
};

export const AMOUNT_UNAVAILABLE = 'Amount unavailable';
export const MOST_DECIMALS = 77;

const SYMBOL = /^[a-z][a-z\d.]{0,31}$/i;

export const isSymbol = (value: unknown): value is string =>
  typeof value === 'string' && SYMBOL.test(value);

/** A token amount with all its digits: 1,500.00 USDC. */
export function amount(atomic: unknown, symbol: unknown, decimals: unknown = 6): string {
  valid(isAtomicAmount(atomic) && isSymbol(symbol) && isWhole(decimals, 0, MOST_DECIMALS));
  const places = Number(decimals);
  const digits = atomic.padStart(places + 1, '0');
  const whole = digits.slice(0, digits.length - places).replace(/\B(?=(\d{3})+$)/g, ',');
  const fraction = digits.slice(digits.length - places).replace(/0+$/, '');
  return `${whole}.${fraction.padEnd(2, '0')} ${symbol}`;
}

/** With its sign, and in dollars where the token is one: +$1.50, −0.50 ETH. */
export function headline(amountText: string, sign: '+' | '−'): string {
  const [, dollars] = /^(.*) USDC(?:\.e)?$/.exec(amountText) ?? [];
  return dollars === undefined ? `${sign}${amountText}` : `${sign}$${dollars}`;
}

/** Details with nothing to say are left out. */
export function detail(
  list: HistoryDetail[],
  label: string,
  value: unknown,
  copyable = false,
): void {
  if (isShortText(value)) list.push({ label, value, ...(copyable && { copyable }) });
}
