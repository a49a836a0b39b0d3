import { asSent, list, oneOf, type Read, type Reader, record } from '../../lib/reader';

export const readTradeSide = oneOf('buy', 'sell');
export type TradeSide = Read<typeof readTradeSide>;

export type AggOrderFill = {
  orderId: string;
  venue: string;
  status: string;
  quotedSharesRaw?: string | null;
  actualSharesRaw?: string | null;
  filledAmountRaw?: string | null;
  remainingAmountRaw?: string | null;
  executionPriceRaw?: string | null;
  actualToWinRaw?: string | null;
  partialFillReason?: string | null;
  filledSizeRaw?: string | null;
  filledCostRaw?: string | null;
};

/** As the server sends it: its readers check each field that money depends on. */
export type AggOrder = {
  orderId: string;
  id?: string;
  source?: string;
  orderType?: string;
  side?: TradeSide;
  outcome?: string;
  outcomeIndex?: number;
  state: string;
  stateReason?: string | null;
  terminal?: boolean;
  submissionAccepted?: boolean;
  timeInForce?: string | null;
  cancelReasonCode?: string | null;
  submissionFailure?: unknown;
  requestedAmountAtomic?: string | null;
  filledSizeAtomic?: string | null;
  unfilledSizeAtomic?: string | null;
  costAtomic?: string | null;
  feeAtomic?: string | null;
  totalCostAtomic?: string | null;
  netProceedsAtomic?: string | null;
  feeState?: string | null;
  feeCompletenessReason?: string | null;
  feeDetails?: { venueFees?: unknown; tradeFees?: unknown } | null;
  cashback?: { state?: string; earnedAtomic?: string | null } | null;
  partialFillReason?: string | null;
  fills?: AggOrderFill[] | null;
  venue?: string | null;
  venueMarketId?: string | null;
  marketTitle?: string | null;
  question?: string | null;
  createdAt?: string | null;
};

const readRecord = record({});
const readListedOrder: Reader<AggOrder> = (row) => asSent<AggOrder>()(readRecord(row));
export const readOrders = record({ orders: list(readListedOrder) });

/** The answer to a submission or to asking what became of one. */
export type OrderReply = {
  orderId: string;
  state?: string;
  source?: string;
  quoteId?: string;
  submissionAccepted?: boolean;
};

export type LegacyBalance = {
  userId: string;
  fundingAuthority: string;
  source?: string;
  executionProvider?: string;
  totalUsd?: number | null;
  availableUsd?: number | null;
  venueWalletUsd?: number | null;
  usdTotal?: string | null;
  usdTotalAtomic?: string | null;
  pendingAtomic?: string | null;
  balances?: unknown[];
  lastCreditedAt?: string | null;
};
