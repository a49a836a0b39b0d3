import type { AggAccount, DisplayCash } from '../money/evidence';
import type { PendingTrade } from '../money/pendingTrade';
import type { OrderReply } from '../server/records/trading';

/** A trade that the server refused for the user's region. */
export type RegionRefusal = { key: string; quoteId: string | null; message: string };

/** A trade that the server refused for good, and that never went out. */
export type RefusedTrade = { key: string; quoteId: string | null };

export type SubmittedTrade = OrderReply & { intent: PendingTrade };

/** What is known of the trading account while one screen is focused. */
export type TradingRecord = {
  account: AggAccount | null;
  /** Shown until a read of this focus has finished. */
  displayAccount: AggAccount | null;
  userId: string | null;
  accountRestricted: boolean | null;
  pending: PendingTrade | null;
  error: string | null;
  /** Why a trade waits for another money operation. */
  fencedCopy: string | null;
  loading: boolean;
  usable: boolean;
  submitting: boolean;
  verifying: boolean;
  /** When the read began that gave `account` and a known restriction. */
  readAt: number | null;
  regionRefusal: RegionRefusal | null;
  refusedTrade: RefusedTrade | null;
};

export const freshRecord: TradingRecord = {
  account: null,
  displayAccount: null,
  userId: null,
  accountRestricted: null,
  pending: null,
  error: null,
  fencedCopy: null,
  loading: true,
  usable: false,
  submitting: false,
  verifying: false,
  readAt: null,
  regionRefusal: null,
  refusedTrade: null,
};

/** Cash that an account once gave, and when that was seen. */
export type HeldCash = { cash: DisplayCash; at: number };

/** What a trade attempt needs of the screen that makes it. */
export type TradingScope = {
  identity: string;
  record: () => TradingRecord;
  publish: (change: Partial<TradingRecord>) => void;
  /** Keeps every read and other action away until it ends. */
  begin: () => { live: () => boolean; end: () => void };
  reload: (fallback: string | null) => void;
};
