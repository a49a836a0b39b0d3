/*
 * Builds the cards of the Positions list. toPositionRow sets what comes from the holding itself;
 * withOrder adds what its newest purchase tells, such as the trade to open and the age;
 * closedWithOrder starts from that row and replaces the profit with one worked out from recorded
 * trades. aggOrderRow stands apart and makes a card of a single order, borrowing from the position
 * it belongs to. Rows are put together by spreading, where later fields win, so the order of the
 * spreads is part of the logic.
 */
import { capitalised } from '../lib/capitalised';
import { isConditionId } from '../lib/conditionId';
import { groupedOnce } from '../lib/groupBy';
import { isFigure } from '../lib/shape';
import { entryCents, type Holding, holdingPnl, pnlNote, type VenueLeg } from '../markets/holding';
import { relAge } from '../markets/relAge';
import { heldParts, isUndivided, ordersOf } from '../markets/venueHoldings';
import { insightsReason } from '../money/insightsReasons';
import { venueName } from '../money/venueNames';
import { type PnlShareCard, pnlShareCard } from '../people/share/pnlShareCard';
import type { AggPosition, InsightsOrder } from '../server/records/insights';
import { atomicUsd, formatShares, money, roundedMoney } from './amounts';
import { buildClosedPositionHistory, type ClosedPositionHistory } from './closedPositionHistory';
import type { InsightsData } from './insightsData';

/** What one card of the Positions list shows. */
export type PositionRow = {
  holdingId?: string;
  /** The order that it shows, where it shows no position. */
  providerOrderId?: string;
  /** A tap opens this market. */
  conditionId?: string;
  /** A tap opens this trade. */
  journalOrderId?: string;
  /** That trade has ended, so its receipt can be shown. */
  openReceipt?: boolean;
  /** The trade whose discussion the heart and the comments belong to. */
  orderId?: string;
  /** The newest purchase, for whoever sells. */
  buyOrderId?: string;
  title: string;
  category?: string | null;
  side: string;
  outcome?: string;
  /**
   * Null means that the amount isn't known, which is not the same as zero.
   */
  amountUsd: number | null;
  amountLabel: string;
  venue: string;
  pnl: string;
  pnlLabel?: string;
  pnlNote?: string;
  pnlNegative?: boolean;
  pnlNeutral?: boolean;
  agg?: AggPosition;
  /** What can be sold or cashed in, where that isn't the position as a whole. */
  actions?: AggPosition[];
  thumbUri?: string | null;
  venueLegs?: VenueLeg[];
  venueSold?: Holding['venueSold'];
  closedHistory?: ClosedPositionHistory;
  shareData?: PnlShareCard;
  age?: string;
};

/** Tells a row from the others of its list. */
export const rowKey = ({ holdingId, providerOrderId }: PositionRow): string =>
  holdingId ?? providerOrderId ?? '';

export type RowContext = {
  data: InsightsData;
  /** Trades that have ended, by their order id. */
  receiptReady: ReadonlySet<string>;
  /**
   * Whether the recorded trades are being read, and whether that failed; closedNote words its
   * message by these two.
   */
  loading: boolean;
  failed: boolean;
};

const FEES_MAY_BE_MISSING = 'Based on recorded fills; fees may be missing.';

/**
 * The sign is taken after rounding, so a loss of 0.004 is neutral and not red. An unknown profit
 * is neutral as well.
 */
const toneOf = (pnl: number | null) => ({
  pnlNegative: pnl !== null && roundedMoney(pnl) < 0,
  pnlNeutral: pnl === null || roundedMoney(pnl) === 0,
});

/**
 * Dates are compared as text, which follows time as long as they share one sortable format. A
 * missing date counts as the oldest, the later entry wins a tie, and an empty list gives
 * undefined.
 */
const newest = <T extends { createdAt?: string | null }>(orders: readonly T[]): T | undefined =>
  orders.reduce<T | undefined>(
    (last, order) => (last && (last.createdAt ?? '') > (order.createdAt ?? '') ? last : order),
    undefined,
  );

export function newestAggBuy(
  { agg, venueLegs }: Holding,
  orders: readonly InsightsOrder[],
): InsightsOrder | undefined {
  if (!agg) return undefined;
  // Where the holding is split into venue legs, a purchase at a venue that has no leg doesn't
  // count. Without legs the venue isn't tested.
  const isHeld = ({ venue }: InsightsOrder) =>
    !venueLegs || venueLegs.some((leg) => leg.venue === venue);
  // An order must belong to a trade, be a purchase and have filled at least in part; unreadable
  // shares count as none filled.
  return newest(
    ordersOf(agg, orders).filter(
      (order) =>
        order.journalOrderId &&
        order.side === 'buy' &&
        (atomicUsd(order.sharesRaw) ?? 0) > 0 &&
        isHeld(order),
    ),
  );
}

function entryText(holding: Holding): string | null {
  const price = entryCents(holding);
  // An agg holding with no shares left has no entry to speak of; a legacy one keeps its entry
  // price whatever its balance.
  const isSold = holding.agg && (holding.currentSharesBalance ?? 0) <= 0;
  return price === null || isSold ? null : `${price} entry`;
}

export function toPositionRow(holding: Holding): PositionRow {
  const { positionId, conditionId, agg, venueLegs, venueSold, outcome, venue } = holding;
  const { pnl, label, estimatedValue } = holdingPnl(holding, insightsReason);
  // Legs are added up, so 30 shares at one venue and 20 at another are told as 50.
  const shares = venueLegs
    ? venueLegs.reduce((sum, leg) => sum + leg.shares, 0)
    : holding.currentSharesBalance;
  // The number of shares is told for a split holding or one whose venue metrics are missing, and
  // then just when it is a real figure.
  const tellsShares = (venueLegs || holding.venueMetricsUnavailable) && isFigure(shares);
  // Parts that don't apply are false or null here and fall out before the join, so no stray
  // separators are left.
  const side = [
    outcome || '—',
    tellsShares && `${formatShares(shares)} shares`,
    entryText(holding),
  ];
  const note = pnlNote(holding, insightsReason);
  return {
    ...(positionId && { holdingId: positionId }),
    ...(conditionId && { conditionId }),
    title: holding.question || holding.title || 'Market',
    category: holding.category,
    side: side.filter(Boolean).join(' · '),
    amountUsd: holding.currentValueUsd,
    amountLabel: estimatedValue ? 'Est. current value' : 'Current value',
    venue: venue || 'Polymarket',
    pnl: pnl === null ? 'P&L unavailable' : money(pnl),
    ...(label && { pnlLabel: label }),
    ...(note && { pnlNote: note }),
    ...toneOf(pnl),
    agg,
    thumbUri: holding.imageUrl,
    ...(venueLegs && { venueLegs }),
    ...(venueSold && { venueSold }),
  };
}

export function conditionIdOf({ conditionId, agg }: Holding): string | undefined {
  // The holding's own id goes first. Otherwise the first venue market id that has the form of a
  // condition id is used, and undefined comes back if none has.
  return conditionId ?? agg?.venues.map((part) => part.venueMarketId).find(isConditionId);
}

/** Each venue pays by itself, and sells until it has its result; which of them have one isn't told. */
function actionsByVenue(agg: AggPosition): AggPosition[] | null {
  const parts = agg.payoutEligible ? heldParts(agg) : [];
  // With fewer than two parts the position as a whole will do, so no separate actions are given.
  if (parts.length < 2) return null;
  const isTraded = agg.status === 'active' && agg.settled !== true;
  // Each part is listed once as a payout and, while the position still trades, again as a plain
  // sale with its result taken off. Two venues make four actions before settlement and two after
  // it.
  const sales = parts.map((part) => ({ ...part, winner: null, payoutEligible: false }));
  return isTraded ? [...parts, ...sales] : parts;
}

/** The row of an open position, with the trade that it goes back to. */
export function withOrder(holding: Holding, { data, receiptReady }: RowContext): PositionRow {
  const buy = newestAggBuy(holding, data.agg?.orders ?? []);
  // The recorded history is a fallback for the date on the share card alone; orderId and
  // buyOrderId come from the current snapshot's purchase or are left out.
  const opening = buy ?? newestAggBuy(holding, data.closedHistory?.orders ?? []);
  const shareData = pnlShareCard(holding, data.profile, opening?.createdAt);
  // A known market takes precedence over the trade: journalOrderId and the receipt flag are set
  // just where there is no market to open.
  const conditionId = conditionIdOf(holding);
  const orderId = buy?.journalOrderId;
  const actions = holding.agg && actionsByVenue(holding.agg);
  return {
    ...toPositionRow(holding),
    ...(actions && { actions }),
    ...(conditionId && { conditionId }),
    ...(orderId && { orderId, buyOrderId: orderId }),
    ...(orderId &&
      !conditionId && {
        journalOrderId: orderId,
        openReceipt: receiptReady.has(orderId),
        outcome: holding.outcome ?? undefined,
      }),
    ...(buy && { age: relAge(buy.createdAt) }),
    ...(shareData && { shareData }),
  };
}

function closedNote(
  history: ClosedPositionHistory,
  agg: AggPosition,
  { data, loading, failed }: RowContext,
): string {
  const isRead = data.closedHistory !== null;
  // A retry under way hides the earlier failure, so the text goes back to loading until that read
  // has ended.
  const unread =
    failed && !loading
      ? 'Recorded trades could not be loaded. Pull to refresh.'
      : 'Loading recorded trades…';
  const { boughtShares, soldShares, saleUsd } = history;
  // With 100 shares bought and 60 sold, the other 40 of a winning position may have been paid out
  // at settlement, which the sale proceeds don't include. Without sale proceeds the more general
  // sentence below is used, so the two don't appear together.
  const wasPaidOut = agg.winner && saleUsd !== null && (boughtShares ?? 0) > (soldShares ?? 0);
  // The history's own reason is the closest to the figure shown; the position's comes next, and a
  // missing cost basis is the last resort.
  const reason = history.pnlReason ?? agg.pnlReason ?? 'TRADE_COST_BASIS_UNAVAILABLE';
  // An error text from the data takes the place of the loading message. Statements about the
  // trades themselves mostly wait for isRead, since before that an empty history proves nothing.
  return [
    data.closedHistoryError ?? (isRead ? null : unread),
    isRead && history.partial && 'Partial trade history; amounts shown cover recorded fills.',
    history.feesMayBeMissing && FEES_MAY_BE_MISSING,
    isRead &&
      history.saleUsd === null &&
      'No sale proceeds recorded; settlement payouts may be separate.',
    isRead && wasPaidOut && 'Settlement payouts may be separate.',
    isRead && history.realizedPnlUsd === null && insightsReason(reason),
  ]
    .filter(Boolean)
    .join(' ');
}

export function closedWithOrder(holding: Holding, context: RowContext): PositionRow {
  const open = withOrder(holding, context);
  const { agg } = holding;
  const { closedHistory } = context.data;
  // Without an agg position or snapshot there is no recorded history to work from, so the row
  // stays as withOrder made it.
  if (!agg || !context.data.agg) return open;
  // The share card and the note speak of the profit that is replaced below. The note has to be
  // taken out here, because a new one is set just when it isn't empty and the old one would
  // otherwise remain.
  const { shareData: _, pnlNote: __, ...row } = open;
  // History that hasn't been read is passed as no orders with incomplete coverage, so that it
  // isn't taken for a position without trades.
  const history = buildClosedPositionHistory(
    holding,
    closedHistory?.orders ?? [],
    closedHistory?.coverage ?? { complete: false, reason: 'ORDER_HISTORY_INCOMPLETE' },
  );
  const pnl = history.realizedPnlUsd;
  // The label tells an estimate from a recorded figure, and the suffix below says when it rests on
  // sales alone.
  const label = history.estimated ? 'Est. realized P&L' : 'Realized P&L';
  const note = closedNote(history, agg, context);
  return {
    ...row,
    side: `${holding.outcome || '—'} · Closed`,
    closedHistory: history,
    pnl: pnl === null ? 'P&L unavailable' : money(pnl),
    pnlLabel: history.pnlSource === 'sales' ? `${label} (sales)` : label,
    ...toneOf(pnl),
    ...(note && { pnlNote: note }),
  };
}

const positionsById = groupedOnce(({ agg }: Holding) => agg?.id);

export function aggOrderRow(order: InsightsOrder, { data, receiptReady }: RowContext): PositionRow {
  const { side, outcome, journalOrderId } = order;
  const isSale = side === 'sell';
  const isFilled = (atomicUsd(order.sharesRaw) ?? 0) > 0;
  // An order without a position id, or whose position isn't among the holdings, gets an empty list
  // here and so no position. Where several holdings share the id, the first is taken.
  const [position] =
    (order.positionId && positionsById(data.positions).get(order.positionId)) || [];
  // A position that fails this test lends no profit to the order, but it still gives the category
  // and, where the order has none, the picture.
  const figures = position && isUndivided(position) ? position : undefined;
  const agg = figures?.agg;
  // A sale shows what it realized itself, while a purchase shows the total profit of the position
  // it went into. Estimate, basis and reason below follow the same split.
  const figure = isSale ? order.realizedPnlUsd : figures?.totalPnlUsd;
  // An order that hasn't filled has no profit to show, even if its position has one. The finite
  // test also refuses null, undefined and NaN.
  const pnl = isFilled && Number.isFinite(figure) ? (figure ?? null) : null;
  const isEstimated = isSale ? order.pnlEstimated : agg?.pnlEstimated || agg?.valuationEstimated;
  const basis = isSale ? order.pnlBasis : agg?.pnlBasis;
  const reason = order.pnlReason || (isSale ? null : agg?.pnlReason);
  const status = order.status.replaceAll('_', ' ');
  const kind = isSale ? 'realized P&L' : 'position P&L';
  const label = isEstimated ? `Est. ${kind}` : capitalised(kind);
  // The status is in the note when a profit fills the main place. An unfilled order has its status
  // in that place instead: "partner_pending" would read "partner pending" there, and not twice.
  const note = [
    pnl !== null && status,
    pnl !== null && basis === 'trade_principal' && FEES_MAY_BE_MISSING,
    isFilled && insightsReason(reason),
  ]
    .filter(Boolean)
    .join(' · ');
  const unknown = isFilled && isSale ? 'P&L unavailable' : status;
  // A trade can be opened from an unfilled order too, but orderId, which the discussion hangs on,
  // needs a fill.
  return {
    providerOrderId: order.id,
    ...(journalOrderId && {
      journalOrderId,
      openReceipt: receiptReady.has(journalOrderId),
      ...(isFilled && { orderId: journalOrderId }),
    }),
    title: order.question || 'Order',
    category: position?.category,
    side: [outcome, side].filter(Boolean).join(' · '),
    ...(outcome && { outcome }),
    amountUsd: atomicUsd(order.costRaw),
    amountLabel: isSale ? 'Sale value' : 'Purchase value',
    venue: venueName(order.venue),
    pnl: pnl === null ? unknown : money(pnl),
    ...(pnl !== null && { pnlLabel: label }),
    ...(note && { pnlNote: note }),
    ...toneOf(pnl),
    thumbUri: order.image ?? position?.imageUrl,
    age: relAge(order.createdAt),
  };
}
