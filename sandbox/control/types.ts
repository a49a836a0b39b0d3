export type Fault = {
  method?: string;
  /** A path such as "/api/agg/orders"; `*` stands for any text. */
  path: string;
  /** How many calls it meets; 1 by default. */
  times?: number | 'always';
  status?: number;
  code?: string;
  /** Sent in place of `{ error: code }`; a text is sent as it stands. */
  body?: unknown;
  /** Seconds, or an HTTP date. */
  retryAfter?: number | string;
  /** "until released" keeps the call waiting for as long as a test needs. */
  waitMs?: number | 'until released';
  drop?: boolean;
  /** A POST arrives a second time, as when a phone's connection dies before the answer. */
  twice?: boolean;
  /** Let the server do its work first, then wait, drop or answer as told. */
  afterWork?: boolean;
};

export type ReceivedRequest = {
  at: number;
  method: string;
  path: string;
  /** The `Idempotency-Key` header. */
  key: string | null;
  body: unknown;
  /** null while unanswered, and for ever when the connection was dropped. */
  status: number | null;
};

export type OperationKind = 'order' | 'redemption' | 'withdrawal' | 'deposit' | 'migration';

export type OperationStep = {
  kind: OperationKind;
  /** The newest open one when absent. */
  id?: string;
  /** "pending", "uncertain" and, for orders, "filling" leave it open; the others end it. */
  to: 'pending' | 'uncertain' | 'filling' | 'completed' | 'partial' | 'failed';
  reasonCode?: string;
  /** How much of an order is filled by "filling" and "partial", from 0 to 1. */
  share?: number;
  /** Laid over the record of an order, or over the snapshot of a claim or a withdrawal. */
  extra?: Record<string, unknown>;
};

export type NewPerson = { email: string; handle: string; cashUsd?: number };

export type HeldPosition = {
  account: AccountName;
  /** Of a ladder's answer, the answer's own. */
  conditionId: string;
  /** 0 is Yes, Up or the side named first. */
  outcomeIndex: 0 | 1;
  shares: number;
  /** What a share cost; a little less than today when absent. */
  price?: number;
  venue?: string;
};

export type RestingOrder = HeldPosition & { side: 'buy' | 'sell' };

/** How an account is found: by its e-mail or its user id. */
export type AccountName = string;

export type AccountChange = {
  restricted?: boolean;
  /** Spendable cash in dollars. */
  cashUsd?: number;
  handle?: string | null;
  moneySystem?: 'agg' | 'legacy' | 'verifying';
  /** "legacy" money with "agg" execution is an account that can be activated. */
  executionProvider?: 'agg' | 'legacy';
};
