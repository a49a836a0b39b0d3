/*
 * Tells what a partly filled order left undone: dollars for a buy, shares and an estimated value
 * for a sale, with the reason and note to show. Orders pass isPartial first, then the fills are
 * summed and compared with the order's own totals, and a mismatch gives null. The text functions
 * build on partialSellRemainder, so they stay silent where no remainder can be proved.
 * hasSmallTerminalRemainder comes last in that chain and singles out leftovers too small to
 * matter.
 */
import { isRecord, own } from '../lib/record';
import { displayShares } from '../markets/shares';
import { displayMoney } from '../money/format';
import type { AggOrder } from '../server/records/trading';
import {
  atomicOf,
  closedUnexecuted,
  executionPrice,
  isAggBuy,
  MOST_UNITS,
  readFills,
  recordedBuyAmounts,
  sharesOf,
} from './orderFills';
import { plainShares } from './sellShares';

export const PARTIAL_FILL_REASON_TEXT: Record<string, string> = {
  venue_capacity: 'Venue capacity limit',
  price_slipped: 'Price moved beyond the allowed limit',
  venue_cancelled: 'Venue canceled the remainder',
  venue_expired: 'Venue order expired',
  venue_closed: 'Venue closed',
  user_cancelled: 'Canceled by the user',
  timeout: 'Provider timeout',
  clearinghouse_capacity: 'Clearinghouse capacity limit',
  native_remainder_voided: 'Provider voided the remainder',
};

/** A cent, or a hundredth of a share. */
const SMALL = 10_000n;
/**
 * Sale prices are read with up to 128 decimals so that long ones count in full. A still longer
 * price is null, which drops the estimate but not the share count.
 */
const PRICE_DECIMALS = 128;
const PRICE_SCALE = 10n ** BigInt(PRICE_DECIMALS);

/**
 * Both conditions are needed: a partial order that isn't terminal may still change, so its
 * remainder isn't final. The type guard also rules out null for the callers.
 */
const isPartial = (order: AggOrder | null): order is AggOrder =>
  order?.state === 'partial' && order.terminal === true;

export function partialBuyRemainder(order: AggOrder | null): { amountUsd: number } | null {
  if (!isPartial(order) || !readFills(order)) return null;
  const { filled, remaining } = recordedBuyAmounts(order) ?? { filled: 0n, remaining: null };
  const requested = atomicOf(order.requestedAmountAtomic);
  // The first test catches both an unknown remainder and one of 0n.
  if (!remaining || filled === 0n || requested === null) return null;
  // With 10 requested, 7 filled and 3 left, the recorded cost must be exactly 7 for the $3 to be
  // told. The sum may stay below the request, but not go above it.
  const addsUp = filled + remaining <= requested && atomicOf(order.costAtomic) === filled;
  return addsUp && remaining <= MOST_UNITS ? { amountUsd: Number(remaining) / 1e6 } : null;
}

/**
 * Shares that were quoted for a market buy but not bought, or null where the fills don't add up to
 * the filled size.
 */
export function partialBuyUnfilledShares(order: AggOrder | null): string | null {
  const size = atomicOf(order?.filledSizeAtomic);
  const fills = isAggBuy(order) && isPartial(order) ? readFills(order) : null;
  if (!size || !fills) return null;
  let filled = 0n;
  let unfilled = 0n;
  for (const fill of fills) {
    const shares = sharesOf(fill);
    if (!shares) return null;
    filled += shares.actual;
    // A fill marked as filled counts as done even if it got fewer shares than quoted. With 10
    // quoted and 7 actual, a partial fill adds 3 and a filled one adds nothing.
    if (fill.status !== 'filled') unfilled += shares.quoted - shares.actual;
  }
  return filled === size && unfilled > 0n ? plainShares(unfilled) : null;
}

/** What a partly filled market sale was quoted, and what the rest is worth at its venues' prices. */
function soldFills(order: AggOrder): { quoted: bigint; sold: bigint; value: bigint | null } | null {
  const fills = readFills(order);
  if (!fills) return null;
  let quoted = 0n;
  let sold = 0n;
  let value: bigint | null = 0n;
  for (const fill of fills) {
    const shares = sharesOf(fill);
    if (!shares) return null;
    quoted += shares.quoted;
    sold += shares.actual;
    // A fill that sold in full leaves nothing to value, so a missing price there doesn't spoil the
    // estimate.
    if (shares.quoted === shares.actual) continue;
    // A fill that sold nothing has no executed price to go by. The estimate for the whole order is
    // then null, although its shares still count as left.
    const price =
      shares.actual > 0n ? executionPrice(fill.executionPriceRaw, PRICE_DECIMALS) : null;
    value =
      value === null || price === null ? null : value + (shares.quoted - shares.actual) * price;
  }
  return { quoted, sold, value };
}

export function partialSellRemainder(
  order: AggOrder | null,
): { shares: string; estimatedValueUsd: number | null } | null {
  if (!isPartial(order) || closedUnexecuted(order)) return null;
  const { source, orderType, side } = order;
  if (source !== 'agg' || side !== 'sell') return null;
  const requested = atomicOf(order.requestedAmountAtomic);
  const filled = atomicOf(order.filledSizeAtomic);
  if (requested === null || !filled) return null;
  if (orderType === 'limit') {
    const unfilled = atomicOf(order.unfilledSizeAtomic);
    // A limit order has one unfilled figure, and sold plus unsold must match the request exactly.
    // No price is known for the rest.
    return unfilled && filled + unfilled === requested
      ? { shares: plainShares(unfilled), estimatedValueUsd: null }
      : null;
  }
  const fills = orderType === 'market' ? soldFills(order) : null;
  // The fills must account for the exact size sold. Their quotes may cover less than was
  // requested, but not more.
  if (!fills || fills.sold !== filled || fills.quoted > requested) return null;
  const { quoted, sold, value } = fills;
  if (quoted === sold) return null;
  // Value is millionths of a share times a price scaled by PRICE_SCALE, so dividing by that scale
  // leaves millionths of a dollar to compare with the limit.
  const isExact = value !== null && value / PRICE_SCALE <= MOST_UNITS;
  return {
    shares: plainShares(quoted - sold),
    // Read as a text, as dividing would round twice.
    estimatedValueUsd: isExact ? Number(`${value}e-${PRICE_DECIMALS + 6}`) : null,
  };
}

/** The one reason of every venue that sold less, unless the order itself says something else. */
function sellReason(order: AggOrder): unknown {
  const { orderType, partialFillReason: told } = order;
  if (orderType === 'limit') return told;
  // Fills that can't be read give an empty list, and so no common reason.
  const short = (readFills(order) ?? []).filter((fill) => {
    const shares = sharesOf(fill);
    return shares !== null && shares.quoted > shares.actual;
  });
  const reasons = new Set(short.map((fill) => fill.partialFillReason));
  // Two venues that fell short for different reasons have no common one, and then no reason is
  // told.
  const common = reasons.size === 1 ? short[0]?.partialFillReason : undefined;
  // The order's own reason must be absent or agree with the venues. A contradiction gives
  // undefined.
  return told === undefined || told === common ? common : undefined;
}

/**
 * A reason that isn't in the table gives null, so raw codes don't reach the screen.
 */
export const partialSellReason = (order: AggOrder | null): string | null =>
  order && partialSellRemainder(order)
    ? (own(PARTIAL_FILL_REASON_TEXT, sellReason(order)) ?? null)
    : null;

export function partialBuyReason(order: AggOrder | null): string | null {
  // The list is read without readFills, so the reason is found even where the fills don't hold
  // together. That is why rows are checked one by one below.
  const fills =
    isAggBuy(order) && isPartial(order) && Array.isArray(order.fills) ? order.fills : [];
  const isShort = fills.some(
    (fill) => isRecord(fill) && fill.partialFillReason === 'bridge_shortfall',
  );
  return isShort ? 'Bridge fee left less to spend' : null;
}

export function partialSellRemainderNote(order: AggOrder | null): string | null {
  const remainder = partialSellRemainder(order);
  if (!order || !remainder) return null;
  const { shares, estimatedValueUsd } = remainder;
  if (order.orderType === 'limit')
    return `${displayShares(shares)} shares from this order weren’t sold.`;
  return estimatedValueUsd === null
    ? 'Part of your position remains.'
    : `Estimated value left in your position: ${displayMoney(estimatedValueUsd)}.`;
}

/**
 * The remainder must be under 10000 units and also under one hundredth of the whole. 9000 left of
 * 1000000 is small, as 900000 is less than 1000000, but 9000 left of 500000 is not.
 */
const isSmall = (left: bigint, whole: bigint): boolean =>
  left > 0n && left < SMALL && left * 100n < whole;

/** Whether what is left over is only the rounding of a trade that is done. */
export function hasSmallTerminalRemainder(order: AggOrder | null): boolean {
  // A stateReason means that there is something to explain, so the remainder isn't passed off as
  // rounding.
  if (!order || order.stateReason) return false;
  if (order.side === 'buy') {
    // The first call proves that the amounts add up. The second gives them as bigint, which
    // isSmall needs.
    const amounts = partialBuyRemainder(order) && recordedBuyAmounts(order);
    return Boolean(
      amounts?.remaining && isSmall(amounts.remaining, amounts.filled + amounts.remaining),
    );
  }
  // A sale with a reason that can be told isn't small either, however little is left.
  if (order.orderType !== 'market' || !partialSellRemainder(order) || partialSellReason(order))
    return false;
  const cost = atomicOf(order.costAtomic);
  const fills = soldFills(order);
  // The quotes must cover the whole request here. Otherwise part of the order was never quoted,
  // and comparing quoted with sold would hide it.
  return (
    fills !== null &&
    Boolean(cost && cost <= MOST_UNITS) &&
    atomicOf(order.requestedAmountAtomic) === fills.quoted &&
    isSmall(fills.quoted - fills.sold, fills.quoted)
  );
}
