/*
 * Describes the shape of orders, their fills and an account balance as readers built from small
 * combinators, and derives the types from those readers with Read, so changing a reader changes
 * its type too. One order reader serves both a single reply and a listing, and it nests the fill
 * reader. OrderReply alone is written by hand.
 */
import {
  asSent,
  every,
  flag,
  list,
  nullable,
  number,
  oneOf,
  orElse,
  type Read,
  record,
  shown,
  text,
} from '../../lib/reader';

export const readTradeSide = oneOf('buy', 'sell');
export type TradeSide = Read<typeof readTradeSide>;

/**
 * The amounts are read as text, not numbers: a JavaScript number loses whole digits above 2^53, so
 * convert them with care.
 */
const readOrderFill = record({
  orderId: orElse(text, ''),
  venue: orElse(text, ''),
  status: orElse(text, ''),
  quotedSharesRaw: shown(text),
  actualSharesRaw: shown(text),
  filledAmountRaw: shown(text),
  remainingAmountRaw: shown(text),
  executionPriceRaw: shown(text),
  actualToWinRaw: shown(text),
  partialFillReason: shown(text),
  filledSizeRaw: shown(text),
  filledCostRaw: shown(text),
});
export type AggOrderFill = Read<typeof readOrderFill>;

/**
 * The fallback is undefined rather than false or an empty string, so a missing answer need not
 * look like a real one.
 */
const isSet = orElse(flag, undefined);
const said = orElse(text, undefined);

/**
 * Here orderId and state fall back to an empty string, so code that uses them must be ready for an
 * empty one.
 */
const readOrder = record({
  orderId: orElse(text, ''),
  id: said,
  source: said,
  orderType: said,
  side: orElse(readTradeSide, undefined),
  outcome: said,
  outcomeIndex: orElse(number, undefined),
  state: orElse(text, ''),
  stateReason: shown(text),
  terminal: isSet,
  submissionAccepted: isSet,
  timeInForce: shown(text),
  cancelReasonCode: shown(text),
  submissionFailure: asSent,
  requestedAmountAtomic: shown(text),
  filledSizeAtomic: shown(text),
  unfilledSizeAtomic: shown(text),
  costAtomic: shown(text),
  feeAtomic: shown(text),
  totalCostAtomic: shown(text),
  netProceedsAtomic: shown(text),
  feeState: shown(text),
  feeCompletenessReason: shown(text),
  feeDetails: shown(record({ venueFees: asSent, tradeFees: asSent })),
  cashback: shown(record({ state: said, earnedAtomic: shown(text) })),
  partialFillReason: shown(text),
  fills: shown(every(readOrderFill)),
  venue: shown(text),
  venueMarketId: shown(text),
  marketTitle: shown(text),
  question: shown(text),
  createdAt: shown(text),
});
export type AggOrder = Read<typeof readOrder>;
export const readOrderReply = record({ order: readOrder });
/**
 * The orders go through list while the fills of an order go through every; they are separate
 * combinators, so do not swap them casually.
 */
export const readOrders = record({ orders: list(readOrder) });

/** The answer to a submission or to asking what became of one. */
export type OrderReply = {
  orderId: string;
  state?: string;
  source?: string;
  quoteId?: string;
  submissionAccepted?: boolean;
};

const dollars = shown(number);

export const readLegacyBalance = nullable(
  record({
    userId: orElse(text, ''),
    fundingAuthority: orElse(text, ''),
    source: said,
    executionProvider: said,
    totalUsd: dollars,
    availableUsd: dollars,
    venueWalletUsd: dollars,
    usdTotal: shown(text),
    usdTotalAtomic: shown(text),
    pendingAtomic: shown(text),
    balances: orElse(every(asSent), undefined),
    lastCreditedAt: shown(text),
  }),
);
/**
 * The reader admits null, which this type takes out, so a caller has to deal with null before
 * using it.
 */
export type LegacyBalance = NonNullable<Read<typeof readLegacyBalance>>;
