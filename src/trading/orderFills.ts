/*
 * Reads the text amounts an order carries into exact bigint figures and gives up on the order
 * where its fills contradict it. readFills checks the list as a whole, sharesOf and executionPrice
 * read one fill, and recordedBuyAmounts and orderFillValue add the fills up and hold the share
 * total against filledSizeAtomic. Sums stay bigint until the last step, so no digits are lost on
 * the way. Null means that a figure can't be told, which is not the same as zero.
 */
import { isRecord } from '../lib/record';
import { recordedAtomicUsd } from '../money/atomic';
import type { AggOrder, AggOrderFill } from '../server/records/trading';

/** More units than this would lose digits in a number. */
export const MOST_UNITS = BigInt(Number.MAX_SAFE_INTEGER);

const MAX_FILLS = 100;
export const TERMINAL_FILL_STATUSES = ['filled', 'partial_fill', 'failed', 'cancelled', 'expired'];
/**
 * readFills takes a fill in this state only where the caller passes open. The sums in this file
 * do, while the partial order code leaves it out.
 */
const OPEN_STATUS = 'partially_filled_open';

/** Digits of millionths, read exactly. Null for anything else. */
export const atomicOf = (value: unknown): bigint | null =>
  typeof value === 'string' && /^(?:0|[1-9]\d{0,19})$/.test(value) ? BigInt(value) : null;

export const closedUnexecuted = ({ terminal, stateReason }: AggOrder): boolean =>
  terminal === true &&
  (stateReason === 'AGG_PROVIDER_CONFIRMED_NOT_EXECUTED' || stateReason === 'AGG_NOT_SENT');

const LEGACY_ENDS = ['filled', 'settled', 'canceled', 'failed'];

/** Whether an order changes no more. */
export const isOrderOver = ({ terminal, state }: AggOrder, isAgg: boolean): boolean =>
  isAgg ? terminal === true : LEGACY_ENDS.includes(state);

export const notExecuted = (order: AggOrder): boolean =>
  order.source === 'agg' && closedUnexecuted(order);

/**
 * Market buys only. A limit buy fails this test, so orderFillValue prices it by shares and
 * execution price instead of by recorded dollars.
 */
export const isAggBuy = (order: AggOrder | null): boolean =>
  order?.source === 'agg' &&
  order.orderType === 'market' &&
  order.side === 'buy' &&
  !notExecuted(order);

/** The fills, or null where the list doesn't hold together. */
export function readFills(
  { fills }: AggOrder,
  { open = false }: { open?: boolean } = {},
): AggOrderFill[] | null {
  if (!Array.isArray(fills) || fills.length === 0 || fills.length > MAX_FILLS) return null;
  const isWhole = fills.every(
    (fill) =>
      isRecord(fill) &&
      typeof fill.orderId === 'string' &&
      fill.orderId.trim() !== '' &&
      (TERMINAL_FILL_STATUSES.includes(fill.status) || (open && fill.status === OPEN_STATUS)),
  );
  // A repeated orderId would count the same shares twice in the sums, so it spoils the list.
  return isWhole && new Set(fills.map(({ orderId }) => orderId)).size === fills.length
    ? fills
    : null;
}

/**
 * Actual above quoted gives null, so callers can subtract actual from quoted without going below
 * zero.
 */
export function sharesOf(fill: AggOrderFill): { quoted: bigint; actual: bigint } | null {
  const quoted = atomicOf(fill.quotedSharesRaw);
  const actual = atomicOf(fill.actualSharesRaw);
  return quoted === null || actual === null || actual > quoted ? null : { quoted, actual };
}

/** A price from above 0 up to 1, as a whole number of its last decimal. */
export function executionPrice(price: unknown, decimals = 6): bigint | null {
  if (typeof price !== 'string') return null;
  // With 6 decimals "0.46" has the fraction "46", padded to 460000n, and "1.00" becomes 1000000n.
  // The form "1." takes only zeros after it, which keeps the price at 1 or less.
  const [text, whole, zeros, fraction = zeros ?? ''] =
    /^(?:(1)(?:\.(0+))?|0(?:\.(\d+))?)$/.exec(price) ?? [];
  // The 2 stands for the leading digit and the point. A longer text has more decimals than asked
  // for and is refused, not cut.
  if (text === undefined || text.length > decimals + 2) return null;
  // A price of 0 comes out as 0n, which the last step turns into null.
  return BigInt((whole ?? '0') + fraction.padEnd(decimals, '0')) || null;
}

/** Dollars spent and left over by a buy; what is left is null where a fill doesn't tell. */
export function recordedBuyAmounts(
  order: AggOrder,
): { filled: bigint; remaining: bigint | null } | null {
  const size = atomicOf(order.filledSizeAtomic);
  const fills = isAggBuy(order) ? readFills(order, { open: true }) : null;
  if (size === null || !fills) return null;
  let shares = 0n;
  let filled = 0n;
  let remaining: bigint | null = 0n;
  for (const { actualSharesRaw, filledAmountRaw, remainingAmountRaw, status } of fills) {
    const actual = atomicOf(actualSharesRaw);
    const amount = atomicOf(filledAmountRaw);
    // Shares without dollars, or dollars without shares, make the whole order unreadable.
    if (actual === null || amount === null || (actual === 0n) !== (amount === 0n)) return null;
    shares += actual;
    filled += amount;
    const isFilled = status === 'filled';
    const left = isFilled && remainingAmountRaw == null ? 0n : atomicOf(remainingAmountRaw);
    // A fill marked as filled that still reports money left contradicts itself, so the remainder
    // becomes unknown. Once null it stays null, while the filled sum goes on.
    const isKnown = left !== null && (left === 0n || !isFilled);
    remaining = remaining === null || !isKnown ? null : remaining + left;
  }
  return shares === size && filled <= MOST_UNITS ? { filled, remaining } : null;
}

/** What the filled shares cost or brought in, before fees. */
export function orderFillValue(order: AggOrder | null): number | null {
  if (!order || notExecuted(order)) return null;
  const cost = recordedAtomicUsd(order.costAtomic);
  // A recorded cost of 0 is believed only where nothing was filled. Otherwise the fills are asked.
  if (cost !== null && (cost > 0 || order.filledSizeAtomic === '0')) return cost;
  if (isAggBuy(order)) {
    const amounts = recordedBuyAmounts(order);
    return amounts && Number(amounts.filled) / 1e6;
  }
  const size = atomicOf(order.filledSizeAtomic);
  const fills = order.source === 'agg' ? readFills(order, { open: true }) : null;
  if (size === null || !fills) return null;
  let filled = 0n;
  let value = 0n;
  for (const fill of fills) {
    const shares = sharesOf(fill);
    if (!shares) return null;
    // A fill that executed nothing adds no value, so its price may be missing.
    if (shares.actual === 0n) continue;
    const price = executionPrice(fill.executionPriceRaw);
    if (price === null) return null;
    filled += shares.actual;
    value += shares.actual * price;
  }
  // Shares and price are both in millionths, so the product is in units of 1e-12: 5000000 × 460000
  // is 2.3e12, or $2.30.
  return filled === size && value / 1_000_000n <= MOST_UNITS ? Number(value) / 1e12 : null;
}
