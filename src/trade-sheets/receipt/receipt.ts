/*
 * Turns one reading of an order into plain data for the receipt screen. buildReceipt first derives
 * the figures, then hands the same figures to the fees, heading, status, rows, details and notes,
 * so that these can't disagree about what happened. A quoted saving is taken along only if the
 * finished order still matches its quote. The functions keep no state: whoever calls them holds
 * the source and passes it again when the market's name arrives later.
 */
import { sameText } from '../../lib/sameText';
import type { AggOrder } from '../../server/records/trading';
import type { PositionUpdate } from '../../trading/positionUpdate';
import { filledRoute } from '../../trading/routeOfFills';
import type { QuotedSaving, RouteLeg } from '../../trading/venueReviewTypes';
import type { FactoidRow } from '../FactoidList';
import type { TradeHeroStatus } from '../StatusGraphic';
import { receiptFees } from './fees';
import { type ReceiptFigures, receiptFigures } from './figures';
import { type ReceiptCard, type ReceiptNaming, type ReceiptParams, receiptNames } from './naming';
import { receiptNotes } from './notes';
import type { ReceiptPnl } from './pnl';
import { detailRows, receiptRows } from './rows';

export type TradeReceipt = {
  orderId: string;
  /** Which reading of this visit it comes from: what arrives late belongs to its own. */
  read: number;
  terminal: boolean;
  /** Fee figures may still be completed. */
  financialCheckAvailable: boolean;
  heading: string;
  /**
   * Follows the same figures as the heading, so a change to one usually needs a look at the other.
   */
  status: TradeHeroStatus;
  /**
   * Null also where the order names only 'agg', which stands for no single venue.
   */
  venue: string | null;
  route: RouteLeg[] | null;
  saving: QuotedSaving | null;
  action: 'buy' | 'sell';
  /**
   * Null unless the id is 1 to 256 visible ASCII characters without spaces. The reader asks for a
   * market's name only when this is set.
   */
  marketId: string | null;
  card?: ReceiptCard;
  side: string;
  rows: FactoidRow[];
  details: FactoidRow[];
  position: PositionUpdate | null;
  /** Shown in place of `details` beside a position. */
  positionDetails: FactoidRow[];
  note?: string;
  detailsNote?: string;
  /**
   * Left out by buildReceipt, because it needs records beyond the order. The reader adds it and
   * carries it from one reading to the next.
   */
  pnl?: ReceiptPnl;
};

/**
 * Everything a receipt is built from. It has to be kept after building, as renamedReceipt builds
 * from it once more.
 */
export type ReceiptSource = {
  order: AggOrder;
  isAgg: boolean;
  read: number;
  params: ReceiptParams;
  naming: ReceiptNaming | null;
  saving: QuotedSaving | null;
  position: PositionUpdate | null;
};

/**
 * Half a cent, the least that still rounds up to $0.01.
 */
const LEAST_SAVING_USD = 0.005;

/**
 * The first check that holds gives the heading, so their order matters. An order that was never
 * sent also has the state 'failed', and would read 'Trade failed' if the state were asked first.
 */
function headingOf({ state, stateReason }: AggOrder, figures: ReceiptFigures): string {
  const { isSale } = figures;
  if (figures.notExecuted && stateReason === 'AGG_NOT_SENT') return 'Trade not sent';
  if (figures.notExecuted) return figures.closedFailure?.heading ?? 'Trade not executed';
  if (figures.waitingFailure) return figures.waitingFailure.title;
  if (figures.done) return isSale ? 'Sale completed' : 'Trade filled';
  if (figures.smallRemainder)
    return isSale ? 'Sold with small remainder' : 'Bought with small remainder';
  if (state === 'partial') return 'Order partially filled';
  if (state === 'failed') return 'Trade failed';
  // Any state not named above ends up as in progress, including ones this code doesn't know.
  return state === 'canceled' ? 'Order canceled' : 'Order in progress';
}

function statusOf({ state }: AggOrder, figures: ReceiptFigures): TradeHeroStatus {
  // Comes before the check for 'failed' below: an order that was not executed warns, and does not
  // show as an error.
  if (figures.notExecuted) return 'warning';
  if (figures.waitingFailure) return figures.waitingFailure.status;
  if (figures.done) return 'success';
  if (figures.smallRemainder) return 'remainder';
  if (!figures.terminal) return 'processing';
  // Only ended orders get here, so a canceled one, or one that ended partly filled, gives a
  // warning.
  return state === 'failed' ? 'error' : 'warning';
}

/** The saving that was quoted, if the order became exactly what was quoted. */
export function fittingSaving(order: AggOrder, saving: QuotedSaving | null): QuotedSaving | null {
  const { completeBuy, filledShares } = receiptFigures(order, true);
  if (!saving || !completeBuy || order.orderType !== 'market') return null;
  // The market id is compared through sameText, the outcome and the amount strictly: a quote for
  // $6.50 doesn't count for an order of $7.00.
  const isSameTrade =
    sameText(order.venueMarketId, saving.conditionId) &&
    order.outcomeIndex === saving.outcomeIndex &&
    order.requestedAmountAtomic === saving.amountAtomic;
  // A quote without a venue fits any route. One that names a venue needs the order to have stayed
  // there, with no route of several legs in its fills.
  const isSameRoute =
    !saving.routeVenue || (order.venue === saving.routeVenue && !filledRoute(order));
  // Judged by the shares that really came: 10 filled against 9 alone still saves, 10 against 10
  // doesn't, whatever the quote promised.
  const stillSaves =
    filledShares !== null &&
    filledShares > saving.aloneShares &&
    saving.savedUsd >= LEAST_SAVING_USD;
  return isSameTrade && isSameRoute && stillSaves ? saving : null;
}

/** A receipt for one reading of an order. */
export function buildReceipt(source: ReceiptSource): TradeReceipt {
  const { order, isAgg, read, params, naming, saving, position } = source;
  const figures = receiptFigures(order, isAgg, params.refusal);
  const fees = receiptFees(order, figures);
  const { side, card } = receiptNames(order, params, naming);
  const { venue, venueMarketId } = order;
  // The two spreads at the end supply the remaining fields, such as `details`, `positionDetails`
  // and the notes. `pnl` stays unset.
  return {
    orderId: order.orderId,
    read,
    terminal: figures.terminal,
    financialCheckAvailable: figures.mayComplete,
    heading: headingOf(order, figures),
    status: statusOf(order, figures),
    venue: venue && venue !== 'agg' ? venue : null,
    route: isAgg ? filledRoute(order) : null,
    saving: isAgg ? fittingSaving(order, saving) : null,
    action: figures.isSale ? 'sell' : 'buy',
    marketId:
      isAgg && typeof venueMarketId === 'string' && /^[!-~]{1,256}$/.test(venueMarketId)
        ? venueMarketId
        : null,
    card,
    side,
    rows: receiptRows(order, figures, fees, side),
    position,
    ...detailRows(order, figures, fees),
    ...receiptNotes(order, figures, fees),
  };
}

/** The same receipt under the names that the market's record gave since. */
export function renamedReceipt(shown: TradeReceipt, source: ReceiptSource): TradeReceipt {
  // Only what depends on names is taken from the new build. A saving or P&L that joined later
  // exists only on `shown`, and would be lost if the whole receipt were replaced.
  const { card, side, rows } = buildReceipt(source);
  return { ...shown, card, side, rows };
}
